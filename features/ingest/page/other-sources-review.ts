// The user's answers to what a source offers to notes that exist. Nothing is written over what has
// changed meanwhile, and a proposal goes only once its note stands.

import { parseRecord } from '#base/common/parse-json.ts';
import { isRecord, listOf } from '#base/common/records.ts';
import { extractIpcErrorCode } from '#base/page/ipc-errors.ts';
import { getOrvane, type PageBridge } from '#base/page/orvane-bridge.ts';
import { readFrontmatterScalar } from '#vault/common/header/fields.ts';
import { joinPath } from '#vault/common/paths/entries.ts';
import { buildWriteContext } from '#vault/common/registry/write-context.ts';
import { SOURCE_NOTE_NAME } from '#vault/common/sources/sheets.ts';
import { createInFreePlace } from '#vault/page/made-notes.ts';
import {
  insertOtherSourcesEntry,
  isOtherSourcesItem,
  OTHER_SOURCES_PATH,
  type OtherSourcesItem,
} from '../common/other-sources.ts';

export type Decision =
  { ok: true; path: string } | { ok: false; reason: 'unknown-proposal' | 'target-missing' };

/** Rejects when the file is there and cannot be read. */
export async function readOtherSources(): Promise<OtherSourcesItem[]> {
  const { manifest } = await readManifest();
  return Promise.all(
    listOf(manifest?.items)
      .filter(isOtherSourcesItem)
      .map(async (item) => ({ ...item, madeFrom: item.madeFrom ?? (await sourceFiles(item)) })),
  );
}

/** Earlier versions did not keep them with the proposal: the sheet of its source names the file. */
async function sourceFiles({ source }: OtherSourcesItem): Promise<string[]> {
  const sheet = await readStrictly(joinPath(source.folder, SOURCE_NOTE_NAME));
  const file = readFrontmatterScalar(sheet ?? '', 'source_ref');
  return file && !URL.canParse(file) ? [file] : [];
}

export async function acceptOtherSourcesProposal(id: string): Promise<Decision> {
  const item = (await readOtherSources()).find((item) => item.id === id);
  if (!item) return { ok: false, reason: 'unknown-proposal' };
  const { path } = item.target;
  const text = await readStrictly(path);
  if (text === null) return { ok: false, reason: 'target-missing' };
  const merged = insertOtherSourcesEntry(text, item.entry, item.lang);
  if (merged !== text) await replace(path, merged, text);
  await removeOtherSourcesProposal(id);
  return { ok: true, path };
}

/** Writes the notion as a note of its own, under the first name that is free. */
export async function keepNotionAnyway(id: string): Promise<Decision> {
  const item = (await readOtherSources()).find((item) => item.id === id);
  if (!item) return { ok: false, reason: 'unknown-proposal' };
  const { notion, madeFrom = [] } = item;
  const { path, content } = notion;
  const vaultId = (await getOrvane()?.app?.info?.())?.vaultRoot;
  const options = vaultId ? { vaultId } : null;
  const kept = await createInFreePlace(path, async (free) => {
    await vault().createNote?.(free, content, { ...contextFor(free), madeFrom }, options);
    return free;
  });
  await removeOtherSourcesProposal(id);
  return { ok: true, path: kept };
}

/** All else in the file stays, also what this version does not understand. */
async function removeOtherSourcesProposal(id: string): Promise<void> {
  const { text, manifest } = await readManifest();
  if (text === null || !manifest) return;
  const items = listOf(manifest.items).filter((item) => !isRecord(item) || item.id !== id);
  const next = `${JSON.stringify({ ...manifest, items }, null, 2)}\n`;
  await replace(OTHER_SOURCES_PATH, next, text);
}

async function readManifest() {
  const text = await readStrictly(OTHER_SOURCES_PATH);
  const manifest = parseRecord(text);
  return { text, manifest: manifest?.v === 1 ? manifest : undefined };
}

/** Null only for what is not there. */
async function readStrictly(path: string): Promise<string | null> {
  try {
    return (await vault().readNote?.(path)) ?? null;
  } catch (error) {
    if (extractIpcErrorCode(error) === 'NOT_FOUND') return null;
    throw error;
  }
}

async function replace(path: string, text: string, expectedContent: string): Promise<void> {
  await vault().writeNote?.(path, text, contextFor(path), { expectedContent });
}

function contextFor(path: string) {
  return buildWriteContext('kivo', 'other-sources-review', [path], { origin: 'ai' });
}

function vault(): NonNullable<PageBridge['vault']> {
  const found = getOrvane()?.vault;
  if (!found?.createNote || !found.writeNote) throw new Error('IPC unavailable');
  return found;
}
