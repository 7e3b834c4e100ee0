// What Orvane says by itself in the notes that it makes: the same in many of them, and nobody's secret.

import { MOC_TEXTS } from './moc-texts.ts';
import { SOURCE_LABELS } from './notion.ts';

const MAPS = Object.values(MOC_TEXTS);

/** Sentences without anything of a note in them. */
export const FIXED_SENTENCES: readonly string[] = MAPS.flatMap(
  ({ book, missing, placeholderRow, footer }) => [book(''), missing, placeholderRow, footer],
);

const LABELLED = [
  ...MAPS.flatMap(({ navigation, book, article }) => [navigation(2, ''), book(''), article('')]),
  ...Object.values(SOURCE_LABELS).map((label) => `**${label}** `),
].map((line) => line.split('**', 2).join('**'));
const STARTS = [...LABELLED, '> [!quote] ', 'cluster: ', 'domain: '];

/** Lines that name the source of a note, or count what a map holds: other notes have the same. */
export function labelledLines(note: string): string[] {
  return note.split(/\r?\n/).filter((line) => STARTS.some((start) => line.startsWith(start)));
}

/** Says in which folder the notes of a map lie, be it by quoting the state of an analysis. */
export function isFolderLine(line: string): boolean {
  return (
    /^- \[\[_ingest-[0-9a-f]{16}\]\]/.test(line) ||
    MAPS.some(({ folder }) => line.startsWith(folder('').slice(0, -1)))
  );
}
