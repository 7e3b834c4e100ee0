// A main process with the vault and its search: builds both indexes for the first time, then answers
// questions while notes change, and reports what that took to `figures/search.ts`.

import { appendFile } from 'node:fs/promises';
import { join } from 'node:path';
import { setTimeout as delay } from 'node:timers/promises';
import { answerInvoke } from '#base/main/ipc/guard.ts';
import { openTestPage, TEST_PAGE } from '#base/main/ipc/test-page.ts';
import { updateSettings } from '#base/main/settings/settings.ts';
import { setUserDataFolder } from '#base/main/user-data.ts';
import { registerVaultCognitionHandlers } from '#features/search/main/cognition-channels.ts';
import { vaultSearchEngine } from '#features/search/main/search-channels.ts';
import { closeCatalogues, getCatalogue } from '#vault/main/catalogue/catalogue.ts';
import { createIgnoreRule } from '#vault/main/universe/ignore-filters.ts';
import { startVaultWatcher, stopVaultWatcher, vaultAssets } from '#vault/main/watcher.ts';
import { memoryOf } from './memory.ts';
import { createRandom } from './random.ts';
import { watchTurns } from './turns.ts';
import { NOTE_LANGUAGES, PHRASES, SUBJECTS } from './words.ts';

export interface SearchReport {
  /** Milliseconds for each question, by the search that was asked. */
  times: Record<'vault:queryContext' | 'vault:hybridSearch', number[]>;
  /** The longest time without an answer to anybody during the first build. */
  longestTurn: number;
  /** What the search added to the process, in megabytes. */
  memory: number;
}

const QUESTIONS = 200;
/** Every so many questions a note has just changed. */
const CHANGE_EVERY = 5;

const [root = '', data = ''] = process.argv.slice(2);
const isPathIgnored = createIgnoreRule([]);
for (const level of ['info', 'warn'] as const) console[level] = () => {};
setUserDataFolder(data);
await updateSettings((now) => ({ ...now, kivo: { ...now.kivo, searchEngine: 'v2' } }));
registerVaultCognitionHandlers(root, isPathIgnored);
const { window } = openTestPage();
const event = { window, frame: { url: TEST_PAGE, isMain: true } };
/** As for a page, up to where the shell takes over. */
const answer = async (channel: string, ...args: unknown[]) => answerInvoke(event, channel, args);
startVaultWatcher(root, isPathIgnored);
while (!vaultAssets().ready) await delay(20);

const before = await memoryOf(process.pid);
const { longest } = await watchTurns(async () => vaultSearchEngine()!.prepare({ isRanked: true }));
const report: SearchReport = {
  times: { 'vault:queryContext': [], 'vault:hybridSearch': [] },
  longestTurn: longest,
  memory: 0,
};
const random = createRandom(2);
const notes = getCatalogue(root).listing.notes.map(({ path }) => path);
for (const [channel, times] of Object.entries(report.times)) {
  for (let number = 0; number < QUESTIONS; number++) {
    if (number % CHANGE_EVERY === 0) {
      await appendFile(join(root, notes[random.below(notes.length)]!), `\n${question()}\n`);
    }
    const asked = question();
    const start = performance.now();
    await answer(channel, asked);
    times.push(performance.now() - start);
  }
}
report.memory = (await memoryOf(process.pid)) - before;
stopVaultWatcher();
await vaultSearchEngine()!.stop();
await closeCatalogues();
process.send?.(report, () => process.exit());

/** A sentence about something in the vault. */
function question(): string {
  const language = NOTE_LANGUAGES[random.below(3)]!;
  const words = SUBJECTS[random.below(SUBJECTS.length)]![language].split(' ');
  const [phrase] = random.pick(PHRASES[language], 1);
  return phrase!.replace(/[*@]/g, () => words[random.below(words.length)]!);
}
