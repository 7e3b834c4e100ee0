/*
 * Builds a small page for each case, moves the focus and checks whether `hasUniverseKeyboard`
 * leaves plain keys to the universe.
 */
import { expect, test } from 'vitest';
import { hasUniverseKeyboard } from './keyboard.ts';

test.each([
  ['one looks at the universe', '', '<button autofocus>', true],
  ['a note is read beside it', 'wm-beside', '<div tabindex="-1" autofocus>', false],
  [
    'one has pressed a button of that note',
    'wm-beside',
    '<p role="dialog"><button autofocus>',
    false,
  ],
  ['one writes', '', '<textarea autofocus>', false],
  ['the home page lies over it', 'tx-view-hub', '', false],
])('whether plain keys are for the universe when %s', (_case, view, markup, isFree) => {
  document.body.className = view;
  document.body.innerHTML = markup;
  // The attribute serves as a marker for the element to focus by hand; the last case has none, so
  // its answer rests on the body's class.
  document.querySelector<HTMLElement>('[autofocus]')?.focus();
  expect(hasUniverseKeyboard()).toBe(isFree);
});
