// Pictures and videos that people choose for the home page: copied into the vault, and shown from there.

import { extractIpcErrorCode } from '#base/page/ipc-errors.ts';
import { getOrvane } from '#base/page/orvane-bridge.ts';
import { type MediaKind, mediaKindOf, vaultMediaURL } from '#vault/common/links/media-paths.ts';
import { buildWriteContext } from '#vault/common/registry/write-context.ts';

const FOLDER = 'assets/dashboard';
const MIB = 1024 * 1024;
const NAME_LENGTH = 80;
/** What the write registry keeps an undo of. */
const MOST_UNDOABLE_MIB = 128;

/** In MiB, for what a card shows. */
const CARD_LIMITS: Readonly<Record<MediaKind, number>> = { image: 24, video: 256 };
/** For what the page itself shows; more is never read. */
export const BACKGROUND_MAX_MIB = 25;

export type AssetResult =
  | { ok: true; path: string; kind: MediaKind }
  | { ok: false; reason: 'no-bridge' | 'unsupported' | 'write-failed' }
  | { ok: false; reason: 'too-big'; mb: number };

/** For a card. Never rejects. */
export function writeDashboardAsset(file: File): Promise<AssetResult> {
  return copyIntoVault(file, 'dashboard-assets', CARD_LIMITS);
}

/** For the background of the page, or its logo. Never rejects. */
export function writeDashboardBackground(file: File): Promise<AssetResult> {
  return copyIntoVault(file, 'dashboard-background', { image: BACKGROUND_MAX_MIB });
}

export function canWriteImages(): boolean {
  return getOrvane()?.vault?.writeBinary !== undefined;
}

async function copyIntoVault(
  file: File,
  tool: string,
  limits: Partial<Record<MediaKind, number>>,
): Promise<AssetResult> {
  const write = getOrvane()?.vault?.writeBinary;
  if (!write) return { ok: false, reason: 'no-bridge' };
  const kind = mediaKindOf(file.name);
  const limit = kind ? limits[kind] : undefined;
  if (!kind || limit === undefined) return { ok: false, reason: 'unsupported' };
  if (file.size > limit * MIB) return { ok: false, reason: 'too-big', mb: limit };
  try {
    const bytes = await file.arrayBuffer();
    const path = `${FOLDER}/${await assetName(file.name, bytes)}`;
    await write(path, bytes, buildWriteContext('user', tool, [path]));
    return { ok: true, path, kind };
  } catch (error) {
    console.warn('[dashboard] asset write failed:', error);
    if (extractIpcErrorCode(error) !== 'UNDO_TOO_LARGE')
      return { ok: false, reason: 'write-failed' };
    return { ok: false, reason: 'too-big', mb: MOST_UNDOABLE_MIB };
  }
}

/** Of two pictures with one name each keeps its own file; the same one chosen again stays one. */
async function assetName(name: string, bytes: ArrayBuffer): Promise<string> {
  const clean = sanitizeAssetFileName(name);
  const end = clean.lastIndexOf('.');
  let free = clean;
  for (let number = 2; await isOther(`${FOLDER}/${free}`, bytes); number++) {
    free = `${clean.slice(0, end)}-${number}${clean.slice(end)}`;
  }
  return free;
}

/** Whether something else than `bytes` stands there. */
async function isOther(path: string, bytes: ArrayBuffer): Promise<boolean> {
  const there = await getOrvane()?.vault?.readBinary?.(path, bytes.byteLength);
  if (!there?.ok) return there?.reason === 'too-large';
  const [old, own] = [new Uint8Array(there.bytes), new Uint8Array(bytes)];
  return old.length !== own.length || old.some((byte, at) => byte !== own[at]);
}

/** Only letters, digits and a few signs that every system takes. What has no name left is called "fond". */
export function sanitizeAssetFileName(name: string): string {
  const clean = name
    .replace(/[/\\]/g, '-')
    .replace(/[^\w.\- ]/g, '')
    .replace(/\s+/g, '-')
    .slice(-NAME_LENGTH);
  const stem = clean.replace(/^\.+/, '');
  const extension = name.slice(name.lastIndexOf('.') + 1).toLowerCase();
  if (stem === '') return 'fond.jpg';
  return stem.includes('.') ? stem : `fond.${extension.replace(/\W/g, '') || 'jpg'}`;
}

/** What a page can show of a stored value: a picture of the vault. Null for all else. */
export function resolveBackgroundUrl(value: string | null): string | null {
  const path = value?.replace(/^\/+/, '') ?? '';
  if (path === '' || /^[a-z][a-z0-9+.-]*:/i.test(path)) return null;
  return mediaKindOf(path) === 'image' ? vaultMediaURL(path) : null;
}
