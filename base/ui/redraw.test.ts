import { expect, onTestFinished, test } from 'vitest';
import { redrawInPlace, redrawMarkup } from './redraw.ts';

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

test('who takes the last of a list away goes on at the one before it', () => {
  const list = document.createElement('div');
  document.body.append(list);
  onTestFinished(() => list.remove());
  const show = (count: number) => {
    list.innerHTML = '<button></button>'.repeat(count);
  };
  show(3);
  list.querySelectorAll('button')[2]!.focus();
  redrawInPlace(list, () => show(2));
  expect(document.activeElement).toBe(list.lastElementChild);
});

test('a box that was clicked goes on to show what is drawn', () => {
  const root = document.createElement('div');
  redrawMarkup(root, '<input type="checkbox">');
  const box = root.querySelector('input')!;
  box.click();
  redrawMarkup(root, '<input type="checkbox" checked>');
  expect(box.checked).toBe(true);
  redrawMarkup(root, '<input type="checkbox">');
  expect(box.checked).toBe(false);
});
