// Which folder a run opens. What the user chose is never recreated once deleted, nor replaced.

import { messageOf } from '#base/common/message-of.ts';
import type { PathFact } from './path-fact.ts';

export type UniverseResolution =
  | { kind: 'ok'; path: string; source: 'env' | 'settings' }
  /** Written into the settings but never created: create it. */
  | { kind: 'pending'; path: string }
  /** Create nothing, let the user pick. */
  | { kind: 'missing'; path: string; reason: MissingReason }
  /** No explicit choice. */
  | { kind: 'fallback' };

export type MissingReason =
  'file' | 'unreadable' | 'absent' | 'universes-root' | 'sensitive-vault-root';

export interface MissingUniverse {
  path: string;
  reason: MissingReason;
}

export interface UniverseFacts {
  /** From the environment; opened without asking whether it exists. */
  envPath?: string | undefined;
  /** From the settings. */
  userPath?: string | undefined;
  /** From the settings, but no vault may lie there. */
  refused?: MissingUniverse | undefined;
  /** This universe was created or opened before. */
  materialized: boolean;
  onboardingDone: boolean;
  fact(path: string): PathFact;
}

export function resolveUniverseState(facts: UniverseFacts): UniverseResolution {
  const { envPath, userPath, refused } = facts;
  if (envPath) return { kind: 'ok', path: envPath, source: 'env' };
  if (refused) return { kind: 'missing', ...refused };
  if (!userPath) return { kind: 'fallback' };
  const fact = facts.fact(userPath);
  if (fact === 'dir') return { kind: 'ok', path: userPath, source: 'settings' };
  if (fact !== 'absent' || facts.materialized || facts.onboardingDone) {
    return { kind: 'missing', path: userPath, reason: fact };
  }
  return { kind: 'pending', path: userPath };
}

/** What start-up lends to the decision: the only things here with effects. */
export interface BootOperations {
  /** Creates and fills a standalone vault; without a path, the default one. */
  ensureStandalone(path?: string): Promise<string>;
  recordOpened(path: string): void;
  isHealthy(folder: string): Promise<boolean>;
  iCloudCandidates(): Promise<string[]>;
  cacheDir: string;
  /** Named as the root when even the standalone vault cannot be made. */
  defaultStandalone: string;
  /** A path that nothing ever creates: all work on the vault fails there. */
  missingSentinel: string;
  warn(message: string): void;
}

export interface BootRoot {
  root: string;
  missing?: MissingUniverse;
}

/** Applies the decision; without an explicit choice, the first usable vault wins. */
export async function bootVaultRoot(
  resolution: UniverseResolution,
  operations: BootOperations,
): Promise<BootRoot> {
  const { recordOpened, missingSentinel, warn } = operations;
  if (resolution.kind === 'ok') {
    if (resolution.source === 'settings') recordOpened(resolution.path);
    return { root: resolution.path };
  }
  if (resolution.kind === 'pending') {
    const { path } = resolution;
    try {
      const root = await operations.ensureStandalone(path);
      recordOpened(root);
      return { root };
    } catch (error) {
      warn(`univers à créer inutilisable (${messageOf(error)}) — assistant`);
      return { root: missingSentinel, missing: { path, reason: 'unreadable' } };
    }
  }
  if (resolution.kind === 'missing') {
    const { path, reason } = resolution;
    warn(`univers introuvable (${reason}) : ${path} — rien n'est créé, assistant`);
    const root = reason === 'absent' && path ? path : missingSentinel;
    return { root, missing: { path, reason } };
  }
  return { root: await findFallback(operations) };
}

async function findFallback(operations: BootOperations): Promise<string> {
  const { cacheDir, defaultStandalone, warn } = operations;
  for (const candidate of await operations.iCloudCandidates()) {
    if (await operations.isHealthy(candidate)) return candidate;
  }
  if (await operations.isHealthy(cacheDir)) {
    warn(
      'vault iCloud indisponible (évincé par l’optimisation du stockage ?) — copie locale utilisée en attendant.',
    );
    return cacheDir;
  }
  try {
    const root = await operations.ensureStandalone();
    warn(
      `aucun vault Obsidian détecté — bascule sur le vault standalone ${root} (créé si absent).`,
    );
    return root;
  } catch (error) {
    warn(
      `standalone vault inutilisable (${messageOf(error)}) — fallback sur ${defaultStandalone} (les opérations échoueront).`,
    );
    return defaultStandalone;
  }
}
