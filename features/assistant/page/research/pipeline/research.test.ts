import { expect, test } from 'vitest';
import { checkCitations } from './citations.ts';
import { JUNK_DOMAINS } from './hosts.ts';
import { sourceIndependence } from './independence.ts';
import { junkPageReason } from './junk.ts';
import { parseResearchPlan } from './plan.ts';
import { type ResearchEvent, runWebResearch } from './research.ts';
import { type Candidate, namedPages } from './search.ts';
import { selectSources } from './select.ts';

const FACT = 'Une tasse de café filtre contient environ 95 mg de caféine.';
const PAGES: Record<string, string> = {
  'https://a.test/cafe': `${FACT} ${'Le café se boit chaud le matin. '.repeat(20)}`,
  'https://b.test/mur': `Just a moment ${'. '.repeat(400)}`,
};
const PLAN = {
  tier: 'light',
  subQuestions: ['Combien de caféine ?'],
  queries: [
    { query: 'caféine tasse café', lens: 'breadth', subQuestion: 0 },
    { query: 'CAFÉINE tasse café', lens: 'depth', subQuestion: 7 },
    { query: 'coffee caffeine mg', lens: 'other', subQuestion: 7 },
  ],
};
const CLAIM = { claim: 'Une tasse a 95 mg', quote: FACT, numbers: ['95 mg'] };
const ANSWER = `« ${FACT} » [1]. C'est beaucoup [4].\n\n## Sources\n- [1] Café — https://a.test/cafe`;

function research(changes: Partial<Parameters<typeof runWebResearch>[0]> = {}) {
  const events: ResearchEvent[] = [];
  const asked: string[] = [];
  const replies = [
    `Voici : ${JSON.stringify(PLAN)}`,
    JSON.stringify({ sources: [{ n: 1, claims: [CLAIM] }] }),
  ];
  const result = runWebResearch({
    question: 'Combien de caféine dans un café ?',
    lang: 'fr',
    researchId: 'r-1',
    tools: {
      webSearch: async () => [
        ...Object.keys(PAGES).map((url) => ({ url, title: 'Café' })),
        { url: 'https://m.youtube.com/x', title: 'Vidéo' },
      ],
      webFetch: async (url) => ({ url, title: 'Café', text: PAGES[url]! }),
    },
    complete: async () => replies.shift()!,
    async answer(_system, user) {
      asked.push(user);
      return ANSWER;
    },
    onChunk() {},
    emit: (event) => events.push(event),
    now: () => 0,
    ...changes,
  });
  return { result, events, asked, types: () => events.map(({ type }) => type) };
}

test('a question is answered from what pages say, and a citation of nothing is taken out', async () => {
  const { result, events, asked, types } = research();
  expect(await result).toMatchObject({
    answer: ANSWER.replace(" C'est beaucoup [4]", " ⚠ C'est beaucoup"),
    stopped: false,
    citecheck: { total: 2, ok: 1, fixes: 1 },
    sources: [{ n: 1, url: 'https://a.test/cafe', claims: [CLAIM], independence: 1 }],
  });
  expect(asked[0]).toContain(`  « ${FACT} »\n  chiffres : 95 mg`);
  expect(new Set(types())).toEqual(
    new Set(
      'plan query_sent query_results select fetch_start fetch_done extract evidence synth citecheck done'.split(
        ' ',
      ),
    ),
  );
  expect(events.find(({ type }) => type === 'select')?.dropped).toMatchObject([
    { url: 'https://m.youtube.com/x', reason: 'junk_domain' },
  ]);
  expect(events.find(({ reason }) => reason)).toMatchObject({ reason: 'junk_botwall' });
});

test.each([
  ['a model that fails', { complete: () => Promise.reject(new Error('no')) }, []],
  [
    'a web that is closed',
    { tools: { webSearch: async () => [], webFetch: async () => null } },
    ['plan', 'error'],
  ],
])('%s leaves the question open', async (_case, changes, steps) => {
  const { result, types } = research(changes);
  expect(await result).toBeNull();
  expect(types().filter((type) => !type.startsWith('query'))).toEqual(steps);
});

test('a stop ends a research while it answers', async () => {
  let isStopped = false;
  const { result } = research({
    shouldStop: () => isStopped,
    async answer() {
      isStopped = true;
      throw new Error('cancelled');
    },
  });
  expect(await result).toMatchObject({ answer: '', stopped: true });
});

test('a plan keeps distinct queries within its bounds', () => {
  const { queries } = parseResearchPlan(JSON.stringify(PLAN), 'Combien ?');
  expect(queries.map(({ queryId, lens, subQuestion }) => [queryId, lens, subQuestion])).toEqual([
    ['q-1', 'breadth', 0],
    ['q-2', 'breadth', 0],
  ]);
  expect(parseResearchPlan('Désolé.', ' Combien\n? ')).toMatchObject({
    tier: 'light',
    subQuestions: ['Combien ?'],
    queries: [{ query: 'Combien ?' }],
  });
});

test('each part of a question has its page before a site speaks twice', () => {
  const page = (url: string, subQuestion: number): Candidate => ({
    sourceId: url,
    url,
    title: '',
    snippet: '',
    queryIds: [],
    lens: 'breadth',
    subQuestion,
  });
  const found = [
    page('https://who.int/a', 0),
    page('https://who.int/b', 0),
    page('https://x.test/', 1),
    page('https://y.test/', 0),
  ];
  const { kept, dropped } = selectSources(found, ['Un ?', 'Deux ?'], 3);
  expect(kept.map(({ candidate }) => candidate.url)).toEqual([
    ...['https://who.int/a', 'https://x.test/', 'https://y.test/'],
  ]);
  expect(dropped).toMatchObject([{ url: 'https://who.int/b', reason: 'low_score' }]);
  expect(new Set(JUNK_DOMAINS).size).toBe(18);
});

test('a page that the question names is read, however well others fit', () => {
  const rivals = ['https://who.int/', 'https://un.org/'].map(
    (url): Candidate => ({
      sourceId: url,
      url,
      title: 'Résume le thé',
      snippet: '',
      queryIds: ['q-1'],
      lens: 'adversarial',
      subQuestion: 0,
    }),
  );
  const named = namedPages('Résume https://blog.test/the');
  const { kept } = selectSources([...named, ...rivals], ['Résume le thé'], 1);
  expect(kept[0]?.candidate.url).toBe('https://blog.test/the');
});

test('pages named in a question are read, without the mark behind them', () => {
  const named = namedPages('Lis (https://youtu.be/x), puis « https://a.test/b?utm_source=c ».');
  expect(named.map(({ url }) => url)).toEqual([
    ...['https://youtu.be/x', 'https://a.test/b?utm_source=c'],
  ]);
  expect(named[1]!.sourceId).toBe(namedPages('https://A.test/b#d')[0]!.sourceId);
});

test.each([
  ['junk_short', 'Bonjour.'],
  ['junk_error', `Page not found ${'mot '.repeat(500)}`],
  [null, `Page not found ${'mot '.repeat(1250)}`],
  ['junk_botwall', `Ray ID: 8a7b ${'mot '.repeat(200)}`],
  [null, `An array identifier ${'mot '.repeat(200)}`],
  ['junk_cookie', `We use cookies ${'mot '.repeat(200)}`],
])('a page can be %s', (reason, text) => {
  expect(junkPageReason({ title: '', text })).toBe(reason);
});

test('a story told twice counts as one voice', () => {
  const story = (end: string) =>
    `Paris (AFP) - Le conseil a voté hier soir la loi sur les forêts anciennes. ${end}`;
  const pages = [story('Un.'), 'Tout autre chose.', story('Deux.')];
  const voices = sourceIndependence(pages.map((text, index) => ({ id: `${index}`, text })));
  expect([...voices].toSorted()).toEqual([
    ['0', 1],
    ['1', 1],
    ['2', 0.5],
  ]);
});

test.each([
  ['keeps the page that says it', `« ${FACT} » [1, 2].`, `« ${FACT} » [1].`],
  ['leaves figures whole', 'Il monte de 3.5 % [3].', '⚠ Il monte de 3.5 %.'],
  [
    'reads a citation behind the mark',
    'Il monte. [3] Il descend. [1]',
    '⚠ Il monte. Il descend. [1]',
  ],
  [
    'marks items behind their bullet',
    '- Il monte [3]\n  - Il descend [2]',
    '- ⚠ Il monte\n  - Il descend [2]',
  ],
  [
    'leaves the sources alone',
    'Oui [1] !\n\n## Sources\n- [9] X',
    'Oui [1] !\n\n## Sources\n- [9] X',
  ],
])('the citation check %s', (_case, answer, checked) => {
  const pages = [FACT, 'Autre chose.'].map((text, index) => ({ n: index + 1, text }));
  expect(checkCitations(answer, pages).answer).toBe(checked);
});
