// What draws pictures is loaded with the first drawing that shows, or when the window has nothing to do.

import type * as Painting from './paint.ts';

let loaded: typeof Painting | undefined;

export async function loadPainting(): Promise<typeof Painting> {
  loaded ??= await import('./paint.ts');
  return loaded;
}

/** What is read, once it can be painted too. */
export async function withPainting<Read>(reading: Promise<Read>): Promise<Read> {
  const [read] = await Promise.all([reading, loadPainting()]);
  return read;
}

/** For whoever has waited for it before. */
export function painting(): typeof Painting {
  if (!loaded) throw new Error('nothing was drawn yet');
  return loaded;
}
