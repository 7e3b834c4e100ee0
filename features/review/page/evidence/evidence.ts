// Shows what the notes say for and against a question, side by side and without a verdict.

import { escapeHtml } from '#base/common/escape-html.ts';
import { iconHtml } from '#base/common/icons.ts';
import { eventBus } from '#base/page/event-bus.ts';
import { translate } from '#base/page/i18n.ts';
import { ipcErrorMessage } from '#base/page/ipc-errors.ts';
import { basenameTitle } from '#vault/common/header/title.ts';
import { createAnswerWindow } from './answer-window.ts';
import { type EvidenceItem, type EvidenceResult, findEvidence } from './collect.ts';
import './evidence.css';

export interface EvidenceOptions {
  openNote(path: string): void;
  find?(question: string): Promise<EvidenceResult>;
}

const SIDES = ['for', 'against'] as const;

export function createEvidenceResults({ openNote, find = findEvidence }: EvidenceOptions) {
  const window = createAnswerWindow(WINDOW_HTML, openNote);
  const status = window.find('status');

  async function open(question: string): Promise<void> {
    const isCurrent = window.open();
    if (!isCurrent) return;
    window.find('question').textContent = question;
    for (const side of SIDES) {
      window.find(side).replaceChildren();
      window.find(`${side}-count`).textContent = '—';
    }
    status.textContent = translate('evidence.loading');
    try {
      const result = await find(question);
      if (isCurrent()) show(result);
    } catch (error) {
      if (!isCurrent()) return;
      const msg = ipcErrorMessage(error);
      status.textContent = translate('evidence.fail', { msg });
      eventBus.emit('toast:info', { message: translate('evidence.errorToast'), sub: msg });
    }
  }

  function show(result: EvidenceResult): void {
    const { inspectedCount: total, irrelevantCount: irrelevant } = result;
    for (const side of SIDES) {
      const items = result[side];
      window.find(`${side}-count`).textContent = String(items.length);
      const empty = `evidence.empty${side === 'for' ? 'For' : 'Against'}`;
      window.find(side).innerHTML =
        items.map(itemHtml).join('') || `<li class="evr-none">${text(empty)}</li>`;
    }
    const used = result.for.length + result.against.length;
    status.textContent =
      total === 0
        ? translate('evidence.noInspect')
        : translate('evidence.inspectLine', { used, total, irrelevant });
  }

  return { open, close: window.close, isOpen: window.isOpen };
}

function itemHtml({ path, line, text: why, snippet }: EvidenceItem): string {
  const place = line === undefined ? path : `${path}:${line}`;
  return `<li class="evr-item"><b>${escapeHtml(why)}</b><q>${escapeHtml(snippet)}</q><small><button type="button" class="zr-wiki" data-open="${escapeHtml(path)}">${escapeHtml(basenameTitle(path))}</button>${escapeHtml(place)}</small></li>`;
}

function text(key: string): string {
  return escapeHtml(translate(key));
}

const COLUMNS = SIDES.map(
  (side) =>
    `<section class="evr-col"><h3><b data-i18n="evidence.${side}"></b> <span data-slot="${side}-count"></span></h3><ul data-slot="${side}"></ul></section>`,
);

const WINDOW_HTML = `<div id="evidence-results" class="tx-modal-root evr-root">
  <div class="tx-backdrop"></div>
  <section class="tx-modal evr" role="dialog" aria-modal="true" data-i18n-aria-label="evidence.dialogAria">
    <header class="evr-head"><h2 class="ui-headline" data-slot="question"></h2><button type="button" class="ctl-close" data-i18n-aria-label="common.close" data-i18n-title="common.closeEsc">${iconHtml('close')}</button></header>
    <div class="evr-cols">${COLUMNS.join('')}</div>
    <footer class="evr-foot"><span data-slot="status" role="status"></span><span data-i18n="evidence.disclaimer"></span></footer>
  </section>
</div>`;
