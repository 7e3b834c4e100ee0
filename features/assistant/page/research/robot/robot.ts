// A small robot acts out a web research on the pages of the small browser. It only plays: the
// research itself knows nothing of it.

import { createFrameGate } from '#base/page/frame-gate.ts';
import { translate } from '#base/page/i18n.ts';
import { onPageActiveChange } from '#base/page/page-activity.ts';
import { onThemeChange } from '#base/page/theme.ts';
import type { CrawlerBrowser } from '../browser/browser.ts';
import type { CrawlerEvent } from '../events.ts';
import type { ResearchState } from '../state.ts';
import { researchLiveLine } from '../texts.ts';
import type { Act } from './act.ts';
import { createRobotSim } from './body.ts';
import { drawRobot } from './body-drawing.ts';
import { actOut } from './gestures.ts';
import { createGround } from './ground.ts';
import { createPageNotes } from './page-notes.ts';
import { createPlayer, type Gesture } from './player.ts';
import { clamp } from './points.ts';
import { createEventQueue, HURRY_SPEED } from './queue.ts';
import { drawLabel, drawSketch, type Sketch, type SketchColours } from './sketch.ts';

export interface CrawlerRobotOptions {
  browser: CrawlerBrowser;
  /** Says what the robot is at; without a text the research speaks for itself. */
  setLive(text?: string): void;
  /** The research is over and acted out, or nobody can see the robot any more. */
  onDone(): void;
}

export type CrawlerRobot = ReturnType<typeof mountCrawlerRobot>;

const PARCEL_SECONDS = 0.4;
/**
 * Caps the step after a stalled frame. At hurry speed it still comes to 0.1 × 16 = 1.6 played
 * seconds.
 */
const MOST_FRAME_SECONDS = 0.1;
const FADE_MS = 500;

export function mountCrawlerRobot({ browser, setLive, onDone }: CrawlerRobotOptions) {
  const canvas = document.createElement('canvas');
  canvas.className = 'crawler-canvas';
  canvas.ariaHidden = 'true';
  const context = canvas.getContext('2d')!;
  const notes = createPageNotes();
  browser.dom.append(notes.dom, canvas);
  browser.setLed(true);

  // The canvas must be in the document by now, or its width would be 0 and the unit would fall to
  // its minimum.
  const L = unitFor(canvas);
  const corner = { x: 3 * L, y: browser.scroller.offsetTop + 3 * L };
  const robot = createRobotSim({ L, pos: corner, heading: Math.PI / 2 });
  const ground = createGround(browser, canvas, robot);
  const queue = createEventQueue();
  const sketch: Sketch = { thread: [], parcels: [] };
  const act: Act = {
    robot,
    browser,
    ground,
    notes,
    sketch,
    // Reads `speed` at each call, so gestures notice a hurry midway. The comparison is exact
    // because `speedAt` returns this very constant, and otherwise at most 8.
    hurries: () => speed === HURRY_SPEED,
    say: (line, values) => setLive(translate(`crawler.live.${line}`, values)),
  };
  const player = createPlayer({ next: nextGesture, live, hurries: act.hurries });
  let colours: SketchColours;
  let speed = 1;
  let lastFrame: number | undefined;
  let isOver = false;

  // Called by the player when no gesture is running. Once an event's state is no longer running,
  // `isOver` stays true, and the frame loop reports the end after the last movement.
  function nextGesture(): Gesture | undefined {
    const queued = queue.next();
    if (!queued) return undefined;
    isOver ||= queued.state.status !== 'running';
    setLive(researchLiveLine(queued.state));
    return actOut(act, queued);
  }

  function live(seconds: number): void {
    // Scrolls before the robot steps, so its limbs have moved along with the page when the step is
    // worked out.
    ground.scroll(seconds);
    robot.step(seconds);
    // `done` runs from 0 to 1: a step of 0.1 seconds adds 0.25, and at 1 the parcel is dropped.
    for (const parcel of sketch.parcels) parcel.done += seconds / PARCEL_SECONDS;
    sketch.parcels = sketch.parcels.filter(({ done }) => done < 1);
  }

  /** Without anything to do there are no frames. */
  const frames = createFrameGate((time) => {
    // The first frame after a rest has no predecessor and lets no time pass, so the pause is not
    // played back as one jump.
    const seconds = Math.min(MOST_FRAME_SECONDS, (time - (lastFrame ?? time)) / 1000);
    // Set before `play`, since the player and the gestures ask `hurries` while they run.
    speed = queue.speedAt(performance.now(), player.isActing());
    player.play(seconds * speed);
    draw();
    // The queue may still hold events without a gesture running, as the player stops after one
    // finished gesture per frame when hurrying. Leftover movement also keeps the frames going.
    const isBusy = player.isActing() || !queue.isEmpty() || isMoving();
    lastFrame = isBusy ? time : undefined;
    if (isBusy) return true;
    // Reached only when nothing is queued, played or moving, so the end is reported after the last
    // parcel has gone.
    if (isOver) {
      onDone();
    } else {
      canvas.dataset.idle = 'true';
      act.say('waiting');
    }
    return false;
  });

  // A scroll, limbs not yet settled, a sensor that has not returned to 0 or a parcel under way
  // each count as movement.
  function isMoving(): boolean {
    const isStill = ground.isStill() && robot.isSettled() && robot.state.sensor === 0;
    return !isStill || sketch.parcels.length > 0;
  }

  function draw(): void {
    // Canvas pixels for each CSS pixel, so everything is drawn in the same units that `boxOf`
    // measures in. `setTransform` replaces the old scale instead of multiplying it.
    const scale = canvas.width / canvas.clientWidth;
    context.setTransform(scale, 0, 0, scale, 0, 0);
    context.clearRect(0, 0, canvas.clientWidth, canvas.clientHeight);
    const scene = { context, colours, ground, robot };
    drawSketch(scene, sketch, notes);
    drawRobot(context, robot.state, colours);
    // Counters and label belong to an open page. The label comes last and lies on top of the
    // robot.
    if (!notes.isOpen()) return;
    notes.showCounts();
    drawLabel(scene, translate('crawler.robot.label', { n: notes.wordsPerSecond() }));
  }

  function fit(): void {
    const { clientWidth, clientHeight } = canvas;
    // A canvas without an area cannot be seen, and dividing by its width in `draw` would give no
    // usable scale.
    if (clientWidth === 0 || clientHeight === 0) {
      onDone();
      return;
    }
    // Sharp on dense screens, but at most twice the size: 400 CSS pixels at a ratio of 3 become
    // 800, not 1200.
    const density = Math.min(2, devicePixelRatio);
    canvas.width = Math.round(clientWidth * density);
    canvas.height = Math.round(clientHeight * density);
    robot.resize(unitFor(canvas));
    // Setting the width or height wipes a canvas, so it has to be drawn again even when the robot
    // rests.
    frames.start();
  }

  const sizes = new ResizeObserver(fit);
  sizes.observe(canvas);
  // Marks are drawn where their words lie at the moment, so a page scrolled by hand needs a new
  // frame too.
  browser.scroller.addEventListener('scroll', frames.start);
  const subscriptions = [
    onThemeChange(() => {
      colours = readColours(canvas);
      frames.start();
    }),
    onPageActiveChange((isActive) => {
      if (!isActive) onDone();
    }),
  ];

  return {
    observe(event: CrawlerEvent, state: ResearchState): void {
      // Stamped with the clock that the frames pass to `speedAt`; `event.at` plays no part in the
      // speed.
      queue.add({ event, state, receivedAt: performance.now() });
      delete canvas.dataset.idle;
      frames.start();
    },
    /** The pages then show by themselves all that is known. */
    destroy(): void {
      // Everything that could start another frame is unhooked before the gate is disposed of.
      for (const unsubscribe of subscriptions) unsubscribe();
      sizes.disconnect();
      browser.scroller.removeEventListener('scroll', frames.start);
      frames.dispose();
      notes.dom.remove();
      // The last picture fades out for half a second, so the canvas outlives the robot for that
      // long.
      canvas.animate({ opacity: 0 }, FADE_MS).onfinish = () => canvas.remove();
      browser.setLed(false);
      setLive();
    },
  };
}

/**
 * 3% of the width within limits: 400 pixels give 12, while 300 would give 9 and are raised to 9.5.
 */
function unitFor({ clientWidth }: HTMLCanvasElement): number {
  return clamp(0.03 * clientWidth, 9.5, 14);
}

/**
 * A canvas context cannot resolve CSS variables, so their values are read here, and again on each
 * change of theme.
 */
function readColours(canvas: HTMLCanvasElement): SketchColours {
  const style = getComputedStyle(canvas);
  const token = (name: string) => style.getPropertyValue(`--${name}`).trim();
  const accent = token('accent');
  return {
    ink: style.color,
    surface: token('surf-1'),
    shadow: token('veil'),
    accent,
    frame: accent,
    highlight: token('trysk-magenta'),
    underline: token('trysk-amber'),
    circle: token('trysk-emerald'),
    font: `10px ${style.fontFamily}`,
  };
}
