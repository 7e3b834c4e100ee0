import { expect, test } from 'vitest';
import { privateNameLost } from './private-notes.ts';

test.each([
  ['Journal', 'Carnet', 'Journal'],
  ['Privé/2026', '2026', 'Privé'],
  ['Journal', 'Mon journal', undefined],
  ['Journal/Mai', 'Journal/Mai 2026', undefined],
  ['Journal', 'Privé/Carnet', undefined],
  ['2024-01 Daily notes', '2024-01 Notes', '2024-01 Daily notes'],
  ['Thé', 'Café', undefined],
])('a folder that goes from %s to %s loses its private name: %s', (from, to, name) => {
  expect(privateNameLost(from, to)).toBe(name);
});
