// The panel of the mental models: all of them to choose from, the user's own among them, and the
// conversation with the one that was chosen.

import './panel.css';
import { iconOrGlyph } from '#base/common/icons.ts';
import { foldLetters } from '#base/common/prose/letters.ts';
import { eventBus } from '#base/page/event-bus.ts';
import { translate } from '#base/page/i18n.ts';
import { registerRelocalizer } from '#base/page/relocalize.ts';
import { askToConfirm } from '#base/ui/confirm-dialog.ts';
import { createElement, textElement } from '#base/ui/markup.ts';
import { isTopWindow } from '#base/ui/windows/manager.ts';
import type { CouncilNoteRequest } from '../../common/council.ts';
import { BUILTIN_FIRMWARES, FIRMWARE_CATEGORIES, type Firmware } from '../../common/models.ts';
import {
  deleteCustomFirmware,
  firmwareCategoryLabel,
  firmwaresById,
  firmwareText,
  firmwareTitle,
  listAllFirmwares,
  readCustomFirmwares,
  saveCustomFirmware,
  splitCanonFirmwares,
} from '../catalogue.ts';
import { createCouncilView } from '../council/view.ts';
import { firmwareCard, partnerCards } from './cards.ts';
import { type ConversationOptions, createModelConversation } from './conversation.ts';
import { createFirmwareCreator } from './creator.ts';
import { FIRMWARE_PANEL_MARKUP } from './markup.ts';
import {
  dismissSuggestion,
  recentFirmwareIds,
  recordFirmwareUse,
  type Suggestion,
  suggestFirmware,
} from './uses.ts';

export interface FirmwarePanelOptions extends ConversationOptions {
  openSettings(): void;
  /** Nobody is pinned after an empty id. */
  pinPartner(id: string): void;
  getPinnedPartner(): string | null;
  /** Answers the path of the note. */
  councilSave(request: CouncilNoteRequest): Promise<string>;
}

export type FirmwarePanelHandle = ReturnType<typeof createFirmwarePanel>;

const ALL = 'all';
const SAME_ROW_PX = 4;

export function createFirmwarePanel(options: FirmwarePanelOptions) {
  const dom = createElement(FIRMWARE_PANEL_MARKUP);
  const slot = <Kind extends HTMLElement>(name: string) =>
    dom.querySelector<Kind>(`[data-slot="${name}"]`)!;
  const button = (action: string) =>
    dom.querySelector<HTMLButtonElement>(`[data-action="${action}"]`)!;
  const [grid, partners] = [slot('grid'), slot('partner')];
  const search = slot<HTMLInputElement>('search');

  let isOpen = false;
  let section: 'firmware' | 'partner' = 'firmware';
  let category = ALL;
  let showsMore = false;
  let highlight = -1;
  /** Chosen to be deleted; undefined outside of that. */
  let selection: Set<string> | undefined;
  let suggestion: Suggestion | null = null;

  const conversation = createModelConversation(options);
  const council = createCouncilView({
    openCouncilChat,
    save: options.councilSave,
    onStageToggle: showView,
  });
  const creator = createFirmwareCreator({
    onCancel: closeCreator,
    onCreate(model) {
      saveCustomFirmware(model);
      closeCreator();
      showAllModels(); // the new one among them
      showSuggestion();
      const message = translate('firmware.creator.added', { name: model.name });
      eventBus.emit('toast:success', { message });
    },
  });
  council.entry.dataset.gridView = '';
  grid.before(council.entry);
  partners.after(conversation.dom, council.stage);
  slot('manage').after(creator.dom);
  document.body.append(dom);

  const actions: Readonly<Record<string, (from: HTMLElement) => unknown>> = {
    close,
    'open-creator': openCreator,
    'toggle-manage': () => setManaging(selection === undefined),
    'manage-cancel': () => setManaging(false),
    'manage-delete': deleteSelection,
    'del-firmware': (from) => deleteOne(from),
    'suggestion-activate': () => suggestion && activate(suggestion.model),
    'suggestion-dismiss'() {
      if (!suggestion) return;
      dismissSuggestion(suggestion.model.id);
      suggestion = null;
      slot('suggestion').hidden = true;
    },
    'convo-back': leaveConversation,
    'convo-about': conversation.toggleAbout,
    'convo-copy': conversation.copyPrompt,
    'convo-settings': options.openSettings,
  };
  dom.addEventListener('click', ({ target }) => {
    const from = target as HTMLElement;
    const control = from.closest<HTMLElement>('[data-action]');
    const card = from.closest<HTMLElement>('.fp-card');
    const tab = from.closest<HTMLElement>('[data-tab]');
    if (control) void actions[control.dataset.action!]?.(control);
    else if (tab) showSection(tab.dataset.tab as typeof section);
    else if (card?.dataset.partnerId) togglePartner(card.dataset.partnerId);
    else if (card) chooseCard(card);
    else if (from.matches('.fp-backdrop')) close();
  });
  search.addEventListener('input', showGrid);
  search.addEventListener('keydown', moveHighlight);
  dom.querySelector('[role="tablist"]')!.addEventListener('keydown', (event) => {
    const { key } = event as KeyboardEvent;
    if (key !== 'ArrowLeft' && key !== 'ArrowRight') return;
    showSection(section === 'firmware' ? 'partner' : 'firmware');
    dom.querySelector<HTMLElement>(`#fp-tab-${section}`)!.focus();
  });
  document.addEventListener('keydown', (event) => {
    if (event.key !== 'Escape' || event.defaultPrevented || event.isComposing) return;
    if (!isOpen || !isTopWindow(dom)) return;
    event.preventDefault();
    if (!creator.dom.hidden) closeCreator();
    else if (selection) setManaging(false);
    else if (council.isStageOpen()) council.closeStage();
    else if (conversation.isOpen()) leaveConversation();
    else close();
  });
  registerRelocalizer(() => {
    if (!isOpen) return;
    showModels();
    if (!slot('suggestion').hidden) showSuggestion();
  });

  return {
    open,
    close,
    toggle: () => (isOpen ? close() : open()),
    isOpen: () => isOpen,
    /** Opens with the conversation; an id that is no more leads to the models. */
    openModel(id: string): void {
      open();
      const model = firmwaresById().get(id);
      if (model) activate(model);
    },
    openCouncil(): void {
      open();
      openCouncilChat();
    },
  };

  function open(): void {
    if (isOpen) return;
    isOpen = true;
    dom.classList.add('on');
    endConversation();
    council.reset();
    showsMore = false;
    showAllModels();
    showSuggestion();
    search.focus();
  }

  function showAllModels(): void {
    search.value = '';
    category = ALL;
    showSection('firmware');
    showModels();
  }

  function close(): void {
    if (!isOpen) return;
    isOpen = false;
    endConversation();
    council.reset();
    dom.classList.remove('on');
    search.blur();
  }

  function showSection(next: typeof section): void {
    setManaging(false);
    section = next;
    dom.dataset.section = next;
    for (const tab of dom.querySelectorAll<HTMLElement>('[data-tab]')) {
      const isSelected = tab.dataset.tab === next;
      tab.classList.toggle('on', isSelected);
      tab.classList.toggle('wm-tab-active', isSelected);
      tab.ariaSelected = String(isSelected);
      tab.tabIndex = isSelected ? 0 : -1;
    }
    if (next === 'partner') showPartners();
    showView();
    if (next === 'firmware') search.focus();
  }

  /** Of the models, the conversation and the Council, the one that is looked at. */
  function showView(): void {
    const stage = council.isStageOpen();
    const talks = conversation.isOpen();
    dom.classList.toggle('fp-council-on', stage);
    dom.classList.toggle('fp-convo-on', talks);
    conversation.dom.hidden = stage || !talks;
    for (const part of dom.querySelectorAll<HTMLElement>('[data-grid-view]')) {
      part.classList.toggle('fp-away', stage || talks);
    }
    partners.hidden = section !== 'partner';
  }

  function showPartners(): void {
    partners.replaceChildren(...partnerCards(options.getPinnedPartner()));
  }

  function togglePartner(id: string): void {
    options.pinPartner(options.getPinnedPartner() === id ? '' : id);
    showPartners();
    partners.querySelector<HTMLElement>(`[data-partner-id="${id}"]`)?.focus();
  }

  function showModels(): void {
    const custom = readCustomFirmwares();
    const builtin = BUILTIN_FIRMWARES.length;
    slot('sub').textContent =
      custom.length > 0
        ? translate('firmware.head.subCustom', { builtin, custom: custom.length })
        : translate('firmware.head.subCount', { n: builtin });
    if (custom.length === 0) selection = undefined;
    button('toggle-manage').hidden = custom.length === 0;
    showCategories();
    showManaging();
    showGrid();
    if (section === 'partner') showPartners();
  }

  function showCategories(): void {
    const models = listAllFirmwares();
    const names = new Set([...FIRMWARE_CATEGORIES, ...models.map((model) => model.category)]);
    const pill = (id: string, text: string) => {
      const pill = createElement<HTMLButtonElement>(
        '<button type="button" class="ctl-chip"></button>',
      );
      pill.textContent = text;
      pill.ariaPressed = String(id === category);
      pill.classList.toggle('on', id === category);
      pill.addEventListener('click', () => {
        category = id;
        showCategories();
        showGrid();
      });
      return pill;
    };
    const countIn = (name: string) => models.filter((model) => model.category === name).length;
    slot('cats').replaceChildren(
      pill(ALL, translate('firmware.cats.all', { n: models.length })),
      ...Array.from(names, (name) =>
        pill(name, `${firmwareCategoryLabel(name)} (${countIn(name)})`),
      ),
    );
  }

  function showGrid(): void {
    const query = foldLetters(search.value.trim());
    const found = listAllFirmwares().filter(
      (model) =>
        (category === ALL || model.category === category) && searched(model).includes(query),
    );
    highlight = -1;
    if (found.length === 0) {
      const none = textElement('p', 'fp-empty ui-hint', translate('firmware.grid.empty'));
      grid.replaceChildren(none);
      return;
    }
    let at = 0;
    const cardOf = (model: Firmware, isRecent = false) =>
      firmwareCard(model, { at: at++, isRecent, isSelected: selection?.has(model.id) });
    if (category !== ALL || query) {
      grid.replaceChildren(...found.map((model) => cardOf(model)));
      return;
    }
    const known = firmwaresById();
    const recents = recentFirmwareIds().flatMap((id) => known.get(id) ?? []);
    const rest = found.filter(({ id }) => !recents.some((recent) => recent.id === id));
    const { canon, more } = splitCanonFirmwares(rest);
    grid.replaceChildren(
      ...recents.map((model) => cardOf(model, true)),
      ...canon.map((model) => cardOf(model)),
      ...(more.length > 0 ? [moreToggle(more.length)] : []),
      ...(showsMore ? more.map((model) => cardOf(model)) : []),
    );
  }

  function moreToggle(n: number): HTMLElement {
    const toggle = createElement<HTMLButtonElement>(
      `<button type="button" class="fp-more-toggle btn-ghost btn-sm" aria-expanded="${showsMore}"></button>`,
    );
    toggle.textContent = translate(showsMore ? 'firmware.less' : 'firmware.more', { n });
    toggle.addEventListener('click', () => {
      showsMore = !showsMore;
      showGrid();
      grid.querySelector<HTMLElement>('.fp-more-toggle')?.focus();
    });
    return toggle;
  }

  function showSuggestion(): void {
    suggestion = suggestFirmware();
    slot('suggestion').hidden = suggestion === null;
    if (!suggestion) return;
    const { model, days } = suggestion;
    const name = firmwareTitle(model);
    slot('suggestion-icon').innerHTML = iconOrGlyph(model.icon);
    slot('suggestion-name').textContent =
      days === null
        ? translate('firmware.suggestion.neverUsed', { name })
        : translate('firmware.suggestion.staleDays', { name, days });
    slot('suggestion-line').textContent = firmwareText(model.id, 'desc', model.oneLiner);
  }

  function chooseCard(card: HTMLElement): void {
    const model = firmwaresById().get(card.dataset.modelId!);
    if (!model) return;
    if (!selection) {
      activate(model);
      return;
    }
    if (card.ariaDisabled === 'true') return;
    if (!selection.delete(model.id)) selection.add(model.id);
    showManaging();
    showGrid();
    grid.querySelector<HTMLElement>(`[data-idx="${card.dataset.idx}"]`)?.focus();
  }

  function activate(model: Firmware): void {
    council.closeStage();
    recordFirmwareUse(model.id);
    conversation.openModel(model);
    showView();
  }

  function openCouncilChat(): void {
    council.closeStage();
    conversation.openCouncil();
    showView();
  }

  function endConversation(): void {
    council.closeStage();
    conversation.leave();
    showView();
  }

  function leaveConversation(): void {
    endConversation();
    showGrid(); // the model that was used comes first now
    if (section === 'firmware') search.focus();
  }

  function openCreator(): void {
    setManaging(false);
    dom.classList.add('fp-creator-open');
    creator.open();
  }

  function closeCreator(): void {
    dom.classList.remove('fp-creator-open');
    creator.close();
    search.focus();
  }

  function setManaging(on: boolean): void {
    if (on === (selection !== undefined)) return;
    selection = on ? new Set() : undefined;
    showManaging();
    showGrid();
  }

  function showManaging(): void {
    const n = selection?.size ?? 0;
    dom.classList.toggle('fp-managing', selection !== undefined);
    slot('manage').hidden = selection === undefined;
    const state = selection ? 'done' : 'enter';
    button('toggle-manage').textContent = translate(`firmware.manage.${state}`);
    slot('manage-count').textContent = translate('firmware.manage.count', { n });
    const remove = button('manage-delete');
    remove.textContent = translate('firmware.manage.delete', { n });
    remove.disabled = n === 0;
  }

  async function deleteSelection(): Promise<void> {
    const chosen = readCustomFirmwares().filter(({ id }) => selection?.has(id));
    const n = chosen.length;
    if (n === 0) return;
    const isSure = await askToConfirm({
      title: translate('firmware.manage.confirm', { n }),
      body: chosen.map(({ name }) => name).join(' · '),
      okLabel: translate('firmware.manage.delete', { n }),
    });
    if (!isSure) return;
    for (const { id } of chosen) deleteCustomFirmware(id);
    selection?.clear();
    showModels();
    eventBus.emit('toast:success', { message: translate('firmware.manage.deleted', { n }) });
  }

  async function deleteOne({ dataset, previousElementSibling: card }: HTMLElement): Promise<void> {
    const model = firmwaresById().get(dataset.id!);
    if (!model) return;
    const { id, name } = model;
    const at = Number((card as HTMLElement).dataset.idx);
    const isSure = await askToConfirm({
      title: translate('firmware.manage.confirmOne', { name }),
      body: '',
      okLabel: translate('firmware.card.delTip'),
    });
    if (!isSure) return;
    deleteCustomFirmware(id);
    selection?.delete(id);
    showModels();
    const cards = cardsShown();
    (cards[at] ?? cards.at(-1) ?? search).focus();
    eventBus.emit('toast:success', { message: translate('firmware.manage.deletedOne', { name }) });
  }

  function cardsShown(): HTMLElement[] {
    return [...grid.querySelectorAll<HTMLElement>('.fp-card')];
  }

  function moveHighlight(event: KeyboardEvent): void {
    const cards = cardsShown();
    if (event.isComposing || cards.length === 0) return;
    const steps: Readonly<Record<string, number>> = {
      ArrowRight: 1,
      ArrowLeft: -1,
      ArrowDown: rowLength(cards),
      ArrowUp: -rowLength(cards),
    };
    const step = steps[event.key];
    if (event.key === 'Enter') (cards[highlight] ?? cards[0])?.click();
    else if (step === undefined || isInsideText(event)) return;
    else {
      cards[highlight]?.classList.remove('fp-card-active');
      highlight = Math.max(0, (highlight + step + cards.length) % cards.length);
      cards[highlight]?.classList.add('fp-card-active');
      cards[highlight]?.scrollIntoView({ block: 'nearest', behavior: 'smooth' });
    }
    event.preventDefault();
  }

  /** There the arrows move the caret. */
  function isInsideText({ key }: KeyboardEvent): boolean {
    if (key !== 'ArrowLeft' && key !== 'ArrowRight') return false;
    return highlight < 0 && search.value !== '' && search.selectionStart !== search.value.length;
  }
}

/** The names and words of the catalogue itself, however they are accented. */
function searched({ name, oneLiner, source, keywords = '', category }: Firmware): string {
  return foldLetters([name, oneLiner, source, keywords, category].join(' '));
}

function rowLength(cards: readonly HTMLElement[]): number {
  if (cards.length < 2) return 1;
  const top = cards[0]!.getBoundingClientRect().top;
  const next = cards.findIndex((card) => card.getBoundingClientRect().top > top + SAME_ROW_PX);
  return next < 0 ? cards.length : next;
}
