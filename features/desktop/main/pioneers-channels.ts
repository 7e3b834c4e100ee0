// Keeps the assistant's numbers on this machine, for those who asked for it, and writes them out.

import { readFile } from 'node:fs/promises';
import { atomicWriteText } from '#base/main/atomic-write.ts';
import { isMissingPath } from '#base/main/ipc/errors.ts';
import { handleTyped } from '#base/main/ipc/handle-typed.ts';
import { getMainWindow } from '#base/main/ipc/main-window.ts';
import { createQueue } from '#base/main/queue.ts';
import { settingsStore } from '#base/main/settings/settings.ts';
import { userDataPath } from '#base/main/user-data.ts';
import type { PioneersExport } from '#contract/channels/desktop.ts';
import type { Shell } from '#shell/types.ts';
import {
  addSample,
  buildExport,
  emptyFile,
  type MetricsFile,
  PIONEERS_FILE,
  parseFile,
  sanitizeSample,
} from './pioneers-metrics.ts';

export function registerPioneersHandlers(shell: Shell): void {
  handleTyped('pioneers:record', async (_event, sample) => ({
    recorded: await recordPioneersSample(sample),
  }));
  handleTyped('pioneers:export', () => exportPioneersMetrics(shell));
}

const inTurn = createQueue();

async function recordPioneersSample(raw: unknown): Promise<boolean> {
  const sample = sanitizeSample(raw);
  if (!sample || !(await isAskedFor())) return false;
  const written = inTurn(async () => {
    const file = addSample(await readMetrics(), sample, new Date());
    await atomicWriteText(userDataPath(PIONEERS_FILE), JSON.stringify(file));
  });
  return written.then(
    () => true,
    () => false,
  );
}

/** Read anew each time, and never taken for granted. */
async function isAskedFor(): Promise<boolean> {
  try {
    return (await settingsStore().loadReadable()).privacy.pioneersMetricsEnabled === true;
  } catch {
    return false;
  }
}

async function exportPioneersMetrics(shell: Shell): Promise<PioneersExport> {
  try {
    const file = await readMetrics();
    if (Object.keys(file.weeks).length === 0) return { ok: false, reason: 'empty' };
    const picker = {
      kind: 'save',
      title: 'Orvane',
      fileName: 'orvane-pioneers-metrics.json',
      filters: [{ name: 'JSON', extensions: ['json'] }],
    } as const;
    const [path] = await shell.pickPaths(picker, getMainWindow());
    if (path === undefined) return { ok: false, reason: 'canceled' };
    await atomicWriteText(path, `${JSON.stringify(buildExport(file, new Date()), null, 2)}\n`);
    return { ok: true };
  } catch {
    return { ok: false, reason: 'write_failed' };
  }
}

/** Throws when the file is there but cannot be read: half a year of numbers would be replaced. */
async function readMetrics(): Promise<MetricsFile> {
  try {
    return parseFile(await readFile(userDataPath(PIONEERS_FILE), 'utf8'));
  } catch (error) {
    if (isMissingPath(error)) return emptyFile();
    throw error;
  }
}
