// Prepares flashcards from a note. Nothing is stored here.

import { clampInt } from '#base/common/clamp-int.ts';
import { translate, translatePlural } from '#base/page/i18n.ts';
import type { ToolProposal } from '#features/commands/common/tool-records.ts';
import { TOOL_LIMITS } from '#features/commands/common/tools.ts';
import { addToGeneratedDeck } from '#features/learning/page/decks.ts';
import { generateFlashcards } from '#features/learning/page/generation.ts';
import { basenameTitle } from '#vault/common/header/title.ts';
import { readProfilePreferences } from '#vault/page/profile.ts';
import { proposed, refuse, type ToolAnswer, type ToolRun } from './answers.ts';
import type { ApprovalResult } from './approval-result.ts';
import { givenPath } from './vault-tools.ts';

export async function proposeFlashcards({ values, tools, id }: ToolRun): Promise<ToolAnswer> {
  const path = givenPath('propose_flashcards', values.path);
  const complete = tools.complete ?? refuse('unavailable:propose_flashcards');
  const content = await tools.readNote(path);
  if (content === null) {
    refuse(`not_found:${path} — cette note n'existe pas ; relance search_vault`);
  }
  const title = basenameTitle(path);
  const { flashcardsDefault, flashcardsMax } = TOOL_LIMITS;
  const cards = await generateFlashcards(
    { path, title, content },
    { complete },
    {
      max: clampInt(values.count, flashcardsDefault, 1, flashcardsMax),
      lang: readProfilePreferences().outputLanguage,
    },
  );
  const { length } = cards;
  if (length === 0) refuse(`no_cards:${path} — aucune carte exploitable`);
  return proposed(`${length} flashcard(s) depuis ${path}`, {
    id,
    kind: 'flashcards',
    title,
    target: { kind: 'deck', deckId: `kivo-chat:${path}`, deckTitle: title },
    summary: translatePlural('kivoChat.proposal.cards', length, { title }),
    preview: cards.map(({ front, back }, at) => `${at + 1}. ${front}\n   → ${back}`).join('\n'),
    cards: cards.map(({ front, back, source }) => ({ front, back, ...(source && { source }) })),
  });
}

/** Cards that the deck holds already keep their places, and their reviews. */
export function storeProposedCards(
  { cards = [] }: ToolProposal,
  { deckId, deckTitle }: { deckId: string; deckTitle: string },
): ApprovalResult {
  if (cards.length === 0) return { ok: false, error: 'empty_proposal' };
  const drafts = cards.map((card) => ({ ...card, tag: deckTitle }));
  const isStored = addToGeneratedDeck({ deckId, deckTitle, cards: drafts });
  if (!isStored) return { ok: false, error: translate('flashcards.add.notStored'), canRetry: true };
  return { ok: true, written: deckTitle, count: cards.length };
}
