// The open windows as tabs, a bar above each zone. A tab can be dragged to another zone.

import './windows.css';
import { escapeHtml } from '../../common/escape-html.ts';
import { translate } from '../../page/i18n.ts';
import { registerRelocalizer, relocalizeMarkup } from '../../page/relocalize.ts';
import { layoutPixels, workArea } from './layout.ts';
import type { ManagedWindowSpec } from './managed-window.ts';
import { panelManager } from './panels.ts';
import { snapZoneAt, tabDropAction, type WindowZone, zoneSpan } from './rules.ts';

export interface TabStripPorts {
  label(spec: ManagedWindowSpec): string;
  spec(id: string): ManagedWindowSpec | undefined;
  focus(id: string): void;
  zone(id: string): WindowZone | null;
  snap(id: string, zone: WindowZone): void;
  /** For another that takes its place. */
  pushAside(id: string, zone: WindowZone): void;
  isOccupied(id: string, zone: WindowZone, isSubTab: boolean): boolean;
  occupantOfSide(id: string, zone: WindowZone): string | null;
  /** The room changed. */
  relayout(): void;
}

/** The windows of one zone, the front one last. */
export interface ZoneBar {
  zone: WindowZone;
  windows: readonly ManagedWindowSpec[];
}

export type TabStrip = ReturnType<typeof createTabStrip>;

const DRAG_START_PX = 6;
const NEAREST = { block: 'nearest', inline: 'nearest' } as const;

export function createTabStrip(ports: TabStripPorts) {
  let drawn = '';
  const dom = document.createElement('div');
  dom.id = 'wm-tabs';
  document.body.append(dom);
  const rows = () => dom.querySelectorAll('.wm-zone-tabs');
  dom.addEventListener('click', ({ target }) => {
    const part = (target as Element).closest<HTMLElement>(
      '[data-wm-closetab], [data-wm-close], [data-wm-tab]',
    );
    if (!part) return;
    const { wmClosetab, wmTabwin, wmClose, wmTab, wmTabid } = part.dataset;
    if (wmClosetab !== undefined) {
      attempt('closeTab', () => ports.spec(wmTabwin ?? '')?.onCloseTab?.(wmClosetab));
    } else if (wmClose !== undefined) {
      attempt('close', () => ports.spec(wmClose)?.close());
    } else if (wmTab !== undefined) {
      ports.focus(wmTab);
      if (wmTabid !== undefined) {
        attempt('selectTab', () => ports.spec(wmTab)?.onSelectTab?.(wmTabid));
      }
    }
  });
  dom.addEventListener('keydown', ({ key, target }) => {
    if (key === 'Delete') (target as Element).querySelector<HTMLElement>('.wm-tab-x')?.click();
  });
  dom.addEventListener('pointerdown', (event) => {
    const target = event.target as Element;
    const tab = target.closest<HTMLElement>('[data-wm-tab]');
    if (event.button !== 0 || !tab || target.closest('.wm-tab-x')) return;
    dragTab(tab, event, ports);
  });
  dom.addEventListener(
    'wheel',
    ({ target, deltaY }) => {
      (target as Element).closest('.wm-zone-tabs')?.scrollBy(deltaY, 0);
    },
    { passive: true },
  );
  window.addEventListener('resize', ports.relayout);
  registerRelocalizer(ports.relayout);
  new MutationObserver(ports.relayout).observe(document.body, { attributeFilter: ['class'] });

  return {
    render(bars: readonly ZoneBar[]): void {
      dom.classList.toggle('on', bars.length > 0);
      dom.ariaLabel = translate('wm.tabs.aria');
      const markup = bars.map((bar) => barMarkup(bar, ports)).join('');
      if (markup === drawn) return;
      drawn = markup;
      const focused = (document.activeElement as HTMLElement | null)?.dataset ?? {};
      const hadFocus = dom.contains(document.activeElement);
      const scrolled = Array.from(rows(), (row) => row.scrollLeft);
      dom.innerHTML = markup;
      relocalizeMarkup(dom);
      for (const [at, row] of rows().entries()) row.scrollLeft = scrolled[at] ?? 0;
      for (const tab of dom.querySelectorAll('.wm-tab-active')) tab.scrollIntoView(NEAREST);
      if (!hadFocus) return;
      const tabs = [...dom.querySelectorAll<HTMLElement>('.wm-tab')];
      const same = tabs.find(
        ({ dataset }) => dataset.wmTab === focused.wmTab && dataset.wmTabid === focused.wmTabid,
      );
      (same ?? dom.querySelector<HTMLElement>('.wm-tab-active'))?.focus(); // it may be closed
    },
  };
}

function barMarkup({ zone, windows }: ZoneBar, ports: TabStripPorts): string {
  const front = windows.at(-1);
  const tabs = windows.map((spec) => tabsMarkup(spec, spec === front, ports)).join('');
  const height = layoutPixels('--chrome-h') || 36;
  return `<div class="wm-zone-bar wm-bar-${zone}" role="group" data-i18n-aria-label="wm.tabs.aria" style="height:${height}px"><div class="wm-zone-tabs">${tabs}</div></div>`;
}

function tabsMarkup(spec: ManagedWindowSpec, isFront: boolean, ports: TabStripPorts): string {
  const id = escapeHtml(spec.id);
  const tabs = spec.tabs?.() ?? [];
  if (tabs.length === 0) {
    const attributes = `data-wm-tab="${id}" data-i18n-title="wm.tab.dragTip"`;
    return tabMarkup(attributes, ports.label(spec), isFront, `data-wm-close="${id}"`);
  }
  const active = spec.activeTabId?.() ?? null;
  return tabs
    .map((tab) => {
      const tabId = escapeHtml(tab.id);
      const attributes = `data-wm-tab="${id}" data-wm-tabid="${tabId}" title="${escapeHtml(tab.label)}"`;
      const close = `data-wm-closetab="${tabId}" data-wm-tabwin="${id}"`;
      return tabMarkup(attributes, tab.label, isFront && tab.id === active, close);
    })
    .join('');
}

function tabMarkup(attributes: string, label: string, isActive: boolean, close: string): string {
  const title = escapeHtml(translate('common.closeNamed', { name: label }));
  return `<button type="button" class="wm-tab${isActive ? ' wm-tab-active' : ''}"${isActive ? ' aria-current="true"' : ''} ${attributes}><span class="wm-tab-label">${escapeHtml(label)}</span><span class="wm-tab-x" ${close} title="${title}" data-i18n-aria-label="common.close">✕</span></button>`;
}

function dragTab(tab: HTMLElement, start: PointerEvent, ports: TabStripPorts): void {
  const { wmTab: id = '', wmTabid: tabId } = tab.dataset;
  const drag = new AbortController();
  const { signal } = drag;
  let isDragging = false;

  window.addEventListener(
    'pointermove',
    ({ clientX, clientY }) => {
      const distance = Math.hypot(clientX - start.clientX, clientY - start.clientY);
      if (!isDragging && distance < DRAG_START_PX) return;
      if (!isDragging) panelManager.bringToFront(`wm:${id}`);
      isDragging = true;
      tab.classList.add('wm-tab-dragging');
      const zone = snapZoneAt(clientX, workArea());
      const fits = zone === ports.zone(id) || !ports.isOccupied(id, zone, tabId !== undefined);
      preview(fits || ports.occupantOfSide(id, zone) !== null ? zone : null);
    },
    { signal },
  );
  window.addEventListener('pointerup', ({ clientX }) => end(clientX), { signal });
  window.addEventListener('pointercancel', ({ clientX }) => end(clientX), { signal });

  function end(x: number): void {
    drag.abort();
    preview(null);
    if (!isDragging) return;
    tab.classList.remove('wm-tab-dragging');
    drop(id, tabId, snapZoneAt(x, workArea()), ports);
  }
}

function drop(id: string, tabId: string | undefined, zone: WindowZone, ports: TabStripPorts): void {
  const currentZone = ports.zone(id) ?? 'full';
  const isSubTab = tabId !== undefined;
  const action = tabDropAction({
    isSubTab,
    currentZone,
    targetZone: zone,
    targetOccupiedByOther: ports.isOccupied(id, zone, isSubTab),
  });
  const detach = ports.spec(id)?.onDetachTab;
  if (action === 'detach' && isSubTab && detach) {
    detach(tabId, zone);
    return;
  }
  if (action === 'swap') {
    const occupant = ports.occupantOfSide(id, zone);
    if (occupant === null) return;
    ports.pushAside(occupant, currentZone);
    ports.snap(id, zone);
  }
  // Where a tab cannot leave its window, the window comes along. A click that slips moves nothing.
  const isMoved = zone !== currentZone && (action === 'move-window' || action === 'detach');
  if (isMoved) ports.snap(id, zone);
  ports.focus(id);
}

let previewElement: HTMLElement | undefined;

/** Shows where the window would lie. */
function preview(zone: WindowZone | null): void {
  if (!previewElement) {
    previewElement = document.createElement('div');
    previewElement.id = 'wm-snap-preview';
    document.body.append(previewElement);
  }
  previewElement.classList.toggle('on', zone !== null);
  if (zone === null) return;
  const gap = layoutPixels('--sheet-gap');
  const { from, to } = zoneSpan(zone, workArea(), gap);
  Object.assign(previewElement.style, {
    top: `${layoutPixels('--chrome-h')}px`,
    left: `${from}px`,
    width: `${to - from}px`,
    bottom: `${gap}px`,
  });
}

function attempt(task: string, run: () => void): void {
  try {
    run();
  } catch (error) {
    console.warn(`[wm] ${task}`, error);
  }
}
