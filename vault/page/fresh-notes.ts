// Notes that were just made and hold nothing yet: whoever leaves one empty wants no trace of it.

import { frontmatterSpan, frontmatterYaml, PROVENANCE_KEYS } from '../common/header/frontmatter.ts';
import { isSameOrUnder } from '../common/paths/entries.ts';

interface FreshNote {
  /** Root of the vault in which it was made. */
  vaultId: string | null;
  titleFocusPending: boolean;
}

const notes = new Map<string, FreshNote>();

export function markFreshNote(path: string, vaultId: string | null): void {
  notes.set(path, { vaultId, titleFocusPending: true });
}

export function isFreshNote(path: string): boolean {
  return notes.has(path);
}

export function isFreshNoteOfVault(path: string, vaultId: string | null): boolean {
  return notes.get(path)?.vaultId === vaultId;
}

export function forgetFreshNote(path: string): void {
  notes.delete(path);
}

/** The note itself, or every note of a folder. */
export function forgetFreshNotesUnder(path: string): void {
  for (const note of [...notes.keys()]) if (isSameOrUnder(note, path)) notes.delete(note);
}

/** True once for each new note: whoever opens it then begins with the title. */
export function consumeTitleFocus(path: string): boolean {
  const note = notes.get(path);
  const isPending = note?.titleFocusPending === true;
  if (note) note.titleFocusPending = false;
  return isPending;
}

const STAMP = new RegExp(`^(?:${PROVENANCE_KEYS.join('|')}):`);

/** Nothing was written but the stamp that each save adds to the header. */
export function isEmptyNoteContent(text: unknown): boolean {
  if (typeof text !== 'string') return false;
  const { kind, end } = frontmatterSpan(text);
  if (kind !== 'ok') return text.trim() === '';
  const lines = (frontmatterYaml(text) ?? '').split(/\r?\n/);
  return (
    text.slice(end).trim() === '' && lines.every((line) => line.trim() === '' || STAMP.test(line))
  );
}
