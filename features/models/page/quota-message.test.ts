import { expect, test, vi } from 'vitest';
import { eventBus } from '#base/page/event-bus.ts';
import { quotaMessage, toastQuotaExceeded } from './quota-message.ts';

test('a reached limit says which, until when and what helps', () => {
  const { title, sub } = quotaMessage('network_monthly', 'en', new Date(2026, 11, 24, 10));
  expect(title).toBe('Free AI limit reached on this network');
  expect(sub).toMatch(/^Credits used up — resets on December 24, 2026.*\. Several devices/);
  expect(quotaMessage('other', 'fr', 'soon').sub).toMatch(/^Réessaie plus tard/);
});

test('many calls that meet a limit at once say so once', () => {
  const told = vi.fn();
  const unsubscribe = eventBus.on('toast:error', told);
  const clock = vi.spyOn(performance, 'now');
  for (const now of [20_000, 29_000, 31_000]) {
    clock.mockReturnValue(now);
    toastQuotaExceeded({ scope: 'daily' }, 'en');
  }
  clock.mockRestore();
  unsubscribe();
  expect(told).toHaveBeenCalledTimes(2);
  expect(told.mock.lastCall![0]).toMatchObject({ message: 'Daily AI limit reached' });
});
