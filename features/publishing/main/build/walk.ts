// Reads a vault for publishing: every note, and where its pictures lie. Nothing is ever written there.

import { closeSync, lstatSync, openSync, readFileSync, readSync } from 'node:fs';
import { join } from 'node:path';
import { isMissingPath } from '#base/main/ipc/errors.ts';
import { isMd } from '#vault/common/paths/entries.ts';
import { walkFolder } from '#vault/main/catalogue/walk.ts';
import { MAX_IMAGE_BYTES } from '../core/images.ts';
import { isPicture } from '../core/links.ts';
import { derivedPath } from '../core/paths.ts';
import { isOwnCopy } from '../scan/own-copies.ts';
import type { VaultNote } from '../scan/types.ts';

const ATTEMPTS = 3;
const MAX_NOTES = 20_000;
const MAX_NOTE_BYTES = 2_000_000;
const SKIPPED_FOLDERS = ['.git', 'node_modules'];

export interface PublishVault {
  notes: VaultNote[];
  /** Where each picture lies on the disk, by its path in the vault, composed and in lower case. */
  images: Map<string, string>;
}

/** A vault in which something is moved meanwhile is read anew: it may have gone where the walk had been. */
export function readPublishVault(root: string): PublishVault {
  for (let attempt = 1; ; attempt++) {
    try {
      return readOnce(root);
    } catch (error) {
      if (attempt === ATTEMPTS || !isMissingPath(error)) throw error;
    }
  }
}

/** A folder that cannot be read ends the walk: what is private in it would go unseen. */
function readOnce(root: string): PublishVault {
  const notes: VaultNote[] = [];
  const images = new Map<string, string>();
  const entries = walkFolder(root, {
    enters: ({ name }) => !SKIPPED_FOLDERS.includes(name),
    onUnlistable: (_path, error) => {
      throw error;
    },
  });
  for (const { path, type } of entries) {
    if (!type.isFile()) continue;
    const file = join(root, path);
    if (isMd(path)) {
      if (notes.length === MAX_NOTES) throw new Error('Trop de notes pour un export sûr');
      const note = { path, source: readNote(file, path) };
      if (!isOwnCopy(note)) notes.push(note);
    } else if (isPicture(path)) {
      if (lstatSync(file).size <= MAX_IMAGE_BYTES)
        images.set(path.normalize('NFC').toLowerCase(), file);
    }
  }
  return { notes, images };
}

function readNote(file: string, path: string): string {
  if (lstatSync(file).size <= MAX_NOTE_BYTES) return readFileSync(file, 'utf8');
  // Of Orvane's own notes only titles and paths are ever sought, and the index of a large vault is long.
  const source = readStart(file);
  if (derivedPath(path) || isOwnCopy({ path, source })) return source;
  throw new Error('Note trop volumineuse pour un export sûr');
}

function readStart(file: string): string {
  const bytes = Buffer.alloc(MAX_NOTE_BYTES);
  const handle = openSync(file, 'r');
  try {
    return bytes.toString('utf8', 0, readSync(handle, bytes, 0, bytes.length, 0));
  } finally {
    closeSync(handle);
  }
}
