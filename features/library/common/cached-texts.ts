// Texts that a model writes about an author or a source, kept in the header of their note: what stands
// there is never asked for again, nor what a model had nothing to say about.

import {
  cleanKeyIdeas,
  KIVO_SUMMARY_CHECKED_KEY,
  KIVO_SUMMARY_KEY,
  readFrontmatterScalar,
  readKeyIdeasValue,
  setFrontmatterScalar,
} from '#vault/common/header/fields.ts';

export interface CachedTextNote {
  path: string;
  body: string;
}

export interface CachedTextIo<Value> {
  /** Null when there is no such note: nothing is kept then. */
  load(): Promise<CachedTextNote | null>;
  /** Null when nobody could be asked; an empty value when there is nothing to say. */
  generate(): Promise<Value | null>;
  /** Changes the note as it is by then. */
  change(path: string, edit: (text: string) => string): Promise<unknown>;
}

interface CachedText<Value extends string | readonly string[]> {
  key: string;
  checkedKey: string;
  read(stored: string): Value | null;
  write(value: Value): string;
}

const BIO: CachedText<string> = {
  key: 'bio',
  checkedKey: 'bio_checked',
  read: (stored) => stored,
  write: (text) => text,
};
const KEY_IDEAS: CachedText<string[]> = {
  key: 'key_ideas',
  checkedKey: 'key_ideas_checked',
  read: readKeyIdeasValue,
  write: (ideas) => JSON.stringify(ideas),
};
const SUMMARY: CachedText<string> = {
  ...BIO,
  key: KIVO_SUMMARY_KEY,
  checkedKey: KIVO_SUMMARY_CHECKED_KEY,
};

export function authorBio(io: CachedTextIo<string>): Promise<string | null> {
  return cachedText(BIO, io);
}

export function authorKeyIdeas(io: CachedTextIo<string[]>): Promise<string[] | null> {
  return cachedText(KEY_IDEAS, {
    ...io,
    generate: async () => {
      const ideas = await io.generate();
      return ideas && cleanKeyIdeas(ideas);
    },
  });
}

export function librarySummary(io: CachedTextIo<string>): Promise<string | null> {
  return cachedText(SUMMARY, io);
}

async function cachedText<Value extends string | readonly string[]>(
  { key, checkedKey, read, write }: CachedText<Value>,
  { load, generate, change }: CachedTextIo<Value>,
): Promise<Value | null> {
  const stored = (text: string) => {
    const known = read(readFrontmatterScalar(text, key) ?? '');
    return known && known.length > 0 ? known : undefined;
  };
  const note = await load().catch(() => null);
  if (note) {
    const known = stored(note.body);
    if (known) return known;
    if (readFrontmatterScalar(note.body, checkedKey) === 'true') return null;
  }
  const value = await generate().catch(() => null);
  if (value === null) return null; // the next time somebody may answer
  const isSomething = value.length > 0;
  if (note) {
    const [field, text] = isSomething ? [key, write(value)] : [checkedKey, 'true'];
    const edit = (now: string) => (stored(now) ? now : setFrontmatterScalar(now, field, text));
    // Without its place in the note the text is worth showing all the same.
    await change(note.path, edit).catch(() => {});
  }
  return isSomething ? value : null;
}
