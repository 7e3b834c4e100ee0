// Publishing as the window offers it: one click, one question of the system, and a word on how it went.

import type { Toast } from '#base/page/bus-topics.ts';
import { eventBus } from '#base/page/event-bus.ts';
import { currentLanguage, translate } from '#base/page/i18n.ts';
import { getOrvane } from '#base/page/orvane-bridge.ts';
import { tellPage } from '#base/page/page-events.ts';
import type { AskText } from '#base/ui/inline-prompt.ts';
import type {
  HostedPublishResult,
  HostedUnpublishResult,
} from '#contract/channels/hosted-sites.ts';
import type { PublishStatus, PublishTarget } from '#contract/channels/publish.ts';
import { flushAllNoteSurfaces } from '#vault/page/open-notes/open-notes.ts';
import type { HostedPublishErrorCode } from '../common/hosted-contract.ts';
import {
  buildPublishConfirmLabels,
  buildUnpublishLabels,
  LONG_TOAST_MS,
  mapPublishError,
  unsureUpdate,
} from './labels.ts';
import { offerLocalSite } from './local-site.ts';

const STATUS_PATIENCE_MS = 150;
const MOST_ATTEMPTS = 8;
const ADDRESS_ERRORS: readonly HostedPublishErrorCode[] = [
  'slug-taken',
  'slug-reserved',
  'invalid-slug',
];
/** The notes themselves are why there is no new version: their author may want the old one gone, too. */
const WITHHELD: readonly HostedPublishErrorCode[] = [
  'nothing-to-publish',
  'empty-folder',
  'blocked',
];
const ACTIONS = ['publish', 'publishUpdate', 'publishCopyLink', 'publishUnpublish'];

export function isPublishAction(action: string): boolean {
  return ACTIONS.includes(action);
}

/** A state that does not come in time holds up no menu. */
export async function publishStatusOf(target: PublishTarget): Promise<PublishStatus> {
  const paths = 'paths' in target ? target.paths : [target.path];
  const known = await Promise.race([
    Promise.resolve(getOrvane()?.publish?.hostedStatus?.(paths)).catch(() => undefined),
    new Promise<undefined>((resolve) => setTimeout(resolve, STATUS_PATIENCE_MS)),
  ]);
  const sites = paths.map((path) => known?.[path]);
  const [site] = sites;
  const isCovered =
    !('paths' in target) ||
    (site?.kind === 'selection' && sites.every((other) => other?.slug === site.slug));
  return site && isCovered
    ? { kind: 'published', slug: site.slug, url: site.url }
    : { kind: 'unpublished' };
}

export async function runPublishAction(
  action: string,
  target: PublishTarget,
  status: PublishStatus,
  askText: AskText,
): Promise<void> {
  if (action === 'publish') await runOneClickPublish(target, askText);
  if (status.kind !== 'published') return;
  const { slug, url } = status;
  if (action === 'publishUpdate') await updateHostedSite(slug, target, askText);
  if (action === 'publishCopyLink') await copyPublishedLink(slug, url);
  if (action === 'publishUnpublish') await unpublishHostedSite(slug);
}

/** Publishes, or brings the site of these notes up to date. Asks for another address when one is needed. */
export async function runOneClickPublish(
  target: PublishTarget,
  askText: AskText,
): Promise<HostedPublishResult | undefined> {
  let slug: string | undefined;
  for (let attempt = 0; attempt < MOST_ATTEMPTS; attempt++) {
    const result = await publishOnce(target, slug);
    if (result.status === 'published') tellPublished(result);
    if (result.status === 'published' || result.status === 'cancelled') return result;
    const error = result.status === 'error' ? result.error : undefined;
    if (error && !ADDRESS_ERRORS.includes(error)) {
      const { detail, excluded } = result as Extract<HostedPublishResult, { status: 'error' }>;
      // A machine that is online cannot mend it: then it is the service that is not there.
      const cause = error === 'offline' && navigator.onLine ? 'service-unavailable' : error;
      const toast = mapPublishError(cause, detail, excluded);
      const site = await publishStatusOf(target);
      const isUpdate = site.kind === 'published';
      if (isAway(error)) tellAway(isUpdate ? unsureUpdate() : toast, target);
      else if (isUpdate && WITHHELD.includes(error)) tellStillOnline(toast, site.slug);
      else eventBus.emit('toast:error', toast);
      return result;
    }
    const proposed = result.status === 'edit-slug' ? result.proposedSlug : '';
    const typed = await askText({
      title: error ? mapPublishError(error).message : translate('publishHosted.address.title'),
      value: slug ?? proposed,
      placeholder: translate('publishHosted.address.placeholder'),
      okLabel: translate('publishHosted.address.ok'),
    });
    if (!typed) return result;
    slug = typed.trim().toLowerCase();
  }
  return undefined;
}

async function publishOnce(
  target: PublishTarget,
  slug: string | undefined,
): Promise<HostedPublishResult> {
  const key = 'publishing';
  eventBus.emit('toast:info', { message: translate('publish.working'), key, duration: 0 });
  try {
    await flushAllNoteSurfaces(); // a site is made of what the disk holds
    const request = { target, lang: currentLanguage(), labels: buildPublishConfirmLabels() };
    const result = await getOrvane()?.publish?.oneClick?.({ ...request, ...(slug && { slug }) });
    return result ?? { status: 'error', error: 'service-unavailable' };
  } catch (error) {
    console.warn('[hosted-publish] oneClick failed', error);
    return { status: 'error', error: 'unknown' };
  } finally {
    eventBus.emit('toast:close', { key });
  }
}

/** Without the service a site can still be made on this computer. */
function tellAway(toast: Toast, target: PublishTarget): void {
  eventBus.emit('toast:error', {
    ...toast,
    duration: LONG_TOAST_MS,
    action: {
      label: translate('publishHosted.error.makeHere'),
      onClick: () => offerLocalSite(target),
    },
  });
}

function openPublishSettings(): void {
  tellPage('orvane:settings-open', { anchor: 'publish' });
}

function tellStillOnline(toast: Toast, slug: string): void {
  const kept = translate('publishHosted.error.stillOnline');
  eventBus.emit('toast:error', {
    ...toast,
    sub: toast.sub ? `${toast.sub} · ${kept}` : kept,
    duration: LONG_TOAST_MS,
    action: {
      label: translate('publishHosted.menu.unpublish'),
      onClick: () => void unpublishHostedSite(slug),
    },
  });
}

function tellPublished({
  url,
  updated,
  excluded,
}: Extract<HostedPublishResult, { status: 'published' }>): void {
  const n = excluded.length;
  // In notes that are private by themselves no pattern was found.
  const place = excluded.every(({ motive }) => motive) ? 'toast' : 'settings';
  const left = `publishHosted.${place}.${n === 1 ? 'excludedOne' : 'excludedMany'}`;
  eventBus.emit('toast:success', {
    message: translate(`publishHosted.toast.${updated ? 'updated' : 'published'}`),
    sub: n === 0 ? url : `${url} · ${translate(left, { n })}`,
    duration: LONG_TOAST_MS,
    action: {
      label: translate('publishHosted.toast.report'),
      onClick: openPublishSettings,
    },
  });
}

/** With all that the site covers: a note in a folder that is online brings the whole folder up to date. */
async function updateHostedSite(
  slug: string,
  target: PublishTarget,
  askText: AskText,
): Promise<void> {
  const list = await getOrvane()
    ?.publish?.hostedList?.()
    .catch(() => undefined);
  const site = list?.sites.find((site) => site.slug === slug);
  await runOneClickPublish(site?.target ?? target, askText);
}

export async function unpublishHostedSite(slug: string): Promise<HostedUnpublishResult> {
  const result = await takeDown(slug);
  if (result.status === 'unpublished') tell('success', 'toast.unpublished');
  if (result.status === 'error') {
    tell('error', `unpublishError.${isAway(result.error) ? 'unavailable' : 'failed'}`);
  }
  return result;
}

function isAway(error: HostedPublishErrorCode): boolean {
  return error === 'offline' || error === 'service-unavailable';
}

async function takeDown(slug: string): Promise<HostedUnpublishResult> {
  try {
    const result = await getOrvane()?.publish?.unpublish?.(slug, buildUnpublishLabels());
    return result ?? { status: 'error', error: 'service-unavailable' };
  } catch (error) {
    console.warn('[hosted-publish] unpublish failed', error);
    return { status: 'error', error: 'unknown' };
  }
}

export async function copyPublishedLink(slug: string, url: string): Promise<void> {
  const isCopied = await getOrvane()
    ?.publish?.copyLink?.(slug)
    .catch(() => false);
  if (isCopied) tell('success', 'toast.copied', { sub: url });
  else tell('error', 'toast.copyFailed');
}

export async function openPublishedSite(slug: string): Promise<void> {
  const isOpen = await getOrvane()
    ?.publish?.openSite?.(slug)
    .catch(() => false);
  if (!isOpen) tell('error', 'toast.openFailed');
}

function tell(kind: 'success' | 'error', key: string, more: Partial<Toast> = {}): void {
  eventBus.emit(`toast:${kind}`, { message: translate(`publishHosted.${key}`), ...more });
}
