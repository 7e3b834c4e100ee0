import { expect, test } from 'vitest';
import { createTag } from './pool.ts';

test('a name that would cover half of the universe is cut short, never within a letter', () => {
  expect(createTag('region', { title: 'Kitchen' }).title).toBe('Kitchen');
  const { title, wide } = createTag('key', { title: '👩‍🚀'.repeat(200) });
  expect(title).toMatch(/^(👩‍🚀)+…$/u);
  expect(wide).toBeLessThan(270);
});
