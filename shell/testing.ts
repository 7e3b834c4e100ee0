// A desktop for tests: one browser a file, with pages made on the spot.

import { mkdtemp, rm } from 'node:fs/promises';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { startShell } from './start.ts';
import type { InvokeEvent, Shell, ShellWindow } from './types.ts';
import type { ManagedWindow } from './windows/window.ts';

export const ORIGIN = 'https://app.orvane.invalid';

/** Gives pages `invoke(channel, ...args)`, `on(event, listener)` and the rest of their end. */
const PRELOAD = `Object.assign(window, {
  invoke: (channel, ...args) => shell.invoke(channel, args),
  on: shell.subscribe,
  zoom: shell.setZoomFactor,
  pathOf: shell.pathOf,
});`;

export type Answer = (args: unknown[], event: InvokeEvent) => unknown;

export interface TestShell {
  shell: Shell;
  dataFolder: string;
  /** Answers by channel; tests put theirs in. */
  answers: Map<string, Answer>;
  /** Documents by path. */
  pages: Map<string, string>;
  /** A window that shows `html`, loaded. */
  open(html?: string): Promise<ShellWindow>;
  end(): Promise<void>;
}

export async function startTestShell(): Promise<TestShell> {
  const dataFolder = await mkdtemp(join(tmpdir(), 'shell-'));
  const shell = await startShell({
    name: 'Test',
    dataFolder,
    preload: PRELOAD,
    unpackaged: true,
  });
  const answers = new Map<string, Answer>();
  const pages = new Map<string, string>();
  let lastPage = 0;
  shell.onAllWindowsClosed(() => {});
  shell.serve(ORIGIN, ({ url }) => {
    const html = pages.get(new URL(url).pathname);
    const headers = { 'content-type': 'text/html; charset=utf-8' };
    return { status: html === undefined ? 404 : 200, headers, body: html ?? '' };
  });
  shell.onInvoke((event, channel, args) => {
    const answer = answers.get(channel);
    if (!answer) throw new Error(`Nobody answers ${channel}`);
    return answer(args, event);
  });
  return {
    shell,
    dataFolder,
    answers,
    pages,
    async open(html = '') {
      const path = `/page-${++lastPage}`;
      pages.set(path, `<!doctype html><title>Test</title>${html}`);
      const loaded = Promise.withResolvers<void>();
      const window = await shell.openWindow({
        url: ORIGIN + path,
        width: 800,
        height: 600,
        prepare: (opened) => void opened.onLoaded(loaded.resolve),
      });
      await loaded.promise;
      await window.evaluate('new Promise(requestAnimationFrame)'); // before it, clicks are lost
      return window;
    },
    async end() {
      await shell.quit();
      await rm(dataFolder, { recursive: true, force: true, maxRetries: 5 });
    },
  };
}

/** The id of the browser's process. */
export async function browserOf(window: ShellWindow): Promise<number> {
  const { connection } = (window as ManagedWindow).page!.target;
  const { processInfo } = await connection.send('SystemInfo.getProcessInfo');
  return processInfo.find(({ type }) => type === 'browser')!.id;
}
