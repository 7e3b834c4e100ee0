import { expect, test } from 'vitest';
import { dropRepeatedImages } from './illustrations.ts';

test.each([
  ['a logo on every page', [1, 2, 3], []],
  ['an icon that comes again', [1, 3], []],
  ['a figure', [2], [2]],
  ['a figure on a slide that is built up', [3, 4], [3]],
])('%s is kept once or not at all', (_case, pages, kept) => {
  const pageTexts = ['Cells', 'Light', 'Sugar\n- by day\n3/3', 'Sugar\n- by day\n- by night\n3/3'];
  const data = new Uint8Array([1, 2, 3]);
  const images = pages.map((page) => ({ page, width: 900, height: 600, data }));
  expect(dropRepeatedImages(images, pageTexts).map(({ page }) => page)).toEqual(kept);
});
