// A development run shares a person's settings, but never the storage that pages keep.

import { cpSync, existsSync, mkdirSync, renameSync, rmSync } from 'node:fs';
import { join } from 'node:path';

export type StorageChannel = 'dev' | 'prod';

export function storageChannel(appEnv: string | undefined): StorageChannel {
  return appEnv === 'development' ? 'dev' : 'prod';
}

/** The mirror of what pages must not lose: each channel has its own. */
export function criticalStorageFileName(channel: StorageChannel): string {
  return channel === 'dev' ? 'critical-storage-backup.dev.json' : 'critical-storage-backup.json';
}

/** One folder for each development server. */
export function devSessionDataPath(userData: string, devServerUrl: string): string {
  return join(userData, 'dev-sessions', sessionSlot(devServerUrl));
}

function sessionSlot(devServerUrl: string): string {
  const url = URL.parse(devServerUrl);
  const host = url?.hostname.replace(/[^a-z0-9.-]/gi, '_');
  if (!url || !host) return 'default';
  return `${host}-${url.port || (url.protocol === 'https:' ? '443' : '80')}`;
}

export type SeedingOutcome = 'exists' | 'nothing' | 'seeded' | 'failed';

/** Copies the page storage from one browser profile to another, once. Moves nothing. */
export function seedDevSession(profile: string, session: string): SeedingOutcome {
  const [from, to] = [profile, session].map((folder) => join(folder, 'Default/Local Storage'));
  const partial = `${to}.seeding`;
  try {
    if (existsSync(to!)) return 'exists';
    mkdirSync(join(session, 'Default'), { recursive: true });
    if (!existsSync(from!)) return 'nothing';
    rmSync(partial, { recursive: true, force: true });
    cpSync(from!, partial, { recursive: true });
    renameSync(partial, to!);
    return 'seeded';
  } catch {
    rmSync(partial, { recursive: true, force: true });
    return 'failed';
  }
}
