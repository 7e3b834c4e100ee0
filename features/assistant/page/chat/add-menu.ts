// The "+" of the field: what can go with a message, and how it is to be answered.

import { escapeHtml } from '#base/common/escape-html.ts';
import { iconHtml } from '#base/common/icons.ts';
import { translate } from '#base/page/i18n.ts';
import { createElement } from '#base/ui/markup.ts';
import { createButtonMenu, menuItem } from './menu-keys.ts';

/**
 * Builds the menu behind the "+" button: a main list and one sub view that holds either modes or
 * authors. `view` says which is showing, and opening or closing resets it to the main list, which
 * is rebuilt from the options so that it shows their present values. Choices close the menu before
 * they run, except the web switch, which stays open and waits for its result. Loading authors and
 * switching the web are asynchronous, so both check what is on screen before they change it.
 */
export interface AddMenuOptions {
  attach(): void;
  webAllowed(): boolean;
  setWebAllowed(on: boolean): Promise<{ ok: boolean; enabled: boolean }>;
  modes(): readonly { id: string; label: string; hint: string; isCustom: boolean }[];
  activeMode(): string | null;
  /** Null for none. */
  selectMode(id: string | null): void;
  createMode(): void;
  /** Shows those of the user, each with a way to delete it. */
  deleteModes(): void;
  /** Without them nobody can be talked to. */
  authors?: (() => Promise<readonly { name: string }[]>) | undefined;
  activeAuthor(): string | null;
  selectAuthor(name: string): void;
  openBackground?: (() => void) | undefined;
}

/**
 * These names are also the `data-item` ids of the entries that open the views, which is how the
 * focus finds its way back.
 */
type SubMenu = 'mode' | 'author';

export function createAddMenu(options: AddMenuOptions) {
  const root = createElement(`
    <div class="kchat-add-wrap">
      <button type="button" class="kchat-attach-add btn-icon btn-sm" aria-haspopup="menu" aria-expanded="false"
        data-i18n-title="kivoChat.composer.actions" data-i18n-aria-label="kivoChat.composer.actions">${iconHtml('plus')}</button>
      <div class="kchat-add-menu ctl-menu ctl-pop" role="menu" hidden>
        <div class="kchat-add-list"></div>
        <div class="kchat-add-sub" role="group" hidden></div>
        <p class="kchat-menu-status ui-hint" role="status"></p>
      </div>
    </div>`);
  const [button, menu] = [...root.children] as [HTMLButtonElement, HTMLElement];
  const [list, sub, status] = [...menu.children] as [HTMLElement, HTMLElement, HTMLElement];
  let view: SubMenu | null = null;
  let isSwitching = false;
  // Number of the newest request for authors; an answer to an older one is ignored.
  let latestAuthors = 0;

  const popup = createButtonMenu({
    root,
    button,
    menu,
    onOpen: showMain,
    onClose: showMain,
    // Returns true when it stepped back from a sub view, and false on the main list, where there
    // is nothing to go back to.
    onBack() {
      if (!view) return false;
      const left = view;
      showMain();
      list.querySelector<HTMLElement>(`[data-item="${left}"]`)?.focus();
      return true;
    },
  });
  menu.addEventListener('keydown', (event) => {
    const item = event.target as Element;
    // The right arrow acts as a click on entries that open a sub view; on others it is left alone.
    if (event.key !== 'ArrowRight' || !item.matches('[aria-haspopup]')) return;
    event.preventDefault();
    (item as HTMLElement).click();
  });

  function showMain(): void {
    view = null;
    status.textContent = '';
    sub.hidden = true;
    list.hidden = false;
    const { authors, openBackground } = options;
    // The id serves as the translation key too, so a new entry needs a text under
    // `kivoChat.composer` with the same name.
    const item = (id: string, icon: Parameters<typeof iconHtml>[0], onClick: () => void) => ({
      id,
      icon: iconHtml(icon),
      onClick,
      label: translate(`kivoChat.composer.${id}`),
    });
    // Without an active mode, or with one no longer in the list, this is undefined and the entry
    // shows no value.
    const mode = options.modes().find(({ id }) => id === options.activeMode());
    list.replaceChildren(
      menuItem(item('attach', 'files', () => leave(options.attach))),
      menuItem({
        ...item('web', 'globe', () => void switchWeb()),
        role: 'menuitemcheckbox',
        isChecked: options.webAllowed(),
        aside: '<span class="kchat-switch ctl-switch"></span>',
      }),
      opensMore(menuItem({ ...item('mode', 'hat', showModes), aside: asideHtml(mode?.label) })),
      ...(authors
        ? [
            opensMore(
              menuItem({
                ...item('author', 'book', () => void showAuthors(authors)),
                aside: asideHtml(options.activeAuthor()),
              }),
            ),
          ]
        : []),
      ...(openBackground
        ? [menuItem(item('background', 'palette', () => leave(openBackground)))]
        : []),
    );
    showSwitch();
  }

  /** The menu goes before what was chosen comes: it may want the focus. */
  function leave(run: () => void): void {
    popup.close();
    run();
  }

  // The drawn switch copies the state of its menu entry, so it has to run after each change to
  // that entry.
  function showSwitch(): void {
    const web = list.querySelector('[data-item="web"]')!;
    web.querySelector('.kchat-switch')!.ariaChecked = web.ariaChecked;
  }

  async function switchWeb(): Promise<void> {
    // Ignores clicks while a change is under way, so two requests cannot overlap.
    if (isSwitching) return;
    isSwitching = true;
    status.textContent = '';
    const refused = { ok: false, enabled: false };
    // A rejection becomes a refusal, so the lines below still run and the switch is released.
    const result = await options.setWebAllowed(!options.webAllowed()).catch(() => refused);
    isSwitching = false;
    if (!result.ok) status.textContent = translate('kivoChat.composer.webFailed');
    // Looked up after the wait, because the list may have been rebuilt in the meantime.
    const web = list.querySelector('[data-item="web"]');
    if (!web || !result.ok) return;
    // Shows the state that was reported back, which need not be the one asked for.
    web.ariaChecked = String(result.enabled);
    showSwitch();
  }

  // Replaces the main list with a back entry and the given items. It can be called again for the
  // same view, as showAuthors does when loading ends.
  function showSub(which: SubMenu, ...items: HTMLElement[]): void {
    view = which;
    list.hidden = true;
    sub.hidden = false;
    const label = translate(`kivoChat.composer.${which}`);
    sub.ariaLabel = label;
    const back = menuItem({
      id: 'back',
      label,
      icon: iconHtml('back'),
      className: 'kchat-add-back',
      onClick: () => {
        showMain();
        list.querySelector<HTMLElement>(`[data-item="${which}"]`)?.focus();
      },
    });
    back.ariaLabel = `${translate('kivoChat.composer.back')} — ${label}`;
    sub.replaceChildren(back, ...items);
    // Comes last, once the new items are in place, because the entry that had the focus may now be
    // hidden or gone.
    popup.focusCurrent();
  }

  function showModes(): void {
    const active = options.activeMode();
    // The null id stands for no mode. It is checked when activeMode gives null, and its item id
    // becomes `mode:none`.
    const choice = (id: string | null, label: string, hint = '') =>
      menuItem({
        id: `mode:${id ?? 'none'}`,
        label,
        hint,
        role: 'menuitemradio',
        isChecked: id === active,
        onClick: () => leave(() => options.selectMode(id)),
      });
    const change = (id: 'newMode' | 'deleteMode', run: () => void) =>
      menuItem({
        id: `mode:${id}`,
        label: translate(`kivoChat.composer.${id}`),
        className: 'kchat-add-new',
        onClick: () => leave(run),
      });
    const modes = options.modes();
    showSub(
      'mode',
      choice(null, translate('kivoChat.role.none')),
      ...modes.map(({ id, label, hint }) => choice(id, label, hint)),
      change('newMode', options.createMode),
      ...(modes.some(({ isCustom }) => isCustom)
        ? [change('deleteMode', options.deleteModes)]
        : []),
    );
  }

  async function showAuthors(read: NonNullable<AddMenuOptions['authors']>): Promise<void> {
    // If the user goes back and opens the authors again while the first request is pending, that
    // one holds 1 and the counter 2, so its answer is dropped. The view test covers leaving
    // without returning, closing the menu included.
    const request = ++latestAuthors;
    const note = (key: string) =>
      createElement(`<p class="kchat-add-note" data-i18n="kivoChat.composer.${key}"></p>`);
    showSub('author', note('authorsLoading'));
    // Null means the reading failed and an empty list means there are no authors; the two get
    // different notes.
    const authors = await read().catch(() => null);
    if (request !== latestAuthors || view !== 'author') return;
    if (!authors || authors.length === 0) {
      showSub('author', note(authors ? 'authorsEmpty' : 'authorsFailed'));
      return;
    }
    const active = options.activeAuthor();
    const rows = authors.map(({ name }) =>
      menuItem({
        id: `author:${name}`,
        label: name,
        role: 'menuitemradio',
        isChecked: name === active,
        onClick: () => leave(() => options.selectAuthor(name)),
      }),
    );
    showSub('author', ...rows);
  }

  return {
    root,
    button,
    open: popup.open,
    close: popup.close,
    isOpen: popup.isOpen,
    refresh(): void {
      // Rebuilds the main list if it is open. A sub view is left alone, since a rebuild would
      // throw the user out of it, and a closed menu is rebuilt on opening.
      if (popup.isOpen() && !view) showMain();
    },
  };
}

function opensMore(item: HTMLButtonElement): HTMLButtonElement {
  item.ariaHasPopup = 'menu';
  item.ariaExpanded = 'false';
  return item;
}

/**
 * An absent value leaves its place empty but keeps the arrow. The value is escaped because it goes
 * into markup.
 */
function asideHtml(value: string | null | undefined): string {
  return `<span class="ctl-item-aside"><span class="kchat-add-value">${escapeHtml(value ?? '')}</span> <span class="kchat-add-chev" aria-hidden="true">›</span></span>`;
}
