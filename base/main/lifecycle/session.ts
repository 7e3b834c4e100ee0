// Where the pages of this run keep their storage: a development run has a place of its own.

import { join } from 'node:path';
import { isPackaged } from '../application.ts';
import { diagLog } from '../diag-log.ts';
import {
  devSessionDataPath,
  type StorageChannel,
  seedDevSession,
  storageChannel,
} from './dev-session.ts';
import { effectiveAppEnv } from './runtime.ts';

export interface Session {
  channel: StorageChannel;
  /** Holds the browser's profile. */
  folder: string;
  /** In a development run only. */
  devServerUrl?: string;
}

export function openSession(dataFolder: string, isDev: boolean): Session {
  const channel = storageChannel(effectiveAppEnv(isPackaged));
  if (!isDev) return { channel, folder: dataFolder };
  const devServerUrl = process.env.DEV_SERVER_URL || 'http://localhost:5780';
  if (!process.env.DEV_SERVER_URL) {
    console.warn(
      '[orvane] ⚠ DEV_SERVER_URL absent — port 5780 supposé : la fenêtre reste noire si le serveur écoute ailleurs.',
    );
  }
  const folder = devSessionDataPath(dataFolder, devServerUrl);
  const outcome = seedDevSession(join(dataFolder, 'browser'), join(folder, 'browser'));
  diagLog('storage', `canal=${channel} sessionData=${folder} reprise=${outcome}`);
  return { channel, folder, devServerUrl };
}
