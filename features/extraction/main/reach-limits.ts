// How much of the public web one request may bring, and where one may send anything.

export const REACH_MAIN_LIMITS = {
  /** Redirects included. */
  timeoutMs: 15_000,
  maxPageBytes: 3_000_000,
  /** Of answers that are no pages. */
  maxDataBytes: 2_000_000,
  maxPageTextChars: 200_000,
  /** With less, the paragraphs of a page are not what it says. */
  minReadableChars: 200,
  maxPostBodyBytes: 4096,
  maxUrlChars: 2048,
} as const;

/** It answers with the captions of a video, without an account. */
const REACH_POST_ALLOWLIST = [{ host: 'www.youtube.com', path: '/youtubei/v1/player' }];

export function isPostAllowed({ hostname, pathname }: URL): boolean {
  return REACH_POST_ALLOWLIST.some(({ host, path }) => hostname === host && pathname === path);
}
