// Paths that a page sends to look something up: a key among known notes, never a file that is opened.

const LONGEST = 1024;

/** The path without blanks around it; undefined when it could not be that of a note. */
export function sentNotePath(value: unknown): string | undefined {
  const path = typeof value === 'string' ? value.trim() : '';
  const isOutside = /^(?:[\\/]|[a-z]:[\\/])|(?:^|[\\/])\.\.(?:[\\/]|$)/i.test(path);
  return path === '' || path.length > LONGEST || isOutside ? undefined : path;
}
