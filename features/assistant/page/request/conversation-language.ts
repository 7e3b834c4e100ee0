// In which language to answer a message, told by its words and by those before it.

import { foldForMatch } from '#base/common/prose/fold.ts';
import { detectCommandLanguage } from '#base/common/prose/language.ts';
import type { Language } from '#contract/texts/languages.ts';
import type { ChatMessage } from '#vault/common/chat-note.ts';
import { phrases } from './phrases.ts';

const ANSWER = phrases(`
  reponds, repondre, reponds-moi, reponse, answer, reply, respond, responde, respondeme, contesta,
  contestame`);
const NAMES: readonly (readonly [Language, string])[] = [
  ['fr', phrases('francais, french, frances')],
  ['en', phrases('anglais, english, ingles')],
  ['es', phrases('espagnol, spanish, espanol')],
];

/** "Pourquoi ?" is too short to tell: then the messages before it do. Null when none can. */
export function conversationLanguage(
  text: string,
  history: readonly ChatMessage[],
): Language | null {
  const earlier = history.filter(({ role }) => role === 'user').map(({ content }) => content);
  for (const said of [text, ...earlier.reverse()]) {
    const language = askedLanguage(said) ?? detectCommandLanguage(said);
    if (language) return language;
  }
  return null;
}

/** "Réponds en anglais". */
function askedLanguage(text: string): Language | null {
  const folded = foldForMatch(text);
  const isAsked = ([, names]: readonly [Language, string]) =>
    new RegExp(`\\b(?:${ANSWER})(?: [a-z-]+){0,2} (?:en|in) (?:${names})\\b`).test(folded);
  return NAMES.find(isAsked)?.[0] ?? null;
}
