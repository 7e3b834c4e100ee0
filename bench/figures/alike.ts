// Which notes are alike: what it takes to know of all, and then of one that changed.

import { readFile } from 'node:fs/promises';
import { Session } from 'node:inspector/promises';
import { join } from 'node:path';
import { createNearIndex } from '#features/review/common/similarity/near-index.ts';
import {
  type SimilarityRecord,
  similarityRecordOf,
} from '#features/review/common/similarity/record.ts';
import { type BenchVault, type Figure, median } from '../figure.ts';

const CHANGES = 50;

export const figures: Figure[] = [
  {
    name: 'Notes that are alike: all compared',
    target: 'at most 60 s of work',
    async measure(vault) {
      const { build } = await compareNotes(vault);
      return { value: `${(build / 1000).toFixed(1)} s`, isMet: build <= 60_000 };
    },
  },
  {
    name: 'Notes that are alike: one has changed',
    target: 'at most 100 ms of work',
    async measure(vault) {
      const { change } = await compareNotes(vault);
      return { value: `${change.toFixed(0)} ms`, isMet: change <= 100 };
    },
  },
  {
    name: 'Notes that are alike: memory',
    target: 'under 100 MB',
    async measure(vault) {
      const { memory } = await compareNotes(vault);
      return { value: `${memory.toFixed(0)} MB`, isMet: memory < 100 };
    },
  },
];

interface Comparison {
  /** Milliseconds that this process computes: others on the machine lengthen none of them. */
  build: number;
  change: number;
  /** Megabytes that stay taken. */
  memory: number;
}

let comparing: Promise<Comparison> | undefined;

function compareNotes(vault: BenchVault) {
  comparing ??= measure(vault);
  return comparing;
}

async function measure({ root, notes }: BenchVault): Promise<Comparison> {
  const texts = new Map<string, string>();
  for (const path of notes) texts.set(path, await readFile(join(root, path), 'utf8'));
  const before = await heldMemory();
  const index = createNearIndex();
  const build = computed(() => {
    const records = new Map<string, SimilarityRecord>();
    for (const [path, text] of texts) {
      const record = similarityRecordOf(path, text);
      if (typeof record === 'object') records.set(path, record);
    }
    for (const _ of index.build(records));
  });
  const memory = (await heldMemory()) - before;
  const changes = index
    .paths()
    .slice(0, CHANGES)
    .map((path) =>
      computed(() => {
        const text = `${texts.get(path)}\nOne more line on the sea.\n`;
        index.put(path, similarityRecordOf(path, text) as SimilarityRecord);
        index.neighbours(path);
      }),
    );
  return { build, change: median(changes), memory };
}

/** Of objects that are still used, in megabytes. */
async function heldMemory(): Promise<number> {
  const session = new Session();
  session.connect();
  await session.post('HeapProfiler.collectGarbage');
  session.disconnect();
  const { heapUsed, external } = process.memoryUsage();
  return (heapUsed + external) / 1e6;
}

function computed(work: () => void): number {
  const before = process.threadCpuUsage();
  work();
  const { user, system } = process.threadCpuUsage(before);
  return (user + system) / 1000;
}
