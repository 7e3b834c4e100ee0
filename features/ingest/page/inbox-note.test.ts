import { beforeEach, expect, test } from 'vitest';
import { frontmatterBody } from '#vault/common/header/frontmatter.ts';
import { buildNoteIndexManifest } from '#vault/common/note-index/model.ts';
import { stampProvenance } from '#vault/common/registry/provenance-stamp.ts';
import type { WriteContext } from '#vault/common/registry/write-context.ts';
import { setNoteIndexService } from '#vault/page/note-index/slot.ts';
import { keepInInbox } from './inbox-note.ts';

const files = new Map<string, string>();

beforeEach(() => {
  files.clear();
  globalThis.orvane = {
    vault: {
      readSafe: async (path: string) => files.get(path) ?? null,
      async createNote(path: string, text: string, context: WriteContext) {
        if (files.has(path)) throw new Error('WRITE_TARGET_EXISTS');
        files.set(path, stampProvenance(path, text, context));
      },
      async writeNote(path: string, text: string, context: WriteContext) {
        files.set(path, stampProvenance(path, text, context, files.get(path)));
      },
    },
  } as never;
  const scanned = () => [...files].map(([path, content]) => ({ path, content, mtime: 0 }));
  setNoteIndexService({ getManifest: () => buildNoteIndexManifest(scanned()) } as never);
});

test.each([
  ['a plain text', 'Marta écrit de Trieste.'],
  ['one that looks like a header', '---\norigin: Trieste\n---\nMarta écrit.'],
  ['one that opens a header and never closes it', '---\nde: Marta\nEt puis rien.'],
  ['markup and links', '# [[Marta]]\n\n<b>Trieste</b> <script>1</script> #port'],
])(
  'words are kept as they were typed, and once, wherever they are moved: %s',
  async (_case, text) => {
    files.set('00. Inbox/Lettres.md', 'Une autre note.');
    const path = await keepInInbox('Lettres', text);
    expect(frontmatterBody(files.get(path))).toBe(text);
    expect(await keepInInbox('Lettres', text)).toBe(path);

    files.set('Projets/Marta.md', files.get(path)!);
    files.delete(path);
    expect(await keepInInbox('Lettres', text)).toBe('Projets/Marta.md');
    expect(files.size).toBe(2);
  },
);

test('a text that somebody went on with is one note, with every word', async () => {
  const path = await keepInInbox('Lettres', 'Marta écrit de Trieste.');
  expect(await keepInInbox('Lettres', 'Marta écrit de Trieste.\n\nEt de Pola.')).toBe(path);
  expect(frontmatterBody(files.get(path))).toBe('Marta écrit de Trieste.\n\nEt de Pola.');
  expect(await keepInInbox('Lettres', 'Marta écrit de Vienne.')).not.toBe(path);
});

const LETTER = 'Marta écrit de Triste, où le vent se lève.\n\nElle reste une semaine.';
const CORRECTED = LETTER.replace('Triste', 'Trieste');
const tagged = (text: string) => text.replace('---\n', '---\ntags: [lettre]\n');

test.each([
  ['the same words, although the note got a tag', tagged, LETTER, [LETTER]],
  ['words that were corrected', tagged, CORRECTED, [CORRECTED]],
  [
    'words that were corrected, also in the note',
    (text: string) => text.replace('Triste', 'Trieste'),
    LETTER,
    [CORRECTED],
  ],
  [
    'another text',
    tagged,
    'Rien à voir, sinon le titre de ces lignes.',
    [LETTER, 'Rien à voir, sinon le titre de ces lignes.'],
  ],
])('after a try that failed, %s', async (_case, change, text, bodies) => {
  const path = await keepInInbox('Lettres', LETTER);
  files.set(path, change(files.get(path)!));
  const header = files.get(path)!.split('\n---\n', 1)[0]!;
  await keepInInbox('Lettres', text, { former: LETTER });
  expect([...files.values()].map((note) => frontmatterBody(note))).toEqual(bodies);
  expect(files.get(path)).toContain(header);
});
