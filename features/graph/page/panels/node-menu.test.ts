import { beforeEach, expect, test, vi } from 'vitest';
import { userEvent } from 'vitest/browser';
import type { PublishStatus } from '#contract/channels/publish.ts';
import '#base/ui/look/components.css';
import '#base/ui/look/tokens.css';
import { installOverlayFocusTracking } from '#base/ui/overlays.ts';
import { createNodeContextMenu } from './node-menu.ts';

const PATIENCE = { timeout: 20_000 };
const { body } = document;
const menu = () => document.querySelector<HTMLElement>('#node-context-menu.ncm-on');
const actions = () => [...body.querySelectorAll<HTMLElement>('[data-action]')];
const corner = { clientX: 10_000, clientY: 10_000 };

installOverlayFocusTracking();
beforeEach(() => body.replaceChildren());

function createMenu(statusOf: () => Promise<PublishStatus>) {
  const chosen: unknown[] = [];
  const { open } = createNodeContextMenu({
    resolveTitle: (id) => `Title of ${id}`,
    actions: {
      open: (id) => chosen.push('open', id, menu()),
      'open-window': (id) => chosen.push('open-window', id, menu()),
    },
    publishing: { statusOf, run: (...call) => chosen.push(call) },
  });
  return { open, chosen };
}

test('only the last of two quick requests shows, inside the window, and closes before it acts', async () => {
  const { open, chosen } = createMenu(async () => ({ kind: 'unpublished' }));
  void open('A.md', corner);
  await open('B.md', corner);
  expect(menu()?.querySelector('.ncm-head-title')?.textContent).toBe('Title of B.md');
  const { right, bottom } = menu()!.getBoundingClientRect();
  expect([right, bottom]).toEqual([innerWidth - 12, innerHeight - 12]);
  await userEvent.keyboard('{ArrowDown}{Enter}');
  await vi.waitFor(() => expect(chosen).toEqual(['open-window', 'B.md', null]), PATIENCE);
  await open('C.md', corner);
  await userEvent.keyboard('{Control>}{Shift>}o{/Shift}{/Control}'); // as the entry says
  await vi.waitFor(() => expect(chosen.slice(3)).toEqual(['open-window', 'C.md', null]), PATIENCE);
});

test('Escape also calls off a menu that is about to come', async () => {
  const { open } = createMenu(async () => ({ kind: 'unpublished' }));
  const opening = open('A.md', corner);
  await userEvent.keyboard('{Escape}');
  await opening;
  expect(menu()).toBeNull();
});

test('a published note gives its link; one whose state is unknown offers nothing to publish', async () => {
  const status: PublishStatus = { kind: 'published', slug: 's', url: 'https://s.example' };
  const published = createMenu(async () => status);
  await published.open('A.md', corner);
  actions().at(-1)!.click();
  expect(published.chosen).toEqual([['publishCopyLink', { kind: 'note', path: 'A.md' }, status]]);

  body.replaceChildren();
  await createMenu(() => Promise.reject(new Error('offline'))).open('A.md', corner);
  expect(actions().at(-1)!.dataset.action).toBe('copy-path');
});
