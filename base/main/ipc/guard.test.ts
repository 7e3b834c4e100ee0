import { beforeEach, expect, test, vi } from 'vitest';
import type { ShellWindow } from '#shell/types.ts';

const MAIN = 'https://app.orvane.invalid/index.html';
const OTHER = 'https://app.orvane.invalid/onboarding.html';

let guard: typeof import('./guard.ts');
beforeEach(async () => {
  vi.resetModules(); // the gate is closed at the start of each run
  guard = await import('./guard.ts');
  guard.handleTrusted('test:ask', (_event, word) => `heard ${word}`);
});

function openWindow(id: number) {
  let closed = () => {};
  let allows = (_url: string, _isMain: boolean) => true;
  const window = {
    id,
    onClosed: (listener: () => void) => (closed = listener),
    onNavigate: (allow: typeof allows) => (allows = allow),
  } as unknown as ShellWindow;
  return {
    window,
    close: () => closed(),
    allows: (url: string, isMain = true) => allows(url, isMain),
    ask: (url = MAIN, isMain = true) =>
      guard.answerInvoke({ window, frame: { url, isMain } }, 'test:ask', ['you']),
  };
}

test('nobody is answered before the application has named its documents', () => {
  expect(openWindow(1).ask).toThrow('Untrusted IPC sender');
});

test('our documents in our windows are answered, and nobody else', () => {
  const secure = guard.installIpcBoundary([MAIN, OTHER]);
  const ours = openWindow(1);
  secure(ours.window);
  expect(ours.ask()).toBe('heard you');
  expect(ours.ask(`${OTHER}?mode=pickUniverse#x`)).toBe('heard you');

  const refused = 'Untrusted IPC sender';
  expect(() => ours.ask(MAIN, false), 'an iframe').toThrow(refused);
  expect(() => ours.ask('https://evil.example/index.html'), 'a foreign page').toThrow(refused);
  expect(() => ours.ask('https://me:pw@app.orvane.invalid/index.html')).toThrow(refused);
  expect(() => ours.ask('no address')).toThrow(refused);
  expect(openWindow(2).ask, 'a window we did not open').toThrow(refused);
  ours.close();
  expect(ours.ask, 'a closed window').toThrow(refused);
});

test('a window shows our documents only', () => {
  const secure = guard.installIpcBoundary([MAIN, OTHER]);
  const { window, allows } = openWindow(1);
  secure(window);
  expect(allows(OTHER)).toBe(true);
  expect(allows(MAIN, false)).toBe(false);
  expect(allows('https://example.org/')).toBe(false);
});
