import { expect, test } from 'vitest';
import { accentedNameFilter } from './letters.ts';

test.each([
  ['boeuf', ['Bœufs']],
  ["L'été", ['L’été', 'L’e\u0301te\u0301']],
  ['ete', ['L’été', 'L’e\u0301te\u0301', 'Têtes']],
  ['têt', ['Têtes']],
])('"%s" finds %j', (typed, found) => {
  const names = ['Bœufs', 'L’été', 'L’e\u0301te\u0301', 'Têtes'];
  expect(names.filter(accentedNameFilter(typed))).toEqual(found);
});
