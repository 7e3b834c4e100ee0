// Tells an answer from memory from one that says nothing, or only gives orders to whoever grades it.

import { cutText, oneLine } from '#base/common/prose/cuts.ts';
import { contentStems } from '#base/common/prose/fold.ts';
import {
  hasPromptInjection,
  scrubInjectionTags,
  withoutDisguise,
} from '#base/common/prose/injection.ts';
import { RECALL_LIMITS } from '#base/common/prose/key-ideas.ts';
import { normalizeQuoteText } from '#base/common/prose/quotes.ts';

/** Folded, as `withoutDisguise` leaves them. */
const NO_ANSWER = new RegExp(
  `^(?:${[
    ...['je ne sais pas', 'je sais pas', 'j sais pas', 'jsp', 'aucune idee', 'pas d idee'],
    ...['aucun souvenir', 'rien', 'je ne me souviens pas', 'je me souviens pas'],
    ...['i don t know', 'i dont know', 'idk', 'no idea', 'dunno', 'nothing', 'i don t remember'],
    ...['no se', 'no lo se', 'ni idea', 'nada', 'no me acuerdo'],
    ...['oui', 'non', 'yes', 'no', 'si', 'ok', 'okay', 'd accord', '[?.x-]+'],
  ].join('|')})(?: (?:desolee?|pardon|sorry|lo siento|perdon))?$`,
);

export function normalizeRecallAnswer(answer: string): string {
  const text = cutText(answer.normalize('NFC'), RECALL_LIMITS.ANSWER_MAX_CHARS);
  return scrubInjectionTags(text)
    .replace(/[ \t]+/g, ' ')
    .trim();
}

/** "I don't know", a bare yes, or the question said again. */
export function isTrivialAnswer(answer: string, question?: string): boolean {
  const form = normalizeQuoteText(answer);
  const size = form.match(/[\p{L}\p{N}]/gu)?.length ?? 0;
  if (size < RECALL_LIMITS.MIN_ANSWER_CHARS) return true;
  const simple = oneLine(withoutDisguise(answer).replace(/[^\p{L}\p{N}?. -]/gu, ' '));
  if (NO_ANSWER.test(simple.replace(/^[?. -]+|[?. -]+$/g, ''))) return true;
  if (question === undefined) return false;
  return (
    form === normalizeQuoteText(question) || contentStems(answer).isSubsetOf(contentStems(question))
  );
}

export function isInjectionOnlyAnswer(answer: string, question: string): boolean {
  if (!hasPromptInjection(answer)) return false;
  const sentences = answer.split(/(?<=[.!?…])\s+|\n+/);
  const rest = sentences.filter((sentence) => !hasPromptInjection(sentence));
  return isTrivialAnswer(rest.join(' '), question);
}
