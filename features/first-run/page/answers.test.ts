import { expect, test } from 'vitest';
import { newInterviewAnswers, togglePain, wantsImport } from './answers.ts';

test('a third pain drops the oldest, a chosen one goes', () => {
  expect(togglePain(['no-reread', 'scattered'], 'no-links')).toEqual(['scattered', 'no-links']);
  expect(togglePain(['no-reread', 'scattered'], 'no-reread')).toEqual(['scattered']);
});

test.each([
  ['nothing to bring', 'none', '/home/ada/Old', false],
  ['no folder picked yet', 'obsidian', '  ', false],
  ['a picked folder', 'obsidian', '/home/ada/Old', true],
] as const)('an import with %s', (_case, existing, importPath, wanted) => {
  expect(wantsImport({ ...newInterviewAnswers(), existing, importPath })).toBe(wanted);
});
