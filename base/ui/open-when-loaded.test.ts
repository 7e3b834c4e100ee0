import { expect, onTestFinished, test } from 'vitest';
import { userEvent } from 'vitest/browser';
import { openWhenLoaded } from './open-when-loaded.ts';

function fields() {
  const [note, search] = [document.createElement('textarea'), document.createElement('input')];
  note.value = 'note';
  search.value = 'a ';
  document.body.append(note, search);
  onTestFinished(() => {
    note.remove();
    search.remove();
  });
  note.focus();
  return { note, search };
}

test.each([
  ['at once', (search: HTMLElement) => search.focus()],
  ['a moment later', (search: HTMLElement) => setTimeout(() => search.focus(), 60)],
])('what is typed while a search loads that takes the focus %s goes there', async (_case, open) => {
  const { note, search } = fields();
  const loading = Promise.withResolvers<void>();
  const opening = openWhenLoaded(
    () => loading.promise,
    () => open(search),
  );
  await userEvent.keyboard('gardem{Backspace}n{Enter}{Tab}');
  loading.resolve();
  await opening;
  await userEvent.keyboard('s');
  expect([note.value, search.value]).toEqual(['note', 'a gardens']);
});

test.each([
  ['Escape, and nothing opens', '{Escape}', () => {}],
  ['a failure', '', ({ reject }: PromiseWithResolvers<void>) => reject(new Error('gone'))],
])('the keys are the note’s again after %s', async (_case, keys, end) => {
  const { note } = fields();
  const loading = Promise.withResolvers<void>();
  const opening = openWhenLoaded(
    () => loading.promise,
    () => expect.fail('it opened'),
  ).catch(() => {});
  await userEvent.keyboard(`tea${keys}`);
  end(loading);
  await opening;
  loading.resolve();
  await userEvent.keyboard('s');
  expect(note.value).toBe('notes');
});

test('who turns to another field meanwhile writes there', async () => {
  const { search } = fields();
  const loading = Promise.withResolvers<void>();
  const opening = openWhenLoaded(
    () => loading.promise,
    () => {},
  );
  await userEvent.click(search);
  await userEvent.keyboard('{End}tea');
  loading.resolve();
  await opening;
  expect(search.value).toBe('a tea');
});

test('the second of two quick clicks takes no letter from the name that the first has asked for', async () => {
  const { search } = fields();
  const loading = Promise.withResolvers<void>();
  const button = document.createElement('button');
  button.addEventListener('mousedown', (event) => event.detail > 1 && event.preventDefault());
  const open = () => search.select();
  const clicked = new Promise<void>((resolve) => {
    const ask = () => resolve(openWhenLoaded(() => loading.promise, open, { takesEnter: true }));
    button.addEventListener('click', ask, { once: true });
  });
  document.body.append(button);
  onTestFinished(() => button.remove());
  await userEvent.dblClick(button);
  await userEvent.keyboard('tea');
  loading.resolve();
  await clicked;
  expect(search.value).toBe('tea');
});
