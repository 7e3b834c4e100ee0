// Answers whether a newer version is published.

import { APP_VERSION } from '#base/main/application.ts';
import { handleTrusted } from '#base/main/ipc/guard.ts';
import { readBody } from '#base/main/read-body.ts';
import type { UpdateCheckResult } from '#contract/channels/desktop.ts';
import { findDownloadPage, findUpdateFeed } from './update/addresses.ts';
import { askFeed } from './update/ask-feed.ts';
import { publishedVersion, withoutSecrets } from './update/feed-text.ts';
import { autoUpdaterSnapshot, logUpdate } from './update/status.ts';
import { isNewerVersion } from './update/versions.ts';

const PATIENCE_MS = 10_000;
const MOST_BYTES = 1024 * 1024;

export function registerUpdateCheckHandler(): void {
  handleTrusted('app:checkUpdate', checkUpdate);
}

async function checkUpdate(): Promise<UpdateCheckResult> {
  const checkedAt = Date.now();
  const downloadUrl = await findDownloadPage();
  const { latest, error } = await readPublished(await findUpdateFeed());
  return {
    current: APP_VERSION,
    latest,
    hasUpdate: latest !== null && isNewerVersion(APP_VERSION, latest),
    downloadUrl,
    checkedAt,
    autoUpdater: autoUpdaterSnapshot(),
    error,
  };
}

type Published = { latest: string; error: null } | { latest: null; error: string };

async function readPublished(feed: URL | undefined): Promise<Published> {
  if (!feed) {
    const places = 'ni env, ni repository.url, ni app-update.yml';
    logUpdate('warn', `vérif manuelle : aucun feed résolu (${places})`);
    return { latest: null, error: 'disabled' };
  }
  const place = withoutSecrets(feed);
  try {
    // The time limit covers the body too: an answer may begin and never end.
    const signal = AbortSignal.timeout(PATIENCE_MS);
    const response = await askFeed(feed, { signal, fresh: true });
    if (!response.ok) {
      void response.body?.cancel();
      logUpdate('error', `vérif manuelle : HTTP ${response.status} sur ${place}`);
      return { latest: null, error: `HTTP ${response.status}` };
    }
    const text = (await readBody(response, MOST_BYTES)).toString();
    const latest = publishedVersion(feed, text);
    if (latest === undefined) {
      logUpdate('error', `vérif manuelle : champ version absent ou malformé dans ${place}`);
      return { latest: null, error: 'remote feed missing or malformed version field' };
    }
    const versions = `installé ${APP_VERSION}, publié ${latest}`;
    logUpdate('info', `vérif manuelle : ${versions} (feed ${place})`);
    return { latest, error: null };
  } catch (thrown) {
    const { name, message } = thrown as Error;
    const error = name === 'TimeoutError' ? 'timeout' : message || 'fetch failed';
    logUpdate('error', `vérif manuelle échouée sur ${place} : ${name} — ${error}`);
    return { latest: null, error };
  }
}
