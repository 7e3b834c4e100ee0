import { cutText } from '#base/common/prose/cuts.ts';
import { baseName } from '#vault/common/paths/entries.ts';

const MOST = 80;

/** What the file of a note with this title is called: without markup, and so that a link can name it. */
export function ingestNoteFileName(title: string): string {
  const name = title
    .trim()
    .replace(/^#+\s*/, '')
    .replace(/^\d+[.)]\s+/, '')
    .replace(/^[-*]\s+/, '')
    .trim()
    .replace(/^["'`*[(]+/, '')
    .replace(/[`"'*\])]+$/, '')
    .replace(/[\\/:*?"<>|#^[\]\x00-\x1f]/g, ' ')
    .replace(/\s+/g, ' ')
    .trim();
  return (
    cutText(name, MOST)
      .trim()
      .replace(/^\.+\s*/, '') || 'Note'
  );
}

/** Of a note with the user's own words, whose title may be a sentence. */
export function ownNoteName(title: string): string {
  const name = ingestNoteFileName(title).replace(/[.\s]+$/, '');
  return /[\p{L}\p{N}\p{S}]/u.test(name) ? `${name}.md` : 'Note.md'; // a line such as "---" is no name
}

/** The index of a source, which Orvane writes: it names each note, so that every search for one finds it. */
export function isIngestIndexPath(path: string): boolean {
  return /^Index — [a-z0-9]+(?: \(\d+\))?\.md$/i.test(baseName(path));
}
