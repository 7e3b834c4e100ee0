// Paths inside the vault: relative to its root, with `/` between folders on every system.

/** The path of entry `name` in folder `folder`; the root is the empty text or `.`. */
export function relJoin(folder: string, name: string): string {
  const parent = folder === '.' ? '' : folder.replace(/[\\/]+$/, '');
  return parent === '' || parent === '.' ? name : `${parent}/${name}`;
}

/** A path from pieces written in the code; empty pieces fall out. */
export function vaultRel(...pieces: string[]): string {
  const trimmed = pieces.map((piece) => piece.replace(/^[\\/]+|[\\/]+$/g, ''));
  return trimmed.filter((piece) => piece !== '').join('/');
}

/** A relative path from outside, such as an old cache from Windows, in the form used here. */
export function toVaultRel(path: string): string {
  return path.replaceAll('\\', '/').replace(/\/{2,}/g, '/');
}

/** The path and every folder above it, the outermost first. */
export function pathAndFolders(path: string): string[] {
  const names = path.split('/');
  return names.map((_, at) => names.slice(0, at + 1).join('/'));
}
