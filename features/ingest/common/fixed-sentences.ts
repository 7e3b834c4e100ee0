// What Orvane says by itself in the notes that it makes: the same in many of them, and nobody's secret.

import { MOC_TEXTS } from './moc-texts.ts';
import { SOURCE_LABELS } from './notion.ts';

const MAPS = Object.values(MOC_TEXTS);

/** Sentences without anything of a note in them. */
export const FIXED_SENTENCES: readonly string[] = MAPS.flatMap(
  ({ book, missing, emptyRow, placeholderRow, footer }) => [
    book(''),
    missing,
    emptyRow,
    placeholderRow,
    footer,
  ],
);

const LABELLED = [
  ...MAPS.flatMap(({ navigation, book, article }) => [navigation(2, ''), book(''), article('')]),
  ...Object.values(SOURCE_LABELS).map((label) => `**${label}** `),
].map((line) => line.split('**', 2).join('**'));
const STARTS = [...LABELLED, 'cluster: ', 'domain: '];
const QUOTATION = '> [!quote] ';

export interface LabelledLine {
  text: string;
  /** With so many other notes that have the same, Orvane wrote it. */
  others: number;
}

/** Lines that name the source of a note, or count what a map holds. People write such ones, too. */
export function labelledLines(note: string): LabelledLine[] {
  return note.split(/\r?\n/).flatMap((text) => {
    // A quotation is also what people copy from one note into another.
    if (text.startsWith(QUOTATION)) return { text, others: 2 };
    return STARTS.some((start) => text.startsWith(start)) ? { text, others: 1 } : [];
  });
}

/** Says in which folder the notes of a map lie, be it by quoting the state of an analysis. */
export function isFolderLine(line: string): boolean {
  return (
    /^- \[\[_ingest-[0-9a-f]{16}\]\]/.test(line) ||
    MAPS.some(({ folder }) => line.startsWith(folder('').slice(0, -1)))
  );
}
