// The cards with which a ritual begins: those that were left today, or a choice from all that was gathered.

import type { RitualPhase } from '../../common/resurface/briefing.ts';
import {
  type ResurfaceCard,
  type ReviewDueCard,
  ritualCardPaths,
} from '../../common/resurface/ritual-cards.ts';
import { pickRitualCards } from '../../common/resurface/ritual-deck.ts';
import {
  composeDayDeck,
  type DayRitualProfile,
  insertLateCard,
  loadDayRitualProfile,
} from '../profile.ts';
import { type LensSignals, readCachedModelLens } from './cards/model-lens.ts';
import type { GatheredRitual, RitualSources } from './inputs.ts';
import { actionQueueCard } from './late-cards.ts';
import { type PlayedRitual, resumedRitual } from './played.ts';
import { loadRitualSession } from './saved.ts';

export interface RitualPlan {
  cards: ResurfaceCard[];
  phase: RitualPhase;
  profile: DayRitualProfile;
  /** For the cards that come late. */
  lens: LensSignals;
}

/** Null unless one of today was left in its middle. Until the universe has notes, nobody knows which are gone. */
export function resumeRitual(
  before: PlayedRitual,
  { nodes, nodeById }: RitualSources,
): PlayedRitual | null {
  const session = loadRitualSession((path) => nodes.length === 0 || nodeById.has(path));
  if (!session) return null;
  const profile = loadDayRitualProfile(session.cards.flatMap(ritualCardPaths));
  return resumedRitual(before, session, profile, Date.now());
}

/** `reviewDue` comes late, unless somebody asked for it beforehand. */
export function planRitual(
  { input, notes, pendingTensionPaths }: GatheredRitual,
  reviewDue: ReviewDueCard | null = null,
): RitualPlan {
  const { phase } = input.phased;
  const profile = loadDayRitualProfile(notes.map(({ path }) => path));
  const modelLens = readCachedModelLens() ?? undefined;
  let cards = composeDayDeck(profile, pickRitualCards({ ...input, modelLens }), input);
  const queued = phase === 'first-run' ? null : actionQueueCard();
  for (const card of [queued, reviewDue]) {
    cards = (card && insertLateCard(profile, cards, card, cards.length > 0 ? 0 : -1)) ?? cards;
  }
  const lens = { notes, pendingTensionPaths, hasTension: input.tensions.length > 0 };
  return { cards, phase, profile, lens };
}
