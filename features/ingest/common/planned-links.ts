// Links between notes that are written one after the other: those to notes that do not stand yet are
// plain words until they do.

import { frontmatterEnd } from '#vault/common/header/frontmatter.ts';
import { noteBaseName, withoutMd } from '#vault/common/paths/entries.ts';
import type { CheckpointNote } from './checkpoint.ts';
import { plainLabel } from './link-label.ts';

/** Leads each link to a planned note where that note stands now. */
export function rewritePlannedLinks(content: string, notes: readonly CheckpointNote[]): string {
  const byKey = new Map<string, CheckpointNote>();
  for (const note of notes) {
    for (const path of [note.planned.path, note.existing?.path ?? '', note.now ?? '']) {
      if (path === '') continue;
      byKey.set(noteBaseName(path).toLowerCase(), note);
      byKey.set(withoutMd(path).toLowerCase(), note);
    }
  }
  const linked = content.replace(
    /(!?)\[\[([^\]|#]+)(#[^\]|]*)?(?:\|([^\]]*))?\]\]/g,
    (link, embed: string, target: string, anchor = '', alias?: string) => {
      const note = byKey.get(target.toLowerCase());
      if (!note) return link;
      const path = writtenPath(note);
      const label = alias === undefined ? undefined : plainLabel(alias);
      if (path === undefined) return label || plainLabel(note.planned.title);
      return `${embed}[[${withoutMd(path)}${anchor}${label ? `|${label}` : ''}]]`;
    },
  );
  return withoutPlainLinks(linked);
}

/** What a note says once the others stand where they do. */
export function linkedText(content: string, notes: readonly CheckpointNote[]): string {
  return nameLinks(rewritePlannedLinks(content, notes));
}

/** As if no note had been moved since: links in the vault follow by themselves. */
export function asWritten(notes: readonly CheckpointNote[]): CheckpointNote[] {
  return notes.map(({ now: _now, ...note }) => note);
}

/** In the text, a link shows the name of its note and not the folders that lead there. */
export function nameLinks(content: string): string {
  const end = frontmatterEnd(content);
  const body = content
    .slice(end)
    .replace(
      /(?<!!)\[\[([^\]|]+\/([^\]|/]+))\]\]/g,
      (_link, target, name) => `[[${target}|${name}]]`,
    );
  return content.slice(0, end) + body;
}

/** Where a concept can be read; undefined as long as it cannot. */
export function writtenPath({ receipt, existing, now }: CheckpointNote): string | undefined {
  return now ?? receipt?.path ?? (existing?.available ? existing.path : undefined);
}

/** What became plain words in the header's list of links is no link any more. */
function withoutPlainLinks(content: string): string {
  return content.replace(/^links:\n((?: .*\n)+)/m, (_list, items: string) => {
    const kept = items.replace(/^ {2}- "(?!\[\[).*"\n/gm, '');
    return kept === '' ? 'links: []\n' : `links:\n${kept}`;
  });
}
