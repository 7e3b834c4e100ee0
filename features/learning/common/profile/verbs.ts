// The five kinds of mental work of a ritual, and how much each of them weighs.

import { isNumber } from '#base/common/records.ts';

/** To retain, confront, connect, decide, explore: ties follow this order. */
export const RITUAL_VERBS = ['retenir', 'confronter', 'relier', 'trancher', 'explorer'] as const;
export type RitualVerb = (typeof RITUAL_VERBS)[number];
export type VerbWeights = Readonly<Record<RitualVerb, number>>;

export const WEIGHT_FLOOR = 0.35;
export const WEIGHT_CEIL = 2;

export function mapVerbs<Value>(make: (verb: RitualVerb) => Value): Record<RitualVerb, Value> {
  const entries = RITUAL_VERBS.map((verb) => [verb, make(verb)]);
  return Object.fromEntries(entries) as Record<RitualVerb, Value>;
}

/** 1 for what is no number. */
export function clampWeight(weight: unknown): number {
  return isNumber(weight) ? Math.min(WEIGHT_CEIL, Math.max(WEIGHT_FLOOR, weight)) : 1;
}

/** Above 1: more than the others. */
export function relativeWeight(weights: VerbWeights, verb: RitualVerb): number {
  return weights[verb] / Math.exp(meanLog(weights));
}

export function meanLog(weights: VerbWeights): number {
  const sum = RITUAL_VERBS.reduce((sum, verb) => sum + Math.log(weights[verb]), 0);
  return sum / RITUAL_VERBS.length;
}

export function verbsByWeight(weights: VerbWeights): RitualVerb[] {
  return RITUAL_VERBS.toSorted((a, b) => weights[b] - weights[a]);
}
