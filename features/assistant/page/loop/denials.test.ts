import { expect, test } from 'vitest';
import { deniesNoteAccess, stripNoteAccessDenials } from './denials.ts';

test.each([
  ['Je ne peux pas modifier directement tes notes.', true],
  ["I can't edit files in your vault.", true],
  ['No tengo acceso a tus notas.', true],
  ['Je ne peux pas modifier l’en-tête de la note.', false],
  ['Je ne peux pas modifier la note sans ton accord.', false],
  ['Tes notes disent que tu ne peux pas dormir.', false],
])('"%s" denies what Kivo can do: %s', (answer, denies) => {
  expect(deniesNoteAccess(answer)).toBe(denies);
});

test('only the false sentence goes', () => {
  const answer = 'Voici un titre. Je ne peux pas écrire dans ta note.\n\nCopie-le.';
  expect(stripNoteAccessDenials(answer)).toBe('Voici un titre.\n\nCopie-le.');
});
