// The menu of a note in the graph, where it was asked for.

import { baseName } from '#vault/common/paths/entries.ts';
import './node-menu.css';
import { iconHtml, type UiIcon } from '#base/common/icons.ts';
import { formatShortcut, matchShortcut } from '#base/common/shortcuts.ts';
import { eventBus } from '#base/page/event-bus.ts';
import { translate } from '#base/page/i18n.ts';
import { registerOverlay } from '#base/ui/overlays.ts';
import type { Publishing, PublishStatus } from '#contract/channels/publish.ts';

export interface NodeMenuOptions {
  resolveTitle(id: string): string;
  /** What can be done with a note; the menu offers nothing else. */
  actions: Partial<Record<NodeAction, (id: string) => unknown>>;
  /** Asked before each opening. */
  publishing?: Publishing;
}

type NodeAction = 'open' | 'open-window' | 'apply-firmware' | 'apply-partner' | 'rename' | 'delete';

interface Entry {
  id: NodeAction | 'copy-path' | 'publish' | 'publish-copy-link';
  icon: UiIcon;
  label: string;
  /** Keys that choose it while the menu is open. */
  hint?: string;
}

const MARGIN = 12;
const LEAVING_MS = 200;
/** A second click elsewhere, or Escape, still finds nothing in its way. */
const OPENING_MS = 100;

const NODE_MENU_ITEMS: readonly (readonly Entry[])[] = [
  [
    { id: 'open', icon: 'book', label: 'nodeMenu.open', hint: '↵' },
    { id: 'open-window', icon: 'window', label: 'nodeMenu.openWindow', hint: 'mod+shift+O' },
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
];

const PUBLISH_ITEMS: Record<PublishStatus['kind'], Entry> = {
  unpublished: { id: 'publish', icon: 'globe', label: 'publishHosted.tree.publishNote' },
  published: { id: 'publish-copy-link', icon: 'link', label: 'publishHosted.menu.copyLink' },
};
const PUBLISH_ACTIONS = new Map([
  ['publish', 'publish'],
  ['publish-copy-link', 'publishCopyLink'],
]);

export function createNodeContextMenu(options: NodeMenuOptions) {
  const { resolveTitle, publishing } = options;
  const actions: Partial<Record<string, (id: string) => unknown>> = {
    ...options.actions,
    async 'copy-path'(id) {
      await navigator.clipboard.writeText(id);
      eventBus.emit('toast:success', { message: translate('nodeMenu.pathCopied') });
    },
  };
  const offered = NODE_MENU_ITEMS.map((group) => group.filter(({ id }) => actions[id])).filter(
    (group) => group.length > 0,
  );
  const dom = document.createElement('div');
  dom.id = 'node-context-menu';
  dom.className = 'ncm-root ctl-menu';
  dom.role = 'menu';
  dom.hidden = true;
  document.body.append(dom);
  let shownFor: string | null = null;
  let status: PublishStatus | undefined;
  let latest = 0;
  let isComing = false;

  function close(): void {
    latest++;
    isComing = false;
    if (shownFor === null) return;
    shownFor = null;
    dom.classList.remove('ncm-on');
    setTimeout(() => {
      dom.hidden = shownFor === null;
    }, LEAVING_MS);
  }

  function render(id: string): void {
    const head = document.createElement('header');
    head.className = 'ncm-head';
    const title = resolveTitle(id) || baseName(id);
    head.append(textSpan('ncm-head-title', title), textSpan('ncm-head-path', id));
    const list = document.createElement('ul');
    list.className = 'ncm-list';
    const groups = status ? [...offered, [PUBLISH_ITEMS[status.kind]]] : offered;
    for (const entries of groups) {
      if (list.hasChildNodes()) {
        const divider = document.createElement('li');
        divider.className = 'ncm-divider ctl-pop-sep';
        list.append(divider);
      }
      list.append(...entries.map(itemElement));
    }
    dom.replaceChildren(head, list);
  }

  async function run(action: string, id: string): Promise<void> {
    try {
      await actions[action]?.(id);
    } catch (error) {
      console.warn(`[node-menu] ${action}`, error);
    }
  }

  dom.addEventListener('click', ({ target }) => {
    const item = (target as Element).closest<HTMLElement>('[data-action]');
    const id = shownFor;
    if (!item || id === null) return;
    close();
    const action = item.dataset.action!;
    const publish = PUBLISH_ACTIONS.get(action);
    if (publish === undefined) queueMicrotask(() => void run(action, id));
    else if (status) publishing?.run(publish, { kind: 'note', path: id }, status);
  });
  dom.addEventListener('keydown', (event) => {
    const items = [...dom.querySelectorAll<HTMLElement>('[data-action]')];
    const at = items.indexOf(document.activeElement as HTMLElement);
    const next = { ArrowDown: at + 1, ArrowUp: at - 1 }[event.key];
    const called = NODE_MENU_ITEMS.flat().find(
      ({ hint }) => hint?.startsWith('mod') && matchShortcut(event, hint),
    );
    if (called) items.find(({ dataset }) => dataset.action === called.id)?.click();
    else if (next !== undefined) items.at(next % items.length)?.focus();
    else if (event.key === 'Enter') items[at]?.click();
    else return;
    event.preventDefault();
  });
  document.addEventListener(
    'mousedown',
    ({ target }) => {
      if (shownFor !== null && !dom.contains(target as Node)) close();
    },
    true,
  );
  registerOverlay({ el: dom, close, isOpen: () => shownFor !== null || isComing });

  return {
    async open(id: string, { clientX, clientY }: { clientX: number; clientY: number }) {
      const turn = ++latest;
      isComing = true;
      const [fresh] = await Promise.all([
        statusOf(id, publishing),
        new Promise((resolve) => setTimeout(resolve, OPENING_MS)),
      ]);
      if (turn !== latest) return;
      isComing = false;
      shownFor = id;
      status = fresh;
      render(id);
      dom.hidden = false;
      const { width, height } = dom.getBoundingClientRect();
      dom.style.left = `${Math.max(MARGIN, Math.min(clientX, innerWidth - width - MARGIN))}px`;
      dom.style.top = `${Math.max(MARGIN, Math.min(clientY, innerHeight - height - MARGIN))}px`;
      dom.classList.add('ncm-on');
      dom.querySelector<HTMLElement>('[data-action]')?.focus();
    },
    close,
    isOpen: () => shownFor !== null,
  };
}

/** Undefined when it could not be learnt: then the menu offers nothing to publish. */
async function statusOf(
  path: string,
  publishing: NodeMenuOptions['publishing'],
): Promise<PublishStatus | undefined> {
  try {
    return await publishing?.statusOf({ kind: 'note', path });
  } catch {
    return undefined;
  }
}

function itemElement({ id, icon, label, hint }: Entry): HTMLElement {
  const item = document.createElement('li');
  item.className = 'ncm-item ctl-item';
  item.role = 'menuitem';
  item.tabIndex = -1;
  item.dataset.action = id;
  if (id === 'delete') item.classList.add('ctl-item-danger');
  const sign = textSpan('ncm-icon ctl-item-ico', '');
  sign.innerHTML = iconHtml(icon);
  item.append(sign, textSpan('ncm-label ctl-item-title', translate(label)));
  if (hint) {
    const keys = hint.startsWith('mod') ? formatShortcut(hint) : hint;
    item.append(textSpan('ncm-hint ctl-item-aside', keys));
  }
  return item;
}

function textSpan(className: string, text: string): HTMLElement {
  const span = document.createElement('span');
  span.className = className;
  span.textContent = text;
  return span;
}
