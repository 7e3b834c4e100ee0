// The menu of a note in the graph, where it was asked for.

import { iconHtml, type UiIcon } from '../../../common/icons.ts';
import { formatShortcut } from '../../../common/shortcuts.ts';
import { translate } from '../../core/i18n.ts';

/**
 * `resolveTitle` may return an empty string; the menu then shows the last segment of the id.
 */
export interface NodeMenuOptions {
  resolveTitle(id: string): string;
  onAction(action: string, id: string): void;
  /** Actions whose panels do not exist yet: they show, and cannot be chosen. */
  unavailable?: readonly string[];
}

/**
 * `label` is a translation key. A `hint` that begins with `mod` is a shortcut to be formatted;
 * others show as they stand.
 */
interface Entry {
  id: string;
  icon: UiIcon;
  label: string;
  hint?: string;
}

/**
 * Pixels kept free between the menu and the window's edges.
 */
const MARGIN = 12;
const LEAVING_MS = 200;
/** A second click elsewhere, or Escape, still finds nothing in its way. */
const OPENING_MS = 100;

/**
 * Each inner array is a group, and a divider separates it from the one before.
 */
const NODE_MENU_ITEMS: readonly (readonly Entry[])[] = [
  [
    { id: 'open', icon: 'book', label: 'nodeMenu.open', hint: '↵' },
    { id: 'open-window', icon: 'window', label: 'nodeMenu.openWindow' },
  ],
  [
    { id: 'apply-firmware', icon: 'brain', label: 'nodeMenu.applyFirmware', hint: 'mod+J' },
    { id: 'apply-partner', icon: 'robot', label: 'nodeMenu.applyPartner' },
  ],
  [
    { id: 'rename', icon: 'edit', label: 'nodeMenu.rename' },
    { id: 'delete', icon: 'trash', label: 'nodeMenu.delete' },
  ],
  [{ id: 'copy-path', icon: 'clipboard', label: 'tree.ctx.copyPath' }],
  [{ id: 'publish', icon: 'globe', label: 'publishHosted.tree.publishNote' }],
];

/**
 * Builds one menu element that is filled anew for each note. Its listeners on the document and the
 * window are not taken off again, so one call per page is enough.
 */
export function createNodeContextMenu({
  resolveTitle,
  onAction,
  unavailable = [],
}: NodeMenuOptions) {
  const dom = document.createElement('div');
  dom.id = 'node-context-menu';
  dom.className = 'ncm-root ctl-menu';
  dom.role = 'menu';
  dom.hidden = true;
  document.body.append(dom);
  // The note whose menu is showing, or null. It is set when the menu appears, not when `open` is
  // called.
  let shownFor: string | null = null;
  // Counts calls of `open` and `close`, so that a delayed opening can tell whether it is still
  // wanted.
  let latest = 0;

  function close(): void {
    // Comes before the early return, because an opening that still waits has not set `shownFor`
    // yet and must be called off too.
    latest++;
    if (shownFor === null) return;
    shownFor = null;
    dom.classList.remove('ncm-on', 'on');
    setTimeout(() => {
      dom.hidden = shownFor === null;
    }, LEAVING_MS);
  }

  function render(id: string): void {
    // For `a/b.md` the fallback is `b.md`; an id without a slash is taken whole.
    const title = resolveTitle(id) || id.slice(id.lastIndexOf('/') + 1);
    const head = document.createElement('header');
    head.className = 'ncm-head';
    head.append(textSpan('ncm-head-title', title), textSpan('ncm-head-path', id));
    const list = document.createElement('ul');
    list.className = 'ncm-list';
    NODE_MENU_ITEMS.forEach((entries, index) => {
      if (index > 0)
        list.append(Object.assign(document.createElement('li'), { className: 'ncm-divider' }));
      list.append(...entries.map((entry) => itemElement(entry, unavailable.includes(entry.id))));
    });
    dom.replaceChildren(head, list);
  }

  dom.addEventListener('click', ({ target }) => {
    const item = (target as Element).closest<HTMLElement>('[data-action]');
    // Kept before `close`, which sets `shownFor` to null.
    const id = shownFor;
    if (!item || id === null || item.ariaDisabled === 'true') return;
    close();
    // The action runs after this handler has returned, with the menu already closing.
    queueMicrotask(() => onAction(item.dataset.action!, id));
  });
  dom.addEventListener('keydown', (event) => {
    const items = [...dom.querySelectorAll<HTMLElement>('[data-action]:not([aria-disabled])')];
    const at = items.indexOf(document.activeElement as HTMLElement);
    const next = { ArrowDown: at + 1, ArrowUp: at - 1 }[event.key];
    // Both ends wrap. With three items, down from the last gives 3 % 3 = 0, the first; up from the
    // first gives -1, which `at` reads as the last.
    if (next !== undefined) items.at(next % items.length)?.focus();
    else if (event.key === 'Enter') items[at]?.click();
    else return;
    event.preventDefault();
  });
  // Listens in the capture phase, so that a handler further in that stops the event cannot keep
  // the menu open.
  document.addEventListener(
    'mousedown',
    ({ target }) => {
      if (shownFor !== null && !dom.contains(target as Node)) close();
    },
    true,
  );
  window.addEventListener('keydown', (event) => {
    if (event.key !== 'Escape') return;
    // Escape keeps its default effect when no menu shows.
    if (shownFor !== null) event.preventDefault();
    close(); // also one that is about to open
  });

  return {
    open(id: string, { clientX, clientY }: { clientX: number; clientY: number }): void {
      const turn = ++latest;
      render(id);
      // A hidden element has no size. It is laid out far outside the window first, so that it can
      // be measured before it gets its place.
      dom.style.left = dom.style.top = '-9999px';
      dom.hidden = false;
      setTimeout(() => {
        // Of two calls within 100 ms, the first finds `latest` one ahead of its `turn` and gives
        // up.
        if (turn !== latest) return;
        const { width, height } = dom.getBoundingClientRect();
        // In a window 1000 wide, a menu of 200 asked for at 950 lands at 1000 - 200 - 12 = 788.
        // The outer `max` wins when the menu is too big for the window: its left and top edges
        // stay visible.
        dom.style.left = `${Math.max(MARGIN, Math.min(clientX, innerWidth - width - MARGIN))}px`;
        dom.style.top = `${Math.max(MARGIN, Math.min(clientY, innerHeight - height - MARGIN))}px`;
        dom.classList.add('ncm-on', 'on');
        shownFor = id;
        // The menu's own key listener hears the arrows only while the focus is inside it.
        dom.querySelector<HTMLElement>('[data-action]')?.focus();
      }, OPENING_MS);
    },
    close,
    isOpen: () => shownFor !== null,
  };
}

function itemElement({ id, icon, label, hint }: Entry, isDisabled: boolean): HTMLElement {
  const item = document.createElement('li');
  item.className = 'ncm-item ctl-item';
  item.role = 'menuitem';
  // Lets a script focus the item without adding it to the Tab order.
  item.tabIndex = -1;
  item.dataset.action = id;
  if (isDisabled) {
    // The click handler and the arrow keys both go by this attribute; the class is for looks.
    item.ariaDisabled = 'true';
    item.classList.add('ncm-item-disabled');
  }
  const sign = textSpan('ncm-icon ctl-item-ico', '');
  sign.innerHTML = iconHtml(icon);
  item.append(sign, textSpan('ncm-label ctl-item-title', translate(label)));
  if (hint) {
    const keys = hint.startsWith('mod') ? formatShortcut(hint) : hint;
    item.append(textSpan('ncm-hint ctl-item-aside', keys));
  }
  return item;
}

/**
 * Sets `textContent`, so a title or path with angle brackets shows literally.
 */
function textSpan(className: string, text: string): HTMLElement {
  const span = document.createElement('span');
  span.className = className;
  span.textContent = text;
  return span;
}
