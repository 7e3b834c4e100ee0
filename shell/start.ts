// A running desktop: the browser, the windows of the application, and the way out.

import { mkdir, rm } from 'node:fs/promises';
import { join } from 'node:path';
import { type BrowserSession, startBrowser } from './browser/session.ts';
import { createListeners } from './listeners.ts';
import { DIALOG_PATH } from './page/messages.ts';
import { serveRequests } from './page/requests.ts';
import { pageScript } from './page/scripts.ts';
import type {
  Bounds,
  InvokeEvent,
  Shell,
  ShellOptions,
  ShellWindow,
  WindowOptions,
} from './types.ts';
import type { PageTarget } from './windows/target.ts';
import { createWindow, type ManagedWindow, type WindowHost, wait } from './windows/window.ts';

/** How long quitting waits for what is under way, in ms. */
const QUIT_PATIENCE = 10_000;
/** A browser that dies this often within a minute is given up. */
const MOST_RECOVERIES = 3;

export async function startShell(options: ShellOptions): Promise<Shell> {
  const { name, dataFolder, background = '#fff', unpackaged } = options;
  const visible = hasDisplay();
  if (!visible) console.info(`${name}: no display here, so it runs without a window.`);
  const transferFolder = join(dataFolder, 'browser/Transfer');

  const beforeQuit = createListeners<[]>();
  const willQuit = createListeners<[], void | Promise<void>>();
  const allClosed = createListeners<[]>();
  const activated = createListeners<[]>();
  const recovered = createListeners<['died' | 'hung']>();
  const windows: ManagedWindow[] = [];
  let focused: ShellWindow | undefined;
  let answerInvoke: Parameters<Shell['onInvoke']>[0] = () => {
    throw new Error('The application takes no requests yet');
  };

  let quitting: Promise<void> | undefined;
  let isEnding = false;
  const ended = Promise.withResolvers<void>();
  let recoveries: number[] = [];
  let opening: Promise<unknown> = Promise.resolve();

  const requests = serveRequests({
    mayLoad(url, frameId) {
      const owner = windows.find(({ page }) => page?.target.targetId === frameId);
      if (owner) return owner.mayLoad(url, true);
      return windows.every((window) => window.mayLoad(url, false));
    },
    ownPath: DIALOG_PATH,
    answerOwn: async () => 'null',
  });

  const host: WindowHost = {
    transferFolder,
    pageScript: () => pageScript(options.preload),
    answer: (event: InvokeEvent, channel, args) => answerInvoke(event, channel, args),
    focusChanged(window, isFocused) {
      if (isFocused) focused = window;
      else if (focused === window) focused = undefined;
    },
    closed(window) {
      windows.splice(windows.indexOf(window as ManagedWindow), 1);
      if (focused === window) focused = undefined;
      if (windows.length > 0 || quitting) return;
      if (allClosed.size > 0) allClosed.call();
      else void shell.quit();
    },
  };

  let browser = await start();
  /** The browser comes with a page: the first window takes it. */
  let spare: Promise<PageTarget> | undefined = browser.firstPage;

  async function start(): Promise<BrowserSession> {
    await rm(transferFolder, { recursive: true, force: true });
    const started = await startBrowser({
      dataFolder,
      background,
      requests,
      title: name,
      headless: !visible,
      debugPort: unpackaged ? process.env.ORVANE_DEBUG_PORT : undefined,
    });
    await mkdir(transferFolder, { recursive: true, mode: 0o700 });
    void started.ended.then(() => {
      if (!isEnding) void recover('died');
    });
    started.connection.on('Target.detachedFromTarget', ({ sessionId }) => {
      windows.find(({ page }) => page?.target.sessionId === sessionId)?.lose();
    });
    return started;
  }

  /** One window after the other, so that each gets the page that it asked for. */
  function showWindow(window: ManagedWindow, url: string): Promise<void> {
    const shown = opening.then(() => show(window, url));
    opening = shown.catch(() => {});
    return shown;
  }

  async function show(window: ManagedWindow, url: string): Promise<void> {
    const bounds = await openingBounds(window);
    if (spare) {
      const target = await spare;
      spare = undefined;
      await window.adopt(target);
      await window.setBounds(bounds);
      await window.load(url);
      return;
    }
    const page = browser.expectPage();
    await askForPage(url, bounds);
    await window.adopt(await page);
    await window.setBounds(bounds);
  }

  async function askForPage(url: string, { x, y, width, height }: Bounds): Promise<void> {
    const place = `left=${x},top=${y},width=${width},height=${height}`;
    const expression = `open(${JSON.stringify(url)}, '_blank', 'popup,noopener,${place}')`;
    for (const { page } of windows) {
      if (page?.relay === undefined) continue;
      const asked = page
        .tell('Runtime.evaluate', { expression, contextId: page.relay, userGesture: true })
        .then(() => true);
      if (await Promise.race([asked, wait(1000)])) return;
    }
    if (visible) browser.openFromOutside(url);
    else await browser.connection.send('Target.createTarget', { url, newWindow: true });
  }

  async function openingBounds({ options, lastBounds }: ManagedWindow): Promise<Bounds> {
    const { width, height } = { ...options, ...lastBounds };
    const [area] = await shell.workAreas();
    const { x, y } = lastBounds;
    if (x !== undefined && y !== undefined) return { x, y, width, height };
    const space = area ?? { x: 0, y: 0, width, height };
    const fitting = { width: Math.min(width, space.width), height: Math.min(height, space.height) };
    return {
      ...fitting,
      x: space.x + Math.round((space.width - fitting.width) / 2),
      y: space.y + Math.round((space.height - fitting.height) / 2),
    };
  }

  /** The browser is gone, the application is not: its windows come back where they were. */
  async function recover(cause: 'died' | 'hung'): Promise<void> {
    for (const window of windows) window.orphan();
    const now = Date.now();
    recoveries = [...recoveries.filter((time) => now - time < 60_000), now];
    if (recoveries.length > MOST_RECOVERIES) {
      console.error(`${name}: the browser keeps ending. ${name} ends too.`);
      await end();
      return;
    }
    console.warn(`${name}: the browser ${cause === 'died' ? 'ended' : 'hung'}; it starts again.`);
    browser = await start();
    spare = browser.firstPage;
    for (const window of [...windows]) await showWindow(window, window.url);
    recovered.call(cause);
  }

  async function end(): Promise<void> {
    isEnding = true;
    await within(QUIT_PATIENCE, Promise.all(allWindows.map((window) => window.settled())));
    await within(QUIT_PATIENCE, Promise.allSettled(willQuit.call()));
    await browser.close();
    ended.resolve();
  }
  const allWindows: ManagedWindow[] = [];

  const shell: Shell = {
    get windows() {
      return windows;
    },
    get focusedWindow() {
      return focused;
    },
    visible,
    ended: ended.promise,

    async openWindow(wanted: WindowOptions) {
      const window = createWindow(host, wanted);
      windows.push(window);
      allWindows.push(window);
      wanted.prepare?.(window);
      await showWindow(window, wanted.url);
      return window;
    },
    serve: requests.serve,
    serveScheme: requests.serveScheme,
    onInvoke(answer) {
      answerInvoke = answer;
    },

    onBeforeQuit: beforeQuit.add,
    onWillQuit: willQuit.add,
    onAllWindowsClosed: allClosed.add,
    onActivate: activated.add,
    onRecovered: recovered.add,
    quit() {
      quitting ??= (async () => {
        beforeQuit.call();
        for (const window of [...windows]) await window.close();
        if (windows.length > 0) quitting = undefined;
        else await end();
      })();
      return quitting;
    },

    async workAreas() {
      const target = windows.find(({ page }) => page)?.page?.target ?? (await spare);
      if (!target) return [];
      const { screenInfos } = await target.connection.sendTo(
        target.sessionId,
        'Emulation.getScreenInfos',
      );
      return screenInfos
        .sort((a, b) => Number(b.isPrimary) - Number(a.isPrimary))
        .map(({ availLeft, availTop, availWidth, availHeight }) => ({
          x: availLeft,
          y: availTop,
          width: availWidth,
          height: availHeight,
        }));
    },
    showMessageBox: notYet,
    pickPaths: notYet,
    popUpMenu: notYet,
    setApplicationMenu: async () => false,
    createTray: async () => undefined,
    notify: async () => false,
    registerShortcut: async () => undefined,
    copyText: notYet,
  };
  return shell;
}

async function notYet(): Promise<never> {
  throw new Error('The desktop layer cannot do this yet');
}

function hasDisplay(): boolean {
  if (process.platform !== 'linux') return true;
  return Boolean(process.env.DISPLAY || process.env.WAYLAND_DISPLAY);
}

async function within(patience: number, work: Promise<unknown>): Promise<void> {
  await Promise.race([work, wait(patience)]);
}
