// "Réponds en anglais": the language that a message itself asks for.

import { foldForMatch } from '#base/common/prose/fold.ts';
import type { Language } from '#contract/texts/languages.ts';
import { phrases } from './phrases.ts';

const ANSWER = phrases(`
  reponds, repondre, reponds-moi, reponse, answer, reply, respond, responde, respondeme, contesta,
  contestame`);
const NAMES: readonly (readonly [Language, string])[] = [
  ['fr', phrases('francais, french, frances')],
  ['en', phrases('anglais, english, ingles')],
  ['es', phrases('espagnol, spanish, espanol')],
];

/** Null when it says nothing of it. */
export function askedLanguage(text: string): Language | null {
  const folded = foldForMatch(text);
  const isAsked = ([, names]: readonly [Language, string]) =>
    new RegExp(`\\b(?:${ANSWER})(?: [a-z-]+){0,2} (?:en|in) (?:${names})\\b`).test(folded);
  return NAMES.find(isAsked)?.[0] ?? null;
}
