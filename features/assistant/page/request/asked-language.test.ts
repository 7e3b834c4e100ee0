import { expect, test } from 'vitest';
import { askedLanguage } from './asked-language.ts';

test.each([
  ['Réponds en anglais : que dit ma note Sommeil ?', 'en'],
  ['What do I need for the trip? Answer me in Spanish', 'es'],
  ['Responde en francés, por favor', 'fr'],
  ['Quels livres ai-je lus en anglais ?', null],
  ['Réponds à cette question : où sont mes notes en anglais ?', null],
])('"%s" asks for an answer in %s', (text, language) => {
  expect(askedLanguage(text)).toBe(language);
});
