// The scans, as the main process asks the vault's worker for them.

import { readFileSync, writeFileSync } from 'node:fs';
import type { WikilinkEdges } from '#contract/channels/vault-scans.ts';
import { domainActivity } from '../../common/domain-activity.ts';
import { repeatedShapes } from '../../common/svg-repeats.ts';
import { type HandedNotes, takeOver } from '../catalogue/catalogued-note.ts';
import { analyseVault } from './analytics.ts';
import { linkGraph } from './links.ts';
import {
  checkMoves as checkMovesOf,
  type MovedLinksRequest,
  writeMovedLinks as writeLinksOf,
} from './moved-links.ts';

export { writeContradictions } from './contradictions.ts';
export { writeMergedLinks } from './merged-links.ts';
export { searchNotes } from './search.ts';
export { inspectStructure, planCopy } from './structure.ts';
export { isIndexKept, writeEntries, writeTexts } from './write-texts.ts';

/** The answer to `vault:scanWikilinkEdges`, as JSON. */
export async function writeLinks(
  file: string,
  handed: HandedNotes,
  truncated: boolean,
  among?: readonly string[],
): Promise<void> {
  const notes = takeOver(handed);
  const answer: WikilinkEdges = {
    ...(await linkGraph(notes, among && new Set(among))),
    latestMtime: Math.round(notes.reduce((latest, { mtime }) => Math.max(latest, mtime), 0)),
    truncated,
    fileCount: notes.length,
  };
  writeFileSync(file, JSON.stringify(answer), { mode: 0o600 });
}

export function writeMovedLinks(
  file: string,
  root: string,
  handed: HandedNotes,
  request: MovedLinksRequest,
) {
  return writeLinksOf(file, root, takeOver(handed), request);
}

export function checkMoves(
  root: string,
  handed: HandedNotes,
  request: Pick<MovedLinksRequest, 'moves' | 'files'>,
) {
  return checkMovesOf(root, takeOver(handed), request);
}

export function analyse(handed: HandedNotes, now: number) {
  return analyseVault(takeOver(handed), new Date(now));
}

export function measureActivity(handed: HandedNotes, days: number, now: number) {
  return domainActivity(takeOver(handed), days, new Date(now));
}

/** A browser takes seconds for so many. Pages of text, which repeat each letter, have some thousands. */
const MOST_REPEATED = 100_000;

export function isEndlessDrawing(file: string): boolean {
  // Only plain signs matter, which all encodings have in common but for zeros between them.
  const text = readFileSync(file, 'latin1').replaceAll('\0', '');
  return repeatedShapes(text) > MOST_REPEATED;
}
