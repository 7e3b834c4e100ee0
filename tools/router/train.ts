// Teaches the router of Kivo's messages anew, from the messages of `messages.ts`:
//
//   node tools/router/train.ts
//
// It also says how well the router does on messages whose like it has not seen. From that, how sure
// it may be is worked out: a label with a probability of 0.9 is acted on without asking a model.

import { writeFile } from 'node:fs/promises';
import { join } from 'node:path';
import { LANGUAGES } from '#contract/texts/languages.ts';
import {
  dot,
  type LocalRouterModel,
  softmax,
} from '#features/assistant/page/routing/local-router.ts';
import {
  charWordNgrams,
  type FeatureSpace,
  localRouterFeatures,
  type SparseVector,
} from '#features/assistant/page/routing/text-features.ts';
import { MESSAGES, SUBJECTS, type Wish } from './messages.ts';

const MODEL_FILE = join(import.meta.dirname, '../../features/assistant/page/routing/router-v3.txt');

const ROUTES = ['chat', 'vault', 'create'];
const CAPABILITIES: Readonly<Record<string, Wish>> = {
  create: 'edit',
  page: 'page',
  code: 'code',
  vault: 'vault',
};
const COLUMNS = 8000;
const VARIANTS = 12;
const FOLDS = 5;
const ROUNDS = 25;
const RATE = 0.5;
const DECAY = 2e-5;
const SURE = 0.9;
/** Added to the score of "vault": an idle look into the notes is cheap, a missed one spoils the answer. */
const LEAN = 0.9;

interface Example {
  /** Messages made of the same one are learned from, or tested on, together. */
  group: number;
  wish: Wish;
  text: string;
}

type Sample = Example & { vector: SparseVector };

interface Head {
  W: Float64Array[];
  b: number[];
}

const examples = makeExamples();
const features = makeFeatures(examples.map(({ text }) => text));
const samples = examples.map((example) => ({
  ...example,
  vector: localRouterFeatures(example.text, features),
}));

const routeOf = ({ wish }: Example) =>
  Math.max(0, ROUTES.indexOf(wish === 'chat' || wish === 'vault' ? wish : 'create'));
const unseen = scoreUnseen(ROUTES.length, routeOf).map(({ scores, truth }) => {
  return { scores: towardsNotes(scores), truth };
});
const temperature = bestTemperature(unseen);
report(unseen, temperature);
const route = learn(samples, ROUTES.length, routeOf);

const model: LocalRouterModel = {
  task: 'kivo-router',
  version: 3,
  features,
  route: {
    labels: ROUTES,
    W: route.W.map(rounded),
    b: rounded(towardsNotes(route.b)),
    temperature,
  },
  caps: Object.entries(CAPABILITIES).map(([label, wanted]) => {
    const classOf = ({ wish }: Example) => (wish === wanted ? 1 : 0);
    const { W, b } = learn(samples, 2, classOf);
    const difference = W[1]!.map((weight, column) => weight - W[0]![column]!);
    // Two classes told by a softmax are one told by the difference of their scores.
    const scale = 1 / bestTemperature(scoreUnseen(2, classOf));
    return { label, W: rounded(difference), b: rounded([b[1]! - b[0]!])[0]!, platt: [scale, 0] };
  }),
  act: SURE,
};
await writeFile(MODEL_FILE, `${JSON.stringify(model)}\n`);

function makeExamples(): Example[] {
  let group = 0;
  return LANGUAGES.flatMap((language) => {
    const subjects = SUBJECTS[language].split(',').map((subject) => subject.trim());
    return Object.entries(MESSAGES[language]).flatMap(([wish, lines]) =>
      lines
        .trim()
        .split(/\s*\n\s*/)
        .flatMap((line) => {
          group += 1;
          return Array.from({ length: VARIANTS }, (_, variant) => {
            let next = group * 7 + variant * 11;
            const text = line.replaceAll('{}', () => subjects[(next += 5) % subjects.length]!);
            return { group, wish: wish as Wish, text: asTyped(text, variant) };
          });
        }),
    );
  });
}

/** People leave out what they can. */
function asTyped(text: string, variant: number): string {
  const plain = variant % 3 === 0 ? text : text.replace(/[¿¡«»"]|[\s.?!]+$/g, '');
  return variant % 3 === 2 ? plain.normalize('NFD').replace(/[\u0300-\u036f]/g, '') : plain;
}

/** The most frequent runs of letters. */
function makeFeatures(texts: readonly string[]): FeatureSpace {
  const ngram: [number, number] = [2, 4];
  const frequencies = new Map<string, number>();
  for (const text of texts) {
    for (const run of new Set(charWordNgrams(text, ...ngram))) {
      frequencies.set(run, (frequencies.get(run) ?? 0) + 1);
    }
  }
  const columns = [...frequencies].sort((a, b) => b[1] - a[1] || (a[0] < b[0] ? -1 : 1));
  const kept = columns.slice(0, COLUMNS);
  if (kept.length < COLUMNS) throw new Error(`Only ${kept.length} runs of letters: add messages.`);
  return {
    type: 'tfidf-char_wb',
    ngram,
    lowercase: true,
    sublinear_tf: true,
    norm: 'l2',
    vocab: Object.fromEntries(kept.map(([run], column) => [run, column])),
    idf: rounded(kept.map(([, count]) => Math.log((1 + texts.length) / (1 + count)) + 1)),
  };
}

/** Multinomial logistic regression, one example at a time; a column's steps shorten with its use. */
function learn(from: readonly Sample[], classes: number, classOf: (of: Example) => number): Head {
  const rows = () => Array.from({ length: classes }, () => new Float64Array(COLUMNS));
  const [W, used] = [rows(), rows()];
  const b = Array<number>(classes).fill(0);
  for (let step = 0; step < ROUNDS * from.length; step++) {
    const sample = from[(step * 7919) % from.length]!; // a prime: neighbours come far apart
    const truth = classOf(sample);
    const probabilities = softmax(scoresOf(sample.vector, { W, b }));
    probabilities.forEach((probability, row) => {
      const error = probability - (row === truth ? 1 : 0);
      b[row]! -= 0.01 * error;
      for (const [column, value] of sample.vector) {
        const slope = error * value + DECAY * W[row]![column]!;
        used[row]![column]! += slope * slope;
        W[row]![column]! -= (RATE * slope) / Math.sqrt(used[row]![column]! + 1e-6);
      }
    });
  }
  return { W, b };
}

function towardsNotes(scores: readonly number[]): number[] {
  return scores.map((score, row) => (ROUTES[row] === 'vault' ? score + LEAN : score));
}

function scoresOf(vector: SparseVector, { W, b }: Head): number[] {
  return W.map((weights, row) => dot(vector, weights) + b[row]!);
}

type Scored = { scores: number[]; truth: number };

/** Each message as a router sees it that has not learned from its like. */
function scoreUnseen(classes: number, classOf: (of: Example) => number): Scored[] {
  return Array.from({ length: FOLDS }, (_, fold) => {
    const isHeldBack = ({ group }: Example) => group % FOLDS === fold;
    const head = learn(
      samples.filter((sample) => !isHeldBack(sample)),
      classes,
      classOf,
    );
    return samples.filter(isHeldBack).map((sample) => ({
      scores: scoresOf(sample.vector, head),
      truth: classOf(sample),
    }));
  }).flat();
}

/** The one by which the router is as sure as it is right. */
function bestTemperature(scored: readonly Scored[]): number {
  const loss = (temperature: number) =>
    scored.reduce((sum, { scores, truth }) => {
      return sum - Math.log(softmax(scores.map((score) => score / temperature))[truth]! + 1e-12);
    }, 0);
  const candidates = Array.from({ length: 60 }, (_, index) => (index + 2) / 10);
  return candidates.reduce((best, next) => (loss(next) < loss(best) ? next : best));
}

function report(scored: readonly Scored[], temperature: number): void {
  const told = scored.map(({ scores, truth }) => {
    const probabilities = softmax(scores.map((score) => score / temperature));
    const p = Math.max(...probabilities);
    return { p, isRight: probabilities.indexOf(p) === truth };
  });
  const share = (part: typeof told, whole: typeof told) =>
    `${((100 * part.length) / whole.length).toFixed(1)} %`;
  const right = told.filter(({ isRight }) => isRight);
  const sure = told.filter(({ p }) => p >= SURE);
  console.log(`${told.length} messages, temperature ${temperature}`);
  console.log(`right: ${share(right, told)}`);
  console.log(
    `sure: ${share(sure, told)}, and then right: ${share(
      sure.filter(({ isRight }) => isRight),
      sure,
    )}`,
  );
}

function rounded(numbers: Iterable<number>): number[] {
  return Array.from(numbers, (number) => Math.round(number * 100) / 100 || 0);
}
