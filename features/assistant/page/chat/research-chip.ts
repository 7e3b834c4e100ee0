// The way from an answer to the web research behind it.

import { iconHtml } from '#base/common/icons.ts';
import { eventBus } from '#base/page/event-bus.ts';
import { createElement } from '#base/ui/markup.ts';
import type { ChatController } from '../controller/types.ts';

/** Follows the researches of a turn until it is released. Nothing where none can be shown. */
export function createResearchChip(openCrawler: ChatController['openCrawler']) {
  if (!openCrawler) return undefined;
  const dom = createElement<HTMLButtonElement>(`
    <button type="button" class="kchat-crawler-chip ctl-chip" data-live="true" data-i18n-title="crawler.chipTitle">
      ${iconHtml('web')}<span class="kchat-crawler-chip-label" data-i18n="crawler.chip"></span>
    </button>`);
  let shownId = '';
  dom.addEventListener('click', () => openCrawler(shownId));
  const unsubscribe = eventBus.on('crawler:event', ({ type, researchId }) => {
    if (type === 'plan') shownId = researchId;
    if (researchId !== shownId) return;
    if (type === 'plan' || type === 'done' || type === 'error') {
      dom.dataset.live = String(type === 'plan');
    }
  });
  return {
    dom,
    release(): void {
      unsubscribe();
      dom.dataset.live = 'false';
    },
  };
}
