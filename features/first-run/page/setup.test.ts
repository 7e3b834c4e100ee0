import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { installSetup } from './setup.ts';

beforeEach(() => localStorage.clear());
afterEach(() => {
  globalThis.orvane = undefined;
});

const setup = () => document.querySelector('#onboarding-setup.on');

test('the first run goes on in its own window where there is one, else within this one', async () => {
  const reopen = vi.fn(async () => ({ ok: true as const }));
  globalThis.orvane = { onboarding: { reopen } };
  await installSetup()();
  expect(reopen).toHaveBeenCalledOnce();
  expect(document.querySelector('#onboarding-setup')).toBeNull(); // not even loaded

  globalThis.orvane = {};
  const startAgain = installSetup();
  await expect.poll(setup).not.toBeNull();
  document.querySelector<HTMLElement>('[data-action="skip"]')!.click();
  await expect.poll(setup).toBeNull();
  await startAgain();
  expect(setup()).not.toBeNull();
});
