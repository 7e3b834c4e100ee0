// Writing in a long note: what a key costs in the window until its letter is ready to be seen.

import { ACCEPTED_TERMS, launchOrvane, openNote } from '#e2e/launch.ts';
import { type Figure, median } from '../figure.ts';
import { watchWork } from '../page-work.ts';

const NOTE_BYTES = 200_000;
/** Keys are pressed here and there in turns. */
const TURNS = 10;
const KEYS = 15;
const MOST_TIMES = 3;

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
    target: `at most ${MOST_TIMES} × one in an empty text field`,
    async measure() {
      const { inNote, inField } = await typeInLongNote();
      const [time, least] = [quick(inNote), quick(inField)];
      const times = time / least;
      const value = `${times.toFixed(1)} × (${time.toFixed(1)} ms of work)`;
      return { value, isMet: times <= MOST_TIMES };
    },
  },
];

/** Other programs lengthen most of the times, and none shortens the others. */
function quick(times: readonly number[]): number {
  return median(times.toSorted((a, b) => a - b).slice(0, times.length / 10));
}

/** Milliseconds that the window computes for each key, from the press to the painted letter. */
async function typeInLongNote(): Promise<{ inNote: number[]; inField: number[] }> {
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

    await page.evaluate(() => {
      const field = Object.assign(document.createElement('textarea'), { id: 'bench-field' });
      field.style.cssText =
        'position: fixed; inset: auto 0 0 auto; contain: strict; width: 200px; height: 40px';
      document.querySelector('#note-reader .zr-modal')!.append(field); // else the writing would end
    });

    const computed = await watchWork(page);
    const type = async (selector: string) => {
      await page.focus(selector);
      await page.waitForTimeout(300);
      const times: number[] = [];
      for (let key = 0; key < KEYS; key++) {
        const before = await computed();
        await page.keyboard.press('a');
        await page.waitForTimeout(30);
        times.push((await computed()) - before);
      }
      return times;
    };
    const [inNote, inField]: [number[], number[]] = [[], []];
    for (let turn = 0; turn < TURNS; turn++) {
      inNote.push(...(await type('#note-reader .cm-content')));
      inField.push(...(await type('#bench-field')));
    }
    return { inNote, inField };
  } finally {
    await app.close();
  }
}
