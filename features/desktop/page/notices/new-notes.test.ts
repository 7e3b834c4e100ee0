/*
 * Drives the notices for new notes through a fake bridge and reads the titles that stand in the
 * page. Before each test the fake keeps the listener that the module registers, and change then
 * plays a vault change into it and waits a task before anything is checked. The first change after
 * creation is only a baseline, so each test spends one before it expects a title. Disposing after
 * each test removes the shared stack, so no title leaks into the next one.
 */
import { afterEach, beforeEach, expect, test } from 'vitest';
import { nextTask } from '#base/page/next-task.ts';
import type { VaultChangedPayload } from '#contract/channels/vault.ts';
import { vaultChange } from '#vault/page/testing.ts';
import { createNewNoteToasts, type NewNoteToasts } from './new-notes.ts';
import { ensureToastStack } from './stack.ts';

const titles = () =>
  [...document.querySelectorAll('.nn-toast-title')].map(({ textContent }) => textContent);

let tell: (change: VaultChangedPayload) => void;
const change = async (news: Partial<VaultChangedPayload>) => {
  tell(vaultChange(news));
  await nextTask();
};
let toasts: NewNoteToasts;

beforeEach(() => {
  globalThis.orvane = {
    vault: {
      // Hands the module's own listener to the tests; it is set again for each test, because the
      // toasts are created anew.
      onChanged: (listener) => {
        tell = listener;
        return () => {};
      },
    },
  };
  toasts = createNewNoteToasts({
    meshes: new Map(),
    initialPaths: ['known.md'],
    // Only this path has a title of its own. The others fall back to the base name of the file,
    // which is why late.md is expected as 'late'.
    resolveTitle: (path) => (path === 'K/b.md' ? 'Bees' : undefined),
  });
});
afterEach(() => {
  toasts.dispose();
  globalThis.orvane = undefined;
});

test('a note that appears is announced once, three at a time', async () => {
  await change({ added: ['first.md'] });
  expect(titles()).toEqual([]); // what changed before anyone listened
  // Only the first three paths are looked at: known.md and first.md are known already, K/b.md is
  // announced, and late.md is cut off without being marked as seen. That is why the next change
  // can still announce it.
  await change({ added: ['known.md', 'first.md', 'K/b.md', 'late.md'] });
  expect(titles()).toEqual(['Bees']);
  await change({ added: ['late.md', 'K/b.md'] });
  expect(titles()).toEqual(['Bees', 'late']);
  // The two paths that Kivo is blind to give no notice, while a leading underscore in the file
  // name alone does not hide a note.
  await change({ added: ['Chats/x.md', 'a/_b/x.md', '_x.MD'] });
  expect(titles()).toEqual(['Bees', 'late', '_x']);
});

test('notes that were changed, deleted, moved or written here are no new ones', async () => {
  await change({});
  await change({ changed: ['written.md'], removed: ['gone.md'] });
  // Both notes were added but only one arrived, and it is the arrived list that counts.
  await change({ added: ['mine.md', 'theirs.md'], arrived: ['theirs.md'] });
  expect(titles()).toEqual(['theirs']);
});

test('a new note takes the place of the oldest, never of what the user has to answer', async () => {
  await change({});
  ensureToastStack().append(
    Object.assign(document.createElement('div'), { className: 'nn-toast-title' }),
  );
  // Stands for a notice that waits for an answer. With it in the stack, a and b fill the three
  // places, and c pushes out a, the oldest that may go.
  const persistent = ensureToastStack().firstElementChild as HTMLElement;
  persistent.dataset.persistent = '1';
  await change({ added: ['a.md', 'b.md', 'c.md'] });
  expect(titles()).toEqual(['', 'b', 'c']);
});
