// The menu in the head of a note that hands it to a thinking partner or to a mental model.

import './note-menu.css';
import { iconHtml, iconOrGlyph } from '#base/common/icons.ts';
import { eventBus } from '#base/page/event-bus.ts';
import { readStoredString } from '#base/page/storage/index.ts';
import { createElement } from '#base/ui/markup.ts';
import type { HandOffHost, HandOffMenu } from '#features/notes/page/note/additions.ts';
import { createPopover } from '#features/notes/page/note/menu.ts';
import { shownNoteHandOff } from '../../common/hand-off.ts';
import { PARTNERS, PARTNERS_BY_ID, type ThinkingPartner } from '../../common/partners.ts';

export interface HandOffTargets {
  openPartner(partner: ThinkingPartner, text: string): unknown;
  /** Shows the mental models, and keeps the text for the one that is chosen. */
  showModels(text: string): unknown;
}

export function createNoteHandOffMenu(host: HandOffHost, targets: HandOffTargets): HandOffMenu {
  const button = createElement<HTMLButtonElement>(`
    <button type="button" class="zr-chrome-btn btn-icon btn-ghost" data-action="toggle-partner-chrome" aria-haspopup="dialog" data-i18n-title="noteReader.chrome.tip" data-i18n-aria-label="noteReader.chrome.tip">
      ${iconHtml('robot')}<span class="zr-chrome-dot" data-slot="dot" aria-hidden="true" hidden></span>
    </button>`);
  const popover = createElement(`
    <div class="zr-chrome-pop ctl-menu ctl-pop" role="dialog" data-i18n-aria-label="noteReader.chrome.title">
      <div class="ctl-pop-head" data-i18n="noteReader.chrome.title"></div>
      ${PARTNERS.map(({ id, icon }) =>
        entry(`data-partner-id="${id}"`, iconOrGlyph(icon), [
          `firmware.partner.${id}.short`,
          `firmware.partner.${id}.desc`,
        ]),
      ).join('')}
      <div class="ctl-pop-sep" aria-hidden="true"></div>
      ${entry('data-action="apply-firmware"', iconHtml('brain'), [
        'notePane.partner.firmware',
        'notePane.partner.firmwareTip',
      ])}
    </div>`);
  const dot = button.querySelector<HTMLElement>('.zr-chrome-dot')!;
  const menu = createPopover({
    button,
    popover,
    onOpen() {
      showDot();
      return true;
    },
  });
  let isBusy = false;

  popover.addEventListener('click', (event) => {
    event.preventDefault();
    event.stopPropagation();
    const chosen = (event.target as Element).closest<HTMLElement>('.ctl-item');
    if (!chosen) return;
    menu.close();
    const path = host.getCurrentId();
    if (path === null) return;
    const text = shownNoteHandOff({
      path,
      title: host.getTitle(path),
      text: host.getContentText(),
    });
    const partner = PARTNERS_BY_ID.get(chosen.dataset.partnerId ?? '');
    host.closeHost();
    if (partner) targets.openPartner(partner, text);
    else targets.showModels(text);
  });
  eventBus.on('partner:busy', ({ busy }) => {
    isBusy = busy;
    showDot();
  });
  showDot();
  return { button, popover, close: menu.close };

  /** Somebody is pinned, or answers right now. */
  function showDot(): void {
    dot.hidden = !isBusy && !readStoredString('PARTNER_PIN');
    dot.classList.toggle('zr-chrome-dot-busy', isBusy);
  }
}

function entry(data: string, icon: string, [title, sub]: readonly [string, string]): string {
  return `<button type="button" class="ctl-item" ${data}>
    <span class="ctl-item-ico" aria-hidden="true">${icon}</span>
    <span class="ctl-item-title" data-i18n="${title}"></span>
    <span class="ctl-item-sub" data-slot="sub" data-i18n="${sub}"></span>
  </button>`;
}
