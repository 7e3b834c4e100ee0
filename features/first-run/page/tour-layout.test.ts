import { expect, test } from 'vitest';
import { placeBubble, spotlightOver } from './tour-layout.ts';

const view = { width: 1000, height: 700 };
const bubble = { width: 300, height: 200 };

test.each([
  ['beside it', { left: 100, top: 300, width: 100, height: 40 }, view, 'right'],
  ['below, at the right edge', { left: 900, top: 100, width: 90, height: 40 }, view, 'bottom'],
  ['to the left, in that corner', { left: 900, top: 600, width: 90, height: 40 }, view, 'left'],
  [
    'above, under a whole width',
    { left: 0, top: 600, width: 1000, height: 90 },
    { width: 1000, height: 700 },
    'top',
  ],
  [
    'where there is most room, in a small window',
    { left: 150, top: 150, width: 50, height: 50 },
    { width: 340, height: 400 },
    'bottom',
  ],
] as const)('the words stand %s', (_case, anchor, view, side) => {
  const placed = placeBubble(anchor, bubble, view, 'right');
  expect(placed.side).toBe(side);
  expect(placed.left).toBeGreaterThanOrEqual(14);
  expect(placed.left + bubble.width).toBeLessThanOrEqual(view.width - 14);
  expect(placed.top + bubble.height).toBeLessThanOrEqual(view.height - 14);
});

test('the light reaches a little around its object and stays in the window', () => {
  expect(spotlightOver({ left: 0, top: 20, width: 1000, height: 30 }, view)).toEqual({
    left: 4,
    top: 12,
    width: 992,
    height: 46,
  });
});
