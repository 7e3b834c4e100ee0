// What a page may have the system open or show. Opening runs a launcher, and pages write files.

import { extname, isAbsolute, join } from 'node:path';

export const OPEN_PATH_REFUSED = 'Orvane n’ouvre que les documents et les médias du vault.';

const OPENABLE = new Set([
  ...['.md', '.txt', '.pdf'],
  ...['.png', '.jpg', '.jpeg', '.gif', '.webp', '.avif', '.bmp'],
  ...['.mp3', '.m4a', '.aac', '.wav', '.flac', '.ogg', '.opus'],
  ...['.mp4', '.m4v', '.mov', '.webm', '.ogv'],
]);

export function isOpenableByExtension(path: string): boolean {
  return OPENABLE.has(extname(path).toLowerCase());
}

/** The absolute path that a page means; `~` is the home folder. Throws for any other path. */
export function normalizeRevealPath(path: unknown, home: string): string {
  if (typeof path !== 'string' || path === '') throw new Error('path required');
  if (path === '~') return home;
  if (path.startsWith('~/')) return join(home, path.slice(2));
  if (isAbsolute(path)) return path;
  throw new Error(
    `reveal: chemin non absolu (${path}) — utiliser vault:reveal pour un chemin du vault`,
  );
}
