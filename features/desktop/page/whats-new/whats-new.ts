// Tells once what a new version brought, over the hub, and again whenever somebody asks.

import { getOrvane } from '#base/page/orvane-bridge.ts';
import { readStoredString, writeStoredString } from '#base/page/storage/index.ts';
import { pageIsFree } from '#base/ui/overlays.ts';
import { createChangelogBadge } from './badge.ts';
import { createChangelogPopup } from './popup.ts';
import { latestChangelogEntry, nextUnreadChangelogEntry } from './release-notes.ts';

const SETTLE_MS = 900;

/** Answers what shows the latest news. */
export function installWhatsNew(): { show(): void } {
  const popup = createChangelogPopup({ onAcknowledge: () => badge.markRead() });
  const showLatest = () => {
    const latest = latestChangelogEntry();
    if (latest) popup.open([latest]);
  };
  const badge = createChangelogBadge({ onOpen: showLatest });

  async function tellOfUpdate(): Promise<void> {
    const version = (await getOrvane()?.app?.info?.())?.version;
    if (!version) return;
    const unread = nextUnreadChangelogEntry(readStoredString('LAST_SEEN_APP_VERSION'));
    writeStoredString('LAST_SEEN_APP_VERSION', version);
    if (!unread) return;
    badge.markUnread(unread.version);
    await pageIsFree();
    if (badge.isUnread()) popup.open([unread]); // else the user has read it meanwhile
  }

  if (readStoredString('ONBOARDING_COMPLETED') === '1') {
    onceHubShows(() => setTimeout(() => void tellOfUpdate().catch(() => {}), SETTLE_MS));
  }
  return {
    show(): void {
      badge.markRead();
      showLatest();
    },
  };
}

function onceHubShows(run: () => void): void {
  const isShown = () => document.body.classList.contains('tx-view-hub');
  if (isShown()) {
    run();
    return;
  }
  const observer = new MutationObserver(() => {
    if (!isShown()) return;
    observer.disconnect();
    run();
  });
  observer.observe(document.body, { attributeFilter: ['class'] });
}
