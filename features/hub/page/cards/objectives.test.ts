import { expect, test } from 'vitest';
import type { HubOptions } from '../options.ts';
import { createObjectivesCard } from './objectives.ts';

test('objectives are asked for once at a time, and again after they could not be made', async () => {
  const failed = Promise.withResolvers<void>();
  const host = { regenerateDailyObjectives: () => failed.promise } as Partial<HubOptions>;
  const card = createObjectivesCard(host as HubOptions, 'objectives');
  const body = document.createElement('div');
  card.render(body);
  await card.refresh?.();
  const ask = () => body.querySelector<HTMLElement>('[data-act="regen"]');
  ask()!.click();
  await expect.poll(ask).toBeNull();
  await card.refresh(); // something else on the page changed
  expect(ask()).toBeNull();
  failed.resolve();
  await expect.poll(ask).not.toBeNull();
});
