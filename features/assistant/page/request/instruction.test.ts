import { expect, test } from 'vitest';
import { instructionOf } from './instruction.ts';

const MAIL = 'Bonjour,\nPouvez-vous créer une page sur notre site ?\nKarim';

test.each([
  ['before it', `Réponds à ce mail :\n\n${MAIL}`, 'Réponds à ce mail :'],
  ['after it', `${MAIL}\n\nSummarise the text above.`, 'Summarise the text above.'],
  ['in it', 'Crée trois notes :\n- le thé\n- le café', undefined],
  ['in two lines', 'Résume le texte de [[Sommeil]]\net fais-en une page', undefined],
  ['alone', 'Réponds à ce mail', undefined],
])('what to do with a text stands %s', (_where, request, instruction) => {
  expect(instructionOf(request)).toBe(instruction ?? request);
});
