// The text of a web page in pieces that can be shown, and how much of a question it holds.

import { oneLine } from '#base/common/prose/cuts.ts';
import { foldLetters } from '#base/common/prose/letters.ts';

export interface EvidenceChunk {
  id: string;
  text: string;
}

const CHUNK_CHARS = { least: 160, most: 900, lastLeast: 60 };
const MOST_CHUNKS = 12;

const RESEARCH_STOP_WORDS = new Set(
  `the and for with from that this what which when where how why are was were been have has
  les des une pour dans avec sur par est sont que qui quoi comment pourquoi quand quel quelle quels
  quelles cette ces son ses leur leurs mais donc plus moins tres entre vers chez
  los las una para con por del como cuando donde cual cuales este esta estos estas sus pero mas menos
  muy hacia sobre`.split(/\s+/),
);

export function splitEvidenceChunks(text: string, prefix: string): EvidenceChunk[] {
  const paragraphs = text
    .replace(/\r\n?/g, '\n')
    .split(/\n\s*\n/)
    .map(oneLine)
    .filter(Boolean);
  const chunks: string[] = [];
  let held = '';
  for (const paragraph of paragraphs) {
    if (chunks.length >= MOST_CHUNKS) break;
    held = held ? `${held} ${paragraph}` : paragraph;
    while (held.length > CHUNK_CHARS.most) {
      const cut = cutPoint(held);
      chunks.push(held.slice(0, cut).trim());
      held = held.slice(cut).trim();
    }
    if (held.length < CHUNK_CHARS.least) continue;
    chunks.push(held);
    held = '';
  }
  if (held.length >= CHUNK_CHARS.lastLeast) chunks.push(held);
  return chunks
    .slice(0, MOST_CHUNKS)
    .map((text, index) => ({ id: `${prefix}:${index + 1}`, text }));
}

/** After a sentence, if one ends late enough; never inside a character. */
function cutPoint(text: string): number {
  const { least, most } = CHUNK_CHARS;
  const sentenceEnd = text.lastIndexOf('. ', most);
  if (sentenceEnd > least) return sentenceEnd + 1;
  return /[\uD800-\uDBFF]/.test(text[most - 1]!) ? most - 1 : most;
}

/** From 0 to 1: the share of the question's words that the text holds. */
export function questionOverlapScore(question: string, text: string): number {
  const wanted = researchTokens(question);
  if (wanted.size === 0) return 0;
  const shared = wanted.intersection(researchTokens(text)).size;
  return Math.round((shared / wanted.size) * 100) / 100;
}

/** The words of a text that say what it is about. */
export function researchTokens(text: string): Set<string> {
  const words = foldLetters(text).match(/[a-z0-9][a-z0-9-]{2,}/g) ?? [];
  return new Set(words.filter((word) => word.length >= 4 && !RESEARCH_STOP_WORDS.has(word)));
}
