// Readings of the Council as notes.

import { utcDateIso } from '#base/common/local-date.ts';
import { buildWriteContext } from '#vault/common/registry/write-context.ts';
import { createMadeNotes } from '#vault/page/made-notes.ts';
import { getVaultStructure, knowledgeFolder } from '#vault/page/structure.ts';
import {
  type CouncilNoteRequest,
  councilNoteMarkdown,
  councilNoteSlug,
} from '../../common/council.ts';

/** Answers the path of the note. */
export function createCouncilNotes() {
  const save = createMadeNotes((path) =>
    buildWriteContext('kivo', 'firmware', [path], { origin: 'ai' }),
  );

  return async (request: CouncilNoteRequest): Promise<string> => {
    const { question, kind, models, madeFrom } = request;
    const folder = knowledgeFolder(await getVaultStructure());
    const date = utcDateIso();
    return save({
      key: JSON.stringify([question, kind, models.map(({ id }) => id)]),
      path: `${folder}/${date}-${councilNoteSlug(question)}.md`,
      content: councilNoteMarkdown({ ...request, date }),
      madeFrom,
    });
  };
}
