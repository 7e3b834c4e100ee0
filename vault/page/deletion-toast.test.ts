import { expect, test, vi } from 'vitest';
import type { Toast } from '#base/page/bus-topics.ts';
import { eventBus } from '#base/page/event-bus.ts';
import { tellDeletion } from './deletion-toast.ts';

test('whoever deletes a published note hears that it is still online, and can still take it back', async () => {
  const site = { slug: 'a', url: 'https://a.test/', kind: 'note' };
  const hostedStatus = vi.fn(async (paths: string[]) =>
    Object.fromEntries(paths.map((path) => [path, path === 'A/a.md' ? site : null])),
  );
  Object.assign(window, { orvane: { publish: { hostedStatus } } });
  const toasts: Toast[] = [];
  eventBus.on('toast:success', (toast) => void toasts.push(toast));
  const undo = async () => {};
  await tellDeletion({ message: 'B', paths: ['B.md'], undo });
  await tellDeletion({ message: 'A', paths: ['A', 'A/a.md'], undo });
  await tellDeletion({ message: 'A', paths: ['A/a.md'] });
  const online = {
    sub: 'Ce qui est publié reste en ligne.',
    more: { label: 'Voir mes publications' },
  };
  const back = { action: { label: 'Annuler' } };
  expect(toasts).toMatchObject([{ message: 'B', ...back }, { ...back, ...online }, online]);
  expect(toasts[0]).not.toHaveProperty('sub');
});
