// A short deck out of everything that could come back into view: no note twice, and each part of the
// vault as seldom as can be. After an absence, what is due comes first.

import type { EmptyCard, PickedCard, ResurfaceInput } from './cards.ts';
import { topFolder } from './cards.ts';
import {
  dueSrCards,
  pickBlindspots,
  rankNewConnections,
  rankPastSelfCandidates,
  rankTensions,
} from './rankings.ts';

export type AbsenceClass = 'normal' | 'short' | 'medium' | 'long';

export function absenceClass(days: number): AbsenceClass {
  if (days < 1) return 'normal';
  if (days <= 3) return 'short';
  return days <= 7 ? 'medium' : 'long';
}

/** Five cards, or seven after a long absence. A kind that has nothing keeps its place, empty. */
export function pickStandardCards(input: ResurfaceInput): PickedCard[] {
  const clusters = new Set<string>();
  const paths = new Set<string>();
  const due = dueSrCards(input);

  const nextPastSelf = () => {
    const [card] = rankPastSelfCandidates(input, { clusters, paths });
    if (card) {
      paths.add(card.notePath);
      clusters.add(topFolder(card.notePath));
    }
    return card;
  };
  const nextTension = (): PickedCard | undefined => {
    const [tension] = rankTensions(input, clusters);
    if (!tension) return undefined;
    clusters.add(topFolder(tension.aPath)).add(topFolder(tension.bPath));
    return { kind: 'tension', empty: false, ...tension };
  };
  const nextConnection = (): PickedCard | undefined => {
    const [link] = rankNewConnections(input, clusters);
    if (!link) return undefined;
    clusters.add(link.cluster);
    return { kind: 'new-connection', empty: false, ...link };
  };

  const absence = absenceClass(input.daysSinceLastResurface ?? 0);
  if (absence === 'long') {
    const quiet = pickBlindspots(input);
    return [
      due.shift() ?? none('srs-due'),
      nextPastSelf() ?? none('past-self'),
      due.shift() ?? none('srs-due'),
      nextPastSelf() ?? none('past-self'),
      nextTension() ?? nextPastSelf() ?? none('tension'),
      quiet.shift() ?? due.shift() ?? none('blindspot'),
      quiet.shift() ?? due.shift() ?? none('blindspot'),
    ];
  }
  const pastSelf = nextPastSelf() ?? none('past-self');
  const firstDue = due.shift();
  const dueFirst = absence === 'short' && firstDue !== undefined;
  return [
    dueFirst ? firstDue : pastSelf,
    nextTension() ?? nextPastSelf() ?? none('tension'),
    dueFirst ? pastSelf : (firstDue ?? none('srs-due')),
    (absence === 'medium' ? due.shift() : undefined) ??
      nextConnection() ??
      nextPastSelf() ??
      none('new-connection'),
    pickBlindspots(input, clusters)[0] ?? due.shift() ?? none('blindspot'),
  ];
}

const REASONS = {
  'past-self': 'resurface.reason.pastSelf',
  tension: 'resurface.reason.tension',
  'srs-due': 'resurface.reason.srsDue',
  'new-connection': 'resurface.reason.newConnection',
  blindspot: 'resurface.reason.blindspot',
} as const satisfies Record<EmptyCard['kind'], string>;

function none(kind: EmptyCard['kind']): EmptyCard {
  return { kind, empty: true, reason: REASONS[kind] };
}
