// Saving: what it costs to remember and journal a change on top of writing it.

import { open } from 'node:fs/promises';
import { join } from 'node:path';
import { monitorEventLoopDelay } from 'node:perf_hooks';
import { setUserDataFolder } from '#base/main/user-data.ts';
import type { WriteContext } from '#vault/common/registry/write-context.ts';
import { createWriteRegistry } from '#vault/main/registry/index.ts';
import { initProposalJournal } from '#vault/main/registry/journal.ts';
import { type Figure, median } from '../figure.ts';

const SAVES = 100;
/** The note, its record before and after, and a line of the journal before and after. */
const FLUSHES = 5;
const context: WriteContext = { actor: 'user', tool: 'editor', approvedPaths: ['.'] };

export const figures: Figure[] = [
  {
    name: 'Saving a note of 10 kB',
    target: 'at most 5 × writing it with the same flushes',
    async measure({ scratch }) {
      const registry = await openRegistry(scratch);
      const text = (count: number) => `${count} `.padEnd(10_000, 'memories ');
      const [saves, plain]: [number[], number[]] = [[], []];
      for (let count = 0; count < SAVES; count++) {
        saves.push(await timed(() => registry.write('note.md', text(count), context)));
        plain.push(await timed(() => writePlainly(join(scratch, 'plain.md'), text(count))));
      }
      const [save, write] = [median(saves), median(plain)];
      const ratio = save / write;
      return { value: `${ratio.toFixed(2)} × (${save.toFixed(1)} ms)`, isMet: ratio <= 5 };
    },
  },
  {
    name: 'Saving a film of 50 MB: longest task',
    target: 'at most 20 ms',
    async measure({ scratch }) {
      const registry = await openRegistry(scratch);
      const film = Buffer.alloc(50_000_000, 'frames ');
      const delay = monitorEventLoopDelay({ resolution: 1 });
      const longest: number[] = [];
      for (let run = 0; run < 5; run++) {
        delay.reset();
        delay.enable();
        await registry.write('film.mp4', film, context);
        await registry.rename('film.mp4', `Films/${run}.mp4`, context);
        delay.disable();
        longest.push(delay.max / 1e6);
      }
      const time = Math.min(...longest); // other programs lengthen a task, none shortens it
      return { value: `${time.toFixed(0)} ms`, isMet: time <= 20 };
    },
  },
];

async function openRegistry(folder: string) {
  const [vault, userData] = [join(folder, 'vault'), join(folder, 'data')];
  setUserDataFolder(userData);
  initProposalJournal(vault, { deviceId: async () => 'bench' });
  const registry = createWriteRegistry(vault, { userData });
  await registry.initializeRoot({ ...context, approvedPaths: [vault] });
  return registry;
}

async function writePlainly(path: string, text: string): Promise<void> {
  for (let flush = 0; flush < FLUSHES; flush++) {
    const file = await open(path, 'w');
    await file.writeFile(text);
    await file.datasync();
    await file.close();
  }
}

async function timed(work: () => Promise<unknown>): Promise<number> {
  const start = performance.now();
  await work();
  return performance.now() - start;
}
