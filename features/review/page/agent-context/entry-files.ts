// Points coding agents to what Orvane tells them, in the files that they read by themselves.

import { getOrvane } from '#base/page/orvane-bridge.ts';
import { AGENT_ENTRY_FILES } from '#vault/common/paths/index-infra.ts';
import { buildWriteContext } from '#vault/common/registry/write-context.ts';
import { onNewestText } from '#vault/page/change-note.ts';
import { removeEntryBlock, upsertEntryBlock } from '../../common/agent-context/entry-block.ts';

export type EntryFilesSyncResult = Record<
  'written' | 'removed' | 'trashed' | 'malformed' | 'failed',
  string[]
>;

/** Never rejects: each file that could not be changed is named, and stays as it was. */
export async function syncAgentEntryFiles(
  isEnabled: boolean,
  actor: 'user' | 'system' = 'user',
): Promise<EntryFilesSyncResult> {
  const result: EntryFilesSyncResult = {
    written: [],
    removed: [],
    trashed: [],
    malformed: [],
    failed: [],
  };
  const { writeNote, readSafe, deleteNote } = getOrvane()?.vault ?? {};
  if (!writeNote || !readSafe) return result;

  async function sync(file: string): Promise<keyof EntryFilesSyncResult | null> {
    const text = await readSafe!(file);
    const confirmed = { confirmed: true };
    const context = buildWriteContext(actor, 'agent-context', [file], confirmed);
    const guard = text === null ? undefined : { expectedContent: text };
    if (isEnabled) {
      const wanted = upsertEntryBlock(text);
      if (wanted === null) return 'malformed';
      if (wanted === text) return null;
      await writeNote!(file, wanted, context, guard);
      return 'written';
    }
    const rest = text === null ? null : removeEntryBlock(text);
    if (rest === null || rest === 'malformed') return rest;
    if (rest === '' && deleteNote) {
      await deleteNote(file, context, guard);
      return 'trashed';
    }
    await writeNote!(file, rest, context, guard);
    return 'removed';
  }

  for (const file of AGENT_ENTRY_FILES) {
    try {
      const outcome = await onNewestText(() => sync(file));
      if (outcome) result[outcome].push(file);
    } catch (error) {
      console.warn(`[agent-context] ${file}:`, error);
      result.failed.push(file);
    }
  }
  return result;
}
