import { expect, test } from 'vitest';
import { isExcuse } from './excuse.ts';

test.each([
  ['nothing', ' \n', false],
  ['a refusal', 'Je ne peux pas répondre à cela.', true],
  ['a summary', '## Thèse\n\nDormir aide.', false],
  ['a list', 'Voici :\n- Dormir aide', false],
  ['a long text without headings', 'Dormir aide à retenir. '.repeat(20), false],
  ['JSON, also when it is empty', '{}', false],
])('%s', (_case, answer, expected) => {
  expect(isExcuse(answer)).toBe(expected);
});
