// The thread that waits for the vault's disk, so that the main process never does.

import { writeFileSync } from 'node:fs';
import { answerWith } from '#base/main/thread.ts';
import type { WikilinkEdges } from '#contract/channels/vault.ts';
import { keepGraph } from '#features/graph/main/cache.ts';
import { linkNotes } from '#features/graph/main/link.ts';
import { type HandedNotes, takeOver } from '../catalogue/catalogued-note.ts';
import {
  columnsOf,
  type FoundColumns,
  type FoundFiles,
  isSameFind,
  listNotesIn,
  listVault,
} from '../catalogue/listing.ts';
import { readFacts } from '../catalogue/read-facts.ts';
import { analyseVault } from '../scans/analytics.ts';
import { writeContradictions } from '../scans/contradictions.ts';
import { linkGraph } from '../scans/links.ts';
import { type MovedLinksRequest, writeMovedLinks } from '../scans/moved-links.ts';
import { searchNotes } from '../scans/search.ts';
import { inspectStructure, planCopy } from '../scans/structure.ts';
import { writeTexts } from '../scans/write-texts.ts';

const lastFound = new Map<string, FoundFiles>();

/** What the main process may ask for. It asks in small portions, so that no answer is a burden. */
const TASKS = {
  /** Null when `mayBeSame` and nothing changed since the last look at this vault. */
  list(root: string, mayBeSame: boolean): FoundColumns | null {
    const last = lastFound.get(root);
    const found = listVault(root, last);
    lastFound.set(root, found);
    return mayBeSame && last && isSameFind(found, last) ? null : columnsOf(found);
  },
  listNotesIn,
  search: searchNotes,
  inspectStructure: (root: string) => inspectStructure(root),
  planCopy,
  readFacts,
  writeTexts,
  /** The answer to `vault:scanWikilinkEdges`, as JSON. */
  async writeLinks(file: string, handed: HandedNotes, truncated: boolean): Promise<void> {
    const notes = takeOver(handed);
    const answer: WikilinkEdges = {
      ...(await linkGraph(notes)),
      latestMtime: Math.round(notes.reduce((latest, { mtime }) => Math.max(latest, mtime), 0)),
      truncated,
      fileCount: notes.length,
    };
    writeFileSync(file, JSON.stringify(answer), { mode: 0o600 });
  },
  writeContradictions,
  writeMovedLinks: (file: string, root: string, handed: HandedNotes, request: MovedLinksRequest) =>
    writeMovedLinks(file, root, takeOver(handed), request),
  linkNotes,
  keepGraph,
  analyse: (handed: HandedNotes, now: number) => analyseVault(takeOver(handed), new Date(now)),
};

export type WorkerTasks = typeof TASKS;

answerWith(TASKS);
