// A selected passage can go straight to a thinking partner or a mental model.

import { iconHtml, type UiIcon } from '#base/common/icons.ts';
import { createElement } from '#base/ui/markup.ts';
import { selectedRange } from '../note/selection-bar.ts';
import { openFirmware, openPartner, PARTNERS, takers } from './partner-menu.ts';

export interface SelectionMenuOptions {
  modal: HTMLElement;
  content: HTMLElement;
  /** Whether a passage may be handed over now. */
  isOffered(): boolean;
  closeHost(): void;
}

const SHORTEST = 5;
const [ABOVE_PX, BELOW_PX, EDGE_PX] = [44, 8, 8];

export function createSelectionMenu({
  modal,
  content,
  isOffered,
  closeHost,
}: SelectionMenuOptions) {
  const partners = PARTNERS.map(({ id, icon }) =>
    action(`partner:${id}`, icon, `firmware.partner.${id}.short`, `firmware.partner.${id}.short`),
  );
  const dom = createElement(`<div class="zr-inline-menu ctl-menu" hidden>
    ${action('firmware', 'brain', 'noteReader.inline.firmwareTip', 'rail.firmware.label')}
    <span class="zr-inline-sep"></span>${partners.join('')}
  </div>`);
  modal.append(dom);
  let text = '';
  let frame = 0;

  document.addEventListener('selectionchange', () => {
    if (frame === 0) frame = requestAnimationFrame(update);
  });
  dom.addEventListener('mousedown', (event) => event.preventDefault()); // the selection stays
  dom.addEventListener('click', (event) => {
    const button = (event.target as Element).closest<HTMLElement>('[data-inline-action]');
    const passage = text;
    if (!button || !passage) return;
    event.stopPropagation();
    hide();
    const [kind, partnerId] = (button.dataset.inlineAction ?? '').split(':');
    if (kind === 'firmware') openFirmware(passage, closeHost);
    else if (partnerId) openPartner(partnerId, passage, closeHost);
  });

  return { hide, selectedText: () => text };

  function hide(): void {
    dom.hidden = true;
    text = '';
  }

  function update(): void {
    frame = 0;
    const range = isOffered() ? selectedRange(content) : undefined;
    const passage = range?.toString().trim() ?? '';
    if (!range || passage.length < SHORTEST) {
      hide();
      return;
    }
    text = passage;
    const { partners, firmware } = takers();
    dom.hidden = !partners && !firmware;
    if (dom.hidden) return;
    for (const button of dom.querySelectorAll<HTMLElement>('[data-inline-action]')) {
      button.hidden = !(button.dataset.inlineAction === 'firmware' ? firmware : partners);
    }
    dom.querySelector<HTMLElement>('.zr-inline-sep')!.hidden = !(partners && firmware);
    const box = range.getBoundingClientRect();
    const frameBox = modal.getBoundingClientRect();
    const above = box.top - frameBox.top - ABOVE_PX;
    const y = above < EDGE_PX ? box.bottom - frameBox.top + BELOW_PX : above;
    const x = box.left - frameBox.left + box.width / 2;
    dom.style.left = `${Math.max(EDGE_PX, x)}px`;
    dom.style.top = `${y}px`;
  }
}

function action(name: string, icon: UiIcon, titleKey: string, labelKey: string): string {
  return `<button type="button" class="zr-inline-btn btn-icon btn-ghost btn-sm" data-inline-action="${name}"
    data-i18n-title="${titleKey}" data-i18n-aria-label="${labelKey}">${iconHtml(icon)}</button>`;
}
