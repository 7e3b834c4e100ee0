// What clicks on the home page and its rail do, as their attributes say it, and which view is shown.

import { escapeHtml } from '#base/common/escape-html.ts';
import { eventBus } from '#base/page/event-bus.ts';
import { translate } from '#base/page/i18n.ts';
import { readStoredString, writeStoredString } from '#base/page/storage/index.ts';
import { currentTheme } from '#base/page/theme.ts';
import { closeAllWindows } from '#base/ui/windows/manager.ts';
import { PRIMARY_VAULT_KEY } from '#vault/page/analytics.ts';
import { setHubAnalyticsTarget } from '#vault/page/analytics-target.ts';
import { HUB_BLOCKS } from './blocks/catalogue.ts';
import type { BlockStack } from './blocks/stack.ts';
import { openKanbanInput, renderKanban } from './kanban.ts';
import { advanceKanbanCard } from './kanban-store.ts';
import type { HubOptions } from './options.ts';
import type { createRail } from './rail/rail.ts';
import { chooseTheme, cycleTheme } from './theme-choice.ts';
import { addVaultFromHub, removeVaultFromHub } from './vaults.ts';

const VIEWS = ['dashboard', 'kanban', 'settings', 'bibliotheque', 'stats'];

export interface HubParts {
  root: HTMLElement;
  rail: ReturnType<typeof createRail>;
  blocks: BlockStack;
  host: HubOptions;
  refresh(): Promise<void>;
  /** What was put aside with the home page does not come back with it. */
  forgetWindows(): void;
}

/** The one chosen last. */
export function readHubActiveView(): string {
  const stored = readStoredString('HUB_ACTIVE_VIEW', '');
  return VIEWS.includes(stored) ? stored : 'dashboard';
}

export function setHubView({ root, rail }: Pick<HubParts, 'root' | 'rail'>, view: string): void {
  for (const section of root.querySelectorAll<HTMLElement>('.vh-view')) {
    section.classList.toggle('vh-view-active', section.dataset.view === view);
  }
  rail.show(view);
  document.body.dataset.hubView = view;
  writeStoredString('HUB_ACTIVE_VIEW', view);
  eventBus.emit('hub:view-changed', { view });
}

/** The library has a surface of its own, which comes and goes with its view. */
export function syncLibraryView(view: string, { openBibliotheque }: HubOptions): void {
  const isLibrary = view === 'bibliotheque';
  if (isLibrary) openBibliotheque?.();
  document.getElementById('bibliotheque')?.classList.toggle('biblio-view-mode', isLibrary);
  if (!isLibrary) eventBus.emit('biblio:close', {});
}

/** Answers what shows a view as its button does. */
export function wireStaticHandlers(parts: HubParts): (view: string) => void {
  const { root, rail, blocks, host, refresh } = parts;
  const blockOf = (element: Element) =>
    element.closest<HTMLElement>('.vh-block')?.dataset.section ?? '';
  const popup = root.querySelector<HTMLElement>('[data-slot="add-block-popup"]')!;

  const actions: Readonly<Record<string, (button: HTMLElement) => unknown>> = {
    'open-3d': host.open3D,
    'hide-hub': host.open3D,
    'toggle-folder-tree': host.toggleFolderTree,
    'open-inbox': () => host.openInbox?.(),
    'open-sr': () => host.openSR?.(),
    'open-firmware': () => host.openFirmware?.(),
    'open-daily-resurface': () => host.openDailyResurface?.(),
    'open-tensions': () => host.openTensions?.(),
    'open-review': () => host.openReview?.(),
    'open-feedback': () => host.openFeedback?.(),
    'open-settings': () => host.openSettings(),
    'open-add-tool': rail.toggleMenu,
    'regen-objectives': () => host.regenerateDailyObjectives?.(),
    'add-vault': () => addVaultFromHub(root, refresh),
    'cycle-theme': () => cycleTheme().then(() => paintThemePick(root)),
    'block-cycle-size': (button) => blocks.cycleSize(blockOf(button)),
    'block-delete': (button) => blocks.hideBlock(blockOf(button)),
    'reset-layout': blocks.reset,
    'open-add-block'() {
      popup.innerHTML = hiddenBlocksHtml(blocks.hiddenIds());
      popup.classList.toggle('vh-add-popup-open');
    },
  };

  function show(view: string): void {
    parts.forgetWindows();
    if (!document.body.classList.contains('tx-view-hub')) host.enterHubMode();
    setHubView(parts, view);
    syncLibraryView(view, host);
    if (view !== 'bibliotheque') closeAllWindows();
    root.scrollTop = 0;
  }

  function press({ target }: Event): void {
    const element = target as Element;
    const button = element.closest<HTMLElement>(
      '[data-action], button[data-view], [data-add-card], [data-kb-id], [data-href], [data-theme-pick], [data-kanban-add], [data-remove-vault]',
    );
    if (!button) return;
    const { action, view, addCard, kbId, href, themePick, removeVault } = button.dataset;
    if (rail.dom.contains(button) && action !== 'open-add-tool') rail.stepBack();
    if (action) actions[action]?.(button);
    else if (view) show(view);
    else if (addCard) {
      blocks.showBlock(addCard);
      popup.classList.remove('vh-add-popup-open');
      void refresh();
    } else if (kbId) {
      advanceKanbanCard(kbId);
      renderKanban(root);
    } else if (href) host.openNote(href);
    else if (themePick !== undefined) {
      void chooseTheme(themePick === 'light' ? 'light' : 'dark');
      paintThemePick(root);
    } else if (button.dataset.kanbanAdd) openKanbanInput(root, button);
    else if (removeVault) void removeVaultFromHub(removeVault, refresh);
  }

  root.addEventListener('click', press);
  rail.dom.addEventListener('click', press);
  root.addEventListener('change', ({ target }) => {
    const input = target as HTMLInputElement;
    if (input.dataset.objId) host.toggleDailyObjective?.(input.dataset.objId);
    if (input.dataset.slot !== 'target-select') return;
    setHubAnalyticsTarget(input.value === PRIMARY_VAULT_KEY ? null : input.value);
    void refresh();
  });
  return show;
}

export function paintThemePick(root: HTMLElement): void {
  for (const button of root.querySelectorAll<HTMLElement>('[data-theme-pick]')) {
    const isActive = (button.dataset.themePick || 'dark') === currentTheme();
    button.classList.toggle('vh-theme-pick-active', isActive);
    button.ariaPressed = String(isActive);
  }
}

/** By what feeds them. */
function hiddenBlocksHtml(hidden: readonly string[]): string {
  const groups = (['B', 'C'] as const).map((type) => {
    const rows = HUB_BLOCKS.filter((block) => block.type === type && hidden.includes(block.id)).map(
      ({ id, textKey }) => `
        <button type="button" class="ctl-item" data-add-card="${id}">
          <span class="ctl-item-title">${escapeHtml(translate(`${textKey}.title`))}</span>
          <span class="ctl-item-sub">${escapeHtml(translate(`${textKey}.desc`))}</span>
        </button>`,
    );
    const [label, hint] = ['label', 'hint'].map((name) => translate(`dash.type.${type}.${name}`));
    return rows.length > 0
      ? `<p class="ctl-pop-head" title="${escapeHtml(hint!)}">${escapeHtml(label!)}</p>${rows.join('')}`
      : '';
  });
  const none = `<p class="ctl-pop-head">${escapeHtml(translate('dash.addBlock.allVisible'))}</p>`;
  return groups.join('') || none;
}
