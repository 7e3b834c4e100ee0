import { afterEach, beforeEach, expect, test } from 'vitest';
import type { VaultChangedPayload } from '#contract/channels/vault.ts';
import { createNewNoteToasts, type NewNoteToasts } from './new-notes.ts';
import { ensureToastStack } from './stack.ts';

const titles = () =>
  [...document.querySelectorAll('.nn-toast-title')].map(({ textContent }) => textContent);

let tell: (change: VaultChangedPayload) => void;
const change = (...paths: string[]) => tell({ paths, titles: {}, ts: 0 });
let toasts: NewNoteToasts;

beforeEach(() => {
  globalThis.orvane = {
    vault: {
      onChanged: (listener) => {
        tell = listener;
        return () => {};
      },
    },
  };
  toasts = createNewNoteToasts({
    meshes: new Map(),
    initialPaths: ['known.md'],
    resolveTitle: (path) => (path === 'K/b.md' ? 'Bees' : undefined),
  });
});
afterEach(() => {
  toasts.dispose();
  globalThis.orvane = undefined;
});

test('a note that appears is announced once, three at a time', () => {
  change('first.md');
  expect(titles()).toEqual([]); // what changed before anyone listened
  change('known.md', 'first.md', 'K/b.md', 'late.md');
  expect(titles()).toEqual(['Bees']);
  change('late.md', 'K/b.md');
  expect(titles()).toEqual(['Bees', 'late']);
  change('Chats/x.md', 'a/_b/x.md', '_x.MD');
  expect(titles()).toEqual(['Bees', 'late', '_x']);
});

test('a new note takes the place of the oldest, never of what the user has to answer', () => {
  change();
  ensureToastStack().append(
    Object.assign(document.createElement('div'), { className: 'nn-toast-title' }),
  );
  const persistent = ensureToastStack().firstElementChild as HTMLElement;
  persistent.dataset.persistent = '1';
  change('a.md', 'b.md', 'c.md');
  expect(titles()).toEqual(['', 'b', 'c']);
});
