// Opening a note in the window: from the click until its first screen can be seen.

import { cp } from 'node:fs/promises';
import { ACCEPTED_TERMS, launchOrvane, makeFolders, openNote } from '#e2e/launch.ts';
import type { BenchVault, Figure } from '../figure.ts';

const TURNS = 15;
const SMALL = 'Small.md';

const PART = `## Hours

Three rooms, one question: **who owns the hour?** Visitors enter by the *sun* and leave by the \`atom\`,
past [[Huygens]] and $T = 2\\pi\\sqrt{l/g}$.

- [ ] Borrow the [regulator](https://museum.example)
- [x] Choose the light

| Clock  | Drift |
| ------ | ----- |
| Quartz | 1 s   |

`;

export const figures: Figure[] = [
  figure('A note of 10 kB on screen', 10_000, 50),
  figure('A note of 2 MB on screen', 2_000_000, 500),
];

function figure(name: string, bytes: number, most: number): Figure {
  return {
    name,
    target: `at most ${most} ms`,
    async measure(vault) {
      // Other programs lengthen the other turns, and none shortens this one.
      const time = Math.min(...(await openInTurns(vault, PART.repeat(bytes / PART.length))));
      return { value: `${Math.round(time)} ms`, isMet: time <= most };
    },
  };
}

async function openInTurns(vault: BenchVault, text: string): Promise<number[]> {
  const folders = await makeFolders();
  await cp(vault.root, folders.vault, { recursive: true, preserveTimestamps: true });
  const app = await launchOrvane({
    folders,
    settings: { legal: ACCEPTED_TERMS },
    files: { [SMALL]: 'small\n', 'Measured.md': text },
  });
  try {
    const { page } = app;
    await page.waitForSelector('#note-reader', { state: 'attached' });
    await page.waitForTimeout(5000); // the universe is drawn meanwhile
    const times: number[] = [];
    for (let turn = 0; turn < TURNS; turn++) {
      await openNote(page, SMALL);
      await page.waitForTimeout(500);
      times.push(await page.evaluate<number>(`(${openMeasured})()`));
      await page.waitForTimeout(1500); // the rest of a long note follows
    }
    return times;
  } finally {
    await app.close();
  }
}

/** Runs in the page: milliseconds until the frame that shows the note is laid out. */
function openMeasured(): Promise<number> {
  const id = 'Measured.md';
  const start = performance.now();
  const content = document.querySelector<HTMLElement>('#note-reader .zr-content')!;
  return new Promise((resolve) => {
    const observer = new MutationObserver(() => {
      if (content.dataset.notePath !== id || !content.querySelector('p')) return;
      observer.disconnect();
      const { port1, port2 } = new MessageChannel();
      port1.onmessage = () => resolve(performance.now() - start);
      requestAnimationFrame(() => port2.postMessage(null));
    });
    observer.observe(content, { childList: true });
    dispatchEvent(new CustomEvent('orvane:open-note', { detail: { id } }));
  });
}
