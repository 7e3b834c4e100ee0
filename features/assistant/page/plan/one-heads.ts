// A small classifier that guesses how hard a request is, beside the rules: the journal keeps both, so
// that one can see which is right. It changes no turn. Without its weights it guesses nothing.

import { isRecord, recordOf } from '#base/common/records.ts';
import {
  dot,
  type LocalRouterModel,
  loadLocalRouterModel,
  softmax,
} from '../routing/local-router.ts';
import { localRouterFeatures } from '../routing/text-features.ts';
import { EFFORT_LEVELS, type EffortLevel } from './levels.ts';

/** Heads on the features of the local router. */
export interface OneHeadsModel {
  task: 'one-heads';
  version: 4;
  base: { engine: 'tfidf-v3'; dims: number };
  /** A row of weights for each label. */
  effort: { labels: EffortLevel[]; W: number[][]; b: number[]; temperature: number };
  difficulty: { W: number[]; b: number; platt: [scale: number, offset: number] };
  act: number;
}

export interface OneHeadsPrediction {
  effort: { level: EffortLevel; p: number };
  difficulty: { label: 'high' | 'low'; p: number; pHigh: number };
  threshold: number;
}

/** Null when it cannot tell. */
export type OneHeadsPredictor = (text: string) => Promise<OneHeadsPrediction | null>;

/** Empty until there is such a file. */
const WEIGHTS = import.meta.glob<string>('./one-heads-v4.txt', {
  query: '?raw',
  import: 'default',
});

/** Never rejects. A failure is told once; the next text tries again. */
export function createOneHeadsPredictor({
  loadHeads = loadOneHeads,
  loadBase = loadLocalRouterModel,
  warn = (...details: unknown[]): void => console.warn(...details),
} = {}): OneHeadsPredictor {
  let models: Promise<[OneHeadsModel, LocalRouterModel]> | undefined;
  let hasWarned = false;
  const load = async (): Promise<[OneHeadsModel, LocalRouterModel]> => {
    const heads = await loadHeads(); // first: without heads nobody needs the base
    return [heads, await loadBase()];
  };
  return async (text) => {
    try {
      models ??= load();
      const [heads, base] = await models;
      return predictOneHeads(text, base, heads);
    } catch (error) {
      models = undefined;
      if (!hasWarned) warn('[one-heads] shadow prediction skipped', error);
      hasWarned = true;
      return null;
    }
  };
}

function predictOneHeads(
  text: string,
  { features }: Pick<LocalRouterModel, 'features'>,
  { base, effort, difficulty, act }: OneHeadsModel,
): OneHeadsPrediction {
  if (base.dims !== features.idf.length) {
    throw new Error('one-heads : têtes entraînées sur une autre base');
  }
  const vector = localRouterFeatures(text, features);
  const { labels, W, b, temperature } = effort;
  const scores = labels.map((_label, row) => (dot(vector, W[row]!) + b[row]!) / temperature);
  const probabilities = softmax(scores);
  const p = Math.max(...probabilities);
  const [scale, offset] = difficulty.platt;
  const score = dot(vector, difficulty.W) + difficulty.b;
  const pHigh = 1 / (1 + Math.exp(-(scale * score + offset)));
  return {
    effort: { level: labels[probabilities.indexOf(p)]!, p },
    difficulty:
      pHigh >= 0.5 ? { label: 'high', p: pHigh, pHigh } : { label: 'low', p: 1 - pHigh, pHigh },
    threshold: act,
  };
}

export function isOneHeadsModel(model: unknown): model is OneHeadsModel {
  if (!isRecord(model) || model.version !== 4) return false;
  const { dims } = recordOf(model.base);
  const [effort, difficulty] = [recordOf(model.effort), recordOf(model.difficulty)];
  const { labels, W, b, temperature } = effort;
  const isRow = (row: unknown) => Array.isArray(row) && row.length === dims;
  return (
    Array.isArray(labels) &&
    labels.length > 0 &&
    labels.every((label) => EFFORT_LEVELS.includes(label)) &&
    Array.isArray(W) &&
    W.length === labels.length &&
    W.every(isRow) &&
    Array.isArray(b) &&
    b.length === labels.length &&
    typeof temperature === 'number' &&
    temperature > 0 &&
    isRow(difficulty.W) &&
    typeof difficulty.b === 'number' &&
    Array.isArray(difficulty.platt) &&
    difficulty.platt.length === 2 &&
    typeof model.act === 'number'
  );
}

async function loadOneHeads(): Promise<OneHeadsModel> {
  const text = await WEIGHTS['./one-heads-v4.txt']?.();
  if (text === undefined) throw new Error('one-heads-v4 : absent');
  const model: unknown = JSON.parse(text);
  if (!isOneHeadsModel(model)) throw new Error('one-heads-v4 : modèle de forme inattendue');
  return model;
}
