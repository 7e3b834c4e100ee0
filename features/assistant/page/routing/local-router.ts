// A small classifier that tells on this machine, and at once, what a message asks for.

import { isRecord, recordOf } from '#base/common/records.ts';
import { type FeatureSpace, localRouterFeatures, type SparseVector } from './text-features.ts';

export interface LocalRouterModel {
  task: 'kivo-router';
  version: 3;
  features: FeatureSpace;
  /** A row of weights for each label. */
  route: { labels: string[]; W: number[][]; b: number[]; temperature: number };
  /** What a message asks to be done, each told for itself. */
  caps: CapabilityHead[];
  act: number;
}

export interface CapabilityHead {
  label: string;
  W: number[];
  b: number;
  platt: [scale: number, offset: number];
}

export interface LocalRouteResult {
  route: string;
  /** How likely that route is. */
  p: number;
  probs: Readonly<Record<string, number>>;
  /** What the message probably asks for. */
  caps: readonly string[];
  capProbs: Readonly<Record<string, number>>;
}

/** Null when it cannot tell. */
export type LocalRouter = (text: string) => Promise<LocalRouteResult | null>;

/** Never rejects. The model is loaded at the first message, and again after a failure. */
export function createLocalRouter(load = loadLocalRouterModel): LocalRouter {
  let model: Promise<LocalRouterModel> | undefined;
  return async (text) => {
    try {
      model ??= load();
      return scoreLocalRouter(text, await model);
    } catch (error) {
      model = undefined;
      console.warn('[local-router] modèle non chargé — classifieur LLM', error);
      return null;
    }
  };
}

export async function loadLocalRouterModel(): Promise<LocalRouterModel> {
  const { default: text } = await import('./router-v3.txt?raw');
  const model: unknown = JSON.parse(text);
  if (!isLocalRouterModel(model)) throw new Error('router-v3 : modèle de forme inattendue');
  return model;
}

function scoreLocalRouter(
  text: string,
  { features, route, caps }: LocalRouterModel,
): LocalRouteResult {
  const vector = localRouterFeatures(text, features);
  const probabilities = softmax(
    route.labels.map((_label, row) => {
      return (dot(vector, route.W[row]!) + route.b[row]!) / route.temperature;
    }),
  );
  const p = Math.max(...probabilities);
  const capProbs = caps.map(({ label, W, b, platt: [scale, offset] }) => {
    return [label, 1 / (1 + Math.exp(-(scale * (dot(vector, W) + b) + offset)))] as const;
  });
  return {
    route: route.labels[probabilities.indexOf(p)]!,
    p,
    probs: Object.fromEntries(route.labels.map((label, row) => [label, probabilities[row]!])),
    caps: capProbs.filter(([, probability]) => probability >= 0.5).map(([label]) => label),
    capProbs: Object.fromEntries(capProbs),
  };
}

function isLocalRouterModel(model: unknown): model is LocalRouterModel {
  if (!isRecord(model)) return false;
  const [features, route] = [recordOf(model.features), recordOf(model.route)];
  return (
    model.version === 3 &&
    Array.isArray(features.ngram) &&
    isRecord(features.vocab) &&
    Array.isArray(features.idf) &&
    Array.isArray(route.labels) &&
    Array.isArray(route.W) &&
    route.W.length === route.labels.length &&
    typeof route.temperature === 'number' &&
    Array.isArray(model.caps) &&
    typeof model.act === 'number'
  );
}

export function softmax(scores: readonly number[]): number[] {
  const highest = Math.max(...scores);
  const weights = scores.map((score) => Math.exp(score - highest));
  const sum = weights.reduce((total, weight) => total + weight, 0);
  return weights.map((weight) => weight / sum);
}

export function dot(vector: SparseVector, weights: ArrayLike<number>): number {
  let sum = 0;
  for (const [column, value] of vector) sum += weights[column]! * value;
  return sum;
}
