import { expect, test } from 'vitest';
import {
  applyProfileLineChanges,
  diffProfileLines,
  dropRejectedLines,
  normalizeIdentityLine,
  pushDomainRejected,
  pushRejected,
} from './profile-lines.ts';

test.each([
  ['  - Aime   le CAFÉ !! ', 'aime le café'],
  ['- ', ''],
  ['-5 degrés', '-5 degrés'],
])('%j is compared as %j', (line, form) => {
  expect(normalizeIdentityLine(line)).toBe(form);
});

test('refused lines are remembered once, and the oldest are forgotten', () => {
  expect(pushRejected(['x'], ['- X.', 'y', ''])).toEqual(['x', 'y']);
  const full = [...Array(20).keys()].map(String);
  expect(pushDomainRejected(full, ['new'])).toEqual([...full.slice(1), 'new']);
  expect(dropRejectedLines(['- Dort tard.', '- Lit'], ['dort tard'])).toEqual(['- Lit']);
});

test('a profile changes by facts, however they are written', () => {
  const text = '- aime le café\nLit le soir';
  expect(
    diffProfileLines(text, ['- Aime le café.', 'Court', 'court !'], ['- lit le soir']),
  ).toEqual({
    kept: ['- aime le café'],
    added: ['Court'],
    removed: ['- Lit le soir'],
  });
  expect(applyProfileLineChanges(text, ['Aime le café.', ' Court '], ['- LIT LE SOIR'])).toBe(
    '- aime le café\n- Court',
  );
});
