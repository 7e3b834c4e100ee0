// The notes that go with a question, with their text.

import { isIndexInfra, isKivoBlindPath } from '#vault/common/paths/index-infra.ts';
import type { Mention } from '../loop/types.ts';

const MOST_MENTIONS = 3;

/** The first of them that can be read. The conversation may be about one, the `subject`. */
export async function readMentions(
  paths: readonly string[],
  readNote: (path: string) => Promise<string | null>,
  subject?: string,
): Promise<Mention[]> {
  const wanted = [...new Set(paths)]
    .filter((path) => !isKivoBlindPath(path) && !isIndexInfra(path))
    .slice(0, MOST_MENTIONS);
  const mentions = await Promise.all(
    wanted.map(async (path) => ({
      path,
      excerpt: (await readNote(path).catch(() => null)) ?? '',
      ...(path === subject && { isSubject: true }),
    })),
  );
  return mentions.filter(({ excerpt }) => excerpt.trim());
}
