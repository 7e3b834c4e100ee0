// The morning page, whenever somebody asks for it: made of what the vault says now, shown in the Studio,
// which keeps it.

import { eventBus } from '#base/page/event-bus.ts';
import {
  buildMorningDigest,
  type ResurfaceSignals,
} from '#features/extraction/page/digest/build.ts';
import { normalizeDomainActivity } from '#features/learning/common/resurface/activity.ts';
import { pickStandardCards } from '#features/learning/common/resurface/deck.ts';

export function followMorningDigest(showPage: (html: string, slug: string) => void): void {
  eventBus.on('digest:ready', async () => {
    const digest = await buildMorningDigest({ pickCards });
    if (digest.ok) showPage(digest.html, digest.slug);
  });
}

function pickCards({ notes, tensions, domains, now }: ResurfaceSignals) {
  return pickStandardCards({
    notes: notes.map(({ changedAt, ...note }) => {
      return { ...note, createdAt: changedAt, lastReviewedAt: null, excerpt: '' };
    }),
    activity: normalizeDomainActivity(domains, now),
    ...{ tensions, now, sr: [], links: [] },
  });
}
