// What a request is about: the user's own notes, how one keeps notes, or anything else.

import { foldForMatch, includesCue } from '#base/common/prose/fold.ts';
import { phraseList } from '#base/common/prose/word-lists.ts';

const OWN_NOTES_MARKERS = phraseList(`
  mes notes, ma note, mon vault, mon coffre, mes idees, mes tensions, mes sources, mes lectures,
  mes fiches, mon second cerveau, j'ai ecrit, j'ai note, ai-je note, ai-je ecrit, selon mes,
  dans mes cours, dans mon cours, disent mes cours, dit mon cours,
  d'apres mes, que sais-je, que je pense, ce que je pense, que je disais, que j'ai dit,
  my notes, my vault, my note, my ideas, my sources, my second brain, i wrote, i noted, i've noted,
  i have noted, i've written, did i note, did i write, have i written, what did i say,
  what was i saying, according to my,
  mis notas, mis apuntes, mi nota, mi vault, mi boveda, mis ideas, mis fuentes, he anotado, anote,
  escribi, que decia, que dije, segun mis`);

const DEEP_READING_CUES = phraseList(`
  synthese, synthetise, synthetiser, fais le point, vue d'ensemble, synthesis, synthesize,
  synthesise, overview, sintesis, sintetiza, utile pour, utiles pour, utile a, utiles a, useful to,
  useful for, util para, utiles para, compare, comparer, comparaison, comparison, comparar,
  comparacion, versus, vs, difference entre, difference between, diferencia entre, correspond a,
  colle a, colle avec, s'aligne, fit, fits, aligns with, encaja, concurrent, concurrents, competitor,
  competitors, competidores, in my knowledge, what do my notes say, dans mes connaissances,
  que disent mes notes, que dicen mis notas`);

/** What may stand before a question: greetings, linking words, "est-ce que". */
const OPENERS =
  "^[^a-z0-9]*(?:(?:et|and|y|mais|but|pero|bonjour|salut|hello|hi|hey|hola|kivo)[\\s,!]+)*(?:est-ce qu'il |est-ce que je |est-ce qu'on )?";

const ADVICE = new RegExp(
  `${OPENERS}(?:${alternatives(`
    vaut mieux, vaut-il mieux, il vaut mieux, faut-il, dois-je, devrais-je, doit-on, devrait-on,
    est-ce que je dois, est-ce que je devrais, est-ce qu'on doit, est-ce qu'on devrait,
    que penses-tu, qu'en penses-tu, is it better, would it be better, should i, should we,
    should one, what do you think, conviene, deberia, deberiamos, es mejor, hay que, que opinas,
    que piensas`)})\\b`,
);

const HOW_TO = new RegExp(
  `${OPENERS}(?:${[
    'comment (?:(?:mieux|bien|faire pour) )?[a-z]+(?:er|ir|re)\\b',
    'comment (?:dois|devrais|puis|peut|doit|devrait)[- ](?:je|on)\\b',
    "quelle est la meilleure (?:facon|maniere|methode) (?:d'|de\\b|pour\\b)",
    'how (?:should|do|can|could|would) (?:i|we|one)\\b',
    'how (?:best )?to\\b',
    "what(?:'s| is) the best way to\\b",
    'como (?:debo|deberia|puedo|se debe)\\b',
    'como [a-z]+(?:ar|er|ir)\\b',
    'cual es la mejor (?:forma|manera) de\\b',
  ].join('|')})`,
);

const KEEPING_NOTES = alternatives(`
  ecrire, reecrire, rediger, prendre, taper, saisir, organiser, reorganiser, ranger, classer, trier,
  structurer, relire, reviser, garder, conserver, dater, numeroter, taguer, etiqueter,
  write, rewrite, handwrite, take, keep, type, organise, organize, reorganise, reorganize, structure,
  sort, tag, date, review, reread, store, file, format,
  escribir, reescribir, redactar, tomar, teclear, organizar, reorganizar, ordenar, clasificar,
  estructurar, repasar, releer, guardar, etiquetar, fechar`);

const NOTE_PRACTICE = new RegExp(
  `\\b(?:${KEEPING_NOTES}) (?:(?:toutes|all|todas) )?(?:mes|ma|my|mis|mi) (?:(?:propres|own) )?(?:notes?|notas?)(?: propias)?\\b`,
  'g',
);

/** On a folded text: "faut-il…?", "should I…?". */
export function isAdviceOpener(folded: string): boolean {
  return folded.includes('?') && ADVICE.test(folded);
}

/** On a folded text: "comment faire…", "how to…". */
function isHowToQuestion(folded: string): boolean {
  return HOW_TO.test(folded);
}

/** "How should I organise my notes?" is about keeping notes, not about what they say. */
export function isNotePracticeQuestion(text: string): boolean {
  const folded = foldedLine(text);
  return (isAdviceOpener(folded) || isHowToQuestion(folded)) && folded.search(NOTE_PRACTICE) !== -1;
}

export function mentionsOwnNotes(text: string): boolean {
  const folded = foldedLine(text);
  if (!includesCue(folded, OWN_NOTES_MARKERS)) return false;
  if (!isNotePracticeQuestion(text)) return true;
  return includesCue(folded.replace(NOTE_PRACTICE, ' '), OWN_NOTES_MARKERS);
}

/** True when the answer has to come from the notes. `mentions` are notes that the user attached. */
export function isVaultScoped(text: string, mentions: readonly string[] = []): boolean {
  return mentions.length > 0 || /\[\[[^[\]]+\]\]/.test(text) || mentionsOwnNotes(text);
}

/** True when excerpts are not enough: a comparison or a synthesis needs whole notes. */
export function needsDeepReading(text: string): boolean {
  return includesCue(foldedLine(text), DEEP_READING_CUES);
}

/** Only the first decision of a turn may think, and only where excerpts are enough. */
export function allowFirstDecideReasoning(question: string, decision: number): boolean {
  return decision === 0 && !needsDeepReading(question);
}

function foldedLine(text: string): string {
  return foldForMatch(text).replace(/\s+/g, ' ');
}

/** Where a phrase has a hyphen, people write a blank too. */
function alternatives(text: string): string {
  return phraseList(text).join('|').replaceAll('-', '[- ]');
}
