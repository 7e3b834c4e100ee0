import { expect, test } from 'vitest';
import { makeTitleRenamable } from './title-rename.ts';

test('whoever names a note before the page is drawn again keeps the focus where they write on', async () => {
  const title = document.createElement('h2');
  const text = document.createElement('textarea');
  document.body.append(title, text);
  const names: string[] = [];
  const { start } = makeTitleRenamable({
    el: title,
    getId: () => 'Tea.md',
    getName: () => 'Tea',
    rename: (_id, name) => names.push(name),
    onEnter: () => text.focus(),
  });
  start();
  title.textContent = 'Oolong';
  title.dispatchEvent(new KeyboardEvent('keydown', { key: 'Enter' }));
  await new Promise(requestAnimationFrame);
  expect(names).toEqual(['Oolong']);
  expect(document.activeElement).toBe(text);
});

test('the next note can be named while the links to the one before are rewritten', () => {
  const title = document.createElement('h2');
  document.body.append(title);
  let id = 'Tea.md';
  const names: string[] = [];
  const { start } = makeTitleRenamable({
    el: title,
    getId: () => id,
    getName: () => id.slice(0, -3),
    rename: (path, name) => {
      names.push(`${path} ${name}`);
      return new Promise(() => {});
    },
  });
  for (const name of ['Oolong', 'Twice', 'Cup']) {
    if (name === 'Cup') id = 'New.md';
    start();
    if (title.isContentEditable) title.textContent = name;
    title.dispatchEvent(new KeyboardEvent('keydown', { key: 'Enter' }));
  }
  expect(names).toEqual(['Tea.md Oolong', 'New.md Cup']);
});
