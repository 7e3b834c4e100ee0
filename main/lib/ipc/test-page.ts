// For tests of handlers: a page of the application that asks through the trust guard.

import type { ShellWindow } from '../../../shell/types.ts';
import { answerInvoke, installIpcBoundary } from './guard.ts';

const PAGE = 'https://app.orvane.invalid/index.html';

/** `push` hears what the main process tells the page. */
export function openTestPage(push: ShellWindow['push'] = () => {}) {
  const window = { id: 1, push, onClosed() {}, onNavigate() {} } as unknown as ShellWindow;
  installIpcBoundary([PAGE])(window);
  const event = { window, frame: { url: PAGE, isMain: true } };
  return {
    window,
    /** The answer, unchecked, or the error as the page would see it. */
    async ask(channel: string, ...args: unknown[]): Promise<unknown> {
      return answerInvoke(event, channel, args);
    },
  };
}
