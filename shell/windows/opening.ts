// Asks the browser for a window of its own, and decides where it stands.

import { ignoreGone } from '../browser/connection.ts';
import type { Bounds } from '../types.ts';
import { wait } from '../wait.ts';
import type { Page } from './page.ts';
import type { BrowserSession } from './session.ts';
import type { PageTarget } from './target.ts';

export interface OpeningHost {
  browser(): BrowserSession;
  /** Pages that stand in windows now. */
  pages(): Page[];
  visible: boolean;
}

export interface OpenedPage {
  target: PageTarget;
  isOnItsWay: boolean;
  /** Settles when the window stands where it should. */
  placed: Promise<void>;
}

export function createOpener({ browser, pages, visible }: OpeningHost) {
  let turn: Promise<unknown> = Promise.resolve();
  let spareOf: BrowserSession | undefined;
  let areas: Bounds[] = [];

  /** The browser comes with a window of its own: the first who asks gets it, not yet loaded. */
  async function takeSpare(): Promise<PageTarget | undefined> {
    if (spareOf === browser()) return undefined;
    spareOf = browser();
    return spareOf.firstPage;
  }

  /**
   * A page can open a window in no time; a new start of the browser's program can do it always.
   * Answers whether the window goes to its address by itself.
   */
  async function askForPage(
    url: string,
    { x, y, width, height }: Bounds,
    opened: Promise<PageTarget>,
  ): Promise<boolean> {
    const features = `popup,noopener,left=${x},top=${y},width=${width},height=${height}`;
    const expression = `open(${JSON.stringify(url)}, '_blank', '${features}')`;
    for (const page of pages()) {
      if (page.isStill) {
        const isSent = page.sendToOpen(url, '_blank', features);
        if (isSent && (await Promise.race([opened, wait(1000)]))) return true;
        continue;
      }
      if (page.relay === undefined) continue;
      const asked = page
        .tell('Runtime.evaluate', { expression, contextId: page.relay, userGesture: true })
        .then(
          () => true,
          () => false,
        );
      if (await Promise.race([asked, wait(1000)])) return true;
    }
    if (visible) browser().openFromOutside();
    else {
      const blank = { url: 'about:blank', newWindow: true };
      await browser().connection.send('Target.createTarget', blank);
    }
    return false;
  }

  async function place({ connection, targetId }: PageTarget, bounds: Bounds): Promise<void> {
    const { x: left, y: top, width, height } = bounds;
    const { windowId } = await connection.send('Browser.getWindowForTarget', { targetId });
    await connection.send('Browser.setWindowBounds', {
      windowId,
      bounds: { left, top, width, height },
    });
  }

  /** Only a page knows the displays: without one, they are as they were last seen. */
  async function workAreas(): Promise<Bounds[]> {
    try {
      const { connection, sessionId } =
        pages().find(({ isStill }) => !isStill)?.target ?? (await browser().firstPage);
      const { screenInfos } = await connection.sendTo(sessionId, 'Emulation.getScreenInfos');
      areas = screenInfos
        .sort((a, b) => Number(b.isPrimary) - Number(a.isPrimary))
        .map(({ availLeft, availTop, availWidth, availHeight }) => ({
          x: availLeft,
          y: availTop,
          width: availWidth,
          height: availHeight,
        }));
    } catch (error) {
      ignoreGone(error);
    }
    return areas;
  }

  return {
    workAreas,

    /**
     * A page in a window of its own. One after the other, so that each gets the page that it asked
     * for. Unless it is on its way, waiting for its debugger, the caller sends it to its address.
     */
    openPage(url: string, bounds: Bounds): Promise<OpenedPage> {
      const opened = turn.then(async () => {
        const spare = await takeSpare();
        const next = spare ? Promise.resolve(spare) : browser().expectPage();
        const isOnItsWay = !spare && (await askForPage(url, bounds, next));
        const target = await next;
        return { target, isOnItsWay, placed: place(target, bounds).catch(ignoreGone) };
      });
      turn = opened.catch(() => {});
      return opened;
    },

    /** Bounds that fit the screen: in the middle of `around`, or of the main display. */
    async centre(width: number, height: number, around?: Bounds): Promise<Bounds> {
      const [area = { x: 0, y: 0, width, height }] = await workAreas();
      const space = around ?? area;
      const fitting = { width: Math.min(width, area.width), height: Math.min(height, area.height) };
      return {
        ...fitting,
        x: Math.max(0, space.x + Math.round((space.width - fitting.width) / 2)),
        y: Math.max(0, space.y + Math.round((space.height - fitting.height) / 2)),
      };
    },
  };
}
