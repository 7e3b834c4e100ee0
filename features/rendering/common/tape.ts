// What a render takes out of a text, so that no later rule touches it, and puts back at the end.

/** Characters that Unicode keeps for inner use: a note that holds them loses them. */
const OPEN = '\uFDD0';
const CLOSE = '\uFDD1';
const MARK = new RegExp(`${OPEN}(\\d+)${CLOSE}`);

/** Ends an address: nothing that was taken out belongs to one. */
export const MARK_START = OPEN;

export interface Kept {
  /** As the author wrote it. */
  source: string;
  html: string;
  /** `tag`: opens or closes an element around text. `block`: stands apart from text. */
  kind: 'whole' | 'tag' | 'block';
}

export type RenderTape = ReturnType<typeof newRenderTape>;

export function newRenderTape() {
  const entries: Kept[] = [];

  function find(mark: string): Kept | undefined {
    const index = MARK.exec(mark)?.[1];
    return index === undefined ? undefined : entries[Number(index)];
  }

  return {
    /** The mark that stands for it from now on. */
    keep(source: string, html: string, kind: Kept['kind'] = 'whole'): string {
      entries.push({ source, html, kind });
      return `${OPEN}${entries.length - 1}${CLOSE}`;
    },

    replaceKept(text: string, replace: (kept: Kept, mark: string) => string): string {
      if (!text.includes(OPEN)) return text;
      return text.replace(ALL_MARKS, (mark) => replace(find(mark)!, mark));
    },

    /** The text as the author wrote it: what attributes hold. */
    sourceOf(text: string): string {
      return this.replaceKept(text, ({ source }) => source);
    },

    /** The block that a line stands for, if it holds nothing else. */
    blockOn(line: string): Kept | undefined {
      if (!line.includes(OPEN)) return undefined;
      const mark = line.trim();
      const kept = mark.indexOf(CLOSE) === mark.length - 1 ? find(mark) : undefined;
      return kept?.kind === 'block' && mark.startsWith(OPEN) ? kept : undefined;
    },

    holdsBlock(text: string): boolean {
      if (!text.includes(OPEN)) return false;
      return (text.match(ALL_MARKS) ?? []).some((mark) => find(mark)!.kind === 'block');
    },

    /** Puts the tags in, each closed in the order in which it was opened. */
    placeTags(html: string): string {
      const open: { name: string; tag: string }[] = [];
      const placed = html.replace(TAGS_AND_MARKS, (found) => {
        const kept = found.startsWith(OPEN) ? find(found)! : undefined;
        if (kept && kept.kind !== 'tag') return found;
        const tag = kept?.html ?? found;
        const name = /\w+/.exec(tag)![0];
        if (!tag.startsWith('</')) {
          open.push({ name, tag });
          return tag;
        }
        const at = open.findLastIndex((element) => element.name === name);
        if (at === -1) return '';
        const inner = open.splice(at).slice(1);
        open.push(...inner);
        return closing(inner) + tag + inner.map((element) => element.tag).join('');
      });
      return placed + closing(open);
    },

    /** Puts everything back. A line feed in the text around is a line break to be shown. */
    restore(html: string): string {
      const pieces = html.split(MARK);
      for (let index = 1; index < pieces.length; index += 2) {
        const kept = entries[Number(pieces[index])]!;
        pieces[index] = kept.html;
        if (kept.kind === 'block') {
          pieces[index - 1] = pieces[index - 1]!.trimEnd();
          pieces[index + 1] = pieces[index + 1]!.trimStart();
        }
      }
      return pieces
        .map((piece, index) => (index % 2 ? piece : piece.replaceAll('\n', '<br>')))
        .join('');
    },

    /** Lines that the marks of a text hide. */
    hiddenLines(text: string): number {
      return this.sourceOf(text).split('\n').length - text.split('\n').length;
    },
  };
}

const ALL_MARKS = new RegExp(MARK, 'g');
const TAGS_AND_MARKS = new RegExp(`</?(?:strong|em|s)>|${MARK.source}`, 'g');

/** A text in which every mark will be one of ours. */
export function withoutMarks(text: string): string {
  return text.replace(/[\uFDD0\uFDD1]/g, '\uFFFD');
}

function closing(elements: readonly { name: string }[]): string {
  return elements
    .map(({ name }) => `</${name}>`)
    .reverse()
    .join('');
}
