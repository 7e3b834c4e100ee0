// What Act leads to for each kind of card, and when that counts as done.

import { isOpenTension, tensionsOfPair } from '#vault/common/tensions.ts';
import { readContradictionList } from '#vault/page/tensions.ts';
import type { FullCard } from '../../common/resurface/ritual-cards.ts';
import type { RitualStats } from './saved.ts';

export interface RitualTargets {
  openNote(path: string): void;
  /** Shows where the note lies. */
  focusNode?(path: string): void;
  /** Reviews one card, by the id of its record. */
  openReview(id: string): void;
  /** Without it, a tension opens its first note. */
  openTensions?(pair: { a: string; b: string }): void;
  /** Without it, a suggestion opens its note. */
  openLinkReview?(batch: { onlyPaths: readonly string[]; scopeLabel: string }): void;
}

export function showNote(path: string, { openNote, focusNode }: RitualTargets): void {
  openNote(path);
  focusNode?.(path);
}

/** Opens what the card is about. */
export function openTarget(card: FullCard, targets: RitualTargets): void {
  switch (card.kind) {
    case 'past-self':
      targets.openNote(card.notePath);
      break;
    case 'tension':
      if (targets.openTensions) targets.openTensions({ a: card.aPath, b: card.bPath });
      else targets.openNote(card.aPath);
      targets.focusNode?.(card.aPath);
      break;
    case 'srs-due':
      targets.openReview(card.nodeId);
      break;
    case 'new-connection':
      if (card.source === 'fringe' && card.batchPaths?.length && targets.openLinkReview) {
        targets.openLinkReview({ onlyPaths: card.batchPaths, scopeLabel: card.cluster });
      } else targets.openNote(card.fromPath);
      break;
    case 'blindspot':
      if (card.entryPath) showNote(card.entryPath, targets);
      break;
    case 'model-lens':
      showNote(card.targetPath, targets);
      break;
    case 'review-due':
      card.resolved = 'opened';
      showNote(card.path, targets);
      break;
  }
}

/** A tension counts once it is settled, a card once its review is over. */
export function refusalOf(
  card: FullCard,
  hasReviewed: boolean,
): 'tension' | 'flashcards' | undefined {
  if (card.kind === 'tension') {
    const pair = { a: card.aPath, b: card.bPath };
    const records = tensionsOfPair(readContradictionList(), pair);
    return records.length === 0 || records.some(isOpenTension) ? 'tension' : undefined;
  }
  const isCard = card.kind === 'srs-due' && card.nodeId.startsWith('flashcard:');
  return isCard && !hasReviewed ? 'flashcards' : undefined;
}

/** What of the account at the end it counts for. */
export function counterOf(card: FullCard): keyof RitualStats | undefined {
  switch (card.kind) {
    case 'past-self':
      return 'notesRediscovered';
    case 'tension':
      return 'tensionsResolved';
    case 'srs-due':
      return 'cardsMemorized';
    case 'new-connection':
      return card.source === 'semantic' ? 'semanticDiscoveries' : 'connectionsAccepted';
    case 'blindspot':
      return 'blindspotsActed';
    case 'model-lens':
      return 'modelsApplied';
    default:
      return undefined;
  }
}
