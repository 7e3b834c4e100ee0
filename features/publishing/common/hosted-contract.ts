// What the page and the main process say to each other when notes go online with one click: the codes of
// what can go wrong, and requests, which count for nothing until they have been checked.

import { isRecord } from '#base/common/records.ts';
import type { PublishTarget } from '#contract/channels/publish.ts';
import { isLanguage, type Language } from '#contract/texts/languages.ts';
import { isMd } from '#vault/common/paths/entries.ts';
import type { LeakRule, PrivacyTier } from './leaks.ts';

export const HOSTED_PUBLISH_ERROR_CODES = [
  'unauthenticated',
  'invalid-slug',
  'slug-reserved',
  'slug-taken',
  'site-disabled',
  'too-large',
  'unsupported-type',
  'quota-sites',
  'quota-deploys',
  'rate-limited',
  'nothing-to-publish',
  'empty-folder',
  'blocked',
  'offline',
  'service-unavailable',
  'invalid-response',
  'unknown',
] as const;

export type HostedPublishErrorCode = (typeof HOSTED_PUBLISH_ERROR_CODES)[number];

/** Notes of one selection, and paths of one question about their state. */
export const MAX_SELECTION = 5000;
export const MAX_REL_PATH = 1024;
const MAX_LABEL = 2000;

/** The page's words for the question that the system asks before anything is sent. */
export const PUBLISH_LABEL_KEYS = [
  'title',
  'message',
  'messageUpdate',
  'detailPublic',
  'detailExcluded',
  'detailLinks',
  'cancel',
  'editAddress',
  'publish',
  'update',
] as const;

export const UNPUBLISH_LABEL_KEYS = ['title', 'message', 'detail', 'cancel', 'confirm'] as const;

export type PublishConfirmLabels = Record<(typeof PUBLISH_LABEL_KEYS)[number], string>;
export type UnpublishConfirmLabels = Record<(typeof UNPUBLISH_LABEL_KEYS)[number], string>;

export interface HostedPublishRequest {
  target: PublishTarget;
  labels: PublishConfirmLabels;
  lang: Language;
  /** The address that the user chose, as typed. */
  slug?: string;
}

/** A note that was left out of a site, and why. */
export interface HostedExclusion {
  path: string;
  reason: string;
  /** The first of its reasons. */
  motive?: { rule: LeakRule; term: string; tier: PrivacyTier };
}

/** Null for whatever is no request. */
export function parsePublishRequest(value: unknown): HostedPublishRequest | null {
  if (!isRecord(value)) return null;
  const { lang = 'fr', slug } = value;
  const target = parseTarget(value.target);
  const labels = parseLabels(value.labels, PUBLISH_LABEL_KEYS);
  if (!target || !labels || !isLanguage(lang)) return null;
  if (slug === undefined) return { target, labels, lang };
  return typeof slug === 'string' ? { target, labels, lang, slug } : null;
}

export function parseUnpublishLabels(value: unknown): UnpublishConfirmLabels | null {
  return parseLabels(value, UNPUBLISH_LABEL_KEYS);
}

export function parseTarget(value: unknown): PublishTarget | null {
  if (!isRecord(value)) return null;
  if (value.kind === 'selection') {
    const paths = parseSelection(value.paths);
    return paths && { kind: 'selection', paths };
  }
  const path = cleanRelPath(value.path);
  if (path === null) return null;
  if (value.kind === 'folder') return { kind: 'folder', path };
  return value.kind === 'note' && isMd(path) ? { kind: 'note', path } : null;
}

/** A path inside the vault in the form used here; null for one that is none or leads out of it. */
export function cleanRelPath(value: unknown): string | null {
  if (typeof value !== 'string' || value.length > MAX_REL_PATH || value.includes('\0')) return null;
  if (/^(?:[\\/]|[a-z]:)/i.test(value)) return null;
  const path = value.normalize('NFC').replaceAll('\\', '/').replace(/\/+$/, '');
  return path.split('/').some((segment) => ['', '.', '..'].includes(segment)) ? null : path;
}

function parseSelection(value: unknown): string[] | null {
  if (!Array.isArray(value) || value.length === 0 || value.length > MAX_SELECTION) return null;
  const paths = new Map<string, string>();
  for (const entry of value) {
    const path = cleanRelPath(entry);
    if (path === null || !isMd(path)) return null;
    if (!paths.has(path.toLowerCase())) paths.set(path.toLowerCase(), path);
  }
  return [...paths.values()];
}

function parseLabels<Key extends string>(
  value: unknown,
  keys: readonly Key[],
): Record<Key, string> | null {
  if (!isRecord(value)) return null;
  const isLabel = (label: unknown) =>
    typeof label === 'string' && label.trim() !== '' && label.length <= MAX_LABEL;
  if (!keys.every((key) => isLabel(value[key]))) return null;
  return Object.fromEntries(keys.map((key) => [key, value[key]])) as Record<Key, string>;
}
