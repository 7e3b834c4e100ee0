// For tests of handlers: a page of the application that asks through the trust guard.

import { readFile, rm } from 'node:fs/promises';
import { JsonFile } from '#shell/index.ts';
import { createCodec } from '#shell/page/codec.ts';
import type { ShellWindow } from '#shell/types.ts';
import { answerInvoke, installIpcBoundary } from './guard.ts';

const { unpack } = createCodec();

export const TEST_PAGE = 'https://app.orvane.invalid/index.html';

/** `push` hears what the main process tells the page. */
export function openTestPage(push: ShellWindow['push'] = () => {}) {
  const silent = { onClosed() {}, onNavigate() {}, onLoaded() {} };
  const window = { id: 1, push, ...silent } as unknown as ShellWindow;
  installIpcBoundary([TEST_PAGE])(window);
  const event = { window, frame: { url: TEST_PAGE, isMain: true } };
  return {
    window,
    /** The answer, unchecked, or the error as the page would see it. */
    async ask(channel: string, ...args: unknown[]): Promise<unknown> {
      const answer = await answerInvoke(event, channel, args);
      if (!(answer instanceof JsonFile)) return answer;
      const file = await readFile(answer.path);
      await rm(answer.path);
      const { lists, bytes } = answer.behind;
      let end = file.length;
      const parts = (lists ?? (bytes === undefined ? [] : [bytes])).toReversed().map((size) => {
        end -= size;
        const part = file.subarray(end, end + size);
        return lists ? JSON.parse(part.toString()) : new Uint8Array(part);
      });
      return unpack(JSON.parse(file.toString('utf8', 0, end)), parts.reverse());
    },
  };
}
