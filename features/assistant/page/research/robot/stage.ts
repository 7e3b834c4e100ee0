// Calls the robot when there is a research to act out and somebody to see it.

import { prefersStillness } from '#base/page/motion.ts';
import { isPageActive } from '#base/page/page-activity.ts';
import type { CrawlerBrowser } from '../browser/browser.ts';
import type { CrawlerEvent } from '../events.ts';
import type { ResearchState } from '../state.ts';
import type { CrawlerRobot, CrawlerRobotOptions } from './robot.ts';

export function createRobotStage(options: Omit<CrawlerRobotOptions, 'onDone'>) {
  let robot: CrawlerRobot | undefined;
  let shown: ResearchState | undefined;
  let isCalled = false;

  async function call(): Promise<void> {
    isCalled = true;
    const { mountCrawlerRobot } = await import('./robot.ts');
    isCalled = false;
    if (isWanted(options.browser, shown)) {
      robot = mountCrawlerRobot({ ...options, onDone: leave });
    }
  }

  function leave(): void {
    const leaving = robot;
    robot = shown = undefined;
    leaving?.destroy();
  }

  return {
    leave,
    /** `event` is what led to the state, if it is new. */
    show(state: ResearchState, event?: CrawlerEvent): void {
      shown = state;
      if (robot && event) robot.observe(event, state);
      else if (!robot && !isCalled && isWanted(options.browser, state)) void call();
    },
  };
}

/** Pages that somebody turns by hand are left alone. */
function isWanted(browser: CrawlerBrowser, state: ResearchState | undefined): boolean {
  const isSeen = isPageActive() && browser.dom.checkVisibility();
  return state?.status === 'running' && isSeen && !browser.isTakenOver() && !prefersStillness();
}
