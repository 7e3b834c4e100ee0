import { expect, test } from 'vitest';
import type { ResearchStep } from './events.ts';
import { formatResearchDuration, openedSources, retainedCount } from './figures.ts';
import { newResearchState, reduceResearch } from './state.ts';
import { panelPhaseStatuses } from './steps.ts';

const hit = (name: string) => ({
  sourceId: name,
  url: `https://${name}.org/`,
  title: name,
  snippet: '',
});
const page = (name: string) => ({ sourceId: name, url: `https://${name}.org/` });

function after(...steps: ResearchStep[]) {
  return steps.reduce(
    (state, step, at) => reduceResearch(state, { ...step, researchId: 'r', at }),
    newResearchState('r', 0),
  );
}

const SEARCHED: ResearchStep[] = [
  { type: 'plan', question: 'Pourquoi ?', lang: 'fr' },
  { type: 'query_sent', queryId: 'q-1', query: 'pourquoi', limit: 5 },
  { type: 'query_results', queryId: 'q-1', hits: ['a', 'b', 'c'].map(hit), ms: 12 },
  { type: 'query_results', queryId: 'q-1', hits: [hit('a')], ms: 12 },
  { type: 'fetch_start', ...page('b') },
  { type: 'fetch_start', ...page('a') },
  { type: 'fetch_done', ...page('a'), outcome: 'read', title: '', score: 1, chunks: 2, ms: 3 },
];

test('a research that ends leaves no page open and no step waiting', () => {
  const running = after(...SEARCHED);
  expect(running.sources[0]).toMatchObject({ title: 'a', queryIds: ['q-1'], status: 'read' });
  expect(openedSources(running).map(({ id }) => id)).toEqual(['b', 'a']);
  expect(retainedCount(running.queries[0]!, running)).toBe(2);

  const done = after(...SEARCHED, { type: 'synth' }, { type: 'done', stopped: false });
  expect(done.sources.map(({ reason }) => reason)).toEqual([
    ...[undefined, 'fetch_failed', 'not_selected'],
  ]);
  expect(panelPhaseStatuses(done.steps)).toEqual({
    plan: 'done',
    queries: 'done',
    explore: 'done',
    extract: 'skipped',
    synth: 'done',
  });
});

test('a page that is being read is not dropped', () => {
  const dropped = ['b', 'c'].map((name) => ({ ...page(name), reason: 'low_score' as const }));
  const { sources } = after(...SEARCHED, { type: 'select', kept: [], dropped });
  expect(sources.map(({ status }) => status)).toEqual(['read', 'fetching', 'skip']);
});

test('the log keeps the last 200 steps', () => {
  const { log } = after(...SEARCHED, ...Array<ResearchStep>(200).fill({ type: 'synth' }));
  expect([log.length, log[0]!.type]).toEqual([200, 'synth']);
});

test.each([
  [4240, '4.2 s'],
  [37_400, '37 s'],
  [60_000, '1 min 00 s'],
  [125_900, '2 min 05 s'],
])('%i ms read %s', (ms, text) => {
  expect(formatResearchDuration(ms)).toBe(text);
});
