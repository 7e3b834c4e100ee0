// Which places of a vault no change may ever name.

/** The application's own folder: the one hidden name that may stand in a path, and only first. */
export const APP_INFRA_SEGMENT = '.orvane';

/** Windows' short form of a longer name, which would pass for another file. */
const SHORT_NAME = /^[^.~]{1,8}~\d+(?:\.[^.]{0,3})?$/;

/** What common disks take for one name. Linux counts bytes, the others the units of UTF-16. */
const LONGEST_NAME = 255;

export function hasImpossibleName(rel: string, platform = process.platform): boolean {
  const length = (name: string) => (platform === 'linux' ? Buffer.byteLength(name) : name.length);
  return rel.split(/[/\\]+/).some((name) => length(name) > LONGEST_NAME);
}

/** True for hidden files and folders, whichever tool they belong to. */
export function isProtectedVaultPath(rel: unknown, platform = process.platform): boolean {
  if (typeof rel !== 'string') return true;
  const segments = rel.split(/[/\\]+/).filter((segment) => segment !== '' && segment !== '.');
  return segments.some(
    (segment, index) =>
      (segment.startsWith('.') && !(index === 0 && segment === APP_INFRA_SEGMENT)) ||
      (platform === 'win32' && SHORT_NAME.test(segment)),
  );
}
