// Wikilinks in source mode, and the titles offered while one is written.

import { type Completion, type CompletionSource, pickedCompletion } from '@codemirror/autocomplete';
import type { Extension } from '@codemirror/state';
import { Decoration } from '@codemirror/view';
import { matchMarks } from './marks.ts';

const MOST_TITLES = 50;

const known = Decoration.mark({ class: 'cm-wikilink' });
const broken = Decoration.mark({ class: 'cm-wikilink cm-wikilink-broken' });

/** Marks wikilinks in source mode. */
export function wikilinkMarks(resolveLink: (target: string) => boolean): Extension {
  // Neither a closing bracket nor a line break may stand inside a link, so an unfinished one
  // cannot swallow the next line.
  return matchMarks(/\[\[([^\]\n]+?)\]\]/g, (mark, from, [link, inner = '']) => {
    // `[[Idea|my words]]` is looked up as `Idea`. With nothing before the bar, the link counts as
    // broken without asking resolveLink.
    const target = inner.split('|', 1)[0]!.trim();
    mark(from, from + link.length, target !== '' && resolveLink(target) ? known : broken);
  });
}

/** Offers titles behind `[[`: those that hold what was typed, in the order given. */
export function wikilinkCompletion(noteTitles: () => readonly string[]): CompletionSource {
  return (context) => {
    // The lookahead refuses a second `[[`, so in `[[a [[b` only `[[b` is taken as typed.
    const typed = context.matchBefore(/\[\[(?:(?!\[\[)[^\]\n])*/);
    // Bare brackets offer nothing until completion is asked for explicitly.
    if (!typed || (typed.text === '[[' && !context.explicit)) return null;
    const query = typed.text.slice(2).toLowerCase();
    const options: Completion[] = [];
    for (const title of noteTitles()) {
      if (!title.toLowerCase().includes(query)) continue;
      options.push({ label: title, type: 'wikilink', apply: insertTitle });
      if (options.length === MOST_TITLES) break;
    }
    // The range begins at the brackets, which no label contains, so the library's own filter has
    // to be off. That also keeps the given order.
    return options.length > 0 ? { from: typed.from, options, filter: false } : null;
  };
}

const insertTitle: Exclude<Completion['apply'], string | undefined> = (
  view,
  completion,
  from,
  to,
) => {
  // Closing brackets that already follow are kept rather than doubled. The cursor lands behind
  // them either way: `Idea` inserted at 10 puts it at 10 + 4 + 4 = 18.
  const isClosed = view.state.sliceDoc(to, to + 2) === ']]';
  const insert = `[[${completion.label}${isClosed ? '' : ']]'}`;
  view.dispatch({
    changes: { from, to, insert },
    selection: { anchor: from + completion.label.length + 4 },
    scrollIntoView: true,
    annotations: pickedCompletion.of(completion),
    userEvent: 'input.complete',
  });
};
