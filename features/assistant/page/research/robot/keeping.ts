// The robot keeps passages of a page: it selects how each begins, presses it together and sends it off.

import {
  type Act,
  bringIntoView,
  embrace,
  HOLD_SECONDS,
  release,
  settled,
  touch,
  walkTo,
} from './act.ts';
import { centreOf } from './ground.ts';
import type { Gesture } from './player.ts';

/** The others are kept at once. */
const SHOWN_CHUNKS = 2;
/** How long a selected sentence gets, in words. */
const SENTENCE = { least: 4, most: 14 };
/**
 * A closing quote may follow the sign, so a word such as `fin.”` ends a sentence too.
 */
const SENTENCE_END = /[.!?»]["”’»]?$/;
const PRESS_SECONDS = 0.14;

/**
 * Each chunk is sealed and counted in the vault, whether or not its selection was played; hurrying
 * skips only the show.
 */
export function* keepChunks(act: Act, chunks: readonly HTMLElement[]): Gesture {
  for (const [index, chunk] of chunks.entries()) {
    const words = [...chunk.querySelectorAll<HTMLElement>('.crawler-w')];
    if (index < SHOWN_CHUNKS && words.length > 0 && !act.hurries()) {
      yield* selectOpening(act, words.slice(0, openingLength(words)));
      yield* sendOff(act);
    }
    chunk.dataset.sealed = 'true';
    act.browser.bumpVault();
  }
}

/** Until the end of a sentence, unless that is far. */
function openingLength(words: readonly HTMLElement[]): number {
  // An end before the fourth word is ignored. With full stops after words 2 and 6, the index found
  // is 5 and the length 6; without one among the first 14, it is 14 or all the words there are.
  const end = words
    .slice(0, SENTENCE.most)
    .findIndex((word, index) => index + 1 >= SENTENCE.least && SENTENCE_END.test(word.textContent));
  return end < 0 ? Math.min(words.length, SENTENCE.most) : end + 1;
}

function* selectOpening(act: Act, words: readonly HTMLElement[]): Gesture {
  const { robot, ground, sketch } = act;
  yield* bringIntoView(act, words[0]!);
  act.say('selecting');
  // Measured only after the page has been brought into view, as scrolling changes the boxes.
  const first = ground.boxOf(words[0]!);
  const start = { x: first.left, y: first.top + first.height / 2 };
  yield* touch(act, start);
  robot.setLimbTarget('BG', start);
  yield settled(act);
  for (const [index, word] of words.entries()) {
    const box = ground.boxOf(word);
    const next = words[index + 1];
    // Stops at the last word, before a new line and at every third word: seven words on one line
    // give stops at 3, 6 and 7.
    const isStop = !next || ground.boxOf(next).top - box.top > 2 || (index + 1) % 3 === 0;
    // In a hurry only the last word remains a stop, so the selection still ends up covering the
    // whole opening, which `sendOff` relies on.
    if (!isStop || (act.hurries() && next)) continue;
    const end = { x: box.right, y: box.top + box.height / 2 };
    const limb = robot.canReach('BD', end) ? 'BD' : robot.reach(end, { isHeld: true });
    robot.setLimbTarget(limb, end);
    sketch.selection = { words: words.slice(0, index + 1), limb };
    yield settled(act);
  }
  yield HOLD_SECONDS;
}

function* sendOff(act: Act): Gesture {
  const { ground, sketch } = act;
  const box = surrounding((sketch.selection?.words ?? []).map(ground.boxOf));
  yield* walkTo(act, centreOf(box));
  yield* embrace(act, box);
  yield PRESS_SECONDS;
  sketch.selection = undefined;
  act.say('sealing');
  sketch.parcels.push({ from: centreOf(box), done: 0 });
  release(act);
}

/**
 * Needs at least one box: without any, the minima and maxima are infinite.
 */
function surrounding(boxes: readonly DOMRect[]): DOMRect {
  const [left, top] = [Math.min(...boxes.map((b) => b.left)), Math.min(...boxes.map((b) => b.top))];
  const right = Math.max(...boxes.map((box) => box.right));
  const bottom = Math.max(...boxes.map((box) => box.bottom));
  return new DOMRect(left, top, right - left, bottom - top);
}
