// What somebody told of themselves at the beginning, as a first guess at their ritual.

import { parseRecord } from '#base/common/parse-json.ts';
import { isRecord, listOf, recordOf } from '#base/common/records.ts';
import {
  clampWeight,
  mapVerbs,
  meanLog,
  RITUAL_VERBS,
  type RitualVerb,
  type VerbWeights,
} from './verbs.ts';

/**
 * Null in a field, or an empty list, means that it was not told or made no sense.
 */
export interface RitualInterview {
  goal: string | null;
  topics: 'one' | 'few' | 'many' | null;
  archetype: 'order' | 'flow' | null;
  domainNames: string[];
}

const TOPICS = ['one', 'few', 'many'] as const;
const ARCHETYPES = ['order', 'flow'] as const;
/**
 * Caps the list in both normalizeInterview and interviewOf, so what is read from the onboarding
 * and what is stored later keep the same length.
 */
const MAX_DOMAINS = 12;
/** In the order of the verbs. */
const GOAL_WEIGHTS = new Map<string, readonly number[]>([
  ...(['learn', 'exam'] as const).map((goal) => [goal, [1.6, 0.9, 1, 0.7, 0.9]] as const),
  ...['read', 'watch', 'research'].map((goal) => [goal, [1.1, 1.3, 1.4, 0.7, 1.1]] as const),
  ...['build', 'projects'].map((goal) => [goal, [0.8, 1.4, 1, 1.6, 0.8]] as const),
  ['write', [0.8, 1.1, 1.4, 0.8, 1.4]],
]);
/**
 * The keys are text because interviewOf turns the stored project count into a string before
 * looking it up.
 */
const TOPICS_BY_PROJECTS = new Map<string, RitualInterview['topics']>([
  ...([
    ['0-1', 'one'],
    ['2-5', 'few'],
    ['6-15', 'many'],
  ] as const),
]);
const LINKING_ARCHETYPES = ['zettelkasten', 'evergreen', 'flow'];
/**
 * Factors multiplied onto the weights of the goal. 'few' and 'order' have no entry and so change
 * nothing.
 */
const BOOSTS: Readonly<Record<string, Partial<Record<RitualVerb, number>>>> = {
  many: { relier: 1.4, explorer: 1.2 },
  one: { retenir: 1.15, confronter: 1.1 },
  flow: { relier: 1.15 },
};

/**
 * A goal without a row of weights may still be kept in an interview; it just does not count as a
 * reason for the leaning.
 */
export const isRitualGoal = (goal: string | null | undefined) => GOAL_WEIGHTS.has(goal ?? '');

/**
 * Each field falls back on its own: an unknown topic becomes null while the goal beside it stays.
 */
export function normalizeInterview(stored: unknown): RitualInterview | null {
  if (!isRecord(stored)) return null;
  const { goal, topics, archetype, domainNames } = stored;
  return {
    goal: textOrNull(goal),
    topics: TOPICS.find((known) => known === topics) ?? null,
    archetype: ARCHETYPES.find((known) => known === archetype) ?? null,
    domainNames: textsIn(domainNames).slice(0, MAX_DOMAINS),
  };
}

/** Null when nothing was told. */
export function interviewOf(onboardingProfile: string | null): RitualInterview | null {
  const profile = parseRecord(onboardingProfile);
  if (!profile) return null;
  const quiz = recordOf(profile.quiz);
  const { structure, domains } = profile;
  // Cannot be null here, since the spread makes a record. The names are left empty because they
  // are read from 'domains' further down, which may be one text or a list.
  const known = normalizeInterview({ ...profile, domainNames: [] })!;
  // A structure that is text but not in the list counts as 'order'; a missing one gives no
  // archetype, unless the profile names one itself.
  const ofStructure = typeof structure === 'string' && LINKING_ARCHETYPES.includes(structure);
  const interview: RitualInterview = {
    goal: textOrNull(profile.goalId) ?? textOrNull(quiz.goal),
    topics: known.topics ?? TOPICS_BY_PROJECTS.get(String(quiz.activeProjects)) ?? null,
    archetype:
      known.archetype ?? (typeof structure !== 'string' ? null : ofStructure ? 'flow' : 'order'),
    domainNames: (typeof domains === 'string' ? domains.split(/[,;\n]/) : textsIn(domains))
      .map((name) => name.trim())
      .filter(Boolean)
      .slice(0, MAX_DOMAINS),
  };
  const { goal, topics, archetype, domainNames } = interview;
  return goal || topics || archetype || domainNames.length > 0 ? interview : null;
}

/** Empty for no interview. */
export function interviewSignature(interview: RitualInterview | null): string {
  if (!interview) return '';
  const { goal, topics, archetype, domainNames } = interview;
  return [goal ?? '', topics ?? '', archetype ?? '', domainNames.join('|')].join('/');
}

/**
 * For the goal 'learn' with the topic 'one', retenir starts at 1.6 * 1.15 = 1.84, and the
 * geometric mean of the five weights is about 1.03, so it ends near 1.79. With no interview every
 * weight is 1.
 */
export function priorFromInterview(interview: RitualInterview | null): VerbWeights {
  const { goal, topics, archetype } = interview ?? {};
  const base = GOAL_WEIGHTS.get(goal ?? '');
  const [ofTopics, ofArchetype] = [BOOSTS[topics ?? ''], BOOSTS[archetype ?? '']];
  const weights = mapVerbs((verb) => {
    // The rows hold bare numbers, so their places must follow RITUAL_VERBS; reordering the verbs
    // would shift every goal.
    const weight = base?.[RITUAL_VERBS.indexOf(verb)] ?? 1;
    return clampWeight(weight * (ofTopics?.[verb] ?? 1) * (ofArchetype?.[verb] ?? 1));
  });
  const mean = meanLog(weights);
  // Taking the mean off the logs divides by the geometric mean, so the prior says how verbs
  // compare and not how high they all stand. Clamping again keeps the result in range.
  return mapVerbs((verb) => clampWeight(Math.exp(Math.log(weights[verb]) - mean)));
}

function textsIn(value: unknown): string[] {
  return listOf(value).filter((item) => typeof item === 'string');
}

function textOrNull(value: unknown): string | null {
  return typeof value === 'string' && value !== '' ? value : null;
}
