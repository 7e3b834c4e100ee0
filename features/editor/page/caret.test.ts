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
