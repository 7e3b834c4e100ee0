// Decisions that people note down: made from a model, and read again with what became of them.

import { currentLanguage } from '#base/page/i18n.ts';
import { extractIpcErrorCode } from '#base/page/ipc-errors.ts';
import { getOrvane } from '#base/page/orvane-bridge.ts';
import {
  buildDecisionNote,
  type DecisionFacts,
  decisionNotePath,
  decisionsFolderName,
  findDecisionsFolder,
  isDecisionEntry,
  numberedDecisionPath,
  readDecisionFacts,
} from '../common/decision-notes.ts';
import type { NoteIndexEntry } from '../common/note-index/entry.ts';
import { buildWriteContext } from '../common/registry/write-context.ts';

export interface DecisionSummary extends DecisionFacts {
  path: string;
  title: string;
  reviewOn?: string | undefined;
}

const LISTED = 24;
const MOST_OF_A_NAME = 50;

/** Never takes the place of another note. Null when nothing was written. */
export async function createDecisionNote(
  title: string,
  knownPaths: readonly string[],
): Promise<string | null> {
  const bridge = getOrvane();
  const create = bridge?.vault?.createNote;
  const vaultId = (await bridge?.app?.info?.())?.vaultRoot;
  if (!create || vaultId === undefined) return null;
  const now = new Date();
  const lang = currentLanguage();
  const folder = findDecisionsFolder(knownPaths) ?? decisionsFolderName(lang);
  const wished = decisionNotePath(folder, title, now);
  const text = buildDecisionNote({ title, now, lang });
  for (let number = 1; number < MOST_OF_A_NAME; number++) {
    const path = numberedDecisionPath(wished, number);
    try {
      const context = buildWriteContext('user', 'dashboard-decision', [path]);
      await create(path, text, context, { vaultId });
      return path;
    } catch (error) {
      if (extractIpcErrorCode(error) === 'WRITE_TARGET_EXISTS') continue;
      console.warn('[dashboard-modules] création de décision échouée :', error);
      return null;
    }
  }
  return null;
}

/** Those changed last, newest first. One that cannot be read is still open. */
export async function listRecentDecisions(
  entries: readonly NoteIndexEntry[],
): Promise<DecisionSummary[]> {
  const read = getOrvane()?.vault?.readSafe;
  const recent = entries
    .filter(isDecisionEntry)
    .sort((a, b) => b.mtime - a.mtime)
    .slice(0, LISTED);
  return Promise.all(
    recent.map(async ({ path, title, review }) => {
      const text = await read?.(path).catch(() => null);
      return { path, title: title || path, reviewOn: review, ...readDecisionFacts(text ?? '') };
    }),
  );
}
