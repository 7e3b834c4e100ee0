// Hands the note that is shown to a thinking partner or to a mental model.

import { iconHtml, type UiIcon } from '#base/common/icons.ts';
import { eventBus } from '#base/page/event-bus.ts';
import { getFirmwarePanel, getPromptModal } from '#base/page/handles.ts';
import { readStoredString } from '#base/page/storage/index.ts';
import { createElement } from '#base/ui/markup.ts';
import { createPopover } from '../note/menu.ts';
import { setCouncilPrefill } from '../note/stand-ins.ts';

export const PARTNERS = [
  { id: 'red-team', icon: 'crosshair' },
  { id: 'socratique', icon: 'question' },
  { id: 'naif', icon: 'naive' },
  { id: 'steel-man', icon: 'shield' },
  { id: 'pre-mortem', icon: 'skull' },
] as const satisfies readonly { id: string; icon: UiIcon }[];

export interface PartnerMenuHost {
  getCurrentId(): string | null;
  /** The note as it reads. */
  getContentText(): string;
  getTitle(id: string): string;
  /** Closes the window of the note. */
  closeHost(): void;
}

/** Who takes a text over now: it is offered to nobody else. */
export function takers(): { partners: boolean; firmware: boolean } {
  return { partners: getPromptModal() !== null, firmware: getFirmwarePanel() !== null };
}

const LONGEST_EXCERPT = 4000;
/** The window of the note is gone by then. */
const PARTNER_DELAY_MS = 220;
const FIRMWARE_DELAY_MS = 200;

export function createPartnerChromeMenu(host: PartnerMenuHost) {
  const button = createElement<HTMLButtonElement>(`<button type="button"
    class="zr-chrome-btn btn-icon btn-ghost" data-action="toggle-partner-chrome" aria-haspopup="dialog"
    data-i18n-title="noteReader.chrome.tip" data-i18n-aria-label="noteReader.chrome.tip">
    ${iconHtml('robot')}<span class="zr-chrome-dot" data-slot="dot" aria-hidden="true" hidden></span>
  </button>`);
  const partners = PARTNERS.map(({ id, icon }) =>
    item(
      `data-partner-id="${id}"`,
      icon,
      `firmware.partner.${id}.short`,
      `firmware.partner.${id}.desc`,
    ),
  );
  const popover = createElement(`<div class="zr-chrome-pop ctl-menu ctl-pop" role="dialog"
    data-i18n-aria-label="noteReader.chrome.title">
    <div class="ctl-pop-head" data-i18n="noteReader.chrome.title"></div>${partners.join('')}
    <div class="ctl-pop-sep" aria-hidden="true"></div>
    ${item('data-action="apply-firmware"', 'brain', 'notePane.partner.firmware', 'notePane.partner.firmwareTip')}
  </div>`);
  const dot = button.querySelector<HTMLElement>('[data-slot="dot"]')!;
  const menu = createPopover({ button, popover, onOpen: () => void refreshBadge() });
  button.hidden = true;
  let isBusy = false;
  const unsubscribe = eventBus.on('partner:busy', ({ busy }) => {
    isBusy = busy;
    refreshBadge();
  });
  refreshBadge();

  popover.addEventListener('click', (event) => {
    event.preventDefault();
    event.stopPropagation();
    const chosen = (event.target as Element).closest<HTMLElement>('.ctl-item');
    if (!chosen) return;
    menu.close();
    const id = host.getCurrentId();
    if (chosen.dataset.partnerId) handOffToPartner(host, chosen.dataset.partnerId);
    else if (id !== null) openFirmware(contextOf(host, id), host.closeHost);
  });

  return {
    button,
    popover,
    close: menu.close,
    /** Shows the button, if the note may be handed over and somebody takes it. */
    offer(isWanted: boolean): void {
      const { partners, firmware } = takers();
      button.hidden = !isWanted || !(partners || firmware);
      if (button.hidden) menu.close();
      for (const entry of popover.querySelectorAll<HTMLElement>('.ctl-item')) {
        entry.hidden = !(entry.dataset.partnerId ? partners : firmware);
      }
      popover.querySelector<HTMLElement>('.ctl-pop-sep')!.hidden = !(partners && firmware);
    },
    refreshBadge,
    destroy(): void {
      unsubscribe();
      menu.close();
      button.remove();
      popover.remove();
    },
  };

  /** Lit while a partner is pinned, and while one answers. */
  function refreshBadge(): void {
    dot.hidden = !isBusy && !readStoredString('PARTNER_PIN');
    dot.classList.toggle('zr-chrome-dot-busy', isBusy);
  }
}

export function handOffToPartner(host: PartnerMenuHost, partnerId: string): void {
  const id = host.getCurrentId();
  if (id !== null) openPartner(partnerId, contextOf(host, id), host.closeHost);
}

/** The partner finds `text` in its question. */
export function openPartner(partnerId: string, text: string, closeHost: () => void): void {
  const modal = getPromptModal();
  if (!modal) {
    console.warn('[note-partner-bar] prompt-modal not exposed');
    return;
  }
  closeHost();
  setTimeout(() => {
    modal.openPartner(partnerId);
    const field = document.querySelector<HTMLTextAreaElement>('#pm-textarea');
    if (!field) return;
    field.value = text;
    field.dispatchEvent(new Event('input', { bubbles: true }));
    field.setSelectionRange(text.length, text.length);
  }, PARTNER_DELAY_MS);
}

/** The next mental model begins with `text`. */
export function openFirmware(text: string, closeHost: () => void): void {
  setCouncilPrefill(text);
  closeHost();
  setTimeout(() => getFirmwarePanel()?.open(), FIRMWARE_DELAY_MS);
}

function contextOf({ getTitle, getContentText }: PartnerMenuHost, id: string): string {
  const text = getContentText().trim();
  const excerpt =
    text.length > LONGEST_EXCERPT ? `${text.slice(0, LONGEST_EXCERPT)}\n…[tronqué]` : text;
  return `Note vault : "${getTitle(id)}"\nChemin : ${id}\n\n---\n\n${excerpt}`;
}

function item(attribute: string, icon: UiIcon, titleKey: string, subKey: string): string {
  return `<button type="button" class="ctl-item" ${attribute}>
    <span class="ctl-item-ico" aria-hidden="true">${iconHtml(icon)}</span>
    <span class="ctl-item-title" data-i18n="${titleKey}"></span>
    <span class="ctl-item-sub" data-slot="sub" data-i18n="${subKey}"></span>
  </button>`;
}
