// The pinned partner: whose stance holds in the prompt modal, shown over the window, with a menu to
// change it. Each universe has its own.

import './badge.css';
import { iconHtml, iconOrGlyph } from '#base/common/icons.ts';
import { eventBus } from '#base/page/event-bus.ts';
import { translate } from '#base/page/i18n.ts';
import { registerRelocalizer } from '#base/page/relocalize.ts';
import { readStoredString, removeStoredKey, writeStoredString } from '#base/page/storage/index.ts';
import { createElement } from '#base/ui/markup.ts';
import { registerOverlay } from '#base/ui/overlays.ts';
import { PARTNERS, PARTNERS_BY_ID, type ThinkingPartner } from '../../common/partners.ts';
import { partnerText } from '../catalogue.ts';

export function createPartnerPinBadge() {
  const dom = createElement(`
    <div id="partner-pin-badge" class="ppin-root">
      <button type="button" class="ppin-btn btn-ghost btn-sm" data-action="toggle" aria-haspopup="menu" aria-expanded="false" data-i18n-title="partnerBadge.tip">
        <span class="ppin-icon" data-slot="icon"></span><span class="ppin-name" data-slot="name"></span><span class="ppin-pin">${iconHtml('pin')}</span>
      </button>
      <div class="ppin-menu ctl-menu" data-slot="menu" hidden>
        <p class="ppin-menu-head ui-hint" data-i18n="partnerBadge.menuHead"></p>
        <div class="ppin-menu-list" data-slot="menu-list"></div>
        <div class="ctl-pop-sep"></div>
        <button type="button" class="ppin-menu-unpin ctl-item" data-action="unpin"><span class="ctl-item-ico">✕</span><span class="ctl-item-title" data-i18n="partnerBadge.unpin"></span></button>
      </div>
    </div>`);
  const slot = (name: string) => dom.querySelector<HTMLElement>(`[data-slot="${name}"]`)!;
  const menu = slot('menu');
  const toggle = dom.querySelector('button')!;

  toggle.addEventListener('click', (event) => {
    event.stopPropagation();
    showMenu(menu.hidden !== false);
  });
  menu.addEventListener('click', (event) => {
    event.stopPropagation();
    const chosen = (event.target as Element).closest<HTMLElement>('button');
    if (!chosen) return;
    showMenu(false);
    setPinned(chosen.dataset.partnerId ?? '');
  });
  document.addEventListener('click', () => showMenu(false));
  registerOverlay({ el: menu, close: () => showMenu(false), isOpen: () => !menu.hidden });
  registerRelocalizer(refresh);
  document.body.append(dom);
  refresh();
  return { getPinned, setPinned, refresh };

  function getPinned(): ThinkingPartner | null {
    return PARTNERS_BY_ID.get(readStoredString('PARTNER_PIN') ?? '') ?? null;
  }

  /** Nobody is pinned after an empty id. */
  function setPinned(id: string): void {
    if (id) writeStoredString('PARTNER_PIN', id);
    else removeStoredKey('PARTNER_PIN');
    refresh();
    if (!id) {
      eventBus.emit('toast:info', { message: translate('partnerBadge.unpinnedToast') });
      return;
    }
    const partner = PARTNERS_BY_ID.get(id);
    const name = partner
      ? partnerText(id, 'name', partner.name)
      : translate('partnerBadge.defaultName');
    const message = translate('partnerBadge.pinnedToast', { name });
    eventBus.emit('toast:success', { message });
  }

  function refresh(): void {
    const partner = getPinned();
    dom.classList.toggle('ppin-active', partner !== null);
    if (!partner) return;
    slot('icon').innerHTML = iconOrGlyph(partner.icon);
    slot('name').textContent = partnerText(partner.id, 'name', partner.name);
  }

  function showMenu(on: boolean): void {
    if (menu.hidden === !on) return;
    if (on) slot('menu-list').replaceChildren(...PARTNERS.map(menuItem));
    menu.hidden = !on;
    dom.classList.toggle('ppin-menu-open', on);
    toggle.ariaExpanded = String(on);
    if (on) menu.querySelector('button')?.focus();
  }
}

function menuItem({ id, icon, name }: ThinkingPartner): HTMLElement {
  const item = createElement(`
    <button type="button" class="ppin-menu-item ctl-item" data-partner-id="${id}">
      <span class="ppin-mi-icon ctl-item-ico">${iconOrGlyph(icon)}</span><span class="ppin-mi-name ctl-item-title"></span>
    </button>`);
  item.querySelector('.ppin-mi-name')!.textContent = partnerText(id, 'name', name);
  return item;
}
