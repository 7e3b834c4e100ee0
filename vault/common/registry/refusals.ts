// How a change of the vault is refused: by a code, or by a block with a typed cause.

export const REGISTRY_BLOCK_CAUSES = [
  'terminals_conflict',
  'journal_missing',
  'journal_unreadable',
  'key_lost',
  'metadata_divergent',
  'local_store_corrupt',
] as const;

export type RegistryBlockCause = (typeof REGISTRY_BLOCK_CAUSES)[number];

export type RegistryStatus = { state: 'ok' } | { state: 'blocked'; cause: RegistryBlockCause };

export const REGISTRY_BLOCKED = 'WRITE_REGISTRY_BLOCKED';

/** Throws an error that callers recognise by its code. */
export function fail(code: string): never {
  throw Object.assign(new Error(code), { code });
}

/** The history of a vault cannot be trusted: every write waits until the cause is gone. */
export function registryBlocked(blockCause: RegistryBlockCause): never {
  throw Object.assign(new Error(REGISTRY_BLOCKED), { code: REGISTRY_BLOCKED, blockCause });
}

/** Why `error` blocks the vault; null when it is any other failure. */
export function blockCauseOf(error: unknown): RegistryBlockCause | null {
  if (codeOf(error) !== REGISTRY_BLOCKED) return null;
  const { blockCause } = error as { blockCause?: unknown };
  return REGISTRY_BLOCK_CAUSES.find((cause) => cause === blockCause) ?? null;
}

/** The code that an error carries, whoever raised it. */
export function codeOf(error: unknown): string | undefined {
  const code = (error as { code?: unknown } | null | undefined)?.code;
  return typeof code === 'string' ? code : undefined;
}
