// How a folder's path is shown to people.

const UNIVERSES_IN_HOME = '/Documents/ORVANE';

/** The last name in `path`, whichever slashes it uses. */
export function pathBaseName(path: string): string {
  return path.split(/[/\\]/).findLast((name) => name !== '') ?? path;
}

/** "~" in place of the home folder, which only the usual place of the universes tells a page. */
export function shortenHomePath(path: string, universesDir: string): string {
  const home = universesDir.endsWith(UNIVERSES_IN_HOME)
    ? universesDir.slice(0, -UNIVERSES_IN_HOME.length)
    : '';
  const isInHome = home !== '' && (path === home || path.startsWith(`${home}/`));
  return isInHome ? `~${path.slice(home.length)}` : path;
}

/** At most `length` characters: what is too much goes from the middle. */
export function ellipsizeMiddle(text: string, length = 52): string {
  if (text.length <= length) return text;
  const end = Math.floor((length - 1) / 2);
  return `${text.slice(0, length - 1 - end)}…${text.slice(text.length - end)}`;
}
