import { setTimeout as wait } from 'node:timers/promises';
import { afterEach, expect, test, vi } from 'vitest';
import { answerInvoke, installIpcBoundary } from '#base/main/ipc/guard.ts';
import type { InvokeEvent, ShellWindow } from '#shell/types.ts';
import { currentWriteContext, handleRegisteredWrite } from './call-context.ts';

const url = 'https://app.orvane.invalid/index.html';
const window = { id: 1, onClosed: () => {}, onNavigate: () => {} } as unknown as ShellWindow;
installIpcBoundary([url])(window);
const event: InvokeEvent = { window, frame: { url, isMain: true } };

afterEach(() => vi.restoreAllMocks());

test('calls side by side each see their own context', async () => {
  handleRegisteredWrite('test:write', async (_event, delay) => {
    await wait(Number(delay));
    return currentWriteContext().tool;
  });
  const call = (tool: string, delay: number) =>
    answerInvoke(event, 'test:write', [delay, { actor: 'user', tool }]);
  expect(await Promise.all([call('editor', 20), call('undo', 1)])).toEqual(['editor', 'undo']);
  expect(currentWriteContext).toThrow('WRITE_CONTEXT_REQUIRED');
});

test.each([
  ['without arguments', []],
  ['that leaves the context out', ['a.md', 'text']],
])('a call %s never reaches its handler', async (_case, args) => {
  vi.spyOn(console, 'warn').mockImplementation(() => {});
  const handler = vi.fn();
  handleRegisteredWrite(`test:refused${args.length}`, handler);
  const call = answerInvoke(event, `test:refused${args.length}`, args);
  await expect(call).rejects.toThrow('WRITE_CONTEXT_REQUIRED');
  expect(handler).not.toHaveBeenCalled();
});
