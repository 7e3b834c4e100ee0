// Escape stops a page that is still loading, as in any browser: the window would stay empty for good.

import { ignoreGone } from '../browser/connection.ts';
import { listenToPage, type PageTarget } from './target.ts';

/** A page that has not even set out by then was stopped before anybody listened. In ms. */
const SET_OUT = 1500;
/** A page that stops as often is not there. */
const MOST_LOADS = 10;

/** What was stopped before it was whole loads again. `goal` is where the page shall go. */
export function loadWhole(target: PageTarget, goal: string): { stop(): void } {
  const { connection, sessionId, targetId } = target;
  const page = listenToPage(target);
  let hasSetOut = false;
  let hasDocument = false; // one of ours, not what the browser came with
  let isWhole = false;
  let loads = 0;

  function load(): void {
    if (++loads > MOST_LOADS) return;
    void connection.sendTo(sessionId, 'Page.navigate', { url: goal }).catch(ignoreGone);
  }

  page.on('Page.frameStartedNavigating', ({ frameId, url }) => {
    if (frameId !== targetId || !isOurs(url)) return;
    hasSetOut = true;
    if (!hasDocument) goal = url;
  });
  page.on('Page.frameNavigated', ({ frame }) => {
    if (frame.id !== targetId || !isOurs(frame.url)) return;
    hasSetOut = hasDocument = true;
    isWhole = false;
    goal = frame.url + (frame.urlFragment ?? '');
  });
  page.on('Page.loadEventFired', () => {
    isWhole = hasDocument;
  });
  page.on('Page.frameStoppedLoading', ({ frameId }) => {
    if (frameId === targetId && hasSetOut && !isWhole) load();
  });
  const patience = setTimeout(() => !hasSetOut && load(), SET_OUT);
  return {
    stop() {
      clearTimeout(patience);
      page.stop();
    },
  };
}

function isOurs(url: string): boolean {
  return url.startsWith('https:');
}
