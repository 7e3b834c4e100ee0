// The small browser as the ground the robot walks on: where things lie, and pages that roll away
// under its feet.

import type { CrawlerBrowser } from '../browser/browser.ts';
import type { RobotSim } from './body.ts';
import type { Point } from './points.ts';

export type Ground = ReturnType<typeof createGround>;

/** In L a second. */
const SCROLL_SPEED = 22;
/**
 * In pixels: a box closer than this to the top or bottom edge of the view counts as out of sight.
 */
const MARGIN = 28;

export function createGround(
  { dom, scroller }: Pick<CrawlerBrowser, 'dom' | 'scroller'>,
  canvas: HTMLCanvasElement,
  robot: RobotSim,
) {
  /** Pixels still to scroll; pages move by whole ones. */
  let toScroll = 0;
  // Pixels already due but not yet applied; the fraction stays here between frames, so slow
  // scrolling adds up instead of being lost.
  let begun = 0;

  // Measured from the corner of the canvas, the same plane the robot's positions use. It holds
  // only until the next scroll.
  function boxOf(element: Element): DOMRect {
    const { x, y, width, height } = element.getBoundingClientRect();
    const origin = canvas.getBoundingClientRect();
    return new DOMRect(x - origin.x, y - origin.y, width, height);
  }

  /** The front legs pull the page along. */
  function stride(direction: number): void {
    const { pos, limbs, spec } = robot.state;
    for (const [id, side] of [
      ['G1', -1],
      ['D1', 1],
    ] as const) {
      // A foot far enough ahead keeps its place. With L = 10, scrolling down and the body at y
      // 100, a foot at 103 stays while one at 95 is sent to 132.
      if ((limbs[id].tip.y - pos.y) * direction >= 0.3 * spec.L) continue;
      const ahead = { x: pos.x + side * 1.1 * spec.L, y: pos.y + direction * 3.2 * spec.L };
      robot.setLimbTarget(id, ahead);
    }
  }

  function endScroll(): void {
    [toScroll, begun] = [0, 0];
    for (const id of ['G1', 'D1'] as const) robot.setLimbTarget(id);
  }

  return {
    boxOf,
    all: (selector: string) => [...dom.querySelectorAll<HTMLElement>(selector)],
    view: () => boxOf(scroller),
    isStill: () => toScroll === 0,
    scrollTo(element: Element): void {
      const [box, view] = [boxOf(element), boxOf(scroller)];
      // Puts the bottom edge at 55% of the view: in a view 200 high, a box ending at 190 asks for
      // 80 pixels and ends up at 110.
      if (box.bottom > view.bottom - MARGIN) toScroll = box.bottom - view.top - 0.55 * view.height;
      else if (box.top < view.top + MARGIN) toScroll = box.top - view.top - 0.3 * view.height;
      if (Math.abs(toScroll) < 1) toScroll = 0;
    },
    scroll(seconds: number): void {
      if (toScroll === 0) return;
      const direction = Math.sign(toScroll);
      begun += Math.min(Math.abs(toScroll), SCROLL_SPEED * robot.state.spec.L * seconds);
      const whole = Math.trunc(begun) * direction;
      if (whole === 0) return;
      const before = scroller.scrollTop;
      scroller.scrollTop += whole;
      const moved = scroller.scrollTop - before;
      begun -= Math.abs(whole);
      toScroll -= whole;
      const view = boxOf(scroller);
      const isOnPage = ({ y }: Point) => y >= view.top && y <= view.bottom;
      // Limbs shift by what the page really moved, since the browser stops `scrollTop` at either
      // end.
      robot.shiftLimbs({ x: 0, y: -moved }, isOnPage);
      // A page that cannot move further ends the scroll, or `isStill` would stay false and whoever
      // waits for it would hang.
      if (moved === 0 || Math.abs(toScroll) < 1) endScroll();
      else stride(direction);
    },
  };
}

export function centreOf({ x, y, width, height }: DOMRect): Point {
  return { x: x + width / 2, y: y + height / 2 };
}
