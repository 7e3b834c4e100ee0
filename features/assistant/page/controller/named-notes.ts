// The notes that go with a question, with their text.

import { isIndexInfra, isKivoBlindPath } from '#vault/common/paths/index-infra.ts';
import type { Mention } from '../loop/types.ts';
import type { ChatTurnRequest } from './types.ts';

export const MOST_MENTIONS = 3;

/** The first of them that say something. The conversation may be about one, the `subject`, even if empty. */
export async function readMentions(
  paths: readonly string[],
  readNote: (path: string) => Promise<string | null>,
  subject?: string,
  most = MOST_MENTIONS,
): Promise<Mention[]> {
  const wanted = [...new Set(paths)]
    .filter((path) => !isKivoBlindPath(path) && !isIndexInfra(path))
    .slice(0, most);
  const mentions = await Promise.all(
    wanted.map(async (path) => {
      const excerpt = await readNote(path).catch(() => null);
      if (path === subject && excerpt !== null) return [{ path, excerpt, isSubject: true }];
      return excerpt?.trim() ? [{ path, excerpt }] : [];
    }),
  );
  return mentions.flat();
}

/** What else a question brings along of the vault: documents, and what is selected in a note. */
export function enclosedNotes({
  attachments,
  ctx,
}: Pick<ChatTurnRequest, 'attachments' | 'ctx'>): string[] {
  const documents = attachments.flatMap(({ path }) => path ?? []);
  return ctx?.selectionText && ctx.noteId ? [...documents, ctx.noteId] : documents;
}
