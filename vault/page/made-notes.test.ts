import { beforeEach, expect, test } from 'vitest';
import {
  keptPrivate,
  keptPrivateFor,
  releasedFromPrivate,
  withFormerPrivacy,
} from '../common/registry/kept-private.ts';
import { buildWriteContext, type WriteContext } from '../common/registry/write-context.ts';
import { createMadeNotes } from './made-notes.ts';

const files = new Map<string, string>();

beforeEach(() => {
  files.clear();
  for (const day of ['Montag', 'Dienstag']) files.set(`Journal/${day}.md`, 'Paul geht.');
  files.set('Tee.md', 'Grün.');
  /** As the registry does. */
  const write = async (path: string, text: string, { actor, madeFrom = [] }: WriteContext) => {
    const before = files.get(path);
    const source = madeFrom.find((path) => path.startsWith('Journal/'))?.slice(8, -3);
    let content = text;
    if (before === undefined) content = source ? keptPrivate(text, source) : text;
    else if (actor !== 'user') content = withFormerPrivacy(text, before);
    files.set(path, content);
    return { path, content };
  };
  globalThis.orvane = {
    app: { info: async () => ({ vaultRoot: '/vault' }) },
    vault: {
      readSafe: async (path: string) => files.get(path) ?? null,
      createNote: write,
      writeNote: write,
    },
  } as never;
});

const ALLOWED = 'allowed';

test.each<[string, (string | typeof ALLOWED)[], string | undefined]>([
  ['of a private note, after public ones', ['Tee.md', 'Journal/Montag.md'], 'Montag'],
  ['of public notes, after a private one', ['Journal/Montag.md', 'Tee.md'], undefined],
  [
    'of a private note that the user has allowed, again and again',
    ['Journal/Montag.md', ALLOWED, 'Journal/Montag.md', 'Journal/Montag.md'],
    undefined,
  ],
  [
    'of another private note than the user has allowed',
    ['Journal/Montag.md', ALLOWED, 'Journal/Dienstag.md'],
    'Dienstag',
  ],
])('a note that is made anew %s is as private', async (_case, steps, source) => {
  const save = createMadeNotes((path) => buildWriteContext('kivo', 'library', [path]));
  for (const [at, step] of steps.entries()) {
    if (step === ALLOWED) files.set('a.md', releasedFromPrivate(files.get('a.md')!));
    else await save({ key: 'k', path: 'a.md', content: `Text ${at}`, madeFrom: [step] });
  }
  expect(files.size).toBe(4);
  expect(files.get('a.md')).toContain(`Text ${steps.length - 1}`);
  expect(keptPrivateFor(files.get('a.md')!)).toBe(source);
});
