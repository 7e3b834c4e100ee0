// Whatever Orvane writes into notes by itself: what somebody types there before and meanwhile stays.

import { beforeEach, expect, test, vi } from 'vitest';
import { setLanguage } from '#base/page/i18n.ts';
import { setActiveUniverseId } from '#base/page/storage/index.ts';
import { atomizeResearch } from '#features/ingest/page/atomize-research.ts';
import { createMocWriter } from '#features/ingest/page/moc-writer.ts';
import { ingest, openFakeWindow } from '#features/ingest/page/run/testing.ts';
import { readDayNoteTicks, saveDailyObjectives } from '#features/learning/page/objectives/store.ts';
import { saveQuizResult, vaultQuizScoreIO } from '#features/learning/page/quiz/score.ts';
import { atomizeSource } from '#features/library/page/atomize.ts';
import { createLibraryOperations } from '#features/library/page/library.ts';
import { syncAgentEntryFiles } from '#features/review/page/agent-context/entry-files.ts';
import { buildWriteContext } from '#vault/common/registry/write-context.ts';
import { mergeTexts } from '#vault/common/text/merge.ts';
import { createMadeNotes } from '#vault/page/made-notes.ts';
import { followMoves } from '#vault/page/open-notes/moved-links.ts';
import { flushAllNoteSurfaces, openNote } from '#vault/page/open-notes/open-notes.ts';

const TYPED = 'Un mot de Marta.';
const files = new Map<string, string>();
/** The note in which somebody writes, and how, once Orvane has read it. */
let watched: RegExp;
let type: ((path: string) => void) | undefined;

const complete = async ({ system, user }: { system: string; user: string }) =>
  answerTo(system, user);

function answerTo(system: string, user: string): string {
  if (user.startsWith('AUTHOR:')) {
    const corps = 'Pendant la nuit, le cerveau rejoue la journée et range ses souvenirs. '.repeat(
      5,
    );
    return JSON.stringify([{ titre: 'Le souvenir se consolide pendant la nuit', corps }]);
  }
  if (system.includes('PAIRES')) return '{"links":[{"from":0,"to":1,"reason":"même sujet"}]}';
  return 'Il parle de la mémoire et du temps, en quelques phrases que chacun peut vérifier. '.repeat(
    4,
  );
}

beforeEach(() => {
  for (const level of ['info', 'log', 'warn'] as const) vi.spyOn(console, level).mockReturnValue();
  setLanguage('fr');
  setActiveUniverseId(`u_${Math.random()}`);
  files.clear();
  type = undefined;
  openFakeWindow({ files, answer: answerTo, code: () => 'no_key', isStamped: true });
  const { vault } = globalThis.orvane!;
  const read = async (path: string) => {
    const text = files.get(path);
    if (text !== undefined && watched.test(path)) {
      const once = type;
      type = undefined;
      once?.(path);
    }
    return text ?? null;
  };
  Object.assign(vault!, {
    readSafe: read,
    async readNote(path: string) {
      const text = await read(path);
      if (text === null) throw new Error('NOT_FOUND');
      return text;
    },
    async listNotes(folder: string) {
      const below = [...files.keys()].filter((path) => path.startsWith(`${folder}/`));
      const names = new Set(below.map((path) => path.slice(folder.length + 1).split('/')[0]!));
      return Array.from(names, (name) => {
        const path = `${folder}/${name}`;
        return { name, path, isDir: !files.has(path) };
      });
    },
    async deleteNote(path: string, _context: unknown, seen?: { expectedContent: string }) {
      if (seen && files.get(path) !== seen.expectedContent) throw new Error('WRITE_CONFLICT');
      files.delete(path);
    },
    writeBinary: async () => {},
    stat: async () => ({ isDir: true, mtime: 1 }),
    scanMOCs: async () => [{ path: 'Livres/Zola/MOC — Zola.md', topic: 'Zola' }],
    movedLinks: async () =>
      Promise.all(
        [...files.keys()].map(async (path) => {
          const content = (await read(path)) ?? '';
          return {
            path,
            content,
            relinked: content.replace('[[Thé]]', '[[Thé vert]]'),
            isComplete: true,
          };
        }),
      ),
  });
});

/** In the file, as by another program or by a save. */
function typeIntoFile(path: string): void {
  files.set(path, `${files.get(path)}\n${TYPED}\n`);
}

/** In an editor that has yet to save it. */
function typeIntoEditor(path: string): void {
  const note = openNote(path);
  void note.restore({ text: files.get(path)!, seen: files.get(path)! });
  let text = `${note.text}\n${TYPED}\n`;
  const view = {
    isOpen: () => true,
    editorText: () => text,
    showText: (next: string, before: string) => (text = mergeTexts(before, text, next).text),
    showDirty() {},
    showSaved() {},
    showError() {},
  };
  note.join(view);
  note.typed(view);
}

const auto = { complete };
const library = createLibraryOperations({
  openNote() {},
  openChat() {},
  autoAtomize: () => auto,
});
const SOURCE = { id: 's', path: 'Livres/Été', title: 'Été', kind: 'book', author: 'Zola' } as const;
const BOOK = 'La mémoire range ses souvenirs pendant la nuit, et la journée revient. '.repeat(30);

interface Writer {
  name: string;
  path: RegExp;
  files?: Record<string, string>;
  /** Makes the note, where Orvane does. */
  before?(): Promise<unknown>;
  run(): Promise<unknown>;
  /** What comes of it in the same note; nothing for a note that is somebody's own now. */
  written?: RegExp;
  /** It knows what it wrote, and reads nothing. */
  isBlind?: boolean;
}

const WRITERS: Writer[] = [
  {
    name: 'the summary of a source',
    path: /_source\.md$/,
    files: { 'Livres/Été/_source.md': '# Été\n', 'Livres/Été/a.md': BOOK },
    run: () => library.summarize(SOURCE),
    written: /^kivo_summary: "Il/m,
  },
  {
    name: 'the biography of an author',
    path: /MOC — Zola/,
    files: { 'Livres/Zola/MOC — Zola.md': '# Zola\n' },
    run: () => library.authorBio('Zola'),
    written: /^bio: "Il/m,
  },
  {
    name: 'what is known of a source',
    path: /_source\.md$/,
    files: { 'Livres/Été/_source.md': '---\ntitle: "Été"\n---\n# Été\n' },
    run: () => library.update(SOURCE, { title: 'Été', kind: 'book', author: 'Zola', tags: [] }),
    written: /^author: .*Zola/m,
  },
  {
    name: 'links between the notes of a source',
    path: /a\.md$/,
    files: { 'Livres/Hiver/a.md': '# A\n', 'Livres/Hiver/b.md': '# B\n' },
    run: () => atomizeSource({ ...SOURCE, path: 'Livres/Hiver' }, auto),
    written: /\[\[b\]\]/,
  },
  {
    name: 'links between the notes of a web research',
    path: /^Recherche\//,
    run: () =>
      atomizeResearch(
        {
          researchId: 'r',
          question: 'Le thé',
          queries: [],
          sources: ['Premier', 'Second'].map((title, at) => ({
            ...{ id: title, status: 'read', url: `https://${at}.org`, title, queryIds: [] },
            ...{ chunks: [{ text: BOOK }], claims: [{ claim: `${title} dit`, quote: title }] },
          })),
        },
        { auto, learnNotes() {} },
      ),
    written: /## 🔗/,
  },
  {
    name: 'the map of an author, with the next book',
    path: /MOC — Zola/,
    before: () => ingest(BOOK, { title: 'Un', author: 'Zola', type: 'book' }),
    run: () =>
      ingest(BOOK.replaceAll('nuit', 'sieste'), { title: 'Deux', author: 'Zola', type: 'book' }),
  },
  {
    name: 'the map of a folder, made anew',
    path: /^K\/MOC — K\.md$/,
    files: { 'K/a.md': 'Du thé.' },
    before: () => regenerateMap(),
    run: () => regenerateMap(),
  },
  {
    name: 'the objectives of the day',
    path: /daily/,
    before: () => saveObjectives('Relire'),
    run: () => saveObjectives('Trier'),
    written: /\[ \] Trier/,
  },
  {
    name: 'the score of a quiz',
    path: /a\.md$/,
    files: { 'a.md': '# A\n' },
    run: () => saveQuizResult(vaultQuizScoreIO(), 'a.md', '3/4'),
    written: /quiz_last: "3\/4"/,
  },
  {
    name: 'what coding agents are told',
    path: /^AGENTS\.md$/,
    files: { 'AGENTS.md': '# Mine\n' },
    run: () => syncAgentEntryFiles(true),
    written: /orvane:begin/,
  },
  {
    name: 'what coding agents are no longer told',
    path: /^AGENTS\.md$/,
    before: () => syncAgentEntryFiles(true),
    run: () => syncAgentEntryFiles(false),
  },
  {
    name: 'links that follow a renamed note',
    path: /a\.md$/,
    files: { 'a.md': 'Voir [[Thé]].\n' },
    run: () => followMoves([{ from: 'Thé.md', to: 'Thé vert.md' }]),
    written: /\[\[Thé vert\]\]/,
  },
  {
    name: 'an answer that is kept again',
    path: /^Syn\/a\.md$/,
    before: () => keep('un'),
    run: () => keep('deux'),
    isBlind: true,
  },
];

let keep: (content: string) => Promise<string>;
beforeEach(() => {
  const save = createMadeNotes((path) => buildWriteContext('kivo', 'library', [path]));
  keep = (content) => save({ key: 'k', path: 'Syn/a.md', content, madeFrom: [] });
});

function regenerateMap(): Promise<string> {
  return new Promise((openNote) => {
    createMocWriter({ selectedNote: () => null, openNote, onWritten() {} })('K');
  });
}

async function saveObjectives(text: string): Promise<void> {
  const date = '2026-03-01';
  const objective = { id: text, text, why: '', keywords: [], done: false };
  saveDailyObjectives({ date, objectives: [objective] } as never);
  await readDayNoteTicks(date);
}

const MOMENTS = {
  before: typeIntoFile,
  'while it is written': typeIntoFile,
  'in an editor that has not saved it': typeIntoEditor,
};

test.each(
  WRITERS.flatMap((writer) =>
    Object.entries(MOMENTS).map(([when, how]) => [writer.name, when, how, writer] as const),
  ),
)('%s leaves what is typed %s', async (_name, when, how, writer) => {
  watched = writer.path;
  for (const [path, text] of Object.entries(writer.files ?? {})) files.set(path, text);
  await writer.before?.();
  const find = () => [...files.keys()].find((path) => writer.path.test(path));
  const known = find();
  if (known && (when === 'before' || writer.isBlind)) how(known);
  else type = how;
  await writer.run();
  await flushAllNoteSurfaces();
  const text = files.get(find() ?? '');
  expect(text).toContain(TYPED);
  if (writer.written) expect(text).toMatch(writer.written);
});
