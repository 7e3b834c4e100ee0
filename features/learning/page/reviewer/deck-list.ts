// The decks: those to review today, the neglected ones, the recent ones.

import { escapeHtml } from '#base/common/escape-html.ts';
import { currentLocale, translate, translatePlural } from '#base/page/i18n.ts';
import {
  compareDeckRows,
  DECK_BUCKETS,
  type DeckBucket,
  type DeckStats,
  deckBucket,
  deckStats,
} from '../../common/queue.ts';
import { DAY_MS, MINUTE_MS } from '../../common/rules.ts';
import type { FlashcardDeck } from '../decks.ts';
import { readReviews } from '../schedule.ts';

interface Row {
  deck: FlashcardDeck;
  stats: DeckStats;
}

export function deckListHtml(decks: readonly FlashcardDeck[], now = Date.now()): string {
  const records = readReviews();
  const rows = decks.map((deck): Row => ({ deck, stats: deckStats(deck, records, now) }));
  const buckets = Map.groupBy(rows, ({ deck, stats }) => deckBucket(deck, stats, now));
  return DECK_BUCKETS.map((bucket) => {
    const own = buckets.get(bucket)?.sort((a, b) => compareDeckRows(a, b, bucket));
    return own ? sectionHtml(bucket, own, now) : '';
  }).join('');
}

function sectionHtml(bucket: DeckBucket, rows: readonly Row[], now: number): string {
  const say = (part: string) => escapeHtml(translate(`flashcards.bucket.${bucket}.${part}`));
  return `<section class="fr-pick-section fr-pick-section-${bucket} fr-row">
    <div><h3>${say('title')}</h3><p>${say('hint')}</p></div>
    <ul>${rows.map((row) => rowHtml(bucket, row, now)).join('')}</ul>
  </section>`;
}

function rowHtml(bucket: DeckBucket, { deck, stats }: Row, now: number): string {
  const { total, mastered, lastReviewedAt } = stats;
  const waiting = stats.due + stats.unseen;
  const due = escapeHtml(
    waiting > 0
      ? translate('flashcards.deck.due', { n: waiting.toLocaleString(currentLocale()) })
      : translate('flashcards.deck.uptodate'),
  );
  const pct = total === 0 ? 0 : Math.round((100 * mastered) / total);
  const meta = translatePlural('flashcards.deck.meta', total, { pct });
  const last =
    lastReviewedAt === 0
      ? translate('flashcards.deck.neverReviewed')
      : translate('flashcards.deck.lastSession', { rel: timeSince(now - lastReviewedAt) });
  const name = escapeHtml(deck.project);
  return `<li class="fr-deck-row fr-deck-row-${bucket}" data-deck="${escapeHtml(deck.notebookId)}">
    <button type="button" class="fr-deck-name" title="${name}">${name}</button>
    ${waiting > 0 ? `<b>${due}</b>` : `<span>${due}</span>`}
    <span>${escapeHtml(meta)}</span><span>${escapeHtml(last)}</span>
  </li>`;
}

/** In the largest unit of which there is a whole one. */
function timeSince(ms: number): string {
  const [unit, length] = (
    [
      ['days', DAY_MS],
      ['hours', 60 * MINUTE_MS],
      ['minutes', MINUTE_MS],
    ] as const
  ).find(([, length]) => ms >= length) ?? ['seconds', 1000];
  return translate(`flashcards.rel.${unit}`, { n: Math.max(0, Math.floor(ms / length)) });
}
