// The window's rail: the places that one goes to, the current one lit, and the tools that people add.

import './rail.css';
import { iconHtml } from '#base/common/icons.ts';
import { eventBus } from '#base/page/event-bus.ts';
import { translate } from '#base/page/i18n.ts';
import { relocalizeMarkup } from '#base/page/relocalize.ts';
import { readStoredJson, writeStoredJson } from '#base/page/storage/index.ts';
import { createElement } from '#base/ui/markup.ts';
import { registerOverlay } from '#base/ui/overlays.ts';
import type { HubOptions } from '../options.ts';
import { attachEdgePeek, type EdgePeek } from './edge-peek.ts';
import {
  addRailTool,
  addToolMenuHtml,
  railToolLabel,
  railToolsHtml,
  removeRailTool,
} from './tools.ts';

/**
 * One button of the rail. The order in the lists below is the order on the screen.
 */
interface RailEntry {
  /** What a click does, as other code looks for it. */
  target: `data-view="${string}"` | `data-action="${string}"`;
  icon: Parameters<typeof iconHtml>[0];
  label: string;
  tip?: string;
  /** Names the keys in the tooltip. */
  shortcut?: string;
  opensDialog?: true;
  /** It is left out where this is missing. */
  needs?: keyof HubOptions;
}

const PLACES: readonly RailEntry[] = [
  { target: 'data-view="dashboard"', icon: 'dashboard', label: 'rail.today' },
  {
    target: 'data-action="toggle-folder-tree"',
    icon: 'folder',
    label: 'rail.notes',
    shortcut: 'folderTree',
  },
  {
    target: 'data-view="bibliotheque"',
    icon: 'book',
    label: 'rail.library',
    needs: 'openBibliotheque',
  },
  { target: 'data-action="open-sr"', icon: 'cards', label: 'rail.review', needs: 'openSR' },
  { target: 'data-action="hide-hub"', icon: 'cube', label: 'rail.map', tip: 'rail.map3d.tip' },
];

const FOOT: readonly RailEntry[] = [
  {
    target: 'data-action="open-feedback"',
    icon: 'chat',
    label: 'rail.feedback',
    opensDialog: true,
    needs: 'openFeedback',
  },
  {
    target: 'data-action="open-settings"',
    icon: 'settings',
    label: 'rail.settings',
    tip: 'rail.settings.label',
    shortcut: 'settings',
    opensDialog: true,
  },
];

const COMPACT_WIDTH = '52px';
/** What a rail that is out of the way leaves free. */
const EDGE_WIDTH = '8px';

/**
 * Builds the rail but leaves placing `dom` to the caller. Call `destroy` when done with it: the
 * listener on the document, the overlay's registration and the menu in the body all lie outside
 * `dom` and would outlive it.
 */
export function createRail(options: HubOptions) {
  // An entry whose `needs` names an absent option gets no button: without `openSR` there is no
  // review tab. This is decided once, here, so an option that is set later brings no button back.
  const entries = (list: readonly RailEntry[], kind: 'tab' | 'foot') =>
    list
      .filter(({ needs }) => !needs || options[needs])
      .map((entry) => entryHtml(entry, kind))
      .join('');
  const dom = createElement(`
    <aside class="vh-rail" data-i18n-aria-label="rail.nav.aria">
      <nav class="vh-rail-scroll">
        <div class="vh-rail-nav">${entries(PLACES, 'tab')}</div>
        <div class="vh-rail-tools" data-slot="rail-tools"></div>
      </nav>
      <div class="vh-rail-foot">
        <div class="vh-rail-add-tool">
          <button type="button" class="vh-rail-foot-btn" data-action="open-add-tool" aria-haspopup="menu" aria-expanded="false" data-i18n-title="rail.tools.addTip" data-i18n-aria-label="rail.tools.addTip">
            ${iconHtml('plus')}<span class="vh-rail-label" data-i18n="rail.tools.add"></span>
          </button>
        </div>
        ${entries(FOOT, 'foot')}
      </div>
    </aside>`);
  const tools = dom.querySelector('[data-slot="rail-tools"]')!;
  // The menu is no child of the rail; openMenu puts it in the body. The pointer over it is
  // therefore not over the rail, which is why the peek is told to stay open while the menu is.
  const menu = createElement(
    '<div class="vh-rail-add-tool-popup ctl-menu ctl-pop" data-slot="add-tool-popup" role="menu" data-i18n-aria-label="rail.tools.menuTitle"></div>',
  );
  const adder = dom.querySelector<HTMLElement>('[data-action="open-add-tool"]')!;
  const isMenuOpen = () => menu.classList.contains('vh-add-popup-open');
  const unregister = registerOverlay({ el: menu, isOpen: isMenuOpen, close: closeMenu });

  // Set exactly while the rail is out of the way; followWindow alone attaches and detaches it.
  let peek: EdgePeek | undefined;
  const folding = foldWith(document.querySelector<HTMLElement>('.vh-rail-toggle'), dom);
  // followWindow is only handed over here and first runs on a click or through `besideHub`. Run at
  // once, it would read `cascade` and `isShown` before they are initialised, and throw.
  const cascade = followCascade(
    document.querySelector<HTMLElement>('.vh-rail-cascade-toggle'),
    followWindow,
  );
  let isShown = false;

  function followWindow(): void {
    // Both must hold: the user has switched it on, and the home page is shown.
    const isAway = cascade.isOn() && isShown;
    document.body.classList.toggle('tx-rail-cascade', isAway);
    // This can run many times in the same state. `??=` keeps the peek that is there, where a
    // second one would double the listeners on the document.
    if (isAway) peek ??= attachEdgePeek({ rail: dom, keepOpenWhile: isMenuOpen });
    else {
      peek?.detach();
      peek = undefined;
    }
    // Away, the page keeps 8px free for the edge; otherwise undefined gives the width back to the
    // folding.
    folding.reserve(isAway ? EDGE_WIDTH : undefined);
  }

  function repaint(): void {
    tools.innerHTML = railToolsHtml();
    // Read before the menu's rows are replaced, since the focused one goes with them. The new row
    // for the same tool then gets the focus, so toggling by keyboard can go on.
    const focused = (document.activeElement as HTMLElement | null)?.dataset.toggleTool;
    menu.innerHTML = addToolMenuHtml();
    if (focused) menu.querySelector<HTMLElement>(`[data-toggle-tool="${focused}"]`)?.focus();
  }

  // Only the class goes. The element stays in the body until `destroy`, and appending it again in
  // openMenu just moves it to the end.
  function closeMenu(): void {
    menu.classList.remove('vh-add-popup-open');
    adder.ariaExpanded = 'false';
  }

  function openMenu(): void {
    repaint();
    document.body.append(menu);
    // The menu stands 10px to the right of the button with its lower edge level with the button's.
    // In a window 800 high, a button that ends at 780 gives a `bottom` of 20px.
    const { right, bottom } = adder.getBoundingClientRect();
    menu.style.left = `${Math.round(right + 10)}px`;
    menu.style.bottom = `${Math.round(window.innerHeight - bottom)}px`;
    menu.classList.add('vh-add-popup-open');
    adder.ariaExpanded = 'true';
    // The arrow keys below step from the focused row, so the first one gets the focus on opening.
    menu.querySelector('button')?.focus();
  }

  // A right click on a tool takes it off the rail. Elsewhere on the rail it returns early and the
  // browser's own menu appears.
  dom.addEventListener('contextmenu', (event) => {
    const id = (event.target as Element).closest<HTMLElement>('[data-rail-tool]')?.dataset.railTool;
    if (!id) return;
    event.preventDefault();
    removeRailTool(id);
    // Also redraws the menu's rows, so an open menu no longer shows the tool as added.
    repaint();
    const message = translate('rail.tools.removed', { tool: railToolLabel(id) });
    eventBus.emit('toast:info', { message, sub: translate('rail.tools.removedSub') });
  });
  menu.addEventListener('click', ({ target }) => {
    const row = (target as Element).closest<HTMLElement>('[data-toggle-tool]');
    if (!row) return;
    // The drawn row tells whether the tool is on the rail, so the repaint after each change is
    // what makes the next click do the opposite. The menu stays open for further choices.
    if (row.ariaChecked === 'true') removeRailTool(row.dataset.toggleTool!);
    else addRailTool(row.dataset.toggleTool!);
    repaint();
  });
  menu.addEventListener('keydown', (event) => {
    const step = event.key === 'ArrowDown' ? 1 : event.key === 'ArrowUp' ? -1 : 0;
    if (step === 0) return;
    event.preventDefault();
    const rows = [...menu.querySelectorAll('button')];
    const at = rows.indexOf(document.activeElement as HTMLButtonElement);
    // Adding the length before the remainder wraps upwards as well: with 5 rows, up from row 0 is
    // (0 - 1 + 5) % 5 = 4, and down from row 4 is 10 % 5 = 0.
    rows[(at + step + rows.length) % rows.length]!.focus();
  });
  // A press on the button itself is left alone. Closing here would make the click that follows
  // find the menu closed, and `toggleMenu` would open it again.
  const leaveMenu = ({ target }: Event) => {
    const element = target as Element;
    if (isMenuOpen() && !menu.contains(element) && !adder.contains(element)) closeMenu();
  };
  document.addEventListener('pointerdown', leaveMenu);
  repaint();

  return {
    dom,
    repaint,
    // Opening repaints first, so the rows match the tools of that moment.
    toggleMenu: () => (isMenuOpen() ? closeMenu() : openMenu()),
    /** What a click opens may not lie behind a rail that peeks. */
    stepBack: () => peek?.close(),
    /** `current` is a view of the home page, or `map`. */
    show(current: string): void {
      // Only the tabs can be lit; the buttons at the foot have another class.
      for (const tab of dom.querySelectorAll<HTMLElement>('.vh-rail-tab')) {
        const { view, action } = tab.dataset;
        // The map is no view of the home page, so its tab is known by its action instead.
        const isCurrent = current === 'map' ? action === 'hide-hub' : view === current;
        tab.classList.toggle('vh-rail-tab-active', isCurrent);
        if (isCurrent) tab.ariaCurrent = 'page';
        else tab.removeAttribute('aria-current');
      }
    },
    /** The rail goes out of the way only beside the home page. */
    besideHub(shown: boolean): void {
      isShown = shown;
      followWindow();
    },
    destroy(): void {
      // Counting as not shown makes followWindow detach the peek, take the class off the body and
      // give back the reserved width, all while the rail still exists.
      isShown = false;
      followWindow();
      document.removeEventListener('pointerdown', leaveMenu);
      unregister();
      menu.remove();
      dom.remove();
    },
  };
}

/** The button in the title bar leaves the icons alone, or brings the names back. */
function foldWith(toggle: HTMLElement | null, rail: HTMLElement) {
  // While set, this width wins over the rail's own. Folding still works beneath it and shows once
  // it is undefined again: from 8px back to 52px if folded.
  let reserved: string | undefined;
  const isExpanded = () => rail.classList.contains('vh-rail-expanded');
  const show = () => {
    const own = isExpanded() ? '' : COMPACT_WIDTH;
    document.documentElement.style.setProperty('--rail-w', reserved ?? own);
    const state = isExpanded() ? 'collapse' : 'expand';
    if (toggle) nameToggle(toggle, `titlebar.railToggle.${state}`);
  };
  // The class comes before `show`, which reads the state from it.
  rail.classList.toggle('vh-rail-expanded', isStoredOn('HUB_RAIL_EXPANDED', '1'));
  show();
  toggle?.addEventListener('click', () => {
    rail.classList.toggle('vh-rail-expanded');
    writeStoredJson('HUB_RAIL_EXPANDED', isExpanded() ? '1' : '0');
    show();
  });
  return {
    /** Other room than its own; undefined for that. */
    reserve(width: string | undefined): void {
      reserved = width;
      show();
    },
  };
}

/**
 * The state lives in `isOn`, as the toggle may be missing. A click flips it before calling
 * `onChange`, because the listener asks for the new value.
 */
function followCascade(toggle: HTMLElement | null, onChange: () => void) {
  let isOn = isStoredOn('HUB_RAIL_CASCADE', '0');
  const name = () => {
    if (!toggle) return;
    toggle.ariaPressed = String(isOn);
    nameToggle(toggle, `titlebar.railCascade.${isOn ? 'off' : 'on'}`);
  };
  name();
  toggle?.addEventListener('click', () => {
    isOn = !isOn;
    writeStoredJson('HUB_RAIL_CASCADE', isOn ? '1' : '0');
    name();
    onChange();
  });
  return { isOn: () => isOn };
}

/** Kept as a text in JSON; some have the bare digit. */
function isStoredOn(name: 'HUB_RAIL_EXPANDED' | 'HUB_RAIL_CASCADE', fallback: string): boolean {
  // The text '1' and the number 1 both become '1' here; whatever else is stored counts as off.
  return String(readStoredJson<unknown>(name, fallback)) === '1';
}

function nameToggle(toggle: HTMLElement, label: string): void {
  Object.assign(toggle.dataset, { i18nTitle: label, i18nAriaLabel: label });
  // The toggle needs a parent element, as that is what gets translated.
  relocalizeMarkup(toggle.parentElement!);
}

function entryHtml(entry: RailEntry, kind: 'tab' | 'foot'): string {
  // `label` is a stem: 'rail.today' gives 'rail.today.label' and, unless the entry has its own
  // `tip`, 'rail.today.tip'. `target` goes into the tag as a whole attribute, which `show` later
  // reads as `view` or `action`.
  const { target, icon, label, tip = `${label}.tip`, shortcut, opensDialog } = entry;
  const className = kind === 'tab' ? 'vh-rail-tab' : 'vh-rail-foot-btn';
  const keys = shortcut ? `data-shortcut-id="${shortcut}"` : '';
  const popup = opensDialog ? 'aria-haspopup="dialog"' : '';
  return `
    <button type="button" class="${className}" ${target} data-i18n-title="${tip}" ${keys} ${popup}>
      ${iconHtml(icon)}<span class="vh-rail-label" data-i18n="${label}.label"></span>
    </button>`;
}
