// A main process with nothing but the vault in it: looks at the vault as a start does, answers what
// pages ask, watches for a while, and reports what that took to `figures/vault.ts`.

import { readFile } from 'node:fs/promises';
import { join } from 'node:path';
import { setTimeout as delay } from 'node:timers/promises';
import { answerInvoke } from '#base/main/ipc/guard.ts';
import { openTestPage, TEST_PAGE } from '#base/main/ipc/test-page.ts';
import { setUserDataFolder } from '#base/main/user-data.ts';
import { closeCatalogues, getCatalogue } from '#vault/main/catalogue/catalogue.ts';
import { registerVaultScanHandlers } from '#vault/main/channels/scans.ts';
import { createIgnoreRule } from '#vault/main/universe/ignore-filters.ts';
import { POLL_MS, startVaultWatcher, stopVaultWatcher, vaultAssets } from '#vault/main/watcher.ts';
import { watchTurns } from './turns.ts';

export interface VaultReport {
  /** Milliseconds for the first look at the vault, and for reading the same files plainly. */
  look: number;
  plainReading: number;
  /** Share of one processor that the watcher takes; only when it was asked for. */
  watcherLoad?: number;
  /** The longest time without an answer to anybody, by what was going on. */
  longestTask: Record<string, number>;
}

const [root = '', data = '', watches] = process.argv.slice(2);
const isPathIgnored = createIgnoreRule([]);
for (const level of ['info', 'warn'] as const) console[level] = () => {};
setUserDataFolder(data);
registerVaultScanHandlers(root, isPathIgnored);
const { window } = openTestPage();
const event = { window, frame: { url: TEST_PAGE, isMain: true } };
/** As for a page, up to where the shell takes over. */
const answer = async (channel: string, ...args: unknown[]) => answerInvoke(event, channel, args);
const longestTask: VaultReport['longestTask'] = {};
const watchLoop = async <Result>(name: string, work: () => Promise<Result>): Promise<Result> => {
  const { result, longest } = await watchTurns(work);
  longestTask[name] = longest;
  return result;
};

const start = performance.now();
const { notes } = await watchLoop('first look', () => getCatalogue(root).refresh());
const look = performance.now() - start;
const paths = notes.map(({ path }) => join(root, path));
const report: VaultReport = { look, plainReading: await readPlainly(paths), longestTask };

if (watches) {
  const scans = ['vault:scanWikilinkEdges', 'vault:fullAnalytics', 'vault:scanIndex'] as const;
  for (const channel of scans) await watchLoop(channel, () => answer(channel));
  await watchLoop('vault:search', () => answer('vault:search', 'words that stand nowhere'));
  await watchLoop('vault:recentMtimes', () => answer('vault:recentMtimes'));
  startVaultWatcher(root, isPathIgnored);
  while (!vaultAssets().ready) await delay(20);
  const before = process.cpuUsage();
  const since = performance.now();
  await delay(4 * POLL_MS);
  const { user, system } = process.cpuUsage(before);
  report.watcherLoad = (user + system) / 1000 / (performance.now() - since);
  await watchLoop('a look at the vault', () => getCatalogue(root).refresh());
  stopVaultWatcher();
}
await closeCatalogues();
process.send?.(report, () => process.exit());

/** Every file as text, one after the other, as a main process may without keeping pages waiting. */
async function readPlainly(paths: readonly string[]): Promise<number> {
  const start = performance.now();
  for (const path of paths) await readFile(path, 'utf8');
  return performance.now() - start;
}
