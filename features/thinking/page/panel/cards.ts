// The cards of the panel: a mental model, and a thinking partner.

import { iconHtml, iconOrGlyph } from '#base/common/icons.ts';
import { translate } from '#base/page/i18n.ts';
import { createElement, textElement } from '#base/ui/markup.ts';
import { type Firmware, isBuiltinFirmware } from '../../common/models.ts';
import { PARTNERS, type ThinkingPartner } from '../../common/partners.ts';
import { firmwareCategoryLabel, firmwareText, partnerText } from '../catalogue.ts';

export interface CardState {
  /** Among all cards. */
  at: number;
  isRecent: boolean;
  /** While models are chosen to be deleted; undefined otherwise. */
  isSelected?: boolean | undefined;
}

/** Answers what stands in the grid: a model of the user's own has a button beside its card. */
export function firmwareCard(
  model: Firmware,
  { at, isRecent, isSelected }: CardState,
): HTMLElement {
  const { id, icon, name, oneLiner, source, category } = model;
  const isCustom = model.isCustom === true && !isBuiltinFirmware(id);
  const card = document.createElement('button');
  card.type = 'button';
  card.className = 'fp-card';
  Object.assign(card.dataset, { modelId: id, idx: String(at) });
  const badges = createElement(`<span class="fp-card-top">${iconOrGlyph(icon)}</span>`);
  badges.append(textElement('span', 'tx-tag', firmwareCategoryLabel(category)));
  const badge = (kind: string) =>
    textElement('span', 'fp-badge tx-tag', translate(`firmware.card.${kind}Badge`));
  if (isCustom) badges.append(badge('custom'));
  if (isRecent) badges.append(badge('recent'));
  const title = textElement('b', 'fp-card-name', firmwareText(id, 'title', name));
  card.append(
    ...[badges, title],
    textElement('span', 'fp-card-line', firmwareText(id, 'desc', oneLiner)),
    textElement('span', 'fp-card-source tx-tag', firmwareText(id, 'attribution', source)),
  );
  card.classList.toggle('fp-card-recent', isRecent);
  card.classList.toggle('fp-card-custom', isCustom);
  const isManaging = isSelected !== undefined;
  if (isManaging && !isCustom) {
    card.classList.add('fp-card-locked');
    card.ariaDisabled = 'true';
    card.tabIndex = -1;
  }
  if (!isCustom) return card;
  if (isManaging) {
    card.role = 'checkbox';
    card.ariaChecked = String(isSelected);
    card.classList.add('fp-card-selectable');
    card.classList.toggle('fp-card-selected', isSelected);
    badges.append(createElement(`<span class="ui-check ${isSelected ? 'on' : ''}"></span>`));
  }
  title.id = `fp-card-name-${++named}`;
  const shell = createElement(`
    <div class="fp-card-shell">
      <button type="button" class="fp-card-del btn-icon btn-sm" data-action="del-firmware" data-id="" data-i18n-title="firmware.card.delTip" data-i18n-aria-label="firmware.card.delTip" aria-describedby="${title.id}">${iconHtml('trash')}</button>
    </div>`);
  shell.querySelector('button')!.dataset.id = id;
  shell.prepend(card);
  return shell;
}

let named = 0;

const TOLD_SITUATIONS = 2;

/** `pinnedId` is the partner that is pinned. */
export function partnerCards(pinnedId: string | null): HTMLElement[] {
  return [
    textElement('h3', 'fp-partners-title', translate('firmware.partner.title')),
    textElement('p', 'fp-partners-sub ui-hint', translate('firmware.partner.sub')),
    ...PARTNERS.map((partner) => partnerCard(partner, partner.id === pinnedId)),
  ];
}

function partnerCard(partner: ThinkingPartner, isPinned: boolean): HTMLElement {
  const { id, icon, name, description, when } = partner;
  const card = createElement(`
    <button type="button" class="fp-partner-card fp-card ${isPinned ? 'fp-partner-active' : ''}" data-partner-id="${id}" aria-pressed="${isPinned}">
      <span class="fp-card-top">${iconOrGlyph(icon)}</span>
    </button>`);
  if (isPinned) {
    const mark = createElement(`<span class="fp-badge tx-tag">${iconHtml('pin')} </span>`);
    mark.append(translate('firmware.partner.active'));
    card.firstElementChild!.append(mark);
  }
  const list = document.createElement('ul');
  list.append(
    ...when
      .slice(0, TOLD_SITUATIONS)
      .map((text, at) => textElement('li', '', partnerText(id, `when${at}`, text))),
  );
  card.append(
    textElement('b', 'fp-card-name', partnerText(id, 'name', name)),
    textElement('span', 'fp-card-line', partnerText(id, 'desc', description)),
    list,
  );
  return card;
}
