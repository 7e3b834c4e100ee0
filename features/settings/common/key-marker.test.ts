import { expect, test } from 'vitest';
import { textBesideMarker } from './key-marker.ts';

test.each([
  ['behind', '•••••••• (saved)sk-neu', 'sk-neu'],
  ['before', 'sk-neu•••••••• (saved)', 'sk-neu'],
  ['inside', '••••sk-neu•••• (saved)', 'sk-neu'],
  ['in place of a part', '••••sk-neu(saved)', 'sk-neu'],
  ['in place of all', 'sk-neu', 'sk-neu'],
  ['as the last letter of it', '•••••••• (saved))', ')'],
  ['as one letter less', '•••••••• (saved', ''],
])('a key put %s of the marker stays alone', (_case, edited, key) => {
  expect(textBesideMarker(edited)).toBe(key);
});
