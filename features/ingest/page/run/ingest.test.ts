import { beforeEach, expect, test, vi } from 'vitest';
import { eventBus } from '#base/page/event-bus.ts';
import type { WriteContext } from '#vault/common/registry/write-context.ts';
import { leftToDo } from '../../common/checkpoint.ts';
import { book, ingest, openFakeWindow } from './testing.ts';

const files = new Map<string, string>();
const asked: string[] = [];
/** For the passages of these numbers nobody answers, or only with this code. */
let silent: ReadonlySet<number> = new Set();
let code = 'provider_error';
let canPlan = true;
/** From this passage on the model says nothing at all. */
let mute = Number.POSITIVE_INFINITY;
/** It says nothing when it is to write the note about this word. */
let muteAbout: string | undefined;
let onWritten = (_path: string, _by: WriteContext) => {};

const BODY = 'Pendant la nuit, le cerveau rejoue la journée et range ses souvenirs. '.repeat(5);

function answerTo(system: string, user: string): string | undefined | null {
  const passage = /passage (\d+)/.exec(user)?.[1];
  if (user.startsWith('AUTHOR:')) {
    asked.push(`passage ${passage}`);
    if (silent.has(Number(passage))) return undefined;
    if (Number(passage) >= mute) return null;
    const titre = `Le souvenir ${'abcdefghijklmnopqrstuvwxyz'[Number(passage)]?.repeat(4)} se consolide`;
    const corps = `${titre}. ${'abcdefghijklmnopqrstuvwxyz'[Number(passage)]?.repeat(5)} `.repeat(
      8,
    );
    return JSON.stringify([{ titre, corps }]);
  }
  if (system.startsWith('INGEST_CONCEPT_PLAN_V1')) {
    asked.push('plan');
    if (!canPlan) return undefined;
    const { incoming, catalog } = JSON.parse(user);
    const concepts = incoming.map(({ id, title }: { id: string; title: string }) => {
      const extended = title.includes('cccc') && catalog[0];
      return extended
        ? { ...extended, claimIds: [id] }
        : { id: `new-${id}`, title: `Notion ${title.split(' ')[2] ?? title}`, claimIds: [id] };
    });
    return JSON.stringify({ concepts, exclusions: [] });
  }
  asked.push('other');
  if (muteAbout && system.includes('PLUSIEURS idées') && user.includes(muteAbout)) return null;
  return system.includes('PLUSIEURS idées') ? `# Notion\n\n${BODY}` : '## Thèse\n\nUn résumé.';
}

beforeEach(() => {
  vi.spyOn(console, 'warn').mockReturnValue();
  vi.spyOn(console, 'info').mockReturnValue();
  files.clear();
  asked.length = 0;
  silent = new Set();
  code = 'provider_error';
  canPlan = true;
  mute = Number.POSITIVE_INFINITY;
  muteAbout = undefined;
  onWritten = () => {};
  openFakeWindow({
    files,
    answer: answerTo,
    code: () => code,
    onWritten: (path, by) => onWritten(path, by),
  });
});

const notes = () =>
  [...files.keys()]
    .filter((path) => path.endsWith('.md') && !/\/(?:_|Index)/.test(path))
    .map((path) => path.split('/').pop()!);

test('a sentence of one’s own is one note in the inbox, and no model has to read it', async () => {
  const text = 'Rappeler le [[Jardinier]] avant la fin du mois.';
  for (let time = 1; time <= 2; time++) await ingest(text, { title: 'Rappeler le jardinier.' });
  expect([...files]).toEqual([['Inbox/Rappeler le jardinier.md', text]]);
  expect(asked).toEqual([]);
});

test('a sentence of somebody else is a source like any other, with its own words as the note', async () => {
  const text = 'La [[Nature]] aime à se cacher.';
  const { notesCreated } = await ingest(text, { title: 'Fragment.', author: 'Héraclite' });
  expect(files.get(notesCreated[0]!.path)).toMatch(/\n---\n\n# Fragment\n\n.*se cacher\.\n$/);
  expect(files.get(notesCreated[0]!.path)).toContain(text);
});

test('a text that was typed stays word for word, whatever a model makes of it', async () => {
  const text = `${book(1)} Marta écrivait de Trieste.`;
  const typed = { title: 'Lettres', isFromFile: false };
  const asking = Promise.withResolvers<'other'>();
  silent = new Set([0]);
  const failed = expect(ingest(text, { ...typed, type: asking.promise })).rejects.toThrow();
  await vi.waitFor(() => expect([...files]).toEqual([['Inbox/Lettres.md', text]]));
  asking.resolve('other');
  await failed;

  silent = new Set();
  const { notesCreated, words } = await ingest(text, typed);
  expect(words).toBe('Inbox/Lettres.md');
  expect([...files.keys()].filter((path) => path.startsWith('Inbox/'))).toEqual([words]);
  expect(files.get(notesCreated[0]!.path)).toContain('**Source :** [[Inbox/Lettres|Lettres]]');
});

test.each([
  [
    'Japanese',
    [
      '深い睡眠は記憶を定着させる',
      '学習の後に眠った学生は、2024年の実験では起きていた学生より多くの単語を\n覚えていた。',
      'だから試験の前の夜は、徹夜をして教科書を読み続けるよりも、早く眠るほうがずっとよい。',
    ],
    [
      '朝の光が体内時計を整える',
      '窓際で働く人は、2024年の調査によると窓のない部屋の人より四十六分長く\n眠っていた。',
      '起きてすぐに散歩をして日光を浴びれば、夜の決まった時間に自然と眠くなるからである。',
    ],
  ],
  [
    'Chinese',
    [
      '睡眠能巩固记忆',
      '2024年的实验发现，学习后睡觉的学生比熬夜的学生多记住两成的\n单词。',
      '所以考试前的那个晚上应该早点上床好好休息，而不是打开课本通宵复习到天亮。',
    ],
    [
      '早晨的阳光调整生物钟',
      '2024年的调查显示，靠窗工作的人每晚比没有窗户的人多睡四十六\n分钟。',
      '起床以后马上出门散步晒太阳，晚上就会在固定的时间自然而然地感到困倦想睡。',
    ],
  ],
  [
    'Thai',
    [
      'การนอนหลับช่วยให้จำได้ดีขึ้น',
      'การทดลองในปี 2024 พบว่านักศึกษาที่นอนหลังเรียนจำคำศัพท์ได้\nมากกว่าคนที่อดนอน',
      ' ก่อนสอบจึงควรนอนให้เต็มที่แทนการอ่านหนังสือทั้งคืนจนถึงเช้า',
    ],
    [
      'แสงแดดยามเช้าช่วยปรับนาฬิกาชีวิต',
      'การสำรวจในปี 2024 พบว่าคนที่ทำงานริมหน้าต่างนอนนานกว่า\nสี่สิบหกนาที',
      ' การเดินเล่นหลังตื่นนอนทำให้ง่วงในเวลาเดิมทุกคืนโดยไม่ต้องใช้ยา',
    ],
  ],
])('a %s text has a note for each of its ideas', async (_case, ...said) => {
  const ideas = said.map(([titre, evidence, rest]) => ({
    titre,
    evidence,
    corps: evidence!.replace('\n', '') + rest,
  }));
  const written = said[0]![2]!.trim().repeat(3);
  openFakeWindow({
    files,
    code: () => code,
    answer(system, user) {
      if (user.startsWith('AUTHOR:')) return JSON.stringify(ideas);
      return system.includes('PLUSIEURS idées') ? `# A\n\n${written}` : answerTo(system, user);
    },
  });
  const text = said.map((sentences) => sentences.join('\n')).join('\n\n');
  const { notesCreated } = await ingest(text);
  expect(notesCreated).toHaveLength(2);
  for (const [at, { path }] of notesCreated.entries()) {
    expect(files.get(path)).toContain(`\n> ${said[at]![1]!.replace('\n', '')}\n`);
    expect(files.get(path)).toContain(written);
  }
});

test('the notes of a document name it, also those that are written later', async () => {
  const made = new Map<string, WriteContext['madeFrom']>();
  onWritten = (path, { madeFrom }) => /\/(?:Notion|Index)/.test(path) && made.set(path, madeFrom);
  const origin = { kind: 'pdf', ref: 'Journal/Vertrag.pdf' } as const;
  silent = new Set([1]);
  const { concepts } = await ingest(book(4), { origin });
  silent = new Set();
  await ingest(book(4), { origin });
  expect([...made.values()]).toEqual(Array.from({ length: 5 }, () => [origin.ref]));
  // Whoever goes on from the result alone knows no more than this.
  expect(concepts!.checkpoint.madeFrom).toEqual([origin.ref]);
});

test('an author without notes of their own gets no empty map, and one from before is filled', async () => {
  const map = () => [...files.keys()].find((path) => path.includes('MOC — Ada'));
  await ingest(book(2), { author: 'Ada' }); // the folder of the author holds nothing
  expect(map()).toBeUndefined();
  Object.assign(orvane!.vault!, { listNotes: () => Promise.reject(new Error('no folder')) });
  await ingest(book(3), { author: 'Ada' });
  const path = map()!;
  const whole = files.get(path);
  files.set(path, '---\norigin: ai\norigin_tool: ingest\nrole: thought\n---\n');
  await ingest(book(4), { author: 'Ada' });
  expect(whole).toContain('[[Notion cccc]]');
  expect(files.get(path)).toContain('[[Notion dddd]]');

  const own = `${files.get(path)}\nMes mots.\n`;
  files.set(path, own);
  const { concepts } = await ingest(book(5), { author: 'Ada' });
  expect(files.get(path)).toBe(own);
  expect(concepts!.keptMap).toBe(path); // whoever wrote there is told that it did not grow
});

test('passages that nobody could read are counted, and only they are read the next time', async () => {
  silent = new Set([1, 2]);
  const first = await ingest(book(4));
  expect(first.concepts).toMatchObject({ unread: 2, passages: 4 });
  expect(notes()).toEqual(['Notion aaaa.md', 'Notion dddd.md']);
  const path = first.notesCreated[0]!.path;
  files.set(path, files.get(path)!.replace('# Notion aaaa', '# Notion aaaa\n\nMes mots.'));

  silent = new Set();
  asked.length = 0;
  const second = await ingest(book(4));
  expect(asked.filter((what) => what.startsWith('passage'))).toEqual(['passage 1', 'passage 2']);
  expect(second.concepts).toMatchObject({ unread: 0, failed: 0, notices: [] });
  expect(notes()).toEqual(['Notion aaaa.md', 'Notion dddd.md', 'Notion bbbb.md']);
  expect(files.get(path)).toMatch(
    /Mes mots\..*\*\*Le souvenir cccc se consolide\*\*.*\*\*Source :/s,
  );
  const indexes = [...files.keys()].filter((path) => path.includes('Index — '));
  expect(indexes).toHaveLength(1);
  expect(files.get(indexes[0]!)).toContain('Notion bbbb]]');

  asked.length = 0;
  const before = new Map(files);
  await ingest(book(4));
  expect(asked).toEqual([]);
  expect(files).toEqual(before);
});

test('what is left of a book is done on another computer, where the vault lies elsewhere', async () => {
  silent = new Set([1]);
  await ingest(book(3));
  const state = [...files.keys()].find((path) => path.includes('_ingest-'))!;
  files.set(state, files.get(state)!.replace('"/vault"', '"C:\\\\Notes \\"1\\""'));
  silent = new Set();
  asked.length = 0;
  const { concepts } = await ingest(book(3));
  expect(asked.filter((what) => what.startsWith('passage'))).toEqual(['passage 1']);
  expect(concepts).toMatchObject({ unread: 0, failed: 0 });
});

test('what is left of a book is done where its folder lies by now', async () => {
  silent = new Set([1]);
  const { notesCreated } = await ingest(book(3));
  const former = notesCreated[0]!.path.replace(/\/[^/]+$/, '');
  const folder = `${former.replace(/[^/]+$/, '')}Lu, "bien" ($1)`;
  for (const [path, text] of [...files]) {
    files.delete(path);
    files.set(
      path.replace(former, () => folder),
      text,
    );
  }
  silent = new Set();
  asked.length = 0;
  const { concepts } = await ingest(book(3));
  expect(asked.filter((what) => what.startsWith('passage'))).toEqual(['passage 1']);
  expect(concepts).toMatchObject({ unread: 0, failed: 0, notices: [] });
  expect([...files.keys()].filter((path) => path.startsWith(`${former}/`))).toEqual([]);
  expect(notes()).toHaveLength(3);
});

test('a limit that is reached half-way ends the asking, and is told once', async () => {
  const told = vi.fn();
  const unsubscribe = eventBus.on('toast:error', told);
  code = 'quota_exceeded';
  silent = new Set(Array.from({ length: 26 }, (_, at) => at).slice(3));
  const { concepts } = await ingest(book(26));
  unsubscribe();
  expect(concepts).toMatchObject({ unread: 23, passages: 26 });
  expect(asked.length).toBeLessThan(20);
  expect(told).toHaveBeenCalledTimes(1);
});

test('wherever a run is cut off once its source is read, the next one does the rest and nothing twice', async () => {
  const auto = { complete: async () => '[{"front":"Quoi ?","back":"Ça."}]' };
  const cuts: Map<string, string>[] = [];
  onWritten = () => cuts.push(new Map(files));
  await ingest(book(2), { author: 'Ada', auto });
  onWritten = () => {};
  const whole = new Map(files);
  const isState = (path: string) => path.includes('_ingest-');
  const begun = cuts.findIndex((disk) => [...disk.keys()].some(isState));
  expect(cuts.length - begun).toBeGreaterThan(8);
  for (const disk of cuts.slice(begun)) {
    files.clear();
    for (const [path, text] of disk) files.set(path, text);
    asked.length = 0;
    await ingest(book(2), { author: 'Ada', auto });
    const state = [...disk].find(([path]) => isState(path))![1];
    const isPlanned = !state.includes('"ideas"') || state.includes('"answers"');
    expect(asked.filter((what) => what !== 'other')).toEqual(isPlanned ? [] : ['plan']);
    expect([...files.keys()].sort()).toEqual([...whole.keys()].sort());
    for (const [path, text] of whole) if (!isState(path)) expect(files.get(path)).toBe(text);
  }
});

test('what was read before a stop or a crash waits until a model can work with it', async () => {
  const stopping = new AbortController();
  onWritten = () => stopping.abort();
  await expect(ingest(book(3), { signal: stopping.signal })).rejects.toThrow('INGEST_STOPPED');
  onWritten = () => {};
  asked.length = 0;
  canPlan = false;
  await expect(ingest(book(3))).rejects.toMatchObject({ code });
  expect(notes()).toEqual([]);
  canPlan = true;
  await ingest(book(3));
  expect(notes()).toHaveLength(3);
  expect(asked.filter((what) => what.startsWith('passage'))).toEqual([]);
});

test('a stop ends calls that are silent; what was read until then is on the disk already', async () => {
  mute = 3;
  const stopping = new AbortController();
  const run = ingest(book(8), { signal: stopping.signal });
  const killed = await vi.waitUntil(() => files.size > 0 && new Map(files), 5000);
  stopping.abort();
  await expect(run).rejects.toThrow('INGEST_STOPPED');
  expect(asked).toHaveLength(8); // and no second try
  mute = Number.POSITIVE_INFINITY;
  for (const disk of [new Map(files), killed]) {
    files.clear();
    for (const [path, text] of disk) files.set(path, text);
    asked.length = 0;
    await ingest(book(8));
    expect(asked.filter((what) => what.startsWith('passage'))).toHaveLength(5);
    expect(notes()).toHaveLength(8);
  }
});

test('wherever a run is stopped, its end says whether something is left', async () => {
  let [isDone, stops] = [false, 0];
  while (!isDone) {
    files.clear();
    const stopping = new AbortController();
    let writes = 0;
    onWritten = () => void (writes++ === stops && stopping.abort());
    const { signal } = stopping;
    const result = await ingest(book(2), { author: 'Ada', signal }).catch(() => undefined);
    isDone = !signal.aborted;
    const before = new Map(files);
    await ingest(book(2), { author: 'Ada' });
    const isWhole = [...files.keys()].every((path) => before.has(path));
    if (result) expect([stops, leftToDo(result.concepts!) > 0]).toEqual([stops, !isWhole]);
    stops++;
  }
  expect(stops).toBeGreaterThan(8);
});

test('a stop during an answer that turns out to be empty asks nobody again', async () => {
  const stopping = new AbortController();
  const answers = ['', null];
  const answer = () => {
    stopping.abort();
    return answers.shift();
  };
  openFakeWindow({ files, answer, code: () => code });
  await expect(ingest(book(1), { signal: stopping.signal })).rejects.toThrow('INGEST_STOPPED');
  expect(answers).toEqual([null]);
});

test('a run that is killed while notes are written by a model pays for none of them twice', async () => {
  muteAbout = 'dddd';
  const stopping = new AbortController();
  const run = ingest(book(8), { signal: stopping.signal });
  const isKept = (text: string) => text.includes('"answers"');
  const killed = await vi.waitUntil(() => [...files.values()].some(isKept) && new Map(files), 5000);
  stopping.abort();
  await run;
  muteAbout = undefined;
  files.clear();
  for (const [path, text] of killed) files.set(path, text);
  asked.length = 0;
  await ingest(book(8));
  expect(asked).toEqual(['other', 'other']); // that note, and the summary
  expect(notes()).toHaveLength(8);
  expect([...files.values()].some(isKept)).toBe(false);
});

test('notes that were only moved are found without reading all others of their day', async () => {
  const { path } = (await ingest(book(3))).notesCreated[0]!;
  const [place, other] = [`Ailleurs/${path.split('/').pop()}`, 'Ailleurs/Courses.md'];
  const text = files.get(path)!;
  files.set(place, text);
  files.set(other, text.replace(/^(title: |# ).*/gm, '$1Courses'));
  files.delete(path);
  const read = vi.spyOn(globalThis.orvane!.vault!, 'readSafe');
  const { concepts } = await ingest(book(3));
  expect(concepts!.notesCreated.map(({ path }) => path)).toContain(place);
  expect(read.mock.calls.flat()).not.toContain(other);
});

test('a note that was deleted is offered again; one that was moved is not', async () => {
  const first = await ingest(book(3));
  const [gone, moved] = first.notesCreated.map(({ path }) => path) as [string, string];
  files.set('Ailleurs/Rangé.md', files.get(moved)!);
  files.delete(moved);
  files.delete(gone);
  const before = new Map(files);
  const { concepts } = await ingest(book(3));
  expect(concepts!.notesDeleted.map(({ path }) => path)).toEqual([gone]);
  expect(concepts!.notesCreated.map(({ path }) => path)).toContain('Ailleurs/Rangé.md');
  expect([...files.keys()]).toEqual([...before.keys()]);

  const again = await ingest(book(3), { restoresDeleted: true });
  expect(again.concepts).toMatchObject({ notesDeleted: [], failed: 0, notices: [] });
  expect(files.has(gone)).toBe(true);
  expect(files.has(moved)).toBe(false);
});
