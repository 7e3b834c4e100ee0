// Failures from the main process, in words that help. A raw system message or a path never shows.

import {
  CREDENTIALS_LOCKED,
  CREDENTIALS_NOT_SAVED,
  IPC_ERROR_CODES,
  type IpcErrorCode,
  NOT_BUILT,
  SYSTEM_CODES,
  stripIpcErrorPrefix,
} from '#contract/error-codes.ts';
import { translate } from './i18n.ts';

const KNOWN_SYSTEM_NAME = new RegExp(`\\b(${Object.keys(SYSTEM_CODES).join('|')})\\b`);
const OTHER_SYSTEM_NAME = /\b(?:EIO|EBUSY|EEXIST|EISDIR|EMFILE|ENOTEMPTY|EXDEV)\b/;
const ABSOLUTE_PATH =
  /(?:^|[\s"'`(])\/(?:Users|home|private|var|tmp|Volumes)(?![\w.-])|\b[A-Za-z]:\\/;
/** What keeps settings from being stored, until the user does something about it. */
const STORAGE_REFUSALS = [
  [CREDENTIALS_NOT_SAVED, 'ipcError.noSecureStorage'],
  [CREDENTIALS_LOCKED, 'ipcError.locked'],
  ['ENOSPC', 'ipcError.DISK_FULL'],
  ['DISK_FULL', 'ipcError.DISK_FULL'],
] as const;

/** What to tell the user: the text of the code, else the application's own refusal. */
export function ipcErrorMessage(failure: unknown, fallback?: string): string {
  const code = extractIpcErrorCode(failure);
  if (code) return translate(`ipcError.${code}`);
  if (isNotBuilt(failure)) return translate('ipcError.NOT_BUILT');
  const text = storageRefusal(failure) ?? ipcErrorText(failure).trim();
  return text || (fallback ?? translate('ipcError.UNKNOWN'));
}

/** Why nothing can be stored; undefined when another try may help. */
export function storageRefusal(failure: unknown): string | undefined {
  const text = ipcErrorText(failure);
  const known = STORAGE_REFUSALS.find(([said]) => text.includes(said));
  return known && translate(known[1]);
}

/** Nobody in the main process answers such a call yet. */
export function isNotBuilt(failure: unknown): boolean {
  return ipcErrorText(failure).startsWith(NOT_BUILT);
}

/** Null for a refusal that the application worded itself: its text may be shown. */
export function extractIpcErrorCode(failure: unknown): IpcErrorCode | null {
  const code = (failure as { code?: unknown } | null | undefined)?.code;
  if (isIpcErrorCode(code)) return code;
  const text = ipcErrorText(failure);
  const named = codesByLength().find((known) =>
    new RegExp(`(?<![A-Z_])${known}(?![A-Z_])`).test(text),
  );
  if (named) return named;
  const system = KNOWN_SYSTEM_NAME.exec(text)?.[1];
  if (system) return SYSTEM_CODES[system] ?? null;
  return OTHER_SYSTEM_NAME.test(text) || ABSOLUTE_PATH.test(text) ? 'UNKNOWN' : null;
}

function isIpcErrorCode(value: unknown): value is IpcErrorCode {
  return (IPC_ERROR_CODES as readonly unknown[]).includes(value);
}

/** The message that a failure carries, whatever its form; empty when it has none. */
export function ipcErrorText(failure: unknown): string {
  if (typeof failure === 'string') return stripIpcErrorPrefix(failure);
  const { message, error } = (failure ?? {}) as { message?: unknown; error?: unknown };
  const text = failure instanceof Error ? message : error;
  return typeof text === 'string' ? stripIpcErrorPrefix(text) : '';
}

/** So that UNDO_NOT_FOUND is never read as NOT_FOUND. */
function codesByLength(): IpcErrorCode[] {
  return [...IPC_ERROR_CODES].sort((a, b) => b.length - a.length);
}
