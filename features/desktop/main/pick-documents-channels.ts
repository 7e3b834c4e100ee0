// Gives a page the files that the user chose, wherever they lie: their bytes, never their places.

import { readFile, stat } from 'node:fs/promises';
import { basename } from 'node:path';
import { recordOf } from '#base/common/records.ts';
import { handleTrusted } from '#base/main/ipc/guard.ts';
import { getMainWindow } from '#base/main/ipc/main-window.ts';
import type { PickedDocuments } from '#contract/channels/app.ts';
import { MAX_PDF_BYTES } from '#features/extraction/main/pdf/limits.ts';
import type { Shell } from '#shell/types.ts';

/** All files of one choice together: they are held in memory on both sides. */
const MOST_BYTES = 512 * 1024 * 1024;
const MOST_EXTENSIONS = 16;
const READABLE = ['pdf', 'md', 'txt'];

export function registerPickDocumentsHandlers(shell: Shell): void {
  handleTrusted('app:pickDocuments', async (_event, options) => {
    const { extensions, title, buttonLabel, filterName } = recordOf(options);
    const picker = {
      kind: 'files',
      title: textOr(title, 'Choisis un document'),
      buttonLabel: textOr(buttonLabel, 'Ajouter'),
      filters: [
        { name: textOr(filterName, 'Documents'), extensions: normalizeExtensions(extensions) },
      ],
    } as const;
    return readDocuments(await shell.pickPaths(picker, getMainWindow()));
  });
}

function normalizeExtensions(value: unknown): string[] {
  const named = Array.isArray(value) ? value.filter((name) => typeof name === 'string') : [];
  const extensions = named
    .map((name) => name.replace(/^\./, '').trim().toLowerCase())
    .filter((name) => /^[a-z0-9]{1,12}$/.test(name))
    .slice(0, MOST_EXTENSIONS);
  return extensions.length > 0 ? extensions : READABLE;
}

/** One after the other; what cannot be taken is told by its name. */
async function readDocuments(
  paths: readonly string[],
  mostBytes = MOST_BYTES,
): Promise<PickedDocuments> {
  const files: PickedDocuments['files'] = [];
  const skipped: PickedDocuments['skipped'] = [];
  let room = mostBytes;
  for (const path of paths) {
    const name = basename(path);
    try {
      const { size } = await stat(path);
      if (size > MAX_PDF_BYTES) {
        skipped.push({ name, reason: 'too-big' });
        continue;
      }
      if (size > room) throw new Error('Too much was chosen at once');
      const data = await readFile(path);
      room -= data.length;
      files.push({ name, data });
    } catch (error) {
      console.warn('[pick-documents] lecture impossible', path, error);
      skipped.push({ name, reason: 'unreadable' });
    }
  }
  return { files, skipped, maxMb: Math.round(MAX_PDF_BYTES / 1024 / 1024) };
}

function textOr(value: unknown, otherwise: string): string {
  return typeof value === 'string' && value.trim() !== '' ? value : otherwise;
}
