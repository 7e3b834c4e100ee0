// The words of publishing: what the system's question says, what the menus offer, how it went.

import type { Toast } from '#base/page/bus-topics.ts';
import { translate } from '#base/page/i18n.ts';
import type { PublishStatus } from '#contract/channels/publish.ts';
import { type EntryKind, noteBaseName } from '#vault/common/paths/entries.ts';
import type {
  HostedExclusion,
  HostedPublishErrorCode,
  PublishConfirmLabels,
  UnpublishConfirmLabels,
} from '../common/hosted-contract.ts';

/** Left for the main process to fill, which alone knows what becomes public. */
const PLACES = {
  count: '{count}',
  address: '{address}',
  excluded: '{excluded}',
  list: '{list}',
  links: '{links}',
  domain: '{domain}',
};

export const LONG_TOAST_MS = 12_000;
const MOST_NAMED = 3;

type ErrorText = readonly [message: string, below?: string];

const ERRORS: Readonly<Record<HostedPublishErrorCode, ErrorText>> = {
  offline: ['unavailable', 'offlineSub'],
  'service-unavailable': ['unavailable', 'serviceSub'],
  unauthenticated: ['unauthenticated'],
  'invalid-slug': ['invalidSlug'],
  'slug-reserved': ['slugReserved'],
  'slug-taken': ['slugTaken'],
  'site-disabled': ['siteDisabled'],
  'too-large': ['tooLarge'],
  'unsupported-type': ['unsupportedTypeBare'],
  'quota-sites': ['quotaSites'],
  'quota-deploys': ['quotaDeploys'],
  'rate-limited': ['rateLimited'],
  'nothing-to-publish': ['nothing'],
  'empty-folder': ['emptyFolder'],
  blocked: ['blocked'],
  'invalid-response': ['invalidResponse'],
  unknown: ['unknown'],
};

export function buildPublishConfirmLabels(): PublishConfirmLabels {
  const label = (key: string) => translate(`publishHosted.confirm.${key}`, PLACES);
  return {
    title: label('title'),
    message: label('message'),
    messageUpdate: label('messageUpdate'),
    detailPublic: label('detailPublic'),
    detailExcluded: label('detailExcluded'),
    detailLinks: label('detailLinks'),
    cancel: translate('common.cancel'),
    editAddress: label('editAddress'),
    publish: label('publish'),
    update: label('update'),
  };
}

export function buildUnpublishLabels(): UnpublishConfirmLabels {
  const label = (key: string) => translate(`publishHosted.unpublish.${key}`, PLACES);
  return {
    title: label('title'),
    message: label('message'),
    detail: label('detail'),
    cancel: translate('common.cancel'),
    confirm: label('confirm'),
  };
}

/** What the tree's menu says of publishing. */
export function buildTreePublishLabels(status: PublishStatus, kind: EntryKind | 'multi') {
  const label = (key: string) => translate(`publishHosted.tree.${key}`);
  const publish = { note: 'publishNote', folder: 'publishFolder', multi: 'publishSelection' }[kind];
  return {
    publish: status.kind,
    publishLabels: {
      publish: label(publish),
      publishUpdate: label('update'),
      publishCopyLink: label('copyLink'),
      publishUnpublish: label('unpublish'),
    },
    ...(status.kind === 'published' && {
      publishInfo: translate('publishHosted.tree.live', { address: siteAddress(status.url) }),
    }),
  };
}

/** As people write it. */
export function siteAddress(url: string): string {
  return url.replace(/^https?:\/\//, '').replace(/\/+$/, '');
}

export function mapPublishError(
  error: HostedPublishErrorCode,
  detail = '',
  excluded: readonly HostedExclusion[] = [],
): Toast {
  const [key, below] = ERRORS[error] ?? ERRORS.unknown;
  const text = (key: string) => translate(`publishHosted.error.${key}`, { path: detail });
  if (error === 'too-large' && detail === 'bytes') return { message: text('tooLargeBytes') };
  if (error === 'too-large' && detail === 'files') return { message: text('tooLargeFiles') };
  if (error === 'unsupported-type' && detail !== '') return { message: text('unsupportedType') };
  const message = text(key);
  if (below) return { message, sub: text(below) };
  if (error === 'nothing-to-publish' && excluded.length > 0) {
    return { message, sub: describeExcludedNotes(excluded), duration: LONG_TOAST_MS };
  }
  const isTold = (error === 'blocked' || key === 'unknown') && detail !== '';
  return isTold ? { message, sub: detail } : { message };
}

/** The line was cut while a site was brought up to date: it is online in one version or the other. */
export function unsureUpdate(): Toast {
  return {
    message: translate('publishHosted.error.updateUnsure'),
    sub: translate('publishHosted.error.updateUnsureSub'),
    duration: LONG_TOAST_MS,
  };
}

export function describeExcludedNotes(excluded: readonly HostedExclusion[]): string {
  const named = excluded.slice(0, MOST_NAMED).map(({ path, reason, motive }) => {
    const note = noteBaseName(path);
    if (!motive) return translate('publishHosted.excluded.reason', { note, reason });
    const tier = motive.tier === 'unpublished' ? 'unpublished.' : '';
    return translate(`publishHosted.excluded.${tier}${motive.rule}`, { note, term: motive.term });
  });
  const n = excluded.length - named.length;
  return [...named, ...(n > 0 ? [translate('publishHosted.excluded.more', { n })] : [])].join(
    ' · ',
  );
}
