// Shows a short synthesis of the notes beside its sources; each number in it leads to one.

import { escapeHtml } from '#base/common/escape-html.ts';
import { iconHtml } from '#base/common/icons.ts';
import { eventBus } from '#base/page/event-bus.ts';
import { translate } from '#base/page/i18n.ts';
import { ipcErrorMessage } from '#base/page/ipc-errors.ts';
import { markdownToPlainText } from '#features/notes/page/reader/plain-text.ts';
import { readHostHtml, renderReadMode } from '#features/rendering/page/read-mode.ts';
import type { CrossSourceResult } from '#features/thinking/page/cross-source.ts';
import { basenameTitle } from '#vault/common/header/title.ts';
import { createAnswerWindow } from './answer-window.ts';
import './evidence.css';

export interface SynthesisOptions {
  openNote(path: string): void;
  titleOf(path: string): string;
  runSynthesis(query: string): Promise<CrossSourceResult>;
}

type Source = CrossSourceResult['sources'][number];

export function createSynthesisResults({ openNote, titleOf, runSynthesis }: SynthesisOptions) {
  const window = createAnswerWindow(WINDOW_HTML, openNote);
  const body = window.find('body');
  const count = window.find('count');
  const sources = window.find('sources');
  let shown: CrossSourceResult | null = null;

  async function open(query: string): Promise<void> {
    const isCurrent = window.open();
    if (!isCurrent) return;
    shown = null;
    window.find('query').textContent = query;
    say('synthResults.loading');
    count.textContent = '—';
    sources.replaceChildren();
    try {
      const result = await runSynthesis(query);
      if (isCurrent()) show(result);
    } catch (error) {
      if (!isCurrent()) return;
      const reason = ipcErrorMessage(error);
      say('synthResults.error', { error: reason });
      tell('synthResults.errorToast', reason);
    }
  }

  function say(key: string, values?: Record<string, string>): void {
    body.innerHTML = `<p class="evr-none" role="status">${escapeHtml(translate(key, values))}</p>`;
  }

  function show(result: CrossSourceResult): void {
    shown = result;
    const { markdown, sources: found, inspectedCount: total } = result;
    count.textContent =
      found.length === 0
        ? '0'
        : translate('synthResults.sourcesCount', { shown: found.length, total });
    sources.innerHTML = found
      .map((source, at) => sourceHtml(source, at, titleOf(source.path)))
      .join('');
    if (markdown === '') {
      say(`synthResults.empty.${found.length === 0 ? 'noSources' : 'noMarkdown'}`);
      return;
    }
    body.innerHTML = readHostHtml('', '');
    const text = body.querySelector<HTMLElement>('.zr-content')!;
    renderReadMode(text, markdown, '');
    linkSources(text, found);
  }

  window.find('copy').addEventListener('click', async () => {
    const text = shown?.markdown;
    if (!text) {
      tell('synthResults.copyNothing.title', translate('synthResults.copyNothing.sub'));
      return;
    }
    try {
      await navigator.clipboard.writeText(text);
      tell('synthResults.copied.title', translate('synthResults.copied.sub', { n: text.length }));
    } catch (error) {
      tell('synthResults.copyFailed.title', ipcErrorMessage(error));
    }
  });

  return { open, close: window.close, isOpen: window.isOpen };
}

/** Numbers and names lead to the sources alone; all else stays text. */
function linkSources(root: HTMLElement, sources: readonly Source[]): void {
  const buttonTo = (path: string, label: string, look: string) => {
    const button = document.createElement('button');
    Object.assign(button, { type: 'button', className: look, textContent: label });
    button.dataset.open = path;
    return button;
  };
  for (const link of root.querySelectorAll<HTMLElement>('a.zr-wiki')) {
    const name = link.textContent ?? '';
    const source = sources.find(
      ({ path }) => basenameTitle(path).toLowerCase() === name.toLowerCase(),
    );
    link.replaceWith(source ? buttonTo(source.path, name, 'zr-wiki') : name);
  }
  const walker = document.createTreeWalker(root, NodeFilter.SHOW_TEXT);
  const texts: Text[] = [];
  while (walker.nextNode()) texts.push(walker.currentNode as Text);
  for (const node of texts) {
    if (node.parentElement?.closest('code, pre, button')) continue;
    const parts = node.data.split(/\[(\d+)\]/);
    if (parts.length === 1) continue;
    node.replaceWith(
      ...parts.map((part, at) => {
        const source = at % 2 === 1 ? sources[Number(part) - 1] : undefined;
        if (source) return buttonTo(source.path, part, 'syr-cite');
        return at % 2 === 1 ? `[${part}]` : part;
      }),
    );
  }
}

function sourceHtml({ path, score, snippet }: Source, at: number, title: string): string {
  return `<li class="syr-src"><span>${at + 1}</span><button type="button" data-open="${escapeHtml(path)}" title="${escapeHtml(path)}">${escapeHtml(title)}</button><span>${Math.round(score * 100)} %</span><p>${escapeHtml(markdownToPlainText(snippet))}</p></li>`;
}

function tell(key: string, sub: string): void {
  eventBus.emit('toast:info', { message: translate(key), sub });
}

const WINDOW_HTML = `<div id="synthesis-results" class="tx-modal-root syr-root">
  <div class="tx-backdrop"></div>
  <section class="tx-modal syr" role="dialog" aria-modal="true" data-i18n-aria-label="synthResults.dialogAria">
    <header class="evr-head"><h2 class="ui-headline" data-slot="query"></h2><button type="button" class="btn-ghost btn-sm" data-slot="copy" data-i18n="synthResults.copy" data-i18n-title="synthResults.copyTitle"></button><button type="button" class="ctl-close" data-i18n-aria-label="common.close" data-i18n-title="common.closeEsc">${iconHtml('close')}</button></header>
    <div class="syr-body" data-slot="body"></div>
    <aside class="syr-side"><h3><span data-i18n="synthResults.sourcesHeading"></span> <span data-slot="count"></span></h3><ul data-slot="sources"></ul></aside>
  </section>
</div>`;
