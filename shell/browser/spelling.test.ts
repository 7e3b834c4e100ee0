import { expect, test } from 'vitest';
import { findDictionary } from './spelling.ts';

test.each([
  ['en', ['en-GB-10-1.bdic', 'en-US-10-1.bdic.part'], 'en-GB'],
  ['fr', ['fr-FR-3-0.bdic'], 'fr'],
  ['es', ['es-MX-3-0.bdic'], 'es-MX'],
  ['de', ['de-DE-3-0.bdic'], 'de'],
  ['fr', ['en-US-10-1.bdic'], undefined],
])('spelling in %s with %j', (language, files, dictionary) => {
  expect(findDictionary(language, files)).toBe(dictionary);
});
