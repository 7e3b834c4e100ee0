// Writes the last score of a quiz into its note.

import { getOrvane } from '#base/page/orvane-bridge.ts';
import { setFrontmatterScalar } from '#vault/common/header/fields.ts';
import { isMd } from '#vault/common/paths/entries.ts';
import { buildWriteContext } from '#vault/common/registry/write-context.ts';

export interface QuizScoreIo {
  /** Null when the note is gone. */
  read(path: string): Promise<string | null>;
  /** Rejects when the note no longer holds `expected`. */
  write(path: string, text: string, expected: string): Promise<void>;
}

const ATTEMPTS = 2;

/** Into the note's header; one that cannot be read is no place for it. */
export async function saveQuizResult(
  { read, write }: QuizScoreIo,
  path: string,
  score: string,
): Promise<'written' | 'missing' | 'failed' | 'not-a-note'> {
  if (!isMd(path)) return 'not-a-note';
  for (let attempt = 0; attempt < ATTEMPTS; attempt++) {
    const text = await read(path).catch(() => undefined);
    if (text === undefined) return 'failed';
    if (text === null) return 'missing';
    const next = withScore(text, score, new Date());
    if (next === text) return 'failed';
    try {
      await write(path, next, text);
      return 'written';
    } catch {
      // changed meanwhile: once more, on what it holds now
    }
  }
  return 'failed';
}

function withScore(text: string, score: string, now: Date): string {
  const scored = setFrontmatterScalar(text, 'quiz_last', score);
  return setFrontmatterScalar(scored, 'quiz_last_at', now.toISOString());
}

/** The note may be open, with words that are not in its file yet. */
export interface OpenNotes {
  flushIfShown(path: string): Promise<void>;
  refreshIfShown(path: string): Promise<void>;
}

export function vaultQuizScoreIO(open?: OpenNotes): QuizScoreIo {
  return {
    async read(path) {
      const readSafe = getOrvane()?.vault?.readSafe;
      if (!readSafe) throw new Error('IPC unavailable');
      await open?.flushIfShown(path);
      return readSafe(path);
    },
    async write(path, text, expectedContent) {
      const writeNote = getOrvane()?.vault?.writeNote;
      if (!writeNote) throw new Error('IPC unavailable');
      await writeNote(path, text, buildWriteContext('user', 'quiz', [path]), { expectedContent });
      await open?.refreshIfShown(path);
    },
  };
}
