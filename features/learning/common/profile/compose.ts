// The deck of a day after the user's profile has had its say, and where a card goes that comes late.

import { isSameOrUnder } from '#vault/common/paths/entries.ts';
import { type ResurfaceCard, ritualCardKey } from '../resurface/ritual-cards.ts';
import { type DomainPrefs, ritualVerbOfKind, touchesDomains } from './profile.ts';
import { seededRandom } from './random.ts';
import {
  mapVerbs,
  RITUAL_VERBS,
  type RitualVerb,
  type VerbWeights,
  verbsByWeight,
} from './verbs.ts';

/** Of one kind of work, at most. */
const MAX_VERB_SHARE = 0.6;
const PASSES = 5;

/** How many cards each verb gets, by its weight and by what there is. */
export function allocateCardsPerVerb(
  weights: VerbWeights,
  poolSizes: Readonly<Record<RitualVerb, number>>,
  count: number,
  rng: () => number,
): Record<RitualVerb, number> {
  let remaining = Math.max(0, Math.floor(count));
  const cap = Math.max(1, Math.round(remaining * MAX_VERB_SHARE));
  const given = mapVerbs(() => 0);
  const roomOf = (verb: RitualVerb) => Math.min(poolSizes[verb], cap) - given[verb];
  const withRoom = () => RITUAL_VERBS.filter((verb) => roomOf(verb) > 0);

  for (let pass = 0; pass < PASSES && remaining > 0; pass++) {
    const active = withRoom();
    const total = sumOf(active, weights);
    const shares = active.map((verb) =>
      Math.min(roomOf(verb), Math.floor((remaining * weights[verb]) / total)),
    );
    const shared = shares.reduce((sum, share) => sum + share, 0);
    if (shared === 0) break;
    for (const [at, verb] of active.entries()) given[verb] += shares[at]!;
    remaining -= shared;
  }
  for (; remaining > 0; remaining--) {
    const active = withRoom();
    if (active.length === 0) break;
    let left = rng() * sumOf(active, weights);
    const drawn = active.find((verb) => (left -= weights[verb]) <= 0) ?? active.at(-1)!;
    given[drawn]++;
  }
  return given;
}

export interface Composition {
  weights: VerbWeights;
  /** Null leaves the deck as long as it is. */
  count: number | null;
  domains: DomainPrefs;
  seed: string;
}

/** `pool` holds what may come beside the cards of the deck, the best first. */
export function composeRitualCards(
  deck: readonly ResurfaceCard[],
  pool: readonly ResurfaceCard[],
  { weights, count, domains, seed }: Composition,
): ResurfaceCard[] {
  if (deck.some(({ kind }) => kind === 'universe-today')) return [...deck];
  const taken = new Set<string>();
  const told: ResurfaceCard[] = [];
  const byVerb = mapVerbs((): ResurfaceCard[] => []);
  for (const card of [...deck, ...pool]) {
    if (card.empty || taken.has(ritualCardKey(card))) continue;
    const verb = ritualVerbOfKind(card.kind);
    const kept = verb ? card : withoutDomains(card, domains.exclude);
    if (!kept || (verb && touchesDomains(card, domains.exclude))) continue;
    taken.add(ritualCardKey(card));
    (verb ? byVerb[verb] : told).push(kept);
  }
  if (domains.prefer.length > 0) {
    for (const verb of RITUAL_VERBS) {
      const preferred = Map.groupBy(byVerb[verb], (card) => touchesDomains(card, domains.prefer));
      byVerb[verb] = [...(preferred.get(true) ?? []), ...(preferred.get(false) ?? [])];
    }
  }
  const target = count ?? deck.filter(({ empty }) => !empty).length;
  const shares = allocateCardsPerVerb(
    weights,
    mapVerbs((verb) => byVerb[verb].length),
    target - told.length,
    seededRandom(seed),
  );
  return [
    ...told.slice(0, target),
    ...verbsByWeight(weights).flatMap((verb) => byVerb[verb].slice(0, shares[verb])),
  ];
}

/** A briefing loses what the user does not want to hear of; null when nothing is left. */
function withoutDomains(card: ResurfaceCard, excluded: readonly string[]): ResurfaceCard | null {
  if (card.kind !== 'briefing' || excluded.length === 0) return card;
  const isOut = (path: string) => excluded.some((folder) => isSameOrUnder(path, folder));
  const items = card.items.filter(({ path }) => !isOut(path));
  const newFolders = card.newFolders.filter(({ name }) => !isOut(name));
  return items.length + newFolders.length > 0 ? { ...card, items, newFolders } : null;
}

export interface LateSlot {
  weights: VerbWeights;
  /** The deck may hold so many cards; null: any number. */
  cap: number | null;
  /** Of the card on screen: it stays, and all before it. */
  index: number;
  isNeutral: boolean;
}

/** The deck with one more card, behind the one on screen; null when there is no place for it. */
export function withLateCard(
  deck: readonly ResurfaceCard[],
  card: ResurfaceCard,
  { weights, cap, index, isNeutral }: LateSlot,
): ResurfaceCard[] | null {
  if (isNeutral && cap === null) return [...deck, card];
  const weightOf = ({ kind }: ResurfaceCard, none: number) => {
    const verb = ritualVerbOfKind(kind);
    return verb ? weights[verb] : none;
  };
  const own = weightOf(card, 1);
  const open = deck
    .map((other, at) => ({ at, weight: weightOf(other, Number.POSITIVE_INFINITY) }))
    .filter(({ at, weight }) => at > index && weight < own);
  if (cap === null || deck.length < cap) return deck.toSpliced(open[0]?.at ?? deck.length, 0, card);
  if (open.length === 0) return null;
  const least = open.reduce((least, other) => (other.weight <= least.weight ? other : least));
  return deck.with(least.at, card);
}

function sumOf(verbs: readonly RitualVerb[], weights: VerbWeights): number {
  return verbs.reduce((sum, verb) => sum + weights[verb], 0);
}

/** The verbs of a deck of `count` cards, were there always enough of each kind. */
export function ritualSlotsPerVerb(
  weights: VerbWeights,
  count: number,
  seed: string,
): RitualVerb[] {
  const given = allocateCardsPerVerb(
    weights,
    mapVerbs(() => count),
    count,
    seededRandom(seed),
  );
  return verbsByWeight(weights).flatMap((verb) => Array.from({ length: given[verb] }, () => verb));
}
