// How the robot acts out each event of a research.

import { siteOf } from '../figures.ts';
import {
  type Act,
  bringIntoView,
  embrace,
  HOLD_SECONDS,
  notice,
  release,
  settled,
  touch,
  walkTo,
} from './act.ts';
import { centreOf } from './ground.ts';
import { keepChunks } from './keeping.ts';
import type { Gesture } from './player.ts';
import type { Point } from './points.ts';
import type { QueuedEvent } from './queue.ts';
import { readWords } from './reading.ts';
import { typeInto } from './typing.ts';

/**
 * Each event becomes one gesture, which hands its waits on to the caller through yield*. Marks
 * made before the first yield of a case appear at once.
 */
export function* actOut(act: Act, { event, state }: QueuedEvent): Gesture {
  switch (event.type) {
    case 'plan':
      return yield* showAxes(act);
    case 'query_sent':
      return yield* typeQuery(act, event.queryId, event.query);
    case 'query_results':
      return yield* touchResults(act, event.queryId);
    case 'select':
      for (const { sourceId } of event.kept) markResults(act, sourceId, 'kept');
      for (const { sourceId } of event.dropped) markResults(act, sourceId, 'dim');
      return yield* notice(act, 0.8);
    case 'fetch_start':
      return yield* openPage(act, event.sourceId, event.url);
    case 'fetch_done':
      // The page has to be up first: turnAway looks for a notice on it and checks that it is
      // visible.
      showPage(act, event.sourceId);
      return yield* event.outcome === 'read' ? notice(act, 0.5) : turnAway(act, event.sourceId);
    case 'extract': {
      const source = state.sources.find(({ id }) => id === event.sourceId);
      return yield* readPage(act, event.sourceId, source ? siteOf(source.url) : '');
    }
    case 'evidence':
      return yield* notice(act, 0.7);
    case 'synth':
      return yield* linkPassages(act);
    case 'citecheck':
      return yield* notice(act, 0.5);
    // Both endings let go of everything, and the gesture lasts until the robot has settled.
    case 'done':
    case 'error':
      act.sketch.selection = undefined;
      act.robot.fold();
      yield settled(act);
  }
}

/** What was drawn on a page stays behind with it. */
function showPage({ browser, notes, sketch }: Act, page: string): void {
  notes.forget();
  Object.assign(sketch, { selection: undefined, thread: [] });
  browser.showPage(page);
}

function* showAxes(act: Act): Gesture {
  showPage(act, 'kivo');
  const axes = act.ground.all('.crawler-axis');
  // Without axes it only takes notice, as the loop below then has nothing to do.
  if (axes.length === 0) yield* notice(act, 0.6);
  for (const axis of axes) {
    yield* bringIntoView(act, axis);
    yield* touch(act, startOf(act, axis, 6), { onTouch: () => markHit(axis) });
  }
}

function* typeQuery(act: Act, queryId: string, query: string): Gesture {
  showPage(act, 'kivo');
  act.say('typing', { text: query });
  const field = queryPart(act, queryId, '.crawler-q-text')[0];
  if (!field) return;
  yield* bringIntoView(act, field);
  yield* typeInto(act, field, query);
}

function* touchResults(act: Act, queryId: string): Gesture {
  showPage(act, 'kivo');
  act.say('touching');
  for (const result of queryPart(act, queryId, '.crawler-result')) {
    yield* bringIntoView(act, result);
    const { left, top, height } = act.ground.boxOf(result);
    // Aims at the first line of a tall result: at most 18 pixels count, so the point is never more
    // than 10.8 below the top.
    const title = { x: left + 8, y: top + 0.6 * Math.min(height, 18) };
    yield* touch(act, title, { onTouch: () => (result.dataset.mark = 'touched') });
  }
}

function* openPage(act: Act, sourceId: string, url: string): Gesture {
  const { ground, robot } = act;
  markResults(act, sourceId, 'kept');
  const [address] = ground.all('.crawler-url-text');
  if (!address) return;
  const { left, bottom } = ground.boxOf(address);
  // The body stands 2.2 L under the address, which leaves the text itself uncovered; with L at 10
  // that is 22 pixels.
  const below = { x: left + 24, y: bottom + 2.2 * robot.state.spec.L };
  yield* walkTo(act, below, { allowJump: true });
  yield* touch(act, startOf(act, address, 12));
  // The address is typed out before the page changes, so the page seems to open in answer to it.
  yield* typeInto(act, address, url);
  showPage(act, sourceId);
}

/** Nothing to be had here: it looks at the notice and steps back up. */
function* turnAway(act: Act, sourceId: string): Gesture {
  const { ground, robot } = act;
  // Hides the imported notice function within this gesture.
  const notice = pagePart(act, sourceId, '.crawler-reading-notice')[0];
  if (notice?.checkVisibility()) {
    yield* bringIntoView(act, notice);
    yield* touch(act, startOf(act, notice, 10));
  }
  const { pos, spec } = robot.state;
  // Goes up by 16 L, but stays at least 2 L below the top of the view. With L at 10, pos.y at 500
  // and the top at 400, it stops at 420 instead of 340.
  const y = Math.max(ground.view().top + 2 * spec.L, pos.y - 16 * spec.L);
  yield* walkTo(act, { x: pos.x, y }, { allowJump: true });
}

function* readPage(act: Act, sourceId: string, host: string): Gesture {
  showPage(act, sourceId);
  act.say('read', { host });
  const words = pagePart(act, sourceId, '.crawler-w');
  // The notes and the reading share one list of words, and the notes stay open until the chunks
  // are dealt with too.
  act.notes.open(words);
  yield* readWords(act, words, host);
  yield* keepChunks(act, pagePart(act, sourceId, '.crawler-chunk'));
  act.notes.close();
}

function* linkPassages(act: Act): Gesture {
  const { ground, sketch } = act;
  const [tab] = ground.all('.crawler-tab');
  // Without a tab the walk is left out, and the page is shown all the same.
  if (tab) {
    const { left, bottom, width } = ground.boxOf(tab);
    const below = { x: left + width / 2, y: bottom + 2.2 * act.robot.state.spec.L };
    yield* walkTo(act, below, { allowJump: true });
    yield* touch(act, centreOf(ground.boxOf(tab)));
  }
  showPage(act, 'synth');
  act.say('linking');
  for (const item of ground.all('.crawler-synth-item')) {
    yield* bringIntoView(act, item);
    yield* walkTo(act, centreOf(ground.boxOf(item)));
    yield* embrace(act, ground.boxOf(item));
    markHit(item);
    // showPage has emptied the thread, so it holds just the items embraced so far and grows by one
    // each round.
    sketch.thread.push(item);
    // Keeps hold for a moment; the release comes only when the gesture is resumed.
    yield HOLD_SECONDS;
    release(act);
  }
}

function startOf({ ground }: Act, element: Element, inset: number): Point {
  const { left, y, height } = ground.boxOf(element);
  return { x: left + inset, y: y + height / 2 };
}

function markHit(element: HTMLElement): void {
  element.dataset.hit = 'true';
}

/**
 * Marks every result of the source, whichever query it belongs to. A later mark replaces an
 * earlier one, so 'touched' gives way to 'kept' or 'dim'.
 */
function markResults({ ground }: Act, sourceId: string, mark: 'kept' | 'dim'): void {
  for (const { dataset } of ground.all('.crawler-result')) {
    if (dataset.source === sourceId) dataset.mark = mark;
  }
}

function queryPart({ ground }: Act, queryId: string, selector: string): HTMLElement[] {
  // The id is escaped because a quote or backslash in it would otherwise break the selector.
  return ground.all(`.crawler-q[data-query="${CSS.escape(queryId)}"] ${selector}`);
}

function pagePart({ ground }: Act, sourceId: string, selector: string): HTMLElement[] {
  return ground.all(`.crawler-page[data-page="${CSS.escape(sourceId)}"] ${selector}`);
}
