// A note as a model writes it: small ones fence the whole of it, though they are told not to.

export function unfencedNote(written: string): string {
  const [, body] = /^```(?:markdown|md)[ \t]*\n(.*)\n```$/is.exec(written.trim()) ?? [];
  if (body === undefined) return written;
  const [, info] = /^```(.*)$/m.exec(body) ?? [];
  return info?.trim() === '' ? written : body; // the fence ends there, and the note goes on
}
