// What a complete answer has to treat.

import { cutText } from '#base/common/prose/cuts.ts';
import { basenameTitle } from '#vault/common/header/title.ts';
import { labelFromText } from '../request/labels.ts';
import { MASK_SIGN } from '../request/lexicon.ts';
import { topFolders } from '../request/note-words.ts';
import type { ScopeItem } from '../request/scope-item.ts';
import type { TurnSignals } from '../request/signals.ts';
import { scopeTerms } from '../request/terms.ts';
import type { TitleMatcher } from '../request/titles.ts';
import { type Aspect, extractAspects } from './aspects.ts';

export type AnswerIntent =
  'compare' | 'summarise' | 'definition' | 'synthesis' | 'report' | 'general' | 'lookup' | 'create';

type Draft = Aspect & { path?: string };

const MOST_ITEMS = 8;
const MOST_LABEL_CHARS = 70;

export function buildAnswerScope(
  intent: AnswerIntent,
  signals: TurnSignals,
  request: string,
  titles: TitleMatcher | null,
): ScopeItem[] {
  const { operands, designated, perimeters } = signals;
  const folderTerms = new Set(topFolders(titles).flatMap(([name]) => scopeTerms(name)));
  const named = designated
    .filter(({ kind }) => ['mention', 'link', 'quoted'].includes(kind))
    .slice(0, MOST_ITEMS)
    .flatMap((note) => draftOf('note', note, request));
  const compared = operands.flatMap((operand) => draftOf('operand', operand, request));
  const finish = (drafts: readonly Draft[]) => finalizeScope(drafts, folderTerms);
  switch (intent) {
    case 'compare':
      return finish(compared);
    case 'summarise': {
      const found = designated
        .filter(({ path, kind }) => path !== null && kind !== 'source')
        .slice(0, 2);
      return found.length < 2
        ? []
        : finish(found.flatMap((note) => draftOf('note', note, request)));
    }
    case 'synthesis': {
      if (operands.length >= 2) return finish(compared);
      const aspects = extractAspects(request, perimeters);
      if (aspects.length >= 2) return finish(aspects);
      return named.length >= 2 ? finish(named) : [];
    }
    case 'report':
      return finish([...extractAspects(request, perimeters), ...named]);
    case 'general':
      return finish(
        extractAspects(request, perimeters).filter(({ kind }) => kind === 'subquestion'),
      );
    default:
      return [];
  }
}

function draftOf(
  kind: 'note' | 'operand',
  { text, path }: { text: string; path: string | null },
  request: string,
): Draft[] {
  if (path !== null) return [{ kind, path, label: cutText(basenameTitle(path), MOST_LABEL_CHARS) }];
  const label = text.includes(MASK_SIGN) ? null : labelFromText(text, request);
  return label === null ? [] : [{ kind, label }];
}

/** Each subject once. `folderTerms` say where to look, not what for. */
function finalizeScope(drafts: readonly Draft[], folderTerms: ReadonlySet<string>): ScopeItem[] {
  const scope: ScopeItem[] = [];
  for (const draft of drafts) {
    const all = scopeTerms(draft.label);
    const own = all.filter((term) => !folderTerms.has(term));
    const terms = draft.kind === 'subquestion' && own.length > 0 ? own : all;
    const isKnown = scope.some(({ path, terms: [head] }) =>
      draft.path === undefined ? head === terms[0] : path === draft.path,
    );
    if (isKnown || (terms.length === 0 && draft.path === undefined)) continue;
    scope.push({ id: `s${scope.length + 1}`, ...draft, terms });
    if (scope.length === MOST_ITEMS) break;
  }
  return scope;
}
