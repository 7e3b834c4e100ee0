// The proposals that a run leaves for the user, in a file that several runs and the user may change.

import { parseRecord } from '#base/common/parse-json.ts';
import { listOf } from '#base/common/records.ts';
import {
  isOtherSourcesItem,
  OTHER_SOURCES_PATH,
  type OtherSourcesItem,
} from '../../common/other-sources.ts';
import type { IngestWriteGate } from './gate.ts';

export class ProposalsUnavailableError extends Error {
  /** False when nobody knows whether they were written. */
  readonly retryable: boolean;

  constructor(retryable: boolean) {
    super(retryable ? 'INGEST_PROPOSALS_UNAVAILABLE' : 'INGEST_PROPOSALS_UNCERTAIN');
    this.retryable = retryable;
  }
}

/** The ids that stand in the file; those of `proposals` are added only if the run `mayAppend`. */
export async function publishOtherSources(
  gate: IngestWriteGate,
  proposals: readonly OtherSourcesItem[],
  mayAppend: boolean,
): Promise<Set<string>> {
  const text = await gate.read(OTHER_SOURCES_PATH).catch(() => undefined);
  const manifest = text === null ? { v: 1, items: [] } : parseRecord(text);
  const items = listOf(manifest?.items);
  const isSound = manifest?.v === 1 && Array.isArray(manifest.items);
  if (!isSound || ![...items, ...proposals].every(isOtherSourcesItem)) {
    throw new ProposalsUnavailableError(true);
  }
  const ids = new Set((items as OtherSourcesItem[]).map(({ id }) => id));
  const fresh = proposals.filter(({ id }) => !ids.has(id));
  if (!mayAppend || fresh.length === 0) return ids;
  if (gate.stopped()) throw new ProposalsUnavailableError(true);
  const next = `${JSON.stringify({ ...manifest, items: [...items, ...fresh] }, null, 2)}\n`;
  try {
    if (typeof text === 'string') await gate.update(OTHER_SOURCES_PATH, next, text);
    else await gate.create(OTHER_SOURCES_PATH, next);
  } catch {
    throw new ProposalsUnavailableError(false);
  }
  return new Set([...ids, ...fresh.map(({ id }) => id)]);
}
