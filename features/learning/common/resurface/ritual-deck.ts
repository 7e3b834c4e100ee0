// The deck of a ritual, before the user's own profile has a say. After an absence it is longer, and in
// a lively universe it speaks of what changed.

import {
  buildBriefingCard,
  buildUniverseTodayCard,
  type PhasedInput,
  pickRecallCard,
} from './briefing.ts';
import type { PickedCard, ResurfaceInput } from './cards.ts';
import { topFolder } from './cards.ts';
import { absenceClass, pickStandardCards } from './deck.ts';
import {
  dueSrCards,
  rankNewConnections,
  rankPastSelfCandidates,
  rankTensions,
} from './rankings.ts';
import type { ModelLensCard, ResurfaceCard } from './ritual-cards.ts';

const MAX_CARDS = 5;
const MAX_CARDS_REINTEGRATION = 7;

export interface RitualInput extends ResurfaceInput {
  phased: PhasedInput;
  /** Today's, where it is known already. */
  modelLens?: ModelLensCard | undefined;
}

/** Without empty cards. */
export function pickRitualCards(input: RitualInput): ResurfaceCard[] {
  const { phased, modelLens } = input;
  if (phased.phase === 'first-run') {
    const card = buildUniverseTodayCard(input, phased);
    return card ? [card] : [];
  }
  const absence = absenceClass(input.daysSinceLastResurface ?? 0);
  const isLonger = phased.phase !== 'briefing' && absence === 'long';
  const briefing = buildBriefingCard(input, phased);
  const shown = new Set(briefing?.items.map(({ path }) => path));
  const recall = pickRecallCard(input, phased, shown);
  const picked = { briefing: aboutRecent, mixed: pickMixed, resurface: pickStandardCards }[
    phased.phase
  ](input);
  const comesLast = phased.phase === 'resurface';
  const deck: (ResurfaceCard | null)[] = [briefing, comesLast ? null : recall, ...picked];
  const isFull = (card: ResurfaceCard | null) => card !== null && !card.empty;
  // Where nothing but news is there, something may still wait: a card that is due, an old tension.
  const hasMore = deck.some((card) => isFull(card) && card !== briefing);
  const cards = (hasMore ? deck : [briefing, ...pickMixed(input)])
    .filter(isFull)
    .slice(0, isLonger ? MAX_CARDS_REINTEGRATION : MAX_CARDS) as ResurfaceCard[];
  if (comesLast && recall?.scheduled) cards.push(recall);
  return modelLens ? [...cards, modelLens] : cards;
}

/** What touches a note that has just changed. */
function aboutRecent(input: RitualInput): PickedCard[] {
  const recent = new Set(input.phased.recent.map(({ path }) => path));
  const tensions = input.tensions.filter(
    ({ aPath, bPath }) => recent.has(aPath) || recent.has(bPath),
  );
  const links = input.links.filter(
    ({ fromPath, toPath }) => recent.has(fromPath) || recent.has(toPath),
  );
  const [tension] = rankTensions({ ...input, tensions });
  const [link] = rankNewConnections({ ...input, links });
  return [
    ...(tension ? [{ kind: 'tension', empty: false, ...tension } as const] : []),
    ...(link ? [{ kind: 'new-connection', empty: false, ...link } as const] : []),
  ];
}

function pickMixed(input: RitualInput): PickedCard[] {
  const absence = absenceClass(input.daysSinceLastResurface ?? 0);
  const due = dueSrCards(input);
  const [tension] = rankTensions(input);
  const clusters = new Set(tension && [topFolder(tension.aPath), topFolder(tension.bPath)]);
  const paths = new Set<string>();
  const nextPastSelf = () => {
    const [card] = rankPastSelfCandidates(input, { clusters, paths });
    if (!card) return [];
    paths.add(card.notePath);
    clusters.add(topFolder(card.notePath));
    return [card];
  };
  const past = nextPastSelf();
  const firstDue = due.splice(0, 1);
  const dueFirst = absence === 'short' || absence === 'medium';
  return [
    ...(tension ? [{ kind: 'tension', empty: false, ...tension } as const] : []),
    ...(dueFirst ? [...firstDue, ...past] : [...past, ...firstDue]),
    ...(absence === 'medium' || absence === 'long' ? due.slice(0, 1) : []),
    ...(absence === 'long' ? nextPastSelf() : []),
  ];
}

const FAST_RITUAL_SECONDS = 60;
const FAST_BONUS_XP = 5;
const LONG_ABSENCE_MULTIPLIER = 3;

export function resurfaceBonus(elapsedSeconds: number, daysSinceLast: number) {
  const fast = elapsedSeconds < FAST_RITUAL_SECONDS;
  const multiplier = absenceClass(daysSinceLast) === 'long' ? LONG_ABSENCE_MULTIPLIER : 1;
  return { fast, bonusXp: fast ? FAST_BONUS_XP : 0, multiplier };
}
