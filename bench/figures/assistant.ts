// Kivo on a large vault: how soon a question shows that it was heard, and reaches a model; and what a
// key costs in the command bar.

import { cp } from 'node:fs/promises';
import { ACCEPTED_TERMS, launchOrvane, makeFolders, until } from '#e2e/launch.ts';
import {
  openAIAnswer,
  openAIDelta,
  sendEvents,
  sendJson,
  startStandInProvider,
} from '#features/models/main/testing-provider.ts';
import { type BenchVault, type Figure, median } from '../figure.ts';
import { makeVault } from '../make-vault.ts';
import { watchWork } from '../page-work.ts';

const SETTINGS = { legal: ACCEPTED_TERMS };
const QUESTIONS = [
  'Que disent mes notes sur le café ?',
  'Combien de temps pour le pain ?',
  'Compare mes notes sur la musique et le jardin',
  'What did I write about the sea?',
  'Qu’est-ce que j’avais décidé pour le voyage ?',
];
const TYPED = 'notes sur le jardin';
const KEYS_NOTES = 20_000;

export const figures: Figure[] = [
  {
    name: "Kivo's first status",
    target: 'at most 100 ms',
    async measure(vault) {
      const times = (await askKivo(vault)).map(({ status }) => status);
      return figureOf(times, 100);
    },
  },
  {
    name: "Kivo's first model call",
    target: 'at most 300 ms',
    async measure(vault) {
      const times = (await askKivo(vault)).map(({ call }) => call);
      return figureOf(times, 300);
    },
  },
  {
    name: `A key in the command bar, ${KEYS_NOTES} notes`,
    target: 'at most 50 ms',
    async measure({ scratch }) {
      // Builds its own vault of 20,000 notes in the scratch folder instead of using the shared
      // one, so this figure does not depend on the size of the vault that the two above it are
      // given.
      makeVault(scratch, { notes: KEYS_NOTES });
      return figureOf(await typeInBar(scratch), 50);
    },
  },
];

/** The first is the slowest, and counts like the others. */
function figureOf(times: readonly number[], most: number) {
  // The median is only shown; the longest time decides. Times of 40, 45 and 120 with a limit of
  // 100 read "45 ms, at most 120 ms" and miss the target, though the median is well within it.
  const [middle, longest] = [median(times), Math.max(...times)];
  const value = `${middle.toFixed(0)} ms, at most ${longest.toFixed(0)} ms`;
  return { value, isMet: longest <= most };
}

async function launch(vault: string) {
  const folders = await makeFolders();
  // The app runs on a copy, so what it writes while it is measured does not reach the vault that
  // was passed in. Timestamps are kept, since a plain copy would make each note look newly
  // changed.
  await cp(vault, folders.vault, { recursive: true, preserveTimestamps: true });
  const app = await launchOrvane({ folders, settings: SETTINGS });
  await app.page.waitForFunction(
    () => globalThis.__orvaneForceLayoutStats?.().settledAt,
    undefined,
    { timeout: 180_000 },
  );
  return app;
}

/**
 * One run serves both Kivo figures. The promise itself is stored, so a second caller shares a run
 * that is still going, and a failed run fails both. The root given first is the one that is
 * measured.
 */
let asked: Promise<{ status: number; call: number }[]> | undefined;

function askKivo({ root }: BenchVault): Promise<{ status: number; call: number }[]> {
  asked ??= measureQuestions(root);
  return asked;
}

/** Milliseconds from the Enter key. */
async function measureQuestions(vault: string): Promise<{ status: number; call: number }[]> {
  let called = 0;
  const provider = await startStandInProvider(({ body }, response) => {
    // Keeps the first request of a question only: `||=` writes while the value is 0, and the loop
    // below sets it back to 0 before each question. Later requests for the same question leave it
    // alone.
    called ||= Date.now();
    if (!body.stream) return sendJson(response, openAIAnswer('{"thought":"","done":true}'));
    sendEvents(response, openAIDelta('Voici.'), '[DONE]');
    response.end();
  });
  const app = await launch(vault);
  try {
    const { page } = app;
    await app.ask((orvane, url) => {
      const local = ['qwen-local'];
      const routing = { quick: local, synthesis: local, artifact: local };
      return orvane.settings.write({ qwenLocal: { url }, routing });
    }, provider.url);
    // Looks before it presses, so that the shortcut is sent again while the panel is closed but
    // not once it is open.
    await until(async () => {
      if (await page.locator('#kivo-chat-panel.on').count()) return true;
      await page.keyboard.press('Control+l');
      return false;
    });
    const times: { status: number; call: number }[] = [];
    for (const question of QUESTIONS) {
      called = 0;
      // A new chat has to come first: `statusTimes` accepts any Kivo message in the document, so
      // one left from the question before would end the timing at the first frame.
      await page.click('.kchat-new');
      await page.fill('.kchat-field', question);
      // Not awaited here, because the promise settles only after Enter, which is pressed on the
      // next line. Awaiting it at once would wait for ever.
      const shown = page.evaluate(statusTimes);
      await page.press('.kchat-field', 'Enter');
      const { pressed, status } = await shown;
      await page.locator('.kchat-send').waitFor({ state: 'visible' });
      // Both times count from the key, and all three readings come from `Date.now()`, which page
      // and provider share on one machine. Enter at 5000, a status at 5060 and a request at 5180
      // give a status of 60 and a call of 180.
      times.push({ status: status - pressed, call: called - pressed });
    }
    return times;
  } finally {
    await app.close();
    await provider.close();
  }
}

/** In the page: when Enter went down, and when the next picture held a status. */
function statusTimes(): Promise<{ pressed: number; status: number }> {
  return new Promise((resolve) => {
    const onKey = ({ key }: KeyboardEvent) => {
      if (key !== 'Enter') return;
      removeEventListener('keydown', onKey, true);
      const pressed = Date.now();
      const look = () => {
        const isShown = document.querySelector('.kchat-msg-kivo') !== null;
        if (isShown) resolve({ pressed, status: Date.now() });
        else requestAnimationFrame(look);
      };
      requestAnimationFrame(look);
    };
    addEventListener('keydown', onKey, true);
  });
}

/** In the page: once the next picture is drawn. */
function nextPicture(): Promise<void> {
  // A frame callback runs before its frame is painted. The timeout set inside it runs as a later
  // task, which leaves room for that frame's layout and paint to be counted.
  return new Promise((resolve) => requestAnimationFrame(() => setTimeout(resolve)));
}

/** Milliseconds of work for each key, from the press to the rows. */
async function typeInBar(vault: string): Promise<number[]> {
  const app = await launch(vault);
  try {
    const { page } = app;
    await page.keyboard.press('Control+k');
    await page.locator('.cmdbar-modal input').waitFor();
    const computed = await watchWork(page);
    const times: number[] = [];
    for (const key of TYPED) {
      const before = await computed();
      await page.keyboard.press(key === ' ' ? 'Space' : key);
      await page.evaluate(nextPicture);
      times.push((await computed()) - before);
      await page.waitForTimeout(150); // what comes later, such as notes that hold the word, is no answer
    }
    return times;
  } finally {
    await app.close();
  }
}
