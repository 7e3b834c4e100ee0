// Drawings inside notes: how soon one is there, and what many of them cost.

import type { Page } from 'playwright-core';
import { ACCEPTED_TERMS, launchOrvane, openNote } from '#e2e/launch.ts';
import type { VisualSpec } from '#features/visuals/common/spec/format.ts';
import {
  serializeVisualNote,
  visualNoteName,
  visualNotePath,
} from '#features/visuals/common/text/note-file.ts';
import { type Figure, median } from '../figure.ts';
import { watchWork } from '../page-work.ts';

const ROUNDS = 10;
const DRAWINGS = 200;
const WORDS = 50; // between two drawings

export const figures: Figure[] = [
  {
    name: 'A drawing on screen, after its note',
    target: 'at most 16 ms',
    async measure() {
      // A single drawing is enough here. Its note goes into the vault with two others: one that
      // embeds it and one that has only text.
      const { files, embeds } = draw(1);
      const app = await launchOrvane({
        files: { ...files, 'Drawn.md': `Text.\n\n${embeds[0]}\n`, 'Plain.md': 'Text.\n' },
        settings: { legal: ACCEPTED_TERMS },
      });
      try {
        const times: number[] = [];
        for (let round = 0; round < ROUNDS; round++) {
          // Goes back to the plain note in each round, so that the drawn one has to be shown anew;
          // otherwise its drawing would already be there at the first look.
          await openNote(app.page, 'Plain.md');
          times.push(await app.page.evaluate(drawingTime, 'Drawn.md'));
        }
        const time = median(times);
        return { value: `${time.toFixed(0)} ms`, isMet: time <= 16 };
      } finally {
        await app.close();
      }
    },
  },
  {
    name: `Scrolling past ${DRAWINGS} drawings`,
    target: 'at most 50 ms of work a frame',
    async measure() {
      const { files, embeds } = draw(DRAWINGS);
      const text = embeds.map((embed) => `${'word '.repeat(WORDS)}\n\n${embed}\n`).join('\n');
      const app = await launchOrvane({
        files: { ...files, 'Many.md': text },
        settings: { legal: ACCEPTED_TERMS },
      });
      try {
        await openNote(app.page, 'Many.md');
        await app.page.waitForTimeout(2000);
        const time = await scroll(app.page);
        return { value: `${time.toFixed(0)} ms`, isMet: time <= 50 };
      } finally {
        await app.close();
      }
    },
  },
];

/** Notes with a drawing each, and what shows them in another. */
function draw(count: number): { files: Record<string, string>; embeds: string[] } {
  const files: Record<string, string> = {};
  const embeds: string[] = [];
  for (let number = 0; number < count; number++) {
    // Each number gives its own id, since adding 0x100000 keeps the hexadecimal part at six
    // digits: 0 becomes v_100000000000 and 199 becomes v_1000c7000000.
    const spec: VisualSpec = {
      v: 1,
      id: `v_${(0x100000 + number).toString(16)}000000`,
      lang: 'en',
      type: 'chart',
      kind: 'bar',
      title: { text: `Sales ${number}` },
      source: { path: 'Plain.md', anchor: { kind: 'whole', hash: '0' } },
      series: [
        {
          points: ['March', 'April', 'May'].map((text, at) => {
            // Values run from 10 to 16, and the three bars of a chart differ: number 5 gives 15,
            // 16 and 10.
            const value = 10 + ((number + at) % 7);
            return { label: { text }, value, raw: String(value) };
          }),
        },
      ],
    };
    // The same name makes the file path and the embed, which is how the embed finds its note.
    const name = visualNoteName(spec);
    files[visualNotePath(name)] = serializeVisualNote(spec);
    embeds.push(`![[${name}]]`);
  }
  return { files, embeds };
}

/** In the page: milliseconds from the frame that shows the note to the one that shows its drawing. */
function drawingTime(id: string): Promise<number> {
  return new Promise((resolve) => {
    let shown = 0;
    const look = (now: number) => {
      const note = document.querySelector(`#note-reader.on [data-note-path="${id}"]`);
      // Keeps the time of the first frame that has a paragraph or figure; later frames do not move
      // it. If the drawing is found in that same frame, the answer is 0. A note at 100 and a
      // drawing at 116 give 16.
      if (note?.querySelector('p, figure')) shown ||= now;
      if (note?.querySelector('.zv-figure img')) resolve(now - shown);
      else requestAnimationFrame(look);
    };
    requestAnimationFrame(look);
    dispatchEvent(new CustomEvent('orvane:open-note', { detail: { id } }));
  });
}

/** Milliseconds that the page computes for 95 of 100 steps, from the top of the note to its end. */
async function scroll(page: Page): Promise<number> {
  const computed = await watchWork(page);
  const steps: number[] = [];
  // Each reading ends one step and begins the next, so no work falls between two steps. The step
  // that reaches the end is still recorded before the loop stops.
  for (let [before, isOver] = [await computed(), false]; !isOver; ) {
    isOver = await page.evaluate(scrollOn);
    const now = await computed();
    steps.push(now - before);
    before = now;
  }
  // Sorted upwards, 40 steps give index 38, the second largest, so one slow step does not decide.
  // With 20 steps or fewer this is the largest.
  return steps.toSorted((a, b) => a - b)[Math.floor(steps.length * 0.95)]!;
}

/** In the page: until the next frame. Answers whether that was the end of the note. */
async function scrollOn(): Promise<boolean> {
  let area = document.querySelector('#note-reader .zv-figure')!.parentElement!;
  // Climbs from the first drawing to the nearest ancestor that scrolls, so a drawing must already
  // be in the note when this runs.
  while (!/auto|scroll/.test(getComputedStyle(area).overflowY)) area = area.parentElement!;
  area.scrollTop += 300;
  await new Promise(requestAnimationFrame);
  // `scrollTop` can be a fraction, so the last pixel is forgiven: 599.5 + 400 counts as the end of
  // a height of 1000. Without this the loop might never stop.
  return area.scrollTop + area.clientHeight >= area.scrollHeight - 1;
}
