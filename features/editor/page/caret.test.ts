import { expect, test } from 'vitest';
import { placeCaretBeside } from './caret.ts';
import { openEditor } from './testing.ts';

const frames = () => new Promise((resolve) => setTimeout(resolve, 100));

test('an image that finds its size above the caret moves the page, not the line one writes in', async () => {
  const lines = (count: number) => 'line\n\n'.repeat(count);
  const text = `${lines(3)}![i](i.png)\n\n${lines(2)}here|\n\n${lines(30)}`;
  const { parent, view } = openEditor(text, { notePath: () => 'N.md' });
  parent.style.cssText = 'height: 400px; overflow: auto';
  await frames();
  const top = () => view.coordsAtPos(view.state.selection.main.head)!.top;
  const before = top();
  const image = parent.querySelector('img')!;
  image.style.cssText = 'display: block; height: 500px';
  image.dispatchEvent(new Event('load'));
  await expect.poll(() => parent.scrollTop).toBeGreaterThan(400);
  expect(Math.abs(top() - before)).toBeLessThan(2);
});

test('a letter typed with the return of the focus stands where one wrote', async () => {
  const { parent, view } = openEditor('one|\n\ntwo');
  view.focus();
  await frames();
  const field = parent.appendChild(document.createElement('input'));
  field.focus();
  await frames();
  field.remove();
  view.contentDOM.focus();
  document.execCommand('insertText', false, '!'); // as a key does, and before anything else can happen
  await expect.poll(() => view.state.doc.toString()).toBe('one!\n\ntwo');
});

test('one caret is seen, where the next letter will stand', async () => {
  const { parent, view } = openEditor('# Title\n\nA first line|\n\n- and *another* one');
  parent.style.cssText = 'margin: 7.4px 0 0 11.3px; width: 300.5px';
  view.focus();
  for (const anchor of [view.state.selection.main.head, 3, view.state.doc.length, 9]) {
    view.dispatch({ selection: { anchor } });
    const areInPlace = () => {
      const letter = view.coordsAtPos(anchor)!;
      const carets = [...parent.querySelectorAll('.cm-cursor')].filter((one) =>
        one.checkVisibility(),
      );
      return carets.map((caret) => {
        const { left, width, top, bottom } = caret.getBoundingClientRect();
        const across = Math.abs(left + width / 2 - letter.left);
        return Math.max(across, Math.abs(top - letter.top), Math.abs(bottom - letter.bottom)) < 1.5;
      });
    };
    await expect.poll(areInPlace).toEqual([true]);
  }
});

test.each([
  ['left of a heading', 0, -9, '# |Tea'],
  ['left of an item', 2, -9, '- |one'],
  ['right of it', 2, 900, '- one|'],
  ['left of the line that opens code', 4, -9, '```js\n|let a;'],
  ['right of the line that closes it', 6, 900, 'let a;|\n```'],
  ['beside a drawn formula, which stays whole', 8, -9, 'end|'],
])('a press %s leads to where one writes', async (_case, line, clientX, place) => {
  const text = '# Tea\n\n- one\n\n```js\nlet a;\n```\n\n$$\nx\n$$\n\nend|';
  const { marked, view } = openEditor(text);
  await frames();
  await new Promise((read) => view.requestMeasure({ read })); // a busy machine does so late
  const { top } = view.lineBlockAt(view.state.doc.line(line + 1).from);
  placeCaretBeside(
    view,
    new MouseEvent('mousedown', { clientX, clientY: view.documentTop + top + 4 }),
  );
  expect(marked()).toContain(place);
});

test('a press leads to the line one sees beside it, also where the editor only guesses heights', async () => {
  const header = `---\n${'tag: tea\n'.repeat(6)}---\n`;
  const properties = { render: () => 'Properties' }; // lower than it guesses
  const { view, parent } = openEditor(`${header}${'Tea\n\n'.repeat(9)}end|`, { properties });
  await frames();
  const line = parent.querySelectorAll('.cm-line')[2]!;
  const clientY = line.getBoundingClientRect().top + 4;
  placeCaretBeside(view, new MouseEvent('mousedown', { clientX: -9, clientY }));
  expect(view.state.selection.main.head).toBe(view.posAtDOM(line));
});

test('a press beside the text and a move into it mark what lies between', async () => {
  const { marked, view } = openEditor('one two|');
  await frames();
  const { left, top } = view.coordsAtPos(3)!;
  const tell = (type: string, clientX: number, buttons: number) =>
    view.contentDOM.dispatchEvent(
      new MouseEvent(type, { clientX, clientY: top + 4, buttons, bubbles: true }),
    );
  placeCaretBeside(view, new MouseEvent('mousedown', { clientX: 900, clientY: top + 4 }));
  tell('mousemove', 895, 1); // no hand is still
  expect(marked()).toBe('one two|');
  tell('mousemove', left, 1);
  expect(marked()).toBe('one| two|');
  tell('mousemove', left, 0); // the button was let go
  tell('mousemove', 899, 1);
  expect(marked()).toBe('one| two|');
});
