import { expect, test } from 'vitest';
import { formatTokenCount } from './token-count.ts';

test.each([
  [0, '0'],
  [999, '999'],
  [1500, '1.5k'],
  [12_000, '12k'],
  [999_999, '1000k'],
  [1_234_567, '1.23M'],
  [2_000_000, '2M'],
])('%i tokens are shown as %s', (count, shown) => {
  expect(formatTokenCount(count)).toBe(shown);
});
