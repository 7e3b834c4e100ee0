// In which language to answer a message, told by its words and by those before it.

import { foldForMatch } from '#base/common/prose/fold.ts';
import { detectCommandLanguage } from '#base/common/prose/language.ts';
import { wordSet } from '#base/common/prose/word-lists.ts';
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

/** What may stand around a language when the answer before is wanted in it. */
const LED = `^\\W*(?:(?:et|and|y|ok|non|no|plutot|maintenant|now|ahora)\\W+)*(?:(?:${phrases(`
  traduis, translate, traduce, redis, repete, repeat, dis, say, dilo, ecris, write`)})(?:[- ](?:${phrases(`
  le, la, les, moi, ca, cela, it, this, that, lo, eso, esto, tout, all, ta reponse, your answer, tu respuesta`)}))* )?`;
const END = `(?:[ ,]+(?:${phrases("stp, svp, s'il te plait, please, por favor, maintenant, now")}))?\\W*$`;
/** Orders and questions of a few words that begin so are in no other language: no "compare" or "quiz". */
const OPENINGS: readonly (readonly [Language, ReadonlySet<string>])[] = [
  [
    'fr',
    wordSet(`
      combien comment pourquoi quand quel quelle quels quelles supprime interroge renomme deplace
      mets transforme traduis raconte inscris ajoute`),
  ],
  [
    'en',
    wordSet(`
      which what who whose where when how why take delete remove remind update put save rename move
      translate tell is are does can could should would`),
  ],
  [
    'es',
    wordSet(`
      borra actualiza recuerdame anota apunta pon quita cambia traduce hazme creame anade cuanto
      cuantos cuantas cual quien donde cuando cuentame hablame explicame recomiendame`),
  ],
];

/** "Que sais-tu de la justice ?" */
const FRENCH_INVERSION = /\p{L}-(?:tu|je|vous|nous|moi|toi)(?!\p{L})/iu;

/** "Pourquoi ?" is too short to tell: then the messages before it do. Null when none can. */
export function conversationLanguage(
  text: string,
  history: readonly ChatMessage[],
): Language | null {
  const earlier = history.filter(({ role }) => role === 'user').map(({ content }) => content);
  for (const said of [text, ...earlier.reverse()]) {
    const language = askedLanguage(said) ?? detectCommandLanguage(said) ?? openingLanguage(said);
    if (language) return language;
  }
  return null;
}

/** "Pourquoi ?" alone may be a slip into another language: it takes two words more. */
function openingLanguage(text: string): Language | null {
  if (FRENCH_INVERSION.test(text)) return 'fr';
  const [first = '', ...others] = foldForMatch(text).match(/[a-z]+/g) ?? [];
  return (others.length > 1 && OPENINGS.find(([, words]) => words.has(first))?.[0]) || null;
}

/** "Réponds en anglais", "and in Spanish?", "traduis ça en anglais". */
function askedLanguage(text: string): Language | null {
  const folded = foldForMatch(text);
  const isAsked = ([, names]: readonly [Language, string]) =>
    new RegExp(
      `\\b(?:${ANSWER})(?: [a-z-]+){0,2} (?:en|in) (?:${names})\\b|${LED}(?:en|in|to|into|al) (?:${names})${END}`,
    ).test(folded);
  return NAMES.find(isAsked)?.[0] ?? null;
}
