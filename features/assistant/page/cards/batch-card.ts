// Several notes and pages that Kivo has prepared. The user reads them, leaves some out, and creates
// the rest; each can be taken back.

import './approval.css';
import './batch-card.css';
import { escapeHtml } from '#base/common/escape-html.ts';
import { iconHtml } from '#base/common/icons.ts';
import { translate, translatePlural } from '#base/page/i18n.ts';
import { createElement } from '#base/ui/markup.ts';
import { isMd, parentPath } from '#vault/common/paths/entries.ts';
import { createPrivacyChoice, createPrivacyNotice } from '#vault/page/privacy-line.ts';
import { readNotes } from '#vault/page/private-sources.ts';
import { batchErrorMessage } from './batch-errors.ts';
import type { BatchItem, BatchPlan } from './batch-rules.ts';
import { type BatchItemState, type BatchRunner, batchConsentKey } from './batch-runner.ts';
import { focusOf } from './pass-focus.ts';

export interface BatchCardOptions {
  execute: BatchRunner;
  /** False once the conversation is about something else, or another vault is open. */
  valid(): boolean;
  undo(actionId: string, paths: readonly string[]): Promise<{ ok: boolean }>;
  /** All that one run has created. */
  onCreated(items: readonly CreatedItem[]): void;
}

export interface CreatedItem {
  path: string;
  /** With it, the creation can be taken back. */
  actionId: string | undefined;
}

export function renderBatchCard(
  plan: BatchPlan,
  { execute, valid, undo, onCreated }: BatchCardOptions,
): HTMLElement {
  const { items } = plan;
  const dom = createElement(`
    <section class="kchat-batch kchat-approval ui-proposed">
      <h3 class="kchat-approval-head">${escapeHtml(translate('kivoChat.batch.title', { n: items.length }))}</h3>
      <div class="kchat-batch-items"></div>
      <div class="kchat-approval-actions">
        <button type="button" class="kchat-batch-create btn-secondary btn-sm"></button>
        <button type="button" class="kchat-batch-stop btn-secondary btn-sm" data-i18n="kivoChat.batch.stop" hidden></button>
      </div>
      <p class="kchat-approval-verdict" role="status" tabindex="-1" hidden></p>
    </section>`);
  const find = <Kind extends HTMLElement>(selector: string) => dom.querySelector<Kind>(selector)!;
  const create = find<HTMLButtonElement>('.kchat-batch-create');
  const stop = find<HTMLButtonElement>('.kchat-batch-stop');
  const result = find('.kchat-approval-verdict');
  const rows = new Map(items.map((item) => [item.id, createRow(item)]));
  find('.kchat-batch-items').append(...Array.from(rows.values(), ({ dom: row }) => row));
  const privacy = createPrivacyChoice();
  /** Those that were created, as far as they are there. */
  const notes = new Set<string>();
  const kept = createPrivacyNotice();
  find('.kchat-batch-items').after(privacy.dom, kept.dom);
  const { length } = items.filter(({ kind }) => kind === 'note');
  if (length > 0) void privacy.update(plan.madeFrom ?? [], length);
  const created = new Set<string>();
  let isRunning = false;
  let isStopped = false;

  function selection(): string[] {
    return items.map(({ id }) => id).filter((id) => rows.get(id)!.box.checked);
  }

  function refresh(): void {
    const left = selection().filter((id) => !created.has(id)).length;
    create.textContent = translatePlural('kivoChat.batch.create', left);
    create.disabled = isRunning || left === 0 || !valid();
    stop.hidden = !isRunning;
    for (const [id, { box }] of rows) box.disabled = isRunning || created.has(id);
    dom.classList.toggle('done', created.size === items.length);
  }

  function say(text: string): void {
    result.textContent = text;
    result.hidden = false;
  }

  async function run(): Promise<void> {
    if (isRunning) return;
    if (!valid()) return say(translate('kivoChat.noteContext.unavailable'));
    const passFocus = focusOf(create);
    isRunning = true;
    isStopped = false;
    stop.disabled = false;
    refresh();
    try {
      const selected = selection();
      const key = batchConsentKey(plan, selected);
      const shouldStop = () => isStopped || !valid();
      const states = await execute(plan, selected, key, shouldStop, privacy.madeFrom());
      const news = states.flatMap((state) => show(state) ?? []);
      if (news.length > 0) {
        onCreated(news);
        await showKept();
      }
      const counts = { created: created.size, total: selected.length };
      const isAll = counts.created === counts.total;
      say(translate(`kivoChat.batch.${isAll ? 'resultAll' : 'result'}`, counts));
    } catch (error) {
      console.warn('[kivo-chat] lot refusé', error);
      say(translate('kivoChat.batch.failed'));
    }
    isRunning = false;
    refresh();
    passFocus(result);
  }

  /** From now on it is about notes that are there. */
  async function showKept(): Promise<void> {
    privacy.dom.remove();
    kept.show(await readNotes([...notes]));
  }

  /** What it tells of a new creation. */
  function show({ id, status, actionId, error }: BatchItemState): CreatedItem | undefined {
    if (created.has(id)) return undefined;
    const { path, status: line } = rows.get(id)!;
    const reason = error ? ` (${batchErrorMessage(error)})` : '';
    line.textContent = translate(`kivoChat.batch.${status}`) + reason;
    if (status !== 'created') return undefined;
    created.add(id);
    if (isMd(path)) notes.add(path);
    if (actionId) line.after(undoButton(line, path, actionId));
    return { path, actionId };
  }

  function undoButton(line: HTMLElement, path: string, actionId: string): HTMLElement {
    const button = createElement<HTMLButtonElement>(
      '<button type="button" class="btn-ghost btn-sm" data-i18n="kivoChat.batch.undo"></button>',
    );
    button.addEventListener('click', async () => {
      if (!valid()) return;
      const passFocus = focusOf(button);
      button.disabled = true;
      const { ok } = await undo(actionId, [path]).catch(() => ({ ok: false }));
      line.textContent = translate(`kivoChat.batch.${ok ? 'undone' : 'undoConflict'}`);
      button.disabled = false;
      if (ok) button.remove();
      if (ok && notes.delete(path)) await showKept();
      passFocus(ok ? line : button);
    });
    return button;
  }

  create.addEventListener('click', run);
  stop.addEventListener('click', () => {
    isStopped = true;
    stop.disabled = true;
  });
  dom.addEventListener('change', refresh);
  refresh();
  return dom;
}

/** The title says the file's name already: what shows of its path is the folder. */
function createRow({ kind, title, path, content }: BatchItem) {
  const folder = parentPath(path);
  const [shown, unseen] =
    kind === 'page'
      ? [translate('kivoChat.batch.page'), ` — ${path}`]
      : [folder, path.slice(folder.length)];
  const dom = createElement(`
    <div class="kchat-batch-item">
      <label><input type="checkbox" checked> <span>${escapeHtml(title)}</span></label>
      <details>
        <summary title="${escapeHtml(path)}"><span class="kchat-batch-place">${escapeHtml(shown)}<span>${escapeHtml(unseen)}</span></span>${iconHtml('chevron')}</summary>
        <pre></pre>
      </details>
      <div class="kchat-batch-outcome"><span class="kchat-batch-status" role="status" tabindex="-1"></span></div>
    </div>`);
  dom.querySelector('pre')!.textContent = content;
  return {
    dom,
    path,
    box: dom.querySelector('input')!,
    status: dom.querySelector<HTMLElement>('.kchat-batch-status')!,
  };
}
