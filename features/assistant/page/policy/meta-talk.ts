// Sentences in which an answer talks about its own mechanics instead of the question.

import { foldForMatch } from '#base/common/prose/fold.ts';
import { markdownLines, readHeading } from '#base/common/prose/markdown-lines.ts';

const META_TALK = new RegExp(
  `(?<![a-z0-9])(?:${[
    'no (?:new )?(?:tool )?observations?',
    'tool (?:calls?|observations?|results?)',
    'no notes? (?:(?:were|was) )?(?:loaded|read)',
    'notes? loaded',
    'nothing was searched',
    "i(?:'m| am) an agent",
    'in front of me',
    '(?:in|for|on) this turn',
    'nothing to link',
    'no decision query',
    '(?:in|from|among) the (?:extracts|excerpts) (?:here|provided|given|above|below|i have|i got|i was given)',
    '(?:is|are|was|were) (?:not )?(?:in|among) the (?:extracts|excerpts)',
    '(?:body|full|full text|text) (?:was|is|were|are) not (?:included|provided|given|shared|available)',
    "i (?:don't|do not) have (?:their|its|his|her|the|your) (?:full )?(?:text|body|bodies|contents?)",
    "(?:notes?|text|content) i (?:can't|cannot) see",
    'aucune observation',
    // Not the shelf that needs none.
    "(?<!(?:besoin d'|sans ))aucun outil(?! (?:n'est )?(?:necessaire|requis|special|particulier))",
    'notes? chargees?',
    'je suis un agent',
    // Not the rings that little sleep leaves there.
    'sous les yeux(?<!(?:cernes?|poches?|rides?|peau|creme|gonfle[a-z]*|marques?)[^.!?]{0,40}sous les yeux)',
    '(?:pour|dans|a) ce tour',
    "(?:dans|parmi) les extraits (?:fournis|donnes|ici|ci-dessus|ci-dessous|que j'ai)",
    "(?:n'est|n'etait|ne sont|n'etaient|est|etait|sont|etaient) (?:pas )?(?:dans|parmi) les extraits",
    "le (?:corps|texte)(?: complet)?(?: (?:de la note|des notes|du texte))? (?:n'a|n'ont|n'etait|n'etaient) pas (?:ete )?(?:inclus|fournis?|partage|disponible)",
    "je n'ai pas (?:leurs?|son|ses|les?) (?:textes?|contenu|corps)",
    'ninguna observacion',
    'soy un agente',
    'delante de mi',
    'en este turno',
    '(?:en|entre) los extractos (?:aqui|proporcionados|dados|que tengo)',
    'no (?:estan?|estaban?) en los extractos',
    'el (?:cuerpo|texto)(?: completo)? no (?:estaba|fue|ha sido|esta) (?:incluido|proporcionado|disponible)',
    'no tengo (?:sus?|el|los) (?:textos?|contenido|cuerpo)',
  ].join('|')})(?![a-z0-9])`,
);

export function isMetaTalk(text: string): boolean {
  return META_TALK.test(foldForMatch(text));
}

/** `removed` counts sentences and lines. Code is let alone, and so is an answer of nothing else. */
export function stripMetaTalk(text: string): { text: string; removed: number } {
  const untouched = { text, removed: 0 };
  if (!isMetaTalk(text)) return untouched;
  const kept: AnswerLine[] = [];
  let removed = 0;
  /** Level of the heading whose section goes with it; 0 outside one. */
  let skipped = 0;
  for (const { text: line, isCode } of markdownLines(text)) {
    const level = isCode ? 0 : (readHeading(line)?.level ?? 0);
    if (level > 0 && (skipped === 0 || level <= skipped)) skipped = isMetaTalk(line) ? level : 0;
    if (skipped > 0) removed += line.trim() === '' ? 0 : 1;
    else if (isCode || !isMetaTalk(line)) kept.push({ text: line, level });
    else {
      const rest = withoutMetaSentences(line);
      removed += rest.removed;
      if (rest.text !== undefined) kept.push({ text: rest.text, level });
    }
  }
  const cleaned = withoutEmptySections(kept)
    .join('\n')
    .replace(/\n{3,}/g, '\n\n')
    .trim();
  return cleaned === '' ? untouched : { text: cleaned, removed };
}

/** An answer to a question, without what it says about itself. */
export function applyAnswerHygiene<Result extends { kind: string; answer?: string }>(
  result: Result,
): Result {
  if (result.kind !== 'question' || !result.answer) return result;
  const { text, removed } = stripMetaTalk(result.answer);
  return removed === 0 ? result : { ...result, answer: text };
}

interface AnswerLine {
  text: string;
  /** Of a heading, from 1; 0 for any other line. */
  level: number;
}

function withoutMetaSentences(line: string): { text?: string; removed: number } {
  const prefix = /^\s*(?:(?:[-*+>]|\d+[.)])\s+)?/.exec(line)![0];
  const sentences = line.slice(prefix.length).split(/(?<=[.!?…])\s+/);
  const kept = sentences.filter((sentence) => !isMetaTalk(sentence));
  const removed = sentences.length - kept.length;
  return kept.length === 0 ? { removed } : { text: prefix + kept.join(' '), removed };
}

/** From the end: a heading needs text below it, or a section of its own. */
function withoutEmptySections(lines: readonly AnswerLine[]): string[] {
  const kept: string[] = [];
  let following = 1;
  for (const { text, level } of lines.toReversed()) {
    const isEmpty = level > 0 && following > 0 && following <= level;
    if (isEmpty) continue;
    kept.push(text);
    if (text.trim() !== '') following = level;
  }
  return kept.reverse();
}
