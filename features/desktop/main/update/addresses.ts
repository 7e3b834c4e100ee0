// Where new versions are announced, and where people get them.

import { readFile } from 'node:fs/promises';
import { join } from 'node:path';
import { recordOf } from '#base/common/records.ts';
import { APP_FOLDER } from '#base/main/application.ts';
import { gitHubRepository, updateChannelFile, webAddress, yamlValue } from './feed-text.ts';

/** Undefined when this installation names no feed. */
export async function findUpdateFeed(): Promise<URL | undefined> {
  const named = webAddress(process.env.ORVANE_UPDATE_FEED_URL);
  if (named) return named;
  const repository = await readRepository();
  return repository
    ? new URL(`https://raw.githubusercontent.com/${repository}/HEAD/package.json`)
    : findPackagedFeed();
}

export async function findDownloadPage(): Promise<string | null> {
  const named = webAddress(process.env.ORVANE_UPDATE_DOWNLOAD_URL);
  if (named) return named.href;
  const repository = await readRepository();
  return repository ? `https://github.com/${repository}/releases/latest` : null;
}

/** The feed that was written into the package. */
export async function findPackagedFeed(): Promise<URL | undefined> {
  const path = join(APP_FOLDER, 'resources/app-update.yml');
  const base = yamlValue(await readFile(path, 'utf8').catch(() => ''), 'url');
  if (base === undefined) return undefined;
  return webAddress(`${base.replace(/\/?$/, '/')}${updateChannelFile(process.platform)}`);
}

async function readRepository(): Promise<string | undefined> {
  try {
    const manifest = JSON.parse(await readFile(join(APP_FOLDER, 'package.json'), 'utf8'));
    return gitHubRepository(recordOf(manifest).repository);
  } catch {
    return undefined;
  }
}
