// Which mental models may shed light on a note: some show in its words, some in its links.

import { foldAccents } from '#base/common/prose/fold.ts';

export interface LensModel {
  title: string;
  /** Empty for a model that comes with Orvane. */
  path: string;
  summary: string;
  concept?: string;
}

const CANDIDATES = 3;

const ALIASES: readonly (readonly [concept: string, phrases: readonly string[]])[] = [
  [
    'compound-effect',
    [
      ...['effet compose', 'compound effect', 'compounding', 'interets composes'],
      ...['interet compose', 'efecto compuesto'],
    ],
  ],
  [
    'regression-mean',
    [
      ...['regression vers la moyenne', 'regression to the mean', 'regression a la moyenne'],
      'regresion a la media',
    ],
  ],
  ['goodhart', ['goodhart']],
  [
    'falsifiability',
    ['falsifiabilite', 'falsifiability', 'refutabilite', 'falsabilidad', 'popper'],
  ],
  ['confirmation-bias', ['biais de confirmation', 'confirmation bias', 'sesgo de confirmacion']],
  [
    'cognitive-dissonance',
    ['dissonance cognitive', 'cognitive dissonance', 'disonancia cognitiva'],
  ],
  [
    'feedback-loops',
    [
      ...['boucle de retroaction', 'boucles de retroaction', 'feedback loop'],
      'bucle de retroalimentacion',
    ],
  ],
  ['occam', ['occam', 'ockham']],
];

const words = (list: string) => new RegExp(`(?<![\\p{L}\\p{N}])(?:${list})(?![\\p{L}\\p{N}])`, 'u');
const RECORD = words(
  'record|all-time|jamais vu|jamais atteint|plus haut|plus bas|pire|meilleur|best|worst|peak|maximum|minimum|maximo|minimo|mejor|peor',
);
const METRIC = words(
  'kpi|okr|metriques?|metrics?|objectifs?|targets?|goals?|mesures?|measures?|revenus?|revenue|mrr|arr|churn|conversions?',
);
const ABSOLUTE = words(
  'toujours|jamais|il faut|on doit|evident(?:e|s|es)?|certainement|sans aucun doute|always|never|must|obviously|clearly|siempre|nunca|sin duda',
);
const HEDGE = words(
  'sauf|a moins|peut-etre|probablement|unless|maybe|probably|test|testable|falsifi\\p{L}*|refut\\p{L}*|excepto|quizas',
);

export interface LensTargetSignals {
  title: string;
  excerpt: string;
  outgoing: number;
  incoming: number;
  isInTension: boolean;
  /** The ritual shows a tension already. */
  hasTension: boolean;
}

/** In the order in which they are worth a look. */
export function suggestLensConcepts(signals: LensTargetSignals): string[] {
  const { outgoing, incoming, isInTension, hasTension } = signals;
  const excerpt = foldAccents(signals.excerpt);
  const all = `${foldAccents(signals.title)} ${excerpt}`;
  const hasFigure = (text: string) => /[\d%]/.test(text);
  const tests: readonly (readonly [string, boolean])[] = [
    ['compound-effect', outgoing === 0 && incoming === 0],
    ['regression-mean', RECORD.test(excerpt) && hasFigure(excerpt)],
    ['goodhart', (METRIC.test(all) || all.includes('%')) && hasFigure(all)],
    ['falsifiability', ABSOLUTE.test(excerpt) && !HEDGE.test(excerpt)],
    ['confirmation-bias', !hasTension && !isInTension && outgoing >= 2],
    ['cognitive-dissonance', isInTension && !hasTension],
  ];
  return tests.flatMap(([concept, fits]) => (fits ? concept : [])).slice(0, CANDIDATES);
}

/** Those that were suggested, then others in turn, day by day. */
export function chooseLensCandidates(
  concepts: readonly string[],
  own: readonly LensModel[],
  builtin: readonly LensModel[],
  day: string,
): LensModel[] {
  if (concepts.length === 0 && own.length === 0) return [];
  const pool = own.length > 0 ? own : builtin;
  const turn = Number(day.replaceAll('-', '')) % pool.length;
  const suggested = concepts.flatMap(
    (concept) => pool.find((model) => conceptOf(model) === concept) ?? [],
  );
  const inTurn = [...pool.slice(turn), ...pool.slice(0, turn)];
  const taken = new Map(
    [...suggested, ...inTurn].map((model) => [model.path || model.title, model]),
  );
  return [...taken.values()].slice(0, CANDIDATES);
}

function conceptOf({ concept, title }: LensModel): string | undefined {
  const name = foldLensText(title);
  return (
    concept ?? ALIASES.find(([, phrases]) => phrases.some((phrase) => name.includes(phrase)))?.[0]
  );
}

/** The model that a reply means, however it writes its name. */
export function matchingModel(named: unknown, models: readonly LensModel[]): LensModel | undefined {
  const name = typeof named === 'string' ? foldLensText(named) : '';
  if (['', 'null', 'none', 'aucun'].includes(name)) return undefined;
  const titled = models.map((model) => ({ model, title: foldLensText(model.title) }));
  const found =
    titled.find(({ title }) => title === name) ??
    titled.find(({ title }) => title.includes(name) || name.includes(title));
  return found?.model;
}

export function foldLensText(text: string): string {
  return foldAccents(text)
    .replace(/[\s_-]+/g, ' ')
    .trim();
}
