/*
 * Draws the forms of a note and checks that the text elements of the markup hold the expected
 * words, in the order in which they are drawn.
 */
import { expect, test } from 'vitest';
import { noteFormVisual } from './note-form-visual.ts';

// In the last row, `constructor` is a name that plain objects inherit. It has to give the `deep`
// drawing, as any unknown form does.
test.each([
  ['deep', 'fr', ['Pourquoi', 'Comment', 'Connexions']],
  ['systemic', 'es', ['Si', 'Entonces', 'Integración']],
  ['atomic', 'en', ['?', 'Answer', 'Mesh']],
  ['action', 'en', ['Summary', 'Facts', 'Plan', '1', '2', '3']],
  ['constructor', 'en', ['Why', 'How', 'Connections']],
] as const)('the drawing of a %s note in %s', (form, language, words) => {
  const template = document.createElement('template');
  template.innerHTML = noteFormVisual(form, language);
  const texts = [...template.content.querySelectorAll('svg.onv text')];
  expect(texts.map((text) => text.textContent)).toEqual(words);
});
