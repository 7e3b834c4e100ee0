// The index of meanings on the disk: a file of vectors, and a list that says whose each row is. Both can
// be made again from the notes.

import { readFile } from 'node:fs/promises';
import { crc32 } from 'node:zlib';
import { isMissingPath } from '#base/main/ipc/errors.ts';
import { toVaultRel } from '#vault/common/paths/vault-path.ts';
import { writeSystemVaultFile } from '#vault/main/registry/index.ts';
import { safeVaultPath } from '#vault/main/safe-path.ts';
import { manifestCompatible, type SemanticManifest } from '../../common/semantic-core.ts';
import type { EmbeddingModel } from '../embed/models.ts';
import { noteSemanticError } from './runtime.ts';

const VECTORS = '.orvane/semantic-index.bin';
const MANIFEST = '.orvane/semantic-index.json';

export interface SemanticIndex {
  manifest: SemanticManifest;
  /** Row after row; it may have room for more than the manifest counts. */
  matrix: Float32Array;
}

/** Undefined when there is none, or none that this model can use. */
export async function readIndex(
  vaultRoot: string,
  { id, dim }: EmbeddingModel,
): Promise<SemanticIndex | undefined> {
  try {
    const manifest = JSON.parse(await readFile(safeVaultPath(vaultRoot, MANIFEST), 'utf8'));
    if (!manifestCompatible(manifest, id, dim)) {
      console.info('[semantic] manifeste incompatible (modèle/dim) — rebuild requis');
      return undefined;
    }
    const bytes = await readFile(safeVaultPath(vaultRoot, VECTORS));
    const isWhole = bytes.length === manifest.rows * dim * Float32Array.BYTES_PER_ELEMENT;
    // The files are written one after the other: a run that ended in between leaves two that differ.
    if (!isWhole || (manifest.sum !== undefined && manifest.sum !== crc32(bytes))) {
      noteSemanticError('index corrompu (taille .bin ≠ manifeste) — rebuild requis');
      return undefined;
    }
    const entries = Object.entries(manifest.entries).map(([path, entry]) => [
      toVaultRel(path), // as another system wrote it
      entry,
    ]);
    manifest.entries = Object.fromEntries(entries);
    console.info(`[semantic] index chargé : ${entries.length} notes (${manifest.rows} lignes)`);
    return { manifest, matrix: new Float32Array(new Uint8Array(bytes).buffer) };
  } catch (error) {
    if (!isMissingPath(error)) console.warn('[semantic] index illisible — rebuild requis');
    return undefined;
  }
}

export async function writeIndex(
  vaultRoot: string,
  { manifest, matrix }: SemanticIndex,
): Promise<void> {
  const used = matrix.subarray(0, manifest.rows * manifest.dim);
  const bytes = new Uint8Array(used.buffer, used.byteOffset, used.byteLength);
  manifest.sum = crc32(bytes);
  const write = (path: string, data: Uint8Array | string) =>
    writeSystemVaultFile(vaultRoot, safeVaultPath(vaultRoot, path), data, 'semantic-index');
  await write(VECTORS, bytes);
  await write(MANIFEST, JSON.stringify(manifest));
}
