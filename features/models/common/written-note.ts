// A note as a model writes it: small ones fence the whole of it or say a sentence before it, though they
// are told not to.

import { frontmatterStartIn } from '#vault/common/header/frontmatter.ts';
import { normalizePropertyKeys } from '#vault/common/header/properties.ts';

/** A note that is to be made, with its properties under their own names. */
export function newNote(written: string): string {
  return normalizePropertyKeys(writtenNote(written));
}

export function writtenNote(written: string): string {
  const note = unfencedNote(written);
  const start = frontmatterStartIn(note);
  const said = note.slice(0, Math.max(0, start)).trim();
  return /^[^#\n].*[:.!]$/.test(said) ? note.slice(start) : note;
}

export function unfencedNote(written: string): string {
  const [, body] = /^```(?:markdown|md)[ \t]*\n(.*)\n```$/is.exec(written.trim()) ?? [];
  if (body === undefined) return written;
  const [, info] = /^```(.*)$/m.exec(body) ?? [];
  return info?.trim() === '' ? written : body; // the fence ends there, and the note goes on
}
