// Fetches a new version on Linux and unpacks it beside the one that runs.

import { spawn } from 'node:child_process';
import { once } from 'node:events';
import { createWriteStream } from 'node:fs';
import { rename, rm, stat, statfs } from 'node:fs/promises';
import { basename, join } from 'node:path';
import { Readable } from 'node:stream';
import { pipeline } from 'node:stream/promises';
import { readBody } from '#base/main/read-body.ts';
import { askFeed } from './ask-feed.ts';
import type { DownloadedUpdate, UpdateClient, UpdateEvents } from './client.ts';
import { type FaultCode, UpdateFault } from './fault.ts';
import { publishedVersion } from './feed-text.ts';
import { checkDownload, readRelease } from './genuine.ts';
import { isNewerVersion } from './versions.ts';
import type { VersionsFolder } from './versions-folder.ts';

const PATIENCE_MS = 10_000;
const SILENCE_MS = 60_000;
const LONGEST_ANNOUNCEMENT = 1024 * 1024;
/** Times the archive: what it takes up unpacked. */
const UNPACKED = 3;

export interface LinuxClientOptions {
  versions: VersionsFolder;
  /** The version that runs. */
  own: string;
  /** The channel file. Its signature and the archives lie beside it. */
  feed: URL;
  releaseKey: string;
  /** Ends this run and begins another; resolves when a window refused to close. */
  restart(): Promise<void>;
  /** Defaults to requests as the system wants them. */
  ask?: typeof askFeed;
}

interface Announcement extends Omit<DownloadedUpdate, 'path'> {
  /** Of the archive, beside the feed. */
  name: string;
  size: number;
}

export function createLinuxClient(options: LinuxClientOptions): UpdateClient & {
  /** Installs what is ready and wanted. The last thing that a run does. */
  end(): void;
} {
  const { versions, own, feed, releaseKey, restart, ask = askFeed } = options;
  const listeners = new Map<keyof UpdateEvents, (payload: never) => unknown>();
  let isPrepared = false;

  return {
    installOnQuit: false,
    autoDownload: true,
    logger: console,
    on: (event, listener) => void listeners.set(event, listener),

    async checkForUpdates() {
      emit('checking', undefined);
      await explain(this, async () => {
        const update = await findUpdate();
        if (update && this.autoDownload) await emit('downloaded', await download(update));
      });
    },

    async prepare({ version, path }) {
      await explain(this, () =>
        versions.prepare(version, (into) => unpackVersion(path, version, into)),
      );
      isPrepared = true;
    },

    quitAndInstall: restart,

    end() {
      if (isPrepared && this.installOnQuit) versions.install();
    },
  };

  function emit<Event extends keyof UpdateEvents>(event: Event, payload: UpdateEvents[Event]) {
    return listeners.get(event)?.(payload as never);
  }

  async function findUpdate(): Promise<Announcement | undefined> {
    const { release, ...announcement } = await readAnnouncement();
    const version = publishedVersion(feed, announcement.channelText);
    if (version === undefined || version !== release.version) throw new UpdateFault('notAnnounced');
    if (!isNewerVersion(own, version)) {
      emit('not-available', { version });
      await versions.clearWork();
      return undefined;
    }
    if ((await versions.failed()).includes(version)) {
      await versions.clearWork();
      throw new UpdateFault('neverStarted');
    }
    const name = `orvane-${version}-linux-${process.arch}.tar.gz`; // never a name from outside
    const size = release.files.find(({ url }) => url === name)?.size;
    if (!Number.isSafeInteger(size)) throw new UpdateFault('notAnnounced');
    emit('available', { version });
    return { ...announcement, version, name, size: size as number };
  }

  async function readAnnouncement() {
    try {
      return await readOnce();
    } catch (error) {
      if (!(error instanceof UpdateFault)) throw error;
      return readOnce(); // a release was just going up: one file was new, the other was not
    }
  }

  async function readOnce() {
    const signal = AbortSignal.timeout(PATIENCE_MS);
    const read = async (url: URL) => {
      const response = handedOut(await ask(url, { signal, fresh: true }));
      return (await readBody(response, LONGEST_ANNOUNCEMENT)).toString();
    };
    const [channelText, signature] = await Promise.all([
      read(feed),
      read(beside(`${basename(feed.pathname)}.sig`)),
    ]);
    return { channelText, signature, release: readRelease(channelText, signature, releaseKey) };
  }

  /** Goes on where an earlier run was cut off, unless what it left turns out to be wrong. */
  async function download(announcement: Announcement): Promise<DownloadedUpdate> {
    const { name, size, ...update } = announcement;
    const path = join(versions.work, name);
    const part = `${path}.part`;
    await versions.clearWork([name, basename(part)]);
    const hadSome = (await sizeOf(path)) + (await sizeOf(part)) > 0;
    if ((await sizeOf(path)) !== size) {
      const had = await sizeOf(part);
      const { bavail, bsize } = await statfs(versions.work);
      const needed = size - had + (versions.holds(update.version) ? 0 : UNPACKED * size);
      if (bavail * bsize < needed) throw new UpdateFault('noRoom');
      if (had !== size) await fetchInto(part, beside(name), had < size ? had : 0, size);
      await rename(part, path);
    }
    const downloaded = { ...update, path };
    if (!hadSome || (await isGenuine(downloaded))) return downloaded;
    await rm(path);
    return download(announcement);
  }

  function isGenuine(update: DownloadedUpdate): Promise<boolean> {
    return checkDownload(update, releaseKey).then(
      () => true,
      () => false,
    );
  }

  async function fetchInto(part: string, url: URL, had: number, size: number): Promise<void> {
    const silence = new AbortController(); // a slow line may take hours, one that is gone says nothing
    const timer = setTimeout(() => silence.abort(), SILENCE_MS).unref();
    const headers = { 'accept-encoding': 'identity', ...(had > 0 && { range: `bytes=${had}-` }) };
    const response = handedOut(await ask(url, { signal: silence.signal, headers }));
    const goesOn = response.headers.get('content-range')?.startsWith(`bytes ${had}-`) ?? false;
    let transferred = goesOn ? had : 0;
    const counted = async function* (pieces: AsyncIterable<Uint8Array>) {
      for await (const piece of pieces) {
        timer.refresh();
        transferred += piece.length;
        if (transferred > size) throw new UpdateFault('damaged');
        yield piece;
        emit('progress', { percent: (100 * transferred) / size, transferred, total: size });
      }
    };
    const file = createWriteStream(part, { flags: goesOn ? 'a' : 'w' });
    const body = response.body as Parameters<typeof Readable.fromWeb>[0];
    try {
      await pipeline(Readable.fromWeb(body), counted, file);
    } catch (error) {
      if (error instanceof UpdateFault) await rm(part, { force: true }); // nothing to go on from
      throw error;
    }
    clearTimeout(timer);
    if (transferred < size) throw new UpdateFault('incomplete');
  }

  function beside(name: string): URL {
    const url = new URL(feed);
    url.pathname = url.pathname.replace(/[^/]*$/, encodeURIComponent(name));
    return url;
  }

  /** The log gets the error, the page a reason that people understand. */
  async function explain(client: UpdateClient, work: () => Promise<void>): Promise<void> {
    try {
      await work();
    } catch (error) {
      const code = codeFor(String(error));
      if (!code) throw error;
      client.logger.warn((error as Error).cause ?? error);
      if (code === 'noRoom') await versions.clearWork(); // people need the little that is left
      throw new UpdateFault(code);
    }
  }
}

const CODES: [RegExp, FaultCode][] = [
  [/ENOSPC|EDQUOT|No space left|quota exceeded|noRoom/, 'noRoom'],
  [/EROFS|EACCES|EPERM|Permission denied/, 'readOnly'],
  [/TypeError: terminated|AbortError/, 'incomplete'],
  [/TypeError: fetch failed|TimeoutError/, 'unreachable'],
];

function codeFor(error: string): FaultCode | undefined {
  return CODES.find(([words]) => words.test(error))?.[1];
}

function handedOut(response: Response): Response {
  if (response.ok) return response;
  void response.body?.cancel();
  throw new Error(`HTTP ${response.status}`);
}

async function sizeOf(path: string): Promise<number> {
  return (await stat(path).catch(() => undefined))?.size ?? 0;
}

/** The archive holds a whole installation, of which only the version itself is needed. */
async function unpackVersion(archive: string, version: string, into: string): Promise<void> {
  const inside = `Orvane/versions/${version}`;
  await run('tar', ['-xzf', archive, '-C', into, '--strip-components=3', inside]);
  await run('sync', ['-f', into]); // the link to it must never reach the disk before it
}

async function run(program: string, parameters: string[]): Promise<void> {
  const child = spawn(program, parameters, {
    env: { ...process.env, LC_ALL: 'C' },
    stdio: ['ignore', 'ignore', 'pipe'],
  });
  const end = () => child.kill();
  process.once('exit', end);
  try {
    let said = '';
    child.stderr.on('data', (text) => (said = `${said}${text}`.slice(0, 500)));
    const [code] = await once(child, 'close');
    if (code !== 0) throw new Error(`${program}: ${said.trim()}`);
  } finally {
    process.off('exit', end);
  }
}
