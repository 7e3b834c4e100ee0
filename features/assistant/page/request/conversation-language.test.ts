import { expect, test } from 'vitest';
import type { ChatMessage } from '#vault/common/chat-note.ts';
import { conversationLanguage } from './conversation-language.ts';

test.each([
  ['Réponds en anglais : que dit ma note Sommeil ?', 'en'],
  ['What do I need for the trip? Answer me in Spanish', 'es'],
  ['Responde en francés, por favor', 'fr'],
  ['Quels livres sont dans mes notes en anglais ?', 'fr'],
  ['Réponds à cette question : où sont mes notes en anglais ?', 'fr'],
  ['En anglais, stp', 'en'],
  ['And in Spanish?', 'es'],
  ['Traduis-moi ça en anglais', 'en'],
  ['Traduis ma note sur le café en anglais', 'fr'],
  ['Which notes mention coffee?', 'en'],
  ['Borra la nota de la lavadora', 'es'],
  ['Que sais-tu de la justice ?', 'fr'],
  ['Quién fue Molière?', 'es'],
  ['Is Molière funnier than Racine?', 'en'],
  ['Cuéntame la vida de Molière', 'es'],
  ['Compare mes deux notes', null],
  ['Atlas', null],
])('"%s" is answered in %s', (text, language) => {
  expect(conversationLanguage(text, [])).toBe(language);
});

test('a message that is too short to tell keeps the language of the conversation', () => {
  const user = (content: string): ChatMessage => ({ role: 'user', content, ts: 0 });
  const history = [user('What did I decide about the garden?'), user('Combien dans mes notes ?')];
  expect(conversationLanguage('Atlas', history)).toBe('fr');
  expect(conversationLanguage('What do my notes say?', history)).toBe('en');
});
