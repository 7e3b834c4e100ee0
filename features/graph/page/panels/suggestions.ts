// A list that folds open: the notes that need a hand. Choosing one selects it in the graph.

import './suggestions.css';
import { escapeHtml } from '#base/common/escape-html.ts';
import { eventBus } from '#base/page/event-bus.ts';
import { translate, translatePlural } from '#base/page/i18n.ts';
import { registerRelocalizer } from '#base/page/relocalize.ts';
import { registerOverlay } from '#base/ui/overlays.ts';
import type { FolderCluster } from '../../common/clusters.ts';
import { looseNotesOf, type Suggestion, suggestionsOf } from './hygiene.ts';
import type { InfoNode } from './info-rules.ts';

export interface SuggestionsOptions {
  /** Both change in place when the vault does. */
  nodes: readonly InfoNode[];
  clusters: ReadonlyMap<string, FolderCluster>;
  onSelect(id: string): void;
}

/** More than anybody goes through at once. */
const MOST_ROWS = 200;
const CLASSES = { orphan: 'ps-orphan', needs_hub: 'ps-hub', weak: 'ps-weak' } as const;

export function createStructureSuggestions({ nodes, clusters, onSelect }: SuggestionsOptions) {
  const toggle = document.getElementById('palace-suggestions-toggle')!;
  const dom = document.getElementById('palace-suggestions')!;
  const list = dom.querySelector<HTMLElement>('#ps-list')!;

  /** Asked for by name, as long as there are some. */
  let isForLoose = false;

  const open = (isOpen: boolean) => {
    for (const element of [dom, toggle]) element.classList.toggle('on', isOpen);
    toggle.ariaExpanded = String(isOpen);
    document.body.classList.toggle('suggestions-open', isOpen);
  };
  const show = (onlyLoose: boolean) => {
    isForLoose = onlyLoose;
    refresh();
    open(true);
    list.scrollTop = 0;
    list.querySelector('button')?.focus();
  };
  toggle.addEventListener('click', () => {
    if (dom.classList.contains('on')) open(false);
    else show(false);
  });
  registerOverlay({ el: dom, close: () => open(false) });
  list.addEventListener('click', ({ target }) => {
    const item = (target as Element).closest<HTMLElement>('[data-target-id]');
    if (item) onSelect(item.dataset.targetId!);
  });

  const buildItems = () => suggestionsOf(nodes, clusters.values());
  function refresh(): void {
    const issues = buildItems();
    toggle.textContent = translatePlural('suggestions.issues', issues.length);
    toggle.classList.toggle('zero', issues.length === 0);
    const loose = isForLoose ? looseNotesOf(nodes) : [];
    const items = loose.length > 0 ? loose : issues;
    dom.querySelector('#ps-count')!.textContent =
      items.length > 0 ? translatePlural('suggestions.found', items.length) : '';
    list.innerHTML =
      items.slice(0, MOST_ROWS).map(itemHtml).join('') ||
      `<div class="ps-empty ui-empty">${translate('suggestions.empty')}</div>`;
  }
  requestIdleCallback(refresh, { timeout: 2000 }); // the start has more urgent things to do
  eventBus.on('graph:changed', refresh);
  registerRelocalizer(refresh);
  return { refresh, buildItems, showLooseNotes: () => show(true) };
}

function itemHtml({ type, title, targetId, count }: Suggestion): string {
  const label = {
    orphan: translate('suggestions.orphan'),
    needs_hub: translate('suggestions.needsMoc'),
    weak: `Low link${count}`,
  }[type];
  const name =
    type === 'needs_hub' ? translate('suggestions.clusterTitle', { key: title, n: count }) : title;
  return `
    <button type="button" class="ps-item ctl-item ${CLASSES[type]}" data-target-id="${escapeHtml(targetId)}">
      <span class="ps-dot ui-dot"></span>
      <span class="ps-text">
        <div class="ps-label">${escapeHtml(label)}</div>
        <div class="ps-title">${escapeHtml(name)}</div>
      </span>
    </button>`;
}
