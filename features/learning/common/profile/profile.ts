// What the ritual is made of for this user: how much of each kind of mental work, how many cards, about
// which folders, when. Orvane learns it, or the user sets it.

import {
  isNumber,
  isRecord,
  listOf,
  memberOr,
  recordOf,
  type UnknownRecord,
} from '#base/common/records.ts';
import { isSameOrUnder } from '#vault/common/paths/entries.ts';
import type { CardKind, ResurfaceCard } from '../resurface/ritual-cards.ts';
import { ritualCardPaths } from '../resurface/ritual-cards.ts';
import { normalizeInterview, type RitualInterview } from './interview.ts';
import { clampWeight, mapVerbs, RITUAL_VERBS, type RitualVerb, type VerbWeights } from './verbs.ts';

/**
 * A stored count outside these falls back to the default; it is not rounded to the nearest.
 */
export const CARD_COUNTS = [3, 5, 7] as const;
export const DEFAULT_CARD_COUNT = 5;
export const RECALL_FORMATS = ['typed', 'mcq', 'self'] as const;
/** Hours and minutes of a day. */
const RITUAL_MOMENT_RE = /^(?:[01]\d|2[0-3]):[0-5]\d$/;
/**
 * How far a weight may be from 1 and still count as untouched: 1.015 does, 1.03 does not.
 */
const NEUTRAL_EPS = 0.02;
const MAX_DOMAINS = 12;
const MAX_DOMAIN_CHARS = 160;
/**
 * Has to agree with the limit in learning.ts: a smaller one here would drop waiting days when the
 * profile is read back.
 */
const MAX_PENDING_DAYS = 7;
/**
 * Looks at the shape alone. The fixed width is what lets days be compared and sorted as text.
 */
const DAY_KEY = /^\d{4}-\d\d-\d\d$/;

export type RecallFormat = (typeof RECALL_FORMATS)[number];

/** A value of the user's own waits while the automatic one holds, and the other way round. */
interface Choice<Value> {
  mode: 'auto' | 'manual';
  manual: Value;
}

/** Paths of folders. */
export interface DomainPrefs {
  prefer: readonly string[];
  exclude: readonly string[];
}

export interface VerbDayStats {
  views: number;
  /**
   * Sum of one verdict per view, each from -1 to 1, so it stays between -views and views.
   */
  signal: number;
  engaged: number;
  dismissed: number;
}

export interface PendingRitualDay {
  day: string;
  /**
   * A verb of which no card was seen that day is absent, which learnFromDay treats like zero
   * views.
   */
  perVerb: Partial<Record<RitualVerb, VerbDayStats>>;
}

export interface VerbStats {
  /**
   * Faded counts, not whole numbers: applyPendingDays shrinks them before adding each day.
   */
  shown: number;
  engaged: number;
  dismissed: number;
}

export interface RitualProfile {
  v: 1;
  weights: Choice<VerbWeights> & { auto: VerbWeights };
  cardCount: Choice<number>;
  domains: Choice<DomainPrefs>;
  /** "on-open", or a time of the day. */
  moment: Choice<string>;
  recallFormat: Choice<RecallFormat>;
  /** What the first interview suggests. */
  prior: VerbWeights;
  interview: RitualInterview | null;
  priorSig: string;
  /**
   * From -1 to 1: a running average of how each verb was received, carried from one applied day to
   * the next.
   */
  trend: Record<RitualVerb, number>;
  stats: Record<RitualVerb, VerbStats>;
  /** Days that change nothing before they are over. */
  pending: PendingRitualDay[];
  lastAppliedDay: string | null;
  lastConsumedAt: number;
}

/**
 * The order matters: parseRitualProfile unpacks the fields by position, so a new or moved name has
 * to be matched there.
 */
export const RITUAL_PROFILE_FIELDS = [
  ...(['weights', 'cardCount', 'domains', 'moment', 'recallFormat'] as const),
] as const;
export type RitualProfileField = (typeof RITUAL_PROFILE_FIELDS)[number];

/** Whatever makes no sense has its default, field by field. */
export function parseRitualProfile(stored: unknown): RitualProfile {
  // Null gives a complete default profile. Since setManualField sends its changes through here
  // too, the rules below hold for values that the user sets as well as for stored ones.
  const profile = recordOf(stored);
  const [weights, count, domains, moment, format] = RITUAL_PROFILE_FIELDS.map((field) =>
    recordOf(profile[field]),
  ) as [UnknownRecord, UnknownRecord, UnknownRecord, UnknownRecord, UnknownRecord];
  // Anything but exactly 'manual' means automatic, so a damaged mode does not put the user's value
  // in force.
  const choice = <Value>({ mode }: UnknownRecord, manual: Value): Choice<Value> => ({
    mode: mode === 'manual' ? 'manual' : 'auto',
    manual,
  });
  const { prefer, exclude } = recordOf(domains.manual);
  const [trend, stats] = [recordOf(profile.trend), recordOf(profile.stats)];
  const { lastAppliedDay, lastConsumedAt, priorSig } = profile;
  return {
    v: 1,
    weights: { ...choice(weights, weightsIn(weights.manual)), auto: weightsIn(weights.auto) },
    cardCount: choice(count, memberOr(CARD_COUNTS, count.manual, DEFAULT_CARD_COUNT)),
    domains: choice(domains, { prefer: domainList(prefer), exclude: domainList(exclude) }),
    moment: choice(moment, isMoment(moment.manual) ? moment.manual : 'on-open'),
    recallFormat: choice(format, memberOr(RECALL_FORMATS, format.manual, 'typed')),
    prior: weightsIn(profile.prior),
    interview: normalizeInterview(profile.interview),
    priorSig: typeof priorSig === 'string' ? priorSig : '',
    trend: mapVerbs((verb) => Math.min(1, Math.max(-1, numberOf(trend[verb])))),
    stats: mapVerbs((verb) => {
      const { shown, engaged, dismissed } = recordOf(stats[verb]);
      return { shown: countOf(shown), engaged: countOf(engaged), dismissed: countOf(dismissed) };
    }),
    pending: pendingDays(profile.pending),
    lastAppliedDay: isDayKey(lastAppliedDay) ? lastAppliedDay : null,
    lastConsumedAt: countOf(lastConsumedAt),
  };
}

/**
 * A missing verb becomes 1 and the others are clamped, so the result has all five and their logs
 * can be taken.
 */
function weightsIn(stored: unknown): VerbWeights {
  const weights = recordOf(stored);
  return mapVerbs((verb) => clampWeight(weights[verb]));
}

/**
 * '/A' and 'A/' both become 'A'. Doubles go before the cut, so they do not use up places.
 */
function domainList(stored: unknown): string[] {
  const folders = listOf(stored).flatMap((value) => {
    const folder = typeof value === 'string' ? value.trim().replace(/^\/+|\/+$/g, '') : '';
    return folder === '' || !canBeChosen(folder) ? [] : folder;
  });
  return [...new Set(folders)].slice(0, MAX_DOMAINS);
}

/** A profile that names another folder forgets it. */
export function canBeChosen(folder: string): boolean {
  // Two dots are refused anywhere, also within a name such as 'a..b'.
  return folder.length <= MAX_DOMAIN_CHARS && !folder.includes('..');
}

/**
 * Keeps the last seven by place in the list, without sorting. They are the newest because
 * recordRitualDay writes them in order.
 */
function pendingDays(stored: unknown): PendingRitualDay[] {
  return listOf(stored)
    .flatMap((value) => {
      const { day, perVerb } = recordOf(value);
      // Without a proper day the whole entry goes, as it could not be placed before or after
      // another; a damaged verb costs just that verb.
      if (!isDayKey(day)) return [];
      const verbs = RITUAL_VERBS.filter((verb) => isRecord(recordOf(perVerb)[verb]));
      const entries = verbs.map((verb) => [verb, dayStats(recordOf(perVerb)[verb])]);
      return { day, perVerb: Object.fromEntries(entries) };
    })
    .slice(-MAX_PENDING_DAYS);
}

function dayStats(stored: unknown): VerbDayStats {
  const { views, signal, engaged, dismissed } = recordOf(stored);
  // The signal is held within the number of views: 2 views with a stored signal of 5 give 2, and
  // no views give 0.
  const seen = countOf(views);
  return {
    views: seen,
    signal: Math.min(seen, Math.max(-seen, numberOf(signal))),
    engaged: countOf(engaged),
    dismissed: countOf(dismissed),
  };
}

/**
 * Also switches the field to manual. The value goes through the parser, so one that is not allowed
 * turns into the default: 4 cards become 5.
 */
export function setManualField<Field extends RitualProfileField>(
  profile: RitualProfile,
  field: Field,
  value: RitualProfile[Field]['manual'],
): RitualProfile {
  return parseRitualProfile({
    ...profile,
    [field]: { ...profile[field], mode: 'manual', manual: value },
  });
}

export function setManualVerbWeight(
  profile: RitualProfile,
  verb: RitualVerb,
  weight: number,
): RitualProfile {
  // Starts from the weights in force, so in automatic mode the learnt ones are copied and just
  // this verb jumps. Manual weights that were waiting from earlier are replaced by that copy.
  const weights = { ...effectiveWeights(profile), [verb]: clampWeight(weight) };
  return setManualField(profile, 'weights', weights);
}

/** One field, or all of them. What the user had set is kept. */
export function resetToAuto(profile: RitualProfile, field?: RitualProfileField): RitualProfile {
  // A shallow copy is enough, because each field below gets a new object and the given profile
  // stays as it was.
  const reset = { ...profile };
  for (const name of field ? [field] : RITUAL_PROFILE_FIELDS) {
    Object.assign(reset, { [name]: { ...profile[name], mode: 'auto' } });
  }
  return reset;
}

export function isAllAuto(profile: RitualProfile): boolean {
  return RITUAL_PROFILE_FIELDS.every((field) => profile[field].mode === 'auto');
}

/**
 * Readers should come through here: taking weights.auto directly would pass over what the user
 * set.
 */
export function effectiveWeights({ weights }: RitualProfile): VerbWeights {
  return weights.mode === 'manual' ? weights.manual : weights.auto;
}

/** Null when the deck decides. */
export function effectiveCardCount({ cardCount }: RitualProfile): number | null {
  return cardCount.mode === 'manual' ? cardCount.manual : null;
}

/**
 * Nothing is learnt about the moment, so automatic means on opening, and a time the user set
 * before just waits.
 */
export function effectiveMoment({ moment }: RitualProfile): string {
  return moment.mode === 'manual' ? moment.manual : 'on-open';
}

export function effectiveRecallFormat({ recallFormat }: RitualProfile): RecallFormat {
  return recallFormat.mode === 'manual' ? recallFormat.manual : 'typed';
}

export function effectiveDomains(
  { domains }: RitualProfile,
  preferred: readonly string[],
): DomainPrefs {
  // In automatic mode the caller supplies the folders to prefer and nothing is excluded; exclusion
  // takes a manual choice.
  return domains.mode === 'manual' ? domains.manual : { prefer: preferred, exclude: [] };
}

/** Milliseconds until that time of today; 0 when it is over, or no time of the day. */
export function msUntilMoment(moment: string, now: Date): number {
  // 'on-open' does not match either, so it means no waiting at all.
  if (!RITUAL_MOMENT_RE.test(moment)) return 0;
  const [hours = 0, minutes = 0] = moment.split(':').map(Number);
  // Built from the parts of the local date, so the moment follows the user's clock. At 20:00 the
  // moment 20:30 is 1,800,000 ms away.
  const at = new Date(now.getFullYear(), now.getMonth(), now.getDate(), hours, minutes);
  return Math.max(0, at.getTime() - now.getTime());
}

export function isMoment(value: unknown): value is string {
  return value === 'on-open' || (typeof value === 'string' && RITUAL_MOMENT_RE.test(value));
}

/**
 * Measured against 1 and not against each other: five weights of 1.1 compare as equal and still
 * are not neutral.
 */
export function isNeutralWeights(weights: VerbWeights): boolean {
  return RITUAL_VERBS.every((verb) => Math.abs(weights[verb] - 1) <= NEUTRAL_EPS);
}

/**
 * A kind that is absent here, such as 'briefing', is left out when the day is summed up and gets
 * no reason from the profile.
 */
const VERB_OF_KIND: Partial<Record<CardKind, RitualVerb>> = {
  'srs-due': 'retenir',
  recall: 'retenir',
  tension: 'confronter',
  'new-connection': 'relier',
  'review-due': 'trancher',
  'action-queue': 'trancher',
  'ext-task': 'trancher',
  identity: 'trancher',
  'memory-rule': 'trancher',
  'past-self': 'explorer',
  blindspot: 'explorer',
  'model-lens': 'explorer',
};

/** Undefined for cards that only tell. */
export function ritualVerbOfKind(kind: CardKind): RitualVerb | undefined {
  return VERB_OF_KIND[kind];
}

/**
 * One path under one of the folders is enough. A card without paths touches none.
 */
export function touchesDomains(card: ResurfaceCard, folders: readonly string[]): boolean {
  return ritualCardPaths(card).some((path) =>
    folders.some((folder) => isSameOrUnder(path, folder)),
  );
}

function isDayKey(value: unknown): value is string {
  return typeof value === 'string' && DAY_KEY.test(value);
}

function numberOf(value: unknown): number {
  return isNumber(value) ? value : 0;
}

/**
 * Negative counts become 0, which also keeps the bounds of the signal in dayStats the right way
 * round.
 */
function countOf(value: unknown): number {
  return Math.max(0, numberOf(value));
}
