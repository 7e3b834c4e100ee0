// Pages that were read but say nothing: walls, errors and remains.

import { RESEARCH_LIMITS } from './limits.ts';

const BOTWALL_MARKERS = [
  ...['just a moment', 'checking your browser', 'please wait while we verify'],
  ...['unusual activity', 'captcha', 'verify you are human', 'verify you are not a robot'],
  ...['please complete the security check', 'access denied', 'enable javascript and cookies'],
  ...['browser check', 'ddos protection', 'attention required', 'vérifiez que vous êtes humain'],
  'vérification de votre navigateur',
];
/** Stands below such a wall; "array identifier" does not. */
const RAY_ID = /\bray id\b/;
const ERROR_PAGE_MARKERS = [
  ...['404 not found', 'page not found', '403 forbidden', '500 internal server error'],
  ...['502 bad gateway', '503 service unavailable', "this page isn't available"],
  ...['the page you requested', "sorry, we couldn't find", 'page introuvable'],
  ...['cette page n’existe pas', "cette page n'existe pas"],
];
const COOKIE_MARKERS = [
  ...['we use cookies', 'cookie policy', 'accept cookies', 'cookie consent'],
  ...['please enable javascript', 'nous utilisons des cookies', 'accepter les cookies'],
  'gestion des cookies',
];
/** Where a page says what it is. */
const HEAD_CHARS = 1500;
/** Longer pages only speak of errors, or of cookies. */
const ERROR_PAGE_CHARS = 3000;
const COOKIE_WALL_CHARS = 1200;

export type JunkReason = 'junk_botwall' | 'junk_error' | 'junk_cookie' | 'junk_short';

export function junkPageReason({
  title,
  text,
}: {
  title: string;
  text: string;
}): JunkReason | null {
  const head = `${title}\n${text.slice(0, HEAD_CHARS)}`.toLowerCase();
  const { length } = text.trim();
  const holds = (markers: readonly string[]) => markers.some((marker) => head.includes(marker));
  if (holds(BOTWALL_MARKERS) || RAY_ID.test(head)) return 'junk_botwall';
  if (length < ERROR_PAGE_CHARS && holds(ERROR_PAGE_MARKERS)) return 'junk_error';
  if (length < COOKIE_WALL_CHARS && holds(COOKIE_MARKERS)) return 'junk_cookie';
  return length < RESEARCH_LIMITS.minPageChars ? 'junk_short' : null;
}
