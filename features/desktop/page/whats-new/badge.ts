// Reminds of news that nobody has read yet, over every restart.

import { iconHtml } from '#base/common/icons.ts';
import { translate } from '#base/page/i18n.ts';
import { registerRelocalizer } from '#base/page/relocalize.ts';
import { readStoredString, removeStoredKey, writeStoredString } from '#base/page/storage/index.ts';
import { createElement } from '#base/ui/markup.ts';

/**
 * The stored version is the only state: the badge shows when there is one, and refresh derives
 * everything from it. That is what carries the reminder over a restart.
 */
export function createChangelogBadge({ onOpen }: { onOpen(): void }) {
  const dom = createElement<HTMLButtonElement>(
    `<button type="button" class="btn-ghost cp-badge">${iconHtml('news')}<span></span></button>`,
  );
  // When the bar is not in the page the badge is placed nowhere, but the returned functions still
  // keep the stored version.
  document.querySelector('.tx-chrome > .bar-hub')?.before(dom);
  const unreadVersion = () => readStoredString('CHANGELOG_UNREAD_VERSION');

  function refresh(): void {
    const version = unreadVersion();
    dom.hidden = !version;
    // A hidden badge keeps its old texts; they are written anew before it shows again.
    if (!version) return;
    dom.lastElementChild!.textContent = translate('changelog.badge.label');
    dom.ariaLabel = translate('changelog.badge.aria', { version });
    dom.title = translate('changelog.badge.tip', { version });
  }

  function markRead(): void {
    removeStoredKey('CHANGELOG_UNREAD_VERSION');
    refresh();
  }

  dom.addEventListener('click', () => {
    // Comes first, so that isUnread is already false when onOpen runs.
    markRead();
    onOpen();
  });
  // Label and tooltips are set from code, so a change of language has to run refresh again.
  registerRelocalizer(refresh);
  refresh();
  return {
    markUnread(version: string): void {
      writeStoredString('CHANGELOG_UNREAD_VERSION', version);
      refresh();
    },
    markRead,
    isUnread: () => Boolean(unreadVersion()),
  };
}
