// The morning page, whenever somebody asks for it: made of what the vault says now, shown in the Studio,
// which keeps it.

import { eventBus } from '#base/page/event-bus.ts';
import {
  buildMorningDigest,
  type ResurfaceSignals,
} from '#features/extraction/page/digest/build.ts';
import { suggestFringeLink } from '#features/graph/page/fringe-link.ts';
import { normalizeDomainActivity } from '#features/learning/common/resurface/activity.ts';
import { topFolder } from '#features/learning/common/resurface/cards.ts';
import { pickStandardCards } from '#features/learning/common/resurface/deck.ts';
import {
  type LinkedNotes,
  linkedIn,
  titleOverlapLink,
} from '#features/learning/common/resurface/links.ts';
import { reviewTimes, reviewTitle } from '#features/learning/page/schedule.ts';

export function followMorningDigest(
  known: LinkedNotes,
  showPage: (html: string, slug: string) => void,
): void {
  eventBus.on('digest:ready', async () => {
    const digest = await buildMorningDigest({ pickCards });
    if (digest.ok) showPage(digest.html, digest.slug);
  });

  function pickCards({ notes: recent, tensions, domains, now }: ResurfaceSignals) {
    const notes = recent.map(({ changedAt, ...note }) => {
      return { ...note, createdAt: changedAt, lastReviewedAt: null, excerpt: '' };
    });
    const roots = new Set(notes.map(({ path }) => topFolder(path)));
    const cards = pickStandardCards({
      notes,
      tensions,
      now,
      activity: normalizeDomainActivity(domains, now),
      sr: reviewTimes((path) => known.has(path)),
      links: [...suggestFringeLink(), ...titleOverlapLink(notes, roots, linkedIn(known), now)],
    });
    return cards.map((card) =>
      card.kind === 'srs-due' && !card.empty
        ? { ...card, question: reviewTitle(card.nodeId) }
        : card,
    );
  }
}
