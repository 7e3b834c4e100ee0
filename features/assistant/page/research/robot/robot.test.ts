/*
 * Plays whole researches against the real small browser and checks what the pages, the live line
 * and the callbacks show at the end. `tell` feeds each step through the state, the browser and the
 * robot, while faked animation frames and a faked `performance` clock let the tests advance time
 * by hand. The robot must be mounted after the clock is faked, since it measures all its times
 * with it.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { translate } from '#base/page/i18n.ts';
import { isPageActive } from '#base/page/page-activity.ts';
import { createCrawlerBrowser } from '../browser/browser.ts';
import type { ResearchStep } from '../events.ts';
import { newResearchState, reduceResearch } from '../state.ts';
import { mountCrawlerRobot } from './robot.ts';

const PAGE = { sourceId: 's-1', url: 'https://site.org/a' };
/**
 * Looks like markup on purpose: it must turn up on the page as plain text, and no element may come
 * of it. Repeating it gives several sentences and lines to read.
 */
const TEXT = '<img src=x onerror=alert(1)> Les baleines vivent "> très longtemps. '
  .repeat(9)
  .trim();
const CHUNKS = Array.from({ length: 12 }, (_, n) => ({ id: `s-1:${n + 1}`, text: TEXT }));
const HIT = { ...PAGE, title: '<b>A</b>', snippet: '<i>a</i>' };
const PLAN: ResearchStep = { type: 'plan', question: 'Et les <b>baleines</b> ?', lang: 'fr' };
/**
 * One page from the query to its extracted passages. The last step carries the chunks, so a test
 * can cut it off and put a smaller one in its place.
 */
const READ: readonly ResearchStep[] = [
  { type: 'query_sent', queryId: 'q-"1', query: '<u>baleines</u>', limit: 6 },
  { type: 'query_results', queryId: 'q-"1', hits: [HIT], ms: 1 },
  { type: 'fetch_start', ...PAGE },
  { type: 'fetch_done', ...PAGE, outcome: 'read', title: '', score: 1, chunks: 12, ms: 1 },
  { type: 'extract', ...PAGE, chunks: CHUNKS },
];

let browser: ReturnType<typeof createCrawlerBrowser>;
let robot: ReturnType<typeof mountCrawlerRobot>;
let state = newResearchState('r', 0);
const setLive = vi.fn();
/**
 * Destroys the robot as an owner would, so a timer count of 0 afterwards also covers the clean-up.
 */
const onDone = vi.fn(() => robot.destroy());

beforeEach(() => {
  isPageActive(); // it watches from the first question on
  window.dispatchEvent(new Event('focus'));
  vi.useFakeTimers({ toFake: ['requestAnimationFrame', 'cancelAnimationFrame', 'performance'] });
  browser = createCrawlerBrowser();
  // The robot gives up at once on a canvas without width or height, so the browser needs a real
  // size.
  browser.dom.style.cssText = 'width: 400px; height: 300px';
  document.body.append(browser.dom);
  robot = mountCrawlerRobot({ browser, setLive, onDone });
  state = newResearchState('r', 0);
});

afterEach(() => {
  // In the first test the robot has already been destroyed by `onDone`, so `destroy` must bear a
  // second call.
  robot.destroy();
  browser.dom.remove();
  vi.clearAllMocks();
  vi.useRealTimers();
});

function tell(...steps: readonly ResearchStep[]): void {
  for (const step of steps) {
    const event = { ...step, researchId: 'r', at: 0 };
    state = reduceResearch(state, event);
    // The browser shows the new state before the robot hears of the event, so the elements it acts
    // on are there.
    browser.show(state);
    robot.observe(event, state);
  }
}

function texts(selector: string): (string | null)[] {
  return [...browser.dom.querySelectorAll(selector)].map(({ textContent }) => textContent);
}

test('leaves soon after the research has ended, and the pages tell all of it', () => {
  tell(PLAN, ...READ);
  vi.advanceTimersByTime(1000);
  tell({ type: 'synth' }, { type: 'done', stopped: false });
  // Shorter than the 4000 ms given in all: the grace of 1500 ms has only just run out, and the
  // rest is played at hurry speed.
  vi.advanceTimersByTime(1500);
  expect(onDone).not.toHaveBeenCalled();
  vi.advanceTimersByTime(2500);
  expect(onDone).toHaveBeenCalledOnce();
  expect(vi.getTimerCount()).toBe(0); // no more frames
  // All twelve passages are sealed, although only the first two of a page are ever acted out.
  expect(texts('.crawler-chunk[data-sealed]')).toEqual(CHUNKS.map(({ text }) => text));
  expect(texts('.crawler-vault-n, .crawler-q-text')).toEqual(['12', '<u>baleines</u>']);
  expect(browser.dom.querySelector('img, b, i, u')).toBeNull();
});

test('reads a page word by word, then rests until there is more to do', () => {
  // A single chunk and no end of the research, so the robot reads at its own pace and must stay
  // afterwards.
  tell(PLAN, ...READ.slice(0, -1), { type: 'extract', ...PAGE, chunks: CHUNKS.slice(0, 1) });
  vi.advanceTimersByTime(500);
  expect(texts('.crawler-chunk[data-sealed]')).toEqual([]);
  vi.advanceTimersByTime(60_000);
  expect(texts('.crawler-w:not([data-read])')).toEqual([]);
  expect(texts('.crawler-chunk[data-sealed]')).toEqual([TEXT]);
  expect(setLive).toHaveBeenCalledWith(translate('crawler.live.keyword', { word: 'baleines' }));
  expect(setLive).toHaveBeenLastCalledWith('attend la suite');
  // A resting robot asks for no frames, but it has not reported that it is done.
  expect(vi.getTimerCount()).toBe(0);
  expect(onDone).not.toHaveBeenCalled();
});
