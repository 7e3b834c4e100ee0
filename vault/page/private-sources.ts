// Notes that stay private because a model made them of private ones: told before they are written, and
// let go by the user.

import { getOrvane } from '#base/page/orvane-bridge.ts';
import { privateSourceAmong, releasedFromPrivate } from '../common/registry/kept-private.ts';
import { buildWriteContext } from '../common/registry/write-context.ts';

/** What the first private one of these notes is called: a new note made of them stays as private. */
export async function findPrivateSource(paths: readonly string[]): Promise<string | undefined> {
  const vault = getOrvane()?.vault;
  const notes = paths.map(async (path) => ({
    path,
    text: (await vault?.readSafe?.(path)) ?? null,
  }));
  return privateSourceAmong(await Promise.all(notes));
}

/** The user's word that a note may be published although it was made of a private one. */
export async function allowPublishing(path: string): Promise<void> {
  const vault = getOrvane()?.vault;
  const text = await vault?.readNote?.(path);
  if (text === undefined) return;
  const released = releasedFromPrivate(text);
  const context = buildWriteContext('user', 'kept-private', [path]);
  if (released !== text) {
    await vault?.writeNote?.(path, released, context, { expectedContent: text });
  }
}
