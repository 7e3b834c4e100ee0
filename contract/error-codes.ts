// What can go wrong between a page and the main process, and what a person can do about it.

/** Each code with its action hint: a token for the page, never a sentence or a path. */
export const IPC_ERROR_HINTS = {
  NOT_FOUND: 'retry',
  PERMISSION: 'check_permissions',
  FILE_IN_USE: 'retry',
  PATH_DENIED: 'report',
  VAULT_ROOT_MISSING: 'reselect_vault',
  WRITE_CONTEXT_REQUIRED: 'retry',
  WRITE_NOT_APPROVED: 'retry',
  WRITE_CONFIRMATION_REQUIRED: 'retry',
  UNDO_CONFLICT: 'retry',
  UNDO_NOT_FOUND: 'retry',
  UNDO_TOO_LARGE: 'retry',
  INVALID_FRONTMATTER: 'retry',
  INVALID_NOTE_ENCODING: 'retry',
  WRITE_TARGET_EXISTS: 'retry',
  UNSUPPORTED_WRITE_TARGET: 'retry',
  NAME_TOO_LONG: 'retry',
  NAME_NOT_ALLOWED: 'retry',
  DISK_FULL: 'retry',
  WRITE_RECOVERY_REQUIRED: 'retry',
  WRITE_CONFLICT: 'retry',
  WRITE_REGISTRY_BLOCKED: 'reset_local_history',
  REGISTRY_NOT_BLOCKED: 'retry',
  UNKNOWN: 'retry',
} as const;

export type IpcErrorCode = keyof typeof IPC_ERROR_HINTS;

export type IpcErrorHint = (typeof IPC_ERROR_HINTS)[IpcErrorCode];

/** In the order in which they are documented and translated. */
export const IPC_ERROR_CODES = Object.keys(IPC_ERROR_HINTS) as readonly IpcErrorCode[];

/** What the system's own names of failures mean. */
export const SYSTEM_CODES: Readonly<Record<string, IpcErrorCode>> = {
  ENOENT: 'NOT_FOUND',
  ENOTDIR: 'NOT_FOUND',
  EACCES: 'PERMISSION',
  EPERM: 'PERMISSION',
  EROFS: 'PERMISSION',
  ENAMETOOLONG: 'NAME_TOO_LONG',
  ENOSPC: 'DISK_FULL',
  EDQUOT: 'DISK_FULL',
};

/** What a handler answers instead of throwing. */
export interface IpcErrorResult {
  ok: false;
  /** The code again, for callers that read `error`. */
  error: IpcErrorCode;
  code: IpcErrorCode;
  hint: IpcErrorHint;
}

/** Begins the message of a call to a channel that no handler answers yet. */
export const NOT_BUILT = 'NOT_BUILT';

// Messages by which pages tell a refusal from a failure. The two about credentials go on with advice.

export const UNIVERSES_ROOT_ERROR = 'universes-root';
export const SENSITIVE_VAULT_ROOT_ERROR = 'sensitive-vault-root';
export const VAULT_ROOT_DECLINED_ERROR = 'vault-root-declined';
export const MCP_BRIDGE_DECLINED_ERROR = 'mcp-bridge-declined';
export const SETTINGS_RESET_DECLINED_ERROR = 'settings-reset-declined';
export const SITE_FOLDER_REFUSED = 'Dossier publiable invalide';
export const CREDENTIALS_NOT_SAVED = 'No credentials were saved.';
export const CREDENTIALS_LOCKED = 'Saved credentials are locked.';

/** Without what the channel puts before a message on its way to the page. */
export function stripIpcErrorPrefix(message: string | null | undefined): string {
  return (message ?? '')
    .replace(/^Error invoking remote method '[^']*':\s*(?:[A-Za-z]*Error:\s*)?/, '')
    .trim();
}
