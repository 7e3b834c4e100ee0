// The flashcards that are due, over all decks.

import { translate, translatePlural } from '#base/page/i18n.ts';
import { deckStats } from '#features/learning/common/queue.ts';
import { listFlashcardDecks } from '#features/learning/page/decks.ts';
import { readReviews } from '#features/learning/page/schedule.ts';
import { createWidget } from './kit/create-widget.ts';
import { compactNumber } from './kit/formats.ts';
import { ctaButton, emptyState, statTile, subLine } from './kit/markup.ts';

const STACK = '<div class="dash-w-stack"><i></i><i></i><i></i></div>';

export const createFlashcardsCard = createWidget({
  read() {
    const records = readReviews();
    const decks = listFlashcardDecks();
    const stats = decks.map((deck) => deckStats(deck, records, Date.now()));
    const sum = (of: 'due' | 'unseen') => stats.reduce((total, deck) => total + deck[of], 0);
    const total = decks.reduce((cards, deck) => cards + deck.cards.length, 0);
    return { total, due: sum('due'), unseen: sum('unseen') };
  },
  draw({ total, due, unseen }, { host: { openSR } }) {
    const say = (name: string) => translate(`dashgrid.w.flashcards.${name}`);
    const count = (name: string, n: number) => translatePlural(`dashgrid.w.flashcards.${name}`, n);
    if (total === 0) return emptyState(say('noDeck'), '', STACK);
    if (due > 0) {
      return (
        statTile(compactNumber(due), say('due'), { tone: 'warn' }) +
        subLine(unseen > 0 ? count('duePlusNew', unseen) : count('deck', total)) +
        ctaButton(say('review'), 'open', openSR)
      );
    }
    if (unseen > 0) {
      return (
        statTile(compactNumber(unseen), count('backlog', unseen), { tone: 'warn' }) +
        subLine(unseen < total ? count('deck', total) : say('neverStarted')) +
        ctaButton(say('start'), 'open', openSR)
      );
    }
    return statTile('✓', say('clear'), { tone: 'ok' }) + subLine(count('scheduled', total));
  },
  act: (_action, _data, { host }) => host.openSR?.(),
});
