// Reads the article behind a link, ready to be made into notes.

import { handleTrusted } from '#base/main/ipc/guard.ts';
import type { FetchLinkResult } from '#contract/channels/web.ts';
import { inPageThread, READABLE_PAGE } from './page-thread.ts';
import { fetchPublic, isSuccess } from './public-web.ts';
import { REACH_MAIN_LIMITS as LIMITS } from './reach-limits.ts';
import { registerReachHandlers } from './web-channels.ts';

/** What they show has no text to read. */
const MEDIA_HOSTS = {
  video: ['youtube.com', 'youtu.be', 'vimeo.com', 'dailymotion.com', 'ted.com'],
  podcast: [
    ...['spotify.com', 'podcasts.apple.com', 'apple.co', 'pca.st', 'overcast.fm'],
    ...['soundcloud.com', 'anchor.fm', 'podbean.com', 'castbox.fm', 'deezer.com'],
  ],
} as const;

export function registerIngestHandlers(): void {
  registerReachHandlers();
  handleTrusted('ingest:fetchLink', (_event, url) => fetchLink(url));
}

export async function fetchLink(link: unknown, fetch = fetchPublic): Promise<FetchLinkResult> {
  const url = typeof link === 'string' ? URL.parse(link.trim()) : null;
  if (!url || !/^https?:$/.test(url.protocol)) {
    return { ok: false, kind: 'unknown', reason: 'invalid-url' };
  }
  const kind = hostKind(url);
  if (kind !== 'article') return { ok: false, kind, reason: 'transcript-unavailable' };
  try {
    return await fetchArticle(url.href, fetch);
  } catch (error) {
    const message = error instanceof Error ? error.message.slice(0, 200) : '';
    return { ok: false, kind, reason: message || 'fetch-failed' };
  }
}

function hostKind({ hostname }: URL): 'video' | 'podcast' | 'article' {
  const isOf = (service: string) => hostname === service || hostname.endsWith(`.${service}`);
  if (MEDIA_HOSTS.video.some(isOf)) return 'video';
  return MEDIA_HOSTS.podcast.some(isOf) ? 'podcast' : 'article';
}

async function fetchArticle(link: string, fetch: typeof fetchPublic): Promise<FetchLinkResult> {
  const fail = (reason: string) => ({ ok: false, kind: 'article', reason }) as const;
  const response = await fetch(link, {
    timeoutMs: LIMITS.timeoutMs,
    maxBytes: LIMITS.maxPageBytes,
    accept: 'text/html,application/xhtml+xml',
  });
  if (!isSuccess(response.status)) return fail(`http-${response.status}`);
  if (!/html|xml|text/i.test(response.contentType)) return fail('unsupported-content-type');
  const { title, author, text } = await inPageThread(READABLE_PAGE, 'extractReadable', [
    response.text,
  ]);
  if (text.trim().length < LIMITS.minReadableChars) return fail('no-readable-text');
  return {
    ok: true,
    kind: 'article',
    title,
    ...(author && { author }),
    text: text.slice(0, LIMITS.maxPageTextChars),
  };
}
