// Writes the last score of a quiz into its note.

import { getOrvane } from '#base/page/orvane-bridge.ts';
import { buildWriteContext } from '#vault/common/registry/write-context.ts';

export interface QuizScoreIo {
  /** Null when the note is gone. */
  read(path: string): Promise<string | null>;
  /** Rejects when the note no longer holds `expected`. */
  write(path: string, text: string, expected: string): Promise<void>;
}

const ATTEMPTS = 2;

/** `withResult` sets the score in the note's header. */
export async function saveQuizResult(
  { read, write }: QuizScoreIo,
  path: string,
  withResult: (text: string) => string,
): Promise<'written' | 'missing' | 'failed' | 'not-a-note'> {
  if (!/\.md$/i.test(path)) return 'not-a-note';
  for (let attempt = 0; attempt < ATTEMPTS; attempt++) {
    const text = await read(path).catch(() => undefined);
    if (text === undefined) return 'failed';
    if (text === null) return 'missing';
    try {
      await write(path, withResult(text), text);
      return 'written';
    } catch {
      // changed meanwhile: once more, on what it holds now
    }
  }
  return 'failed';
}

export function vaultQuizScoreIO(): QuizScoreIo {
  return {
    async read(path) {
      const readSafe = getOrvane()?.vault?.readSafe;
      if (!readSafe) throw new Error('IPC unavailable');
      return readSafe(path);
    },
    write: writeNoteExpecting,
  };
}

async function writeNoteExpecting(
  path: string,
  text: string,
  expectedContent: string,
): Promise<void> {
  const writeNote = getOrvane()?.vault?.writeNote;
  if (!writeNote) throw new Error('IPC unavailable');
  await writeNote(path, text, buildWriteContext('user', 'quiz', [path]), { expectedContent });
}
