/*
 * Runs the banner for a blocked vault in a real browser against a fake registry whose status is
 * held in one variable. The banner learns of a state in two ways, and the tests use both: push
 * calls its listener at once, while a refresh reads the variable asynchronously and has to be
 * polled for. A successful reset changes that variable itself, so the banner goes away through the
 * same path as in use. Buttons are found by their French labels.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { userEvent } from 'vitest/browser';
import { eventBus } from '#base/page/event-bus.ts';
import type { RegistryStatus } from '#vault/common/registry/refusals.ts';
import { createRegistryBlockedBanner } from './registry-banner.ts';

/**
 * The cause of the banner in the page, or undefined when there is none, so one helper checks both
 * presence and reason.
 */
const shown = () => document.querySelector<HTMLElement>('.registry-blocked')?.dataset.cause;
const button = (name: string) =>
  [...document.querySelectorAll('button')].find(({ textContent }) => textContent === name)!;

let status: RegistryStatus;
let push: (status: RegistryStatus) => void;
let banner: { destroy(): void };
/**
 * Sets the state to ok before it answers, so the refresh that follows registry:reset finds a vault
 * that is no longer blocked.
 */
const resetLocalHistory = vi.fn(async () => {
  status = { state: 'ok' };
  return { ok: true as const, archived: 12, cause: 'key_lost' as const };
});

beforeEach(() => {
  status = { state: 'blocked', cause: 'key_lost' };
  globalThis.orvane = {
    registry: {
      status: async () => status,
      onStatusChanged: (listener) => {
        push = listener;
        return () => {};
      },
      resetLocalHistory,
    },
  };
  banner = createRegistryBlockedBanner();
});
afterEach(() => {
  banner.destroy();
  globalThis.orvane = undefined;
});

test('a blocked vault says so until the user puts it off, and again when a note is not saved', async () => {
  await expect.poll(shown).toBe('key_lost');
  button('Plus tard').click();
  // The cause the user has just put off, so the banner stays away. The registry:blocked event then
  // forgets that, and the status, still key_lost, brings it back.
  push({ state: 'blocked', cause: 'key_lost' });
  expect(shown()).toBeUndefined();
  eventBus.emit('registry:blocked', {});
  await expect.poll(shown).toBe('key_lost');
  // Another cause replaces the banner in place, without a refresh, so it can be checked at once.
  push({ state: 'blocked', cause: 'journal_missing' });
  expect(shown()).toBe('journal_missing');
  push({ state: 'ok' });
  expect(shown()).toBeUndefined();
});

test('a reset is not offered where it cannot help', async () => {
  await expect.poll(shown).toBe('key_lost');
  push({ state: 'blocked', cause: 'journal_elsewhere' });
  // Only the button that puts the banner off is left for this cause.
  expect([...document.querySelectorAll('.registry-blocked button')]).toHaveLength(1);
});

test('the history is put aside only when the user agrees', async () => {
  const archived = vi.fn();
  const unsubscribe = eventBus.on('registry:reset', archived);
  await expect.poll(shown).toBe('key_lost');
  const reset = button('Réinitialiser l’historique local de ce vault');
  reset.click();
  await userEvent.keyboard('{Escape}');
  // The button is disabled while the question is open and comes back once it is refused, which
  // also shows that the answer has arrived.
  await expect.poll(() => reset.disabled).toBe(false);
  expect(resetLocalHistory).not.toHaveBeenCalled();

  reset.click();
  // The question opens with the focus on its cancel button, so Enter alone would refuse; Tab moves
  // on to the button that agrees.
  await expect.poll(() => document.activeElement?.textContent).toBe('Annuler');
  await new Promise(requestAnimationFrame); // the question takes the keyboard once more with its first frame
  await userEvent.keyboard('{Tab}{Enter}');
  await expect.poll(shown).toBeUndefined();
  expect(resetLocalHistory).toHaveBeenCalledWith({
    actor: 'user',
    tool: 'registry-reset',
    approvedPaths: ['.orvane/journal'],
    confirmed: true,
  });
  // The count passed on in the event is the one that the registry answered with.
  expect(archived).toHaveBeenCalledWith({ archived: 12 });
  unsubscribe();
});
