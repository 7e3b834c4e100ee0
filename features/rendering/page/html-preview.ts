// HTML that a note holds, shown as a page that can run nothing and reach nobody.

import { iconHtml } from '#base/common/icons.ts';
import { translate } from '#base/page/i18n.ts';
import { injectPreviewCsp } from '../common/preview-policy.ts';
import { whenNear } from './near.ts';
import { createTabStrip } from './tab-strip.ts';

const DEFAULT_HEIGHT = 240; // pixels

/** With more frames on the page than this, further ones load when one comes near. */
const MOST_AT_ONCE = 12;

export function enhanceHtmlPreview(wrapper: HTMLElement): void {
  wrapper.dataset.rb = '';
  const figure = wrapper.querySelector<HTMLElement>(':scope > figure.zr-code');
  if (!figure) return;
  const source = figure.querySelector('pre > code')?.textContent ?? '';
  const height = Number.parseInt(wrapper.dataset.previewHeight ?? '', 10);
  const stage = createPreviewStage(source, Number.isFinite(height) ? height : null);

  const bar = document.createElement('div');
  bar.className = 'zr-preview-bar';
  const strip = document.createElement('div');
  strip.className = 'zr-preview-tabs';
  const tabs = ['reading.preview.tab', 'reading.preview.code'].map((key) => {
    const tab = document.createElement('button');
    tab.className = 'zr-preview-tab';
    tab.textContent = translate(key);
    return tab;
  });
  strip.append(...tabs);
  const reload = document.createElement('button');
  reload.type = 'button';
  reload.className = 'zr-preview-reload';
  reload.ariaLabel = reload.title = translate('reading.preview.reload');
  reload.innerHTML = iconHtml('reset');
  reload.addEventListener('click', (event) => {
    event.stopPropagation();
    reloadPreviewStage(stage, source);
    reload.classList.remove('zr-spin');
    void reload.offsetWidth; // starts the animation anew
    reload.classList.add('zr-spin');
  });
  bar.append(strip, reload);
  wrapper.prepend(bar, stage);
  createTabStrip(strip, tabs, [stage, figure], (index) => {
    reload.hidden = index !== 0;
  }).select(0);
  wrapper.classList.add('zr-rb-in');
}

export function createPreviewStage(html: string, height: number | null): HTMLElement {
  const stage = document.createElement('div');
  stage.className = 'zr-preview-stage';
  stage.style.height = `${height ?? DEFAULT_HEIGHT}px`;
  const load = () => reloadPreviewStage(stage, html);
  if (window.length < MOST_AT_ONCE) load();
  else whenNear(stage, load);
  return stage;
}

function reloadPreviewStage(stage: HTMLElement, html: string): void {
  stage.replaceChildren(createPreviewFrame(html));
}

function createPreviewFrame(html: string): HTMLIFrameElement {
  const frame = document.createElement('iframe');
  frame.setAttribute('sandbox', '');
  frame.referrerPolicy = 'no-referrer';
  frame.loading = 'lazy';
  frame.title = translate('reading.preview.frameTitle');
  frame.srcdoc = injectPreviewCsp(previewDocument(html));
  return frame;
}

function previewDocument(html: string): string {
  const scheme = document.body.dataset.theme === 'light' ? 'light' : 'dark';
  return `<!doctype html><html><head><meta charset="utf-8"><style>:root{color-scheme:${scheme}}body{margin:14px;font:14px/1.5 system-ui,sans-serif}</style></head><body>${html}</body></html>`;
}
