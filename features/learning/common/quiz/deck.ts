// The deck that a quiz makes. A question is known by its words: in two notes it is one card, and an
// edited one begins anew.

import { oneLine } from '#base/common/prose/cuts.ts';
import { textHash } from '#base/common/prose/fingerprint.ts';
import { readFrontmatterScalar } from '#vault/common/header/fields.ts';
import { baseName } from '#vault/common/paths/entries.ts';
import { scanQuizFences } from './fences.ts';
import type { McqAnswer } from './marks.ts';
import type { ParsedQuiz } from './rules.ts';
import { parseQuizSource } from './source.ts';

export interface QuizDeck {
  deckId: string;
  deckTitle: string;
  /** Path of the note that holds the quiz. */
  source: string;
  cards: readonly { id: string; question: string; mcq: McqAnswer }[];
}

export interface QuizPlace {
  /** Of the note. */
  source: string;
  ordinal: number;
  title: string | null;
  /** As its header has it. */
  noteTitle: string | null;
  body: string;
}

const ID = 'quiz:';

export function quizDeckId(source: string, ordinal: number): string {
  return `${ID}${textHash(source)}:${ordinal}`;
}

/** "Notes/Bio.md" is "Bio". */
export function quizSourceBaseName(path: string): string {
  return baseName(path).replace(/(?:\.quiz\.json|\.md)$/i, '');
}

/** Without a deck when the quiz has a fault. */
export function quizFromBlock(place: QuizPlace): { parsed: ParsedQuiz; deck: QuizDeck | null } {
  const { source, ordinal, title, noteTitle, body } = place;
  const parsed = parseQuizSource(body);
  if (!parsed.ok) return { parsed, deck: null };
  const note = noteTitle || quizSourceBaseName(source);
  const seen = new Map<string, number>();
  const cards = parsed.questions.map(({ question, options, correct, explanation }) => {
    const id = ID + textHash(oneLine(question.normalize('NFC').toLowerCase()));
    const times = (seen.get(id) ?? 0) + 1;
    seen.set(id, times);
    return {
      id: times > 1 ? `${id}~${times}` : id,
      question,
      mcq: { options, correct, ...(explanation && { explanation }) },
    };
  });
  const deckTitle = title || (ordinal === 0 ? note : `${note} · ${ordinal + 1}`);
  return { parsed, deck: { deckId: quizDeckId(source, ordinal), deckTitle, source, cards } };
}

/** Of every quiz of a note that has no fault. */
export function quizDecksOf(text: string, source: string): QuizDeck[] {
  const noteTitle = noteTitleOf(text);
  return scanQuizFences(text).flatMap(({ ordinal, title, body }) => {
    return quizFromBlock({ source, ordinal, title, noteTitle, body }).deck ?? [];
  });
}

export function noteTitleOf(text: string): string | null {
  return readFrontmatterScalar(text, 'title') ?? null;
}

interface StoredDeck {
  notebookTitle: string;
  cards: readonly { id: string; front: string; mcq?: McqAnswer }[];
}

/** How what is reviewed compares with what the note says. */
export function quizDeckState(
  stored: StoredDeck | null,
  { deckTitle, cards }: QuizDeck,
): 'absent' | 'outdated' | 'synced' {
  if (!stored) return 'absent';
  const isSame =
    stored.notebookTitle === deckTitle &&
    stored.cards.length === cards.length &&
    cards.every(({ id, question, mcq }, at) => {
      const card = stored.cards[at]!;
      return card.id === id && card.front === question && answerKey(card.mcq) === answerKey(mcq);
    });
  return isSame ? 'synced' : 'outdated';
}

function answerKey(mcq: McqAnswer | undefined): string {
  return JSON.stringify([mcq?.options, mcq?.correct, mcq?.explanation]);
}
