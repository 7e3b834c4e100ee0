import { beforeEach, expect, test, vi } from 'vitest';
import { getFlashcardDeck } from '#features/learning/page/decks.ts';
import { keptPrivate } from '#vault/common/registry/kept-private.ts';
import { leftToModels } from '../../common/checkpoint.ts';
import { addLinksToNote } from '../../common/connections.ts';
import { askModel, createReach } from './ask.ts';
import type { AutoAtomizeDeps } from './follow-up.ts';
import { book, ingest, openFakeWindow } from './testing.ts';

/** By how their instructions begin, or what they say. */
const STAGES = {
  passage: 'AUTHOR:',
  correction: 'Tu corriges UNE idée',
  plan: 'INGEST_CONCEPT_PLAN_V1',
  note: 'PLUSIEURS idées',
  shortening: 'Tu reçois une note de synthèse',
  map: 'finaliser une MOC',
  summary: 'un résumé structuré',
  card: 'des flashcards',
  pairs: 'des paires liées',
  links: 'un agent de liaison. On te donne UNE',
  tensions: 'tensions',
} as const;
type Stage = keyof typeof STAGES;

interface Outage {
  stage: Stage;
  call: number;
  ms: number;
  says?: string;
}

const files = new Map<string, string>();
const answered: string[] = [];
/** Nobody answers from this call on, for so long; or this stage only gets what a model `says`. */
let outage: Outage = { stage: 'passage', call: 1, ms: 0 };
let calls = 0;
let began: number | undefined;
/** What happens in the vault while a model writes a note. */
let meanwhile = () => {};

const LETTERS = 'abcdefghij';
const SENTENCE = 'Pendant la nuit, le cerveau rejoue la journée et range ses souvenirs. ';

function answer(system: string, user: string): string | undefined {
  const [stage] = Object.entries(STAGES).find(([, words]) => `${user}\n${system}`.includes(words))!;
  const about = /passage \d|[a-j]{4}|$/.exec(user)![0];
  if (stage === outage.stage && ++calls === outage.call) began = Date.now();
  const isOut = began !== undefined && Date.now() - began < outage.ms;
  if (isOut && (outage.says === undefined || stage === outage.stage)) return outage.says;
  answered.push(`${stage} ${about}`);
  const number = Number(/passage (\d)/.exec(user)?.[1]);
  const letter = LETTERS[number]!;
  switch (stage as Stage) {
    case 'passage': {
      const titre = `Le souvenir ${letter.repeat(4)} se consolide`;
      const corps = `${titre}. ${letter.repeat(5)} `.repeat(number === 1 ? 2 : 8); // too short
      return JSON.stringify([{ titre, corps }]);
    }
    case 'correction': {
      const { titre } = JSON.parse(user);
      return JSON.stringify({ titre, corps: `${titre}. bbbbb `.repeat(8) });
    }
    case 'plan': {
      const { incoming } = JSON.parse(user);
      const concepts = incoming.map(({ id, title }: { id: string; title: string }) => {
        return { id: `new-${id}`, title: `Le ${title.split(' ')[2]}`, claimIds: [id] };
      });
      return JSON.stringify({ concepts, exclusions: [] });
    }
    case 'note': {
      meanwhile();
      const own = /[a-j]{4}/.exec(user)![0];
      const links = '[[Le aaaa]], [[Le souvenir dddd se consolide]] et [[Sommeil]]';
      const text = `# Le ${own}\n\nDe ${own}, avec ${links}.\n\n${SENTENCE.repeat(5)}`;
      return own === 'cccc' ? text + SENTENCE.repeat(60) : text;
    }
    case 'shortening':
      return `# Le cccc\n\nDe cccc, en bref.\n\n${SENTENCE.repeat(5)}`;
    case 'map':
      return `## I. Mémoire\n\n${SENTENCE.repeat(5)}\n- [[Le aaaa]]`;
    case 'summary':
      return '## Thèse\n\nUn résumé.';
    case 'card':
      return JSON.stringify({ cards: [{ front: `Que dit ${about} ?`, back: 'Ça.' }] });
    case 'pairs':
      return '{"links":[{"from":0,"to":1,"reason":"Même nuit."}]}';
    case 'links':
      return '{"links":[{"title":"Sommeil","reason":"Même sujet."}]}';
    case 'tensions':
      return '';
  }
}

const auto: AutoAtomizeDeps = {
  async complete(prompt) {
    const result = await createReach().ask(() => askModel('quick', prompt));
    if (!result.ok) throw new Error(result.error);
    return result.text;
  },
  async scanTensions() {
    await auto.complete({ system: STAGES.tensions, user: '' });
    return 0;
  },
};

beforeEach(() => {
  vi.spyOn(console, 'warn').mockReturnValue();
  vi.spyOn(console, 'info').mockReturnValue();
  vi.spyOn(console, 'debug').mockReturnValue();
  const { setInterval, clearInterval } = window;
  // What is written carries the day, and an analysis may take hours.
  vi.useFakeTimers({ now: new Date(2026, 2, 1, 9) });
  const clock = setInterval.call(window, () => vi.advanceTimersByTime(200), 1);
  return () => {
    clearInterval.call(window, clock);
    vi.useRealTimers();
  };
});

/** What a reader finds after so many analyses: all files but the run's own state, and the cards. */
async function analyse(times: number, during: Outage) {
  localStorage.clear();
  files.clear();
  answered.length = calls = 0;
  began = undefined;
  meanwhile = () => {};
  outage = during;
  files.set('Sommeil.md', '# Sommeil\n\nOn dort.');
  // Known already: what the book says of it is proposed to this note.
  files.set('Le dddd.md', `# Le dddd\n\nDe dddd. ${SENTENCE} ${'dddd ddddd '.repeat(9)}`);
  openFakeWindow({ files, answer, code: () => 'provider_error', isStamped: true });
  Object.assign(globalThis.orvane!.vault!, {
    queryContext: async () => [{ path: 'Sommeil.md', content: 'On dort.' }],
    listNotes: async (folder: string) =>
      [...files.keys()]
        .filter((path) => path.startsWith(`${folder}/`))
        .map((path) => ({ path, name: path.split('/').pop()!, isDir: false })),
  });
  const told: number[] = [];
  for (let time = 1; time <= times; time++) {
    const result = await ingest(book(4), { author: 'Ada', auto }).catch(() => undefined);
    told.push(result ? leftToModels(result.concepts!) : Number.NaN);
    vi.advanceTimersByTime(outage.ms);
  }
  const sheet = [...files.keys()].find((path) => path.endsWith('/_source.md'));
  const cards = getFlashcardDeck(`gen:${sheet?.replace('/_source.md', '')}`)?.cards ?? [];
  return {
    told,
    found: {
      texts: [...files].filter(([path]) => !path.includes('/_ingest-')).sort(),
      cards: cards.map(({ front, source }) => `${source}: ${front}`).sort(),
    },
  };
}

const STARTS = (Object.keys(STAGES) as Stage[]).flatMap((stage) =>
  ['passage', 'note', 'links'].includes(stage)
    ? [[stage, 1] as const, [stage, 3] as const]
    : [[stage, 1] as const],
);

test.each(STARTS)(
  'a book is the same although nobody answered from %s %i on, for a moment or for long',
  async (stage, call) => {
    const { found: whole } = await analyse(1, { stage, call, ms: 0 });
    expect(calls).toBeGreaterThanOrEqual(call);
    const short = await analyse(1, { stage, call, ms: 3000 });
    expect(short).toEqual({ told: [0], found: whole });
    for (const ms of [6000, 600_000]) {
      const { told, found } = await analyse(2, { stage, call, ms });
      expect(found).toEqual(whole);
      expect(told[1]).toBe(0);
      if (ms === 600_000) expect(told[0]).not.toBe(0);
    }
  },
);

test.each([
  ['note', 2],
  ['map', 1],
  ['summary', 1],
  ['card', 1],
] as const)(
  'what is missing since a model had nothing but excuses is made by the next analysis: %s',
  async (stage, call) => {
    const { found: whole } = await analyse(1, { stage, call: 1, ms: 0 });
    const says = 'Je ne peux pas répondre à cela.';
    const { told, found } = await analyse(2, { stage, call, ms: 600_000, says });
    expect(told).toEqual([expect.any(Number), 0]);
    expect(told[0]).toBeGreaterThan(0);
    expect(found).toEqual(whole);
  },
);

test('a note that somebody has changed or deleted since is not written anew; one that was moved is', async () => {
  await analyse(1, { stage: 'note', call: 1, ms: 600_000 });
  const pathOf = (name: string) => [...files.keys()].find((path) => path.endsWith(`${name}.md`))!;
  const [changed, deleted, moved] = ['aaaa', 'bbbb', 'cccc'].map(pathOf);
  const bare = files.get(changed!)!;
  expect(bare).toContain('Le souvenir aaaa se consolide. aaaaa Le souvenir');
  files.set(changed!, `${bare}\nMes mots.\n`);
  files.delete(deleted!);
  files.set('Ailleurs/Le cccc.md', files.get(moved!)!);
  files.delete(moved!);
  answered.length = 0;

  const { concepts } = await ingest(book(4), { author: 'Ada', auto });
  expect(leftToModels(concepts!)).toBe(0);
  expect(answered.filter((what) => what.startsWith('note '))).toHaveLength(2); // one is a proposal
  expect(files.get(changed!)).toContain('aaaaa Le souvenir');
  expect(files.get(changed!)).toContain('\nMes mots.\n');
  expect([deleted, moved].filter((path) => files.has(path!))).toEqual([]);
  expect(files.get('Ailleurs/Le cccc.md')).toContain('De cccc, en bref.');
  expect(files.get('.orvane/proposals/other-sources.json')).toContain('De dddd, avec');

  await ingest(book(4), { author: 'Ada', auto, restoresDeleted: true });
  expect(files.get(deleted!)).toContain('De bbbb, avec');
});

test('notes of a book that nobody could plan are written by a model all the same', async () => {
  const says = 'Je ne peux pas répondre à cela.';
  const { told, found } = await analyse(1, { stage: 'plan', call: 1, ms: 600_000, says });
  expect(told).toEqual([0]);
  const text = found.texts.find(([path]) => path.endsWith('/Le souvenir aaaa se consolide.md'))![1];
  expect(text).toContain('De aaaa, avec');
});

test('a text that was corrected takes the places of the notes that an earlier try made', async () => {
  await analyse(1, { stage: 'note', call: 1, ms: 600_000 });
  const paths = () => [...files.keys()].filter((path) => /\/[^_][^/]*\.md$/.test(path)).sort();
  const before = paths();
  const mine = before.find((path) => path.endsWith('Le cccc.md'))!;
  files.set(mine, `${files.get(mine)}\nMes mots.\n`);
  const corrected = book(4).replaceAll('Il parle', 'Il traite');

  began = Date.now(); // nobody is there at all
  await expect(ingest(corrected, { author: 'Ada', auto, former: book(4) })).rejects.toThrow();
  began = undefined;
  const { concepts } = await ingest(corrected, { author: 'Ada', auto, former: corrected });
  expect(leftToModels(concepts!)).toBe(0);
  expect(paths()).toEqual([...before, mine.replace('.md', ' (2).md')].sort());
  expect(files.get(before.find((path) => path.endsWith('Le aaaa.md'))!)).toContain('De aaaa, avec');
  expect(files.get(mine)).toContain('\nMes mots.\n');
});

test('a PDF whose other pages are read later has each of its notes once', async () => {
  await analyse(1, { stage: 'note', call: 1, ms: 0 });
  files.clear();
  const former = book(1);
  const text = `${former}\nUne image montrait un jardin sous la neige, deux bancs vides, puis une barque.`;
  const pdf = { pageTexts: [text] };
  const before = await ingest(former, pdf);
  const after = await ingest(text, { ...pdf, former });
  expect(after.notesCreated).toEqual(before.notesCreated);
  expect([...files.keys()].filter((path) => path.includes('(2)'))).toEqual([]);
});

const TITLE = "title: 'Le aaaa'";
const BARE = 'aaaaa Le souvenir';

test.each<[string, (text: string) => string, (string | RegExp)[]]>([
  [
    'was renamed',
    (text) => text.replace(TITLE, "title: 'Mon aaaa'"),
    [/^title: 'Mon aaaa'$/m, '# Le aaaa'],
  ],
  [
    'got a link',
    (text) => addLinksToNote(text, [{ title: 'Ada', reason: 'même nuit' }]),
    ['connects_to:\n  - "[[Ada]]"', '- **[[Ada]]** — même nuit'],
  ],
  [
    'has a word that became a link',
    (text) => text.replace(BARE, `[[Ada|aaaaa]] Le souvenir`),
    ['- [[Ada]]'],
  ],
  ['got a tag', (text) => text.replace(/^tags: .*/m, 'tags: [nuit]'), ['tags: [nuit]']],
  ['was read and signed', (text) => text.replace('origin: ai', 'origin: mixed'), ['origin: mixed']],
  [
    'stays private',
    (text) => keptPrivate(text, 'Journal'),
    ['publish: false\nmade_from: "Journal"'],
  ],
])(
  'a note with bare ideas that %s is written anew, and keeps that',
  async (_case, change, kept) => {
    await analyse(1, { stage: 'note', call: 1, ms: 600_000 });
    const path = [...files.keys()].find((path) => path.endsWith('aaaa.md'))!;
    const place = path.replace('Le aaaa', 'Mon aaaa');
    const changed = change(files.get(path)!);
    expect(changed).toContain(BARE.split(' ')[1]);
    files.delete(path);
    files.set(place, changed);
    // Whoever fails once more changes nothing about it.
    outage = { stage: 'note', call: 0, ms: 600_000 };
    began = Date.now();
    await ingest(book(4), { author: 'Ada', auto });
    began = undefined;
    const { concepts } = await ingest(book(4), { author: 'Ada', auto });
    expect(leftToModels(concepts!)).toBe(0);
    expect(files.has(path)).toBe(false);
    expect(concepts!.notesCreated).toContainEqual({ path: place, title: 'Mon aaaa' });
    expect(files.get(place)).toContain('De aaaa, avec');
    expect(files.get(place)).not.toContain(BARE);
    for (const text of kept) expect(files.get(place)).toMatch(text);
  },
);

test('what is typed in a note while a model writes it anew stays, and nothing waits for it', async () => {
  await analyse(1, { stage: 'note', call: 1, ms: 600_000 });
  const path = [...files.keys()].find((path) => path.endsWith('aaaa.md'))!;
  const typed = `${files.get(path)}\nMes mots.\n`;
  meanwhile = () => files.set(path, typed);
  for (let time = 1; time <= 2; time++) {
    const { concepts } = await ingest(book(4), { author: 'Ada', auto });
    expect(concepts).toMatchObject({ unwritten: 0, failed: 0, notices: [] });
    expect(files.get(path)).toContain('Mes mots.');
    expect(files.get(path)).toContain(BARE);
  }
});
