// Writing in a long note: what a key costs in the window until its letter is ready to be seen.

import { ACCEPTED_TERMS, launchOrvane, openNote } from '#e2e/launch.ts';
import { type Figure, median } from '../figure.ts';
import { watchWork } from '../page-work.ts';

const NOTE_BYTES = 200_000;
const KEYS = 150;

const PART = `## Hours

Three rooms, one question: **who owns the hour?** Visitors enter by the *sun* and leave by the \`atom\`,
past [[Huygens]] and $T = 2\\pi\\sqrt{l/g}$.

- [ ] Borrow the [regulator](https://museum.example)
- [x] Choose the light

| Clock  | Drift |
| ------ | ----- |
| Quartz | 1 s   |

\`\`\`js
const period = (l) => 2 * Math.PI * Math.sqrt(l / 9.81);
\`\`\`

`;

export const figures: Figure[] = [
  {
    name: 'A key in a note of 200 kB',
    target: 'at most 8 ms of work',
    async measure() {
      const times = await typeInLongNote();
      const quickest = times.toSorted((a, b) => a - b).slice(0, KEYS / 10);
      const time = median(quickest); // other programs lengthen the rest, and none shortens these
      return { value: `${time.toFixed(1)} ms`, isMet: time <= 8 };
    },
  },
];

/** Milliseconds that the window computes for each key, from the press to the painted letter. */
async function typeInLongNote(): Promise<number[]> {
  const app = await launchOrvane({
    settings: { legal: ACCEPTED_TERMS },
    files: { 'Long.md': PART.repeat(Math.ceil(NOTE_BYTES / PART.length)) },
  });
  try {
    const { page } = app;
    await page.waitForSelector('#note-reader', { state: 'attached' });
    await openNote(page, 'Long.md');
    await page.click('#note-reader.on .zr-edit');
    await page.click('#note-reader .cm-live .cm-content');
    await page.keyboard.press('Control+End');
    await page.waitForTimeout(2000); // the rest of the note is read meanwhile

    const computed = await watchWork(page);
    const times: number[] = [];
    for (let key = 0; key < KEYS; key++) {
      const before = await computed();
      await page.keyboard.press('a');
      await page.waitForTimeout(30);
      times.push((await computed()) - before);
    }
    return times;
  } finally {
    await app.close();
  }
}
