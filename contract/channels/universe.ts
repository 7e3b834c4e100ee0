// The channels over universes: the first run, and the choice of another vault when one is lost.

export interface OnboardingHandoff {
  intent: 'capture';
  /** The universe that the first run made; empty for the current one. */
  vaultPath: string;
}

export interface MissingUniverseInfo {
  path: string;
  name: string;
  reason: 'absent' | 'file' | 'unreadable' | 'universes-root' | 'sensitive-vault-root';
  parent: string;
  parentExists: boolean;
}

export interface KnownUniverse {
  name: string;
  absPath: string;
  /** Milliseconds since the epoch; absent when it was never opened. */
  lastOpenedAt?: number;
  present: boolean;
}

export interface RecoveryList {
  universesDir: string;
  inParent: KnownUniverse[];
  recents: KnownUniverse[];
}

export interface UniverseChannels {
  'onboarding:status': () => { completed: boolean };
  'onboarding:markCompleted': () => { completed: true };
  'onboarding:finish': (handoff?: OnboardingHandoff) => { ok: true; restartRequired?: boolean };
  'onboarding:reopen': (request?: { mode?: 'newUniverse' }) => { ok: true };
  'universe:missingInfo': () => MissingUniverseInfo | null;
  'universe:recoveryList': () => RecoveryList;
  /** The choice counts from the next start, which follows at once unless `relaunched` is false. */
  'universe:choose': (
    absPath: string,
  ) => { ok: true; relaunched: boolean } | { ok: false; code: string };
  'universe:forget': (absPath: string) => { ok: true };
}
