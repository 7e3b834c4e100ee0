// Notes that were just made and hold nothing of their user yet: whoever leaves one so wants no trace of it.

import { frontmatterSpan, frontmatterYaml, PROVENANCE_KEYS } from '../common/header/frontmatter.ts';
import { isSameOrUnder } from '../common/paths/entries.ts';

interface FreshNote {
  /** Root of the vault in which it was made. */
  vaultId: string | null;
  titleFocusPending: boolean;
  /** What it began with. */
  text: string;
}

const notes = new Map<string, FreshNote>();

export function markFreshNote(path: string, vaultId: string | null, text = ''): void {
  notes.set(path, { vaultId, titleFocusPending: true, text: writtenIn(text) });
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

/** Nothing was written but what a new note began with, and the stamp that each save adds to the header. */
export function isEmptyNoteContent(text: unknown): boolean {
  if (typeof text !== 'string') return false;
  const written = writtenIn(text);
  return written === '' || [...notes.values()].some((note) => note.text === written);
}

function writtenIn(text: string): string {
  const { kind, end } = frontmatterSpan(text);
  if (kind !== 'ok') return text.trim();
  const lines = (frontmatterYaml(text) ?? '').split(/\r?\n/);
  const own = lines.filter((line) => line.trim() !== '' && !STAMP.test(line));
  return [...own, text.slice(end).trim()].join('\n').trim();
}
