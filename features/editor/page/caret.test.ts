import { expect, test } from 'vitest';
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
