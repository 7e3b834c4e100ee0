// Seeing what a vault holds: at the first start, at the next ones, and while the application runs.

import { fork } from 'node:child_process';
import { join } from 'node:path';
import { type BenchVault, type Figure, type Measured, median } from '../figure.ts';
import type { VaultReport } from '../vault-process.ts';

const ROUNDS = 3;

export const figures: Figure[] = [
  {
    name: 'Vault: first full scan',
    target: 'at most 2 × reading the files one by one',
    async measure(vault) {
      const starts = await repeat((round) => startOn(vault, `data-${round}`));
      return ratioWithin(starts, 2);
    },
  },
  {
    name: 'Vault: next start',
    target: 'at most 0.25 × reading them',
    async measure(vault) {
      await startOn(vault, 'data');
      return ratioWithin(await repeat(() => startOn(vault, 'data')), 0.25);
    },
  },
  {
    name: 'Vault: watching for changes',
    target: 'under 5 % of one processor',
    async measure(vault) {
      const { watcherLoad = 1 } = await startOn(vault, 'data', true);
      return { value: `${(100 * watcherLoad).toFixed(1)} %`, isMet: watcherLoad < 0.05 };
    },
  },
  {
    name: 'Vault: longest task of the main process',
    target: 'at most 20 ms',
    async measure(vault) {
      const reports = await repeat((round) => startOn(vault, `data-${round}`, true));
      // Other programs lengthen a task now and then; none shortens it.
      const tasks = Object.keys(reports[0]!.longestTask).map((name) => ({
        name,
        time: Math.min(...reports.map(({ longestTask }) => longestTask[name]!)),
      }));
      const { name, time } = tasks.reduce((a, b) => (a.time > b.time ? a : b));
      return { value: `${time.toFixed(0)} ms (${name})`, isMet: time <= 20 };
    },
  },
];

function ratioWithin(reports: readonly VaultReport[], most: number): Measured {
  const ratio = median(reports.map(({ look, plainReading }) => look / plainReading));
  const time = median(reports.map(({ look }) => look));
  return { value: `${ratio.toFixed(2)} × (${time.toFixed(0)} ms)`, isMet: ratio <= most };
}

async function repeat<Result>(
  work: (round: number) => Promise<Result>,
  rounds = ROUNDS,
): Promise<Result[]> {
  const results: Result[] = [];
  for (let round = 0; round < rounds; round++) results.push(await work(round));
  return results;
}

/** A process of its own on the vault; `data` names the folder that it keeps between starts. */
function startOn({ root, scratch }: BenchVault, data: string, watches = false) {
  const args = [root, join(scratch, data), ...(watches ? ['watch'] : [])];
  const child = fork(join(import.meta.dirname, '../vault-process.ts'), args);
  return new Promise<VaultReport>((resolve, reject) => {
    let report: VaultReport | undefined;
    child.once('message', (message) => {
      report = message as VaultReport;
    });
    child.once('error', reject);
    child.once('exit', () =>
      report ? resolve(report) : reject(new Error('The vault process died')),
    );
  });
}
