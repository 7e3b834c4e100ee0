// Finding notes by what they say.

import { fork } from 'node:child_process';
import { join } from 'node:path';
import type { BenchVault, Figure, Measured } from '../figure.ts';
import { makeVault } from '../make-vault.ts';
import type { SearchReport } from '../search-process.ts';

let reporting: Promise<SearchReport> | undefined;

export const figures: Figure[] = [
  {
    name: 'Search: notes that hold the words',
    target: '95 of 100 within 50 ms',
    measure: async (vault) => timesWithin((await report(vault)).times['vault:queryContext']),
  },
  {
    name: 'Search: passages that answer',
    target: '95 of 100 within 50 ms',
    measure: async (vault) => timesWithin((await report(vault)).times['vault:hybridSearch']),
  },
  {
    name: 'Search: main process held by the first build',
    target: 'at most 20 ms',
    async measure(vault) {
      const { longestTurn } = await report(vault);
      return { value: `${longestTurn.toFixed(0)} ms`, isMet: longestTurn <= 20 };
    },
  },
  {
    name: 'Search: memory',
    target: 'under 300 MB',
    async measure(vault) {
      const { memory } = await report(vault);
      return { value: `${memory.toFixed(0)} MB`, isMet: memory < 300 };
    },
  },
];

function timesWithin(times: readonly number[]): Measured {
  const slow = times.toSorted((a, b) => a - b)[Math.floor(0.95 * times.length)]!;
  return { value: `${slow.toFixed(0)} ms`, isMet: slow <= 50 };
}

/** One run serves all figures. It changes notes, so it has a vault of its own. */
function report({ scratch }: BenchVault): Promise<SearchReport> {
  reporting ??= new Promise((resolve, reject) => {
    const root = join(scratch, 'vault');
    makeVault(root);
    const child = fork(join(import.meta.dirname, '../search-process.ts'), [
      root,
      join(scratch, 'data'),
    ]);
    child.once('message', (message) => resolve(message as SearchReport));
    child.once('error', reject);
    child.once('exit', () => reject(new Error('The search process died')));
  });
  return reporting;
}
