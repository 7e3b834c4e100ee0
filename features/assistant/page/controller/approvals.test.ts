import { expect, test } from 'vitest';
import type { ToolProposal } from '#features/commands/common/tool-records.ts';
import { noteHash } from '../tools/note-hash.ts';
import type { ToolSet } from '../tools/tool-set.ts';
import { createApprovals } from './approvals.ts';

test('what was drawn from the open note is written only while it says the same', async () => {
  const notes = new Map([['A.md', 'one']]);
  let draft: string | null = null;
  let vaultId = '/v';
  const tools = {
    readNote: async (path) => notes.get(path) ?? null,
    async writeNote(path, content) {
      notes.set(path, content);
      return {};
    },
  } as Partial<ToolSet> as ToolSet;
  const { approve } = createApprovals(
    tools,
    {
      noteDraft: () => draft,
      applyNoteEdit: () => 'not-editing',
      flushNote: async () => {},
      refreshNote: async () => {},
    },
    () => vaultId,
  );
  const noteScope = { path: 'A.md', vaultId, textHash: noteHash('one') };
  const propose = (path: string, baseHash: string | null): ToolProposal => ({
    id: 't1',
    tool: 'propose_note',
    kind: 'note',
    title: path,
    summary: '',
    preview: '',
    target: { kind: 'vault', path },
    content: 'two',
    baseHash,
    noteScope,
  });
  const changed = { ok: false, error: 'note_changed_since_proposal' };

  draft = 'one, and more';
  expect(await approve(propose('B.md', null))).toEqual(changed);
  draft = null;
  vaultId = '/other';
  expect(await approve(propose('B.md', null))).toEqual(changed);
  vaultId = '/v';
  notes.set('A.md', '---\norigin: human\nrole: thought\n---\none'); // only saved meanwhile
  expect(await approve(propose('A.md', noteHash('one')))).toMatchObject({ ok: true });
  // The first yes changed the note; the second is of the same turn.
  expect(await approve(propose('B.md', null))).toMatchObject({ ok: true });
});
