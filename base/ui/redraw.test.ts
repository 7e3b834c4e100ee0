import { expect, test } from 'vitest';
import { redrawMarkup } from './redraw.ts';

test.each([
  ['a changed beginning', 'Sept <a>Nuits</a>.', 'Huit <a>Nuits</a>.'],
  ['another end', '<p>a</p><p>b</p>', '<p>a</p>c'],
  ['less', 'a<b>b</b>c', 'd'],
  ['more', 'a', '<b>a</b>b<i>c</i>'],
])('%s is shown whole, and nothing else', (_case, before, after) => {
  const root = document.createElement('div');
  redrawMarkup(root, before);
  redrawMarkup(root, after);
  expect(root.innerHTML).toBe(after);
});
