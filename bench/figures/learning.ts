// Reviewing with many cards: what a grade costs the window until the next card can be read.

import { ACCEPTED_TERMS, launchOrvane } from '#e2e/launch.ts';
import { type Figure, median } from '../figure.ts';
import { watchWork } from '../page-work.ts';

const CARDS = 5000;
const GRADES = 40;
/** Else the day begins with the ritual. */
const SETTINGS = { legal: ACCEPTED_TERMS, behavior: { autoBriefingOnLaunch: false } };

export const figures: Figure[] = [
  {
    name: `Grading one of ${CARDS} review cards`,
    target: 'at most 50 ms of work',
    async measure() {
      const time = median(await gradeCards());
      return { value: `${time.toFixed(1)} ms`, isMet: time <= 50 };
    },
  },
];

async function gradeCards(): Promise<number[]> {
  const app = await launchOrvane({ settings: SETTINGS });
  try {
    const { page } = app;
    await page.locator('.vault-hub').waitFor();
    // Cards are stored only once the hub is there, since the active universe is read from storage
    // to build their keys. The reload then lets the app start with them in place.
    await page.evaluate(storeCards, CARDS);
    await page.reload();
    await page.locator('.vault-hub').waitFor();
    await page.waitForTimeout(3000); // the start is over
    await page.evaluate(() => {
      const detail = { deckId: 'd', mode: 'review' };
      dispatchEvent(new CustomEvent('orvane:sr-open', { detail }));
    });
    // A locator is looked up anew at each wait, so this one serves all the rounds. Focus matters
    // because Space is sent to the focused element.
    const reveal = page.locator('.fr-reveal:focus');
    const computed = await watchWork(page);
    const times: number[] = [];
    for (let grade = 0; grade < GRADES; grade++) {
      await reveal.waitFor();
      await page.keyboard.press('Space');
      await page.locator('.fr-card-back').waitFor();
      // Read after the back is visible, so revealing the card is not counted, only what follows
      // the grade. Work that comes later than the 100 ms below is left out as well.
      const before = await computed();
      await page.keyboard.press('3');
      await page.waitForTimeout(100);
      times.push((await computed()) - before);
    }
    return times;
  } finally {
    await app.close();
  }
}

/** In the page: a deck whose cards are all due, as if they had always been there. */
function storeCards(count: number): void {
  const universe = localStorage['orvane.__universe-active.v1'];
  const cards = Array.from({ length: count }, (_, index) => ({
    id: `d:${index}`,
    front: `Question ${index}`,
    back: 'Answer',
    deck: 'd',
    index,
  }));
  // Each entry repeats the id of its card after `flashcard:`, as in `flashcard:d:0`, which ties
  // the schedule to the deck. The review times of 1 lie far in the past.
  const schedule = cards.map(({ id }) => [
    `flashcard:${id}`,
    {
      ease: 2.5,
      interval: 15,
      reps: 3,
      lapses: 0,
      state: 'review',
      next_review: 1,
      last_review: 1,
    },
  ]);
  const deck = { notebookId: 'd', notebookTitle: 'd', project: 'd', importedAt: 1, cards };
  const store = (key: string, value: unknown) => {
    // The prefix puts a value under one universe: the deck goes to
    // `<universe>:orvane.flashcards.decks.v1`. The two flags at the end are written without it.
    localStorage[`${universe}:orvane.${key}`] = JSON.stringify(value);
  };
  store('flashcards.decks.v1', { decks: { d: deck } });
  store('palace.sr.v1', Object.fromEntries(schedule));
  localStorage['orvane.tour.seen.v1'] = localStorage['orvane.onboarding.completed.v1'] = '1';
}
