// What the menu of a shown note offers to publish it.

import type { UiIcon } from '#base/common/icons.ts';
import { translate } from '#base/page/i18n.ts';
import type { AskText } from '#base/ui/inline-prompt.ts';
import type { PublishStatus, PublishTarget } from '#contract/channels/publish.ts';
import { createMenuItem } from '#features/notes/page/reader/more-menu.ts';
import { runPublishAction } from './actions.ts';
import { siteAddress } from './labels.ts';

export function buildPublishMenuItems(
  status: PublishStatus,
  target: PublishTarget,
  askText: AskText,
): HTMLElement[] {
  const item = (key: string, icon: UiIcon, text: string, action: string, sub?: string) => {
    const title = translate(`publishHosted.menu.${text}`);
    const below = sub ?? translate(`publishHosted.menu.${text}Sub`);
    const dom = createMenuItem({ key, icon, title, sub: below });
    dom.addEventListener('click', () => void runPublishAction(action, target, status, askText));
    return dom;
  };
  if (status.kind === 'unpublished') return [item('publish', 'globe', 'publish', 'publish')];
  return [
    item('copy-link', 'link', 'copyLink', 'publishCopyLink', siteAddress(status.url)),
    item('update', 'reset', 'update', 'publishUpdate'),
    item('unpublish', 'eyeOff', 'unpublish', 'publishUnpublish'),
  ];
}
