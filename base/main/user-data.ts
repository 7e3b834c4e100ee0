// The folder that holds this person's settings, caches and logs.

import { join } from 'node:path';

let folder: string | undefined;

/** Called once, before anything else of the application runs; tests give a folder of their own. */
export function setUserDataFolder(path: string): void {
  folder = path;
}

/** Path of something in the folder, or of the folder itself. */
export function userDataPath(...names: string[]): string {
  if (folder === undefined) throw new Error('The user data folder is not known yet');
  return join(folder, ...names);
}
