// For tests of handlers: a page of the application that asks through the trust guard.

import { readFile, rm } from 'node:fs/promises';
import { JsonFile } from '../../../shell/index.ts';
import type { ShellWindow } from '../../../shell/types.ts';
import { answerInvoke, installIpcBoundary } from './guard.ts';

export const TEST_PAGE = 'https://app.orvane.invalid/index.html';

/** `push` hears what the main process tells the page. */
export function openTestPage(push: ShellWindow['push'] = () => {}) {
  const window = { id: 1, push, onClosed() {}, onNavigate() {} } as unknown as ShellWindow;
  installIpcBoundary([TEST_PAGE])(window);
  const event = { window, frame: { url: TEST_PAGE, isMain: true } };
  return {
    window,
    /** The answer, unchecked, or the error as the page would see it. */
    async ask(channel: string, ...args: unknown[]): Promise<unknown> {
      const answer = await answerInvoke(event, channel, args);
      if (!(answer instanceof JsonFile)) return answer;
      const text = await readFile(answer.path, 'utf8');
      await rm(answer.path);
      return JSON.parse(text);
    },
  };
}
