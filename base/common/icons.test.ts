import { expect, test } from 'vitest';
import { iconOrGlyph } from './icons.ts';

test('a label that people choose is an icon, a sign or plain text, never markup', () => {
  expect(iconOrGlyph('close')).toContain('<svg');
  expect(iconOrGlyph('🌿')).toBe('🌿');
  expect(iconOrGlyph('<b>constructor')).toBe('&lt;b&gt;constructor');
  expect(iconOrGlyph('constructor')).toBe('constructor');
});
