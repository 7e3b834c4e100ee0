import { beforeEach, expect, test, vi } from 'vitest';
import { CONFIRM_BUTTON, type ConsentRequest } from './dialog.ts';
import { createConsentGate } from './gate.ts';

const VAULT: ConsentRequest = { kind: 'vault-root', path: '/v' };
const BRIDGE: ConsentRequest = { kind: 'mcp-bridge' };
const NO = CONFIRM_BUTTON + 1;

let now: number;
beforeEach(() => {
  now = 1_000_000;
  vi.spyOn(console, 'warn').mockReturnValue();
});

function createGate(show = vi.fn(async () => NO)) {
  const ask = createConsentGate({ show, language: () => 'fr', now: () => now });
  return { ask, show };
}

async function refuseAt(ask: (request: ConsentRequest) => unknown, ...seconds: number[]) {
  for (const second of seconds) {
    now = 1_000_000 + second * 1000;
    await ask(VAULT);
  }
}

test('three refusals within two minutes silence that kind for a minute', async () => {
  const { ask, show } = createGate();
  await refuseAt(ask, 0, 10, 119, 120);
  expect(show).toHaveBeenCalledTimes(3);
  await ask(BRIDGE);
  expect(show).toHaveBeenCalledTimes(4);
  await refuseAt(ask, 179);
  expect(show).toHaveBeenCalledTimes(5);
});

test('old refusals and those before a yes do not count', async () => {
  const { ask, show } = createGate();
  await refuseAt(ask, 0, 70, 130, 131);
  expect(show).toHaveBeenCalledTimes(4);

  const other = createGate();
  await refuseAt(other.ask, 0, 1);
  other.show.mockResolvedValueOnce(CONFIRM_BUTTON);
  expect(await other.ask(VAULT)).toBe(true);
  await refuseAt(other.ask, 2, 3, 4);
  expect(other.show).toHaveBeenCalledTimes(6);
});

test('a second question is refused while one is open', async () => {
  let answer = (_button: number) => {};
  const { ask } = createGate(vi.fn(() => new Promise<number>((resolve) => (answer = resolve))));
  const first = ask(VAULT);
  expect(await ask(BRIDGE)).toBe(false);
  answer(CONFIRM_BUTTON);
  expect(await first).toBe(true);
});

test('a box that cannot be shown means no, and the next one is shown', async () => {
  const { ask, show } = createGate();
  for (const _ of [1, 2, 3]) {
    show.mockRejectedValueOnce(new Error('no display'));
    expect(await ask(VAULT)).toBe(false);
  }
  show.mockResolvedValueOnce(CONFIRM_BUTTON);
  expect(await ask(VAULT)).toBe(true);
});
