// Beside the chosen note: what it is, what to do with it, and where its links lead.

import { onPageEvent } from '#base/page/page-events.ts';
import { textElement } from '#base/ui/markup.ts';
import { rebasePath } from '#vault/common/paths/entries.ts';
import { backlinksOf } from '../../common/backlinks.ts';
import { LAYER_NAMES } from '../../common/types.ts';
import './info-panel.css';
import { iconHtml } from '#base/common/icons.ts';
import { eventBus } from '#base/page/event-bus.ts';
import { translate } from '#base/page/i18n.ts';
import { registerRelocalizer } from '#base/page/relocalize.ts';
import { summaryOfNote } from '#vault/page/note-index/slot.ts';
import { type InfoNode, type PrimaryAction, primaryActionOf } from './info-rules.ts';

export interface InfoPanelOptions {
  nodeById: ReadonlyMap<string, InfoNode>;
  onSelectLink(id: string): void;
  /** Defaults to never. */
  isSRDue?(id: string): boolean;
  onPrimaryAction(kind: PrimaryAction, id: string): void;
}

const LAYER_COLORS = ['#5f7da8', '#29c7e8', '#3bd6a7', '#ffcf5a'];
const SHOWN_LINKS = 12;

const ACTIONS: Record<PrimaryAction, { sign: string; key: string }> = {
  moc: { sign: '◉', key: 'info.action.moc' },
  'sr-due': { sign: iconHtml('spark'), key: 'info.action.review' },
  incomplete: { sign: iconHtml('edit'), key: 'info.action.complete' },
  normal: { sign: '↗', key: 'common.open' },
};

export function createNodeInfoPanel(options: InfoPanelOptions) {
  const { nodeById, onSelectLink, isSRDue = () => false, onPrimaryAction } = options;
  const dom = document.getElementById('info')!;
  let shownId = '';
  const part = (name: string) => dom.querySelector<HTMLElement>(`#info-${name}`)!;
  const write = (name: string, value: string | number) => {
    part(name).textContent = String(value);
  };

  function showLinks(side: 'out' | 'in', ids: readonly string[] = []): void {
    const links = ids.flatMap((id) => nodeById.get(id) ?? []);
    const list = part(`${side}-list`);
    part(`${side}-wrap`).hidden = links.length === 0;
    write(`${side}-count`, links.length);
    const row = ({ id, title, layer_index: layer = 0 }: InfoNode) => {
      const item = document.createElement('button');
      item.type = 'button';
      item.className = 'linkitem ui-row';
      item.title = id;
      const dot = document.createElement('span');
      dot.className = 'i ui-dot';
      dot.style.background = LAYER_COLORS[layer] ?? LAYER_COLORS[0]!;
      const name = document.createElement('span');
      name.className = 'n ui-row-t';
      name.textContent = title || id;
      item.append(dot, name);
      item.addEventListener('click', () => onSelectLink(id));
      return item;
    };
    list.replaceChildren(...links.slice(0, SHOWN_LINKS).map(row));
    if (links.length <= SHOWN_LINKS) return;
    const more = document.createElement('button');
    more.type = 'button';
    more.className = 'more btn-ghost btn-sm';
    more.textContent = `+${links.length - SHOWN_LINKS} more`;
    more.addEventListener('click', () => {
      list.replaceChildren(...links.map(row));
      (list.children[SHOWN_LINKS] as HTMLElement).focus();
    });
    list.append(more);
  }

  function showHeader(header: InfoNode['frontmatter'] = {}): void {
    const entries = Object.entries(header).filter(([key]) => key !== 'tags');
    part('fm-wrap').hidden = entries.length === 0;
    part('fm').replaceChildren(
      ...entries.flatMap(([key, value]) => [
        textElement('div', 'k', key),
        textElement('div', 'v', headerText(value)),
      ]),
    );
  }

  function fill(node: InfoNode): void {
    const { id, layer_index: layer, tags = [] } = node;
    const summary = summaryOfNote(node);
    write('title', node.title ?? '');
    part('path').replaceChildren(...breakablePath(id));
    write('out', node.outgoing ?? 0);
    const backlinks = backlinksOf(node);
    write('in', backlinks.length);
    write('tot', new Set([...(node.outgoing_links ?? []), ...backlinks]).size);
    write('layer', layer === undefined ? '—' : `${LAYER_NAMES[layer] ?? '—'} (L${layer})`);
    const kind = primaryActionOf(node, summary, isSRDue(id));
    const action = part('primary-cta');
    action.dataset.kind = kind;
    action.innerHTML = `${ACTIONS[kind].sign} ${translate(ACTIONS[kind].key)}`;
    action.onclick = () => onPrimaryAction(kind, id);
    part('summary-wrap').hidden = summary === '';
    write('summary', summary);
    part('tags-wrap').hidden = tags.length === 0;
    part('tags').replaceChildren(...tags.map((tag) => textElement('span', 'tag ctl-chip', tag)));
    showLinks('out', node.outgoing_links);
    showLinks('in', backlinks);
    showHeader(node.frontmatter);
  }

  /** The vault or the language changed under what is shown. */
  function refresh(): void {
    const node = dom.classList.contains('on') && nodeById.get(shownId);
    if (!node) return;
    const focused = dom.querySelector<HTMLElement>('.linkitem:focus')?.title;
    fill(node);
    if (focused === undefined) return;
    const links = [...dom.querySelectorAll<HTMLElement>('.linkitem')];
    links.find(({ title }) => title === focused)?.focus({ preventScroll: true });
  }
  eventBus.on('graph:changed', refresh);
  eventBus.on('graph:notes-changed', refresh);
  eventBus.on('flashcards:session-ended', refresh); // nothing may be due any more
  registerRelocalizer(refresh);
  onPageEvent('orvane:note-renamed', ({ oldPath, newPath }) => {
    shownId = rebasePath(shownId, oldPath, newPath) ?? shownId;
    queueMicrotask(refresh); // after the notes have their new paths
  });

  return {
    render(id: string): void {
      const node = nodeById.get(id);
      if (!node) return;
      shownId = id;
      const isWalked = dom.querySelector(':focus-visible') !== null;
      fill(node);
      if (isWalked) part('primary-cta').focus();
      dom.classList.add('on', 'with-sel');
      dom.scrollTop = 0;
      document.body.classList.add('info-open');
    },
  };
}

/** A long path breaks after its folders. */
function breakablePath(path: string): (string | Node)[] {
  const [first = '', ...rest] = path.split(/(?<=\/)/);
  return [first, ...rest.flatMap((part) => [document.createElement('wbr'), part])];
}

/** Links as they read in a note. */
function headerText(value: unknown): string {
  if (value === null || value === undefined) return '—';
  const text = Array.isArray(value) ? value.join(', ') : String(value);
  return text.replace(/!?\[\[(?:[^[\]|]*\|)?([^[\]]*)\]\]/g, '$1');
}
