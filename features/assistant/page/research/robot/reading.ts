// The robot reads a page line by line: it walks along the words and stops at those of the question.

import { type Act, bringIntoView, release, settled } from './act.ts';
import { ARMS, type ArmId } from './body-plan.ts';
import { centreOf } from './ground.ts';
import { ANNOTATIONS, bareText } from './page-notes.ts';
import type { Gesture } from './player.ts';
import { distance, type Point } from './points.ts';

interface Word {
  dom: HTMLElement;
  box: DOMRect;
  centre: Point;
}

/** In L a second. */
const READING_SPEED = 20;
/** In L: how far a foot goes out of its way to stand on a word. */
const SNAP_REACH = 1.6;
const PECK_SECONDS = 0.07;
const KEYWORD_SECONDS = 0.12;
/**
 * Ends a line even if the body never arrives: 4000 pecks of 0.07 seconds are 280 seconds of played
 * time.
 */
const MOST_TURNS = 4000;

export function* readWords(act: Act, words: readonly HTMLElement[], host: string): Gesture {
  // When hurrying, all words form one line, which spares measuring each of them.
  const lines = act.hurries() ? [words] : linesOf(words);
  for (const [index, line] of lines.entries()) {
    // Asked again for each line, because the hurry may begin halfway down the page. Words marked
    // here get no annotation.
    if (act.hurries()) {
      for (const word of line) act.notes.markRead(word);
      continue;
    }
    yield* bringIntoView(act, line[0]!);
    // The line with its neighbours above and below, for the feet to stand on. Boxes are taken
    // after `bringIntoView`, since they are only right for the present scroll position.
    const around = lines.slice(Math.max(0, index - 1), index + 2).flat();
    yield* readLine(act, placed(act, line), placed(act, around), host);
  }
}

/** Words whose tops are level stand on one line. */
function linesOf(words: readonly HTMLElement[]): HTMLElement[][] {
  const lines: HTMLElement[][] = [];
  // No comparison with NaN is true, so the first word always opens a line and `lines.at(-1)`
  // exists from then on.
  let top = Number.NaN;
  for (const word of words) {
    const own = Math.round(word.getBoundingClientRect().top);
    // Compared with the first word of the line, not the previous word, so small differences cannot
    // add up.
    if (Math.abs(own - top) <= 2) lines.at(-1)!.push(word);
    else {
      lines.push([word]);
      top = own;
    }
  }
  return lines;
}

function placed({ ground }: Act, words: readonly HTMLElement[]): Word[] {
  return words.map((dom) => {
    const box = ground.boxOf(dom);
    return { dom, box, centre: centreOf(box) };
  });
}

function* readLine(
  act: Act,
  line: readonly Word[],
  around: readonly Word[],
  host: string,
): Gesture {
  const { robot, notes } = act;
  const { y } = line[0]!.centre;
  const goOn = () =>
    robot.setBodyTarget({ x: line.at(-1)!.box.right, y }, { speed: READING_SPEED });
  stepOnWords(act, around);
  robot.setBodyTarget({ x: line[0]!.box.left, y });
  // The body first gets to the start of the line; only then does it set off for the end at reading
  // speed.
  yield () => !robot.state.bodyTarget;
  goOn();

  let arm: ArmId = 'BG';
  let pecked: Word | undefined;
  for (let turn = 0; turn < MOST_TURNS && robot.state.bodyTarget && !act.hurries(); turn++) {
    // The word counts as read one turn after the arm was sent to it, so the foot has had time to
    // get there.
    if (pecked) notes.markRead(pecked.dom);
    const unread = line.filter(({ dom }) => !notes.isRead(dom));
    const keyword = unread.find(
      ({ dom, centre }) => isKeyword(dom) && ARMS.some((id) => robot.canReach(id, centre)),
    );
    if (keyword) {
      // The body stands still while both arms mark the keyword; `goOn` then sends it to the end of
      // the line again.
      robot.setBodyTarget(undefined);
      yield* markKeyword(act, keyword);
      act.say('read', { host });
      goOn();
      continue;
    }
    // Only words level with or ahead of the body are pecked, with 2 pixels of tolerance. The arms
    // take turns, and an arm that finds nothing in reach keeps its turn.
    pecked = unread.find(
      ({ dom, box, centre }) =>
        !isKeyword(dom) && box.left + 2 >= robot.state.pos.x && robot.canReach(arm, centre),
    );
    if (pecked) {
      robot.setLimbTarget(arm, pecked.centre);
      arm = arm === 'BG' ? 'BD' : 'BG';
    }
    yield PECK_SECONDS;
  }
  // Catches the words that neither arm nor foot reached, also when hurry or the turn limit cut the
  // loop short.
  for (const { dom } of line) notes.markRead(dom);
  release(act, ARMS);
  robot.setStepSnap();
}

/** Its feet read too. */
function stepOnWords({ robot, notes }: Act, words: readonly Word[]): void {
  // Keywords are no stepping stones: a foot landing on one would mark it as read, and `readLine`
  // would then pass it over without an annotation.
  const stones = words.filter(({ dom }) => !isKeyword(dom));
  robot.setStepSnap((planned) => {
    const away = ({ centre }: Word) => distance(centre, planned);
    const nearest = stones.reduce<Word | undefined>(
      (best, word) => (best && away(best) <= away(word) ? best : word),
      undefined,
    );
    // With L = 10 a word may lie up to 16 pixels from the planned step; otherwise the step stays
    // as planned.
    if (!nearest || away(nearest) > SNAP_REACH * robot.state.spec.L) return undefined;
    return { point: nearest.centre, onLanded: () => notes.markRead(nearest.dom) };
  });
}

function* markKeyword(act: Act, { dom, box }: Word): Gesture {
  const { robot, notes } = act;
  robot.setLimbTarget('BG', { x: box.left, y: box.top });
  robot.setLimbTarget('BD', { x: box.right, y: box.top });
  yield settled(act);
  notes.markRead(dom);
  // The kinds rotate with the number of annotations so far: the first is a frame, the fourth a
  // circle, the fifth a frame again.
  notes.annotate({
    word: dom,
    kind: ANNOTATIONS[notes.annotations().length % ANNOTATIONS.length]!,
  });
  robot.pulse();
  act.say('keyword', { word: bareText(dom) });
  yield KEYWORD_SECONDS;
  release(act, ARMS);
}

function isKeyword(word: HTMLElement): boolean {
  return word.dataset.kw === 'true';
}
