import { expect, test } from 'vitest';
import { quotaMessage } from './quota-message.ts';

test('a reached limit says which, until when and what helps', () => {
  const { title, sub } = quotaMessage('network_monthly', 'en', '2026-12-24T10:00:00Z');
  expect(title).toBe('Free AI limit reached on this network');
  expect(sub).toMatch(/^Credits used up — resets on December 24, 2026.*\. Several devices/);
  expect(quotaMessage('other', 'fr', 'soon').sub).toMatch(/^Réessaie plus tard/);
});
