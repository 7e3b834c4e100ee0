// Rewrites a passage with a model. The proposal shows as changes to the source while it streams in;
// the note has nothing of it before the user accepts.

import './improve.css';
import { iconHtml, type UiIcon } from '#base/common/icons.ts';
import { countDiffWords, type DiffSegment, longWordDiff } from '#base/common/prose/word-diff.ts';
import { eventBus } from '#base/page/event-bus.ts';
import { currentLocale, modifierPlaceholders, translate } from '#base/page/i18n.ts';
import { createElement } from '#base/ui/markup.ts';
import { registerOverlay } from '#base/ui/overlays.ts';
import type { Language } from '#contract/texts/languages.ts';
import type { TextValues } from '#contract/texts/lookup.ts';
import { lintProse } from '#features/models/common/prose-style.ts';
import type { LlmRequest } from '#features/models/common/types.ts';
import { llmFailureMessage, streamLlm } from '#features/models/page/client.ts';
import { createPainter } from './painter.ts';
import {
  buildImprovePrompt,
  cleanRewriteOutput,
  IMPROVE_INSTRUCTION_MAX,
  IMPROVE_INTENTS,
  IMPROVE_TARGET_MAX,
  type ImproveIntent,
  type ImproveRequest,
  isUsableInstruction,
  isUsableTarget,
} from './prompt.ts';

export interface ImprovePassage {
  /** As it stands in the note's source. */
  text: string;
  scope: 'selection' | 'note';
}

export interface ImprovePanelOptions {
  /** Holds the panel. */
  sheet: HTMLElement;
  noteTitle(): string | null;
  /** In which the model writes. */
  lang(): Language;
  /** Puts the text in place of the passage; false when that is no longer where it was. */
  apply(text: string): boolean;
  restoreFocus?(): void;
  /** Defaults to the model that the user chose. */
  stream?(
    request: LlmRequest,
    handlers: { onChunk(delta: string): void; signal: AbortSignal },
  ): Promise<{ code?: string }>;
}

const MAX_OUTPUT = 2 * IMPROVE_TARGET_MAX;

interface Status {
  icon?: UiIcon;
  key?: string;
  values?: TextValues;
  /** In place of a key. */
  text?: string;
}

export function createNoteImprovePanel(options: ImprovePanelOptions) {
  const { sheet, lang, apply, stream = streamLlm } = options;
  const el =
    createElement(`<aside class="zi-panel ctl-menu" role="dialog" tabindex="-1" hidden data-i18n-aria-label="improve.title">
    <div class="zi-head">
      <span class="zi-title">${iconHtml('spark')}<span data-i18n="improve.title"></span></span>
      <span class="zi-scope" data-slot="scope"></span>
      <button type="button" class="zi-close tx-btn ctl-close btn-sm" data-act="close" data-i18n-title="common.closeEsc" data-i18n-aria-label="common.close">${iconHtml('close')}</button>
    </div>
    <div class="zi-seg" role="toolbar" data-i18n-aria-label="improve.intent.aria">
      ${Object.keys(IMPROVE_INTENTS)
        .map(
          (id) =>
            `<button type="button" class="btn-ghost btn-sm zi-intent" data-intent="${id}"></button>`,
        )
        .join('')}
    </div>
    <form class="zi-custom">
      <label class="zi-instruction-label"><span data-i18n="improve.custom.label"></span>
        <textarea class="zi-instruction ctl-field" data-slot="instruction" rows="2" maxlength="${IMPROVE_INSTRUCTION_MAX}" aria-describedby="zi-hint" aria-keyshortcuts="Meta+Enter Control+Enter" data-i18n-placeholder="improve.custom.placeholder"></textarea>
      </label>
      <span class="zi-instruction-hint" id="zi-hint" data-slot="hint"></span>
      <button type="submit" class="btn-secondary btn-sm zi-generate" data-act="generate" data-i18n="improve.custom.generate"></button>
    </form>
    <div class="zi-status" data-slot="status" aria-live="polite"></div>
    <div class="zi-status zi-voice-warning" data-slot="voice-warning" aria-live="polite" hidden data-i18n="improve.status.voiceFlagged"></div>
    <div class="zi-diff" data-slot="diff"></div>
    <div class="zi-foot">
      <button type="button" class="btn-ghost zi-stop" data-act="stop" hidden>${iconHtml('stop')}<span data-i18n="improve.stop"></span></button>
      <button type="button" class="btn-secondary zi-retry" data-act="retry" data-i18n="improve.retry"></button>
      <button type="button" class="btn-ghost zi-reject" data-act="reject" data-i18n="improve.reject"></button>
      <button type="button" class="btn-primary zi-accept" data-act="accept" data-i18n="improve.accept"></button>
    </div>
  </aside>`);
  const find = <Kind extends HTMLElement>(name: string) =>
    el.querySelector<Kind>(`[data-slot="${name}"], [data-act="${name}"]`)!;
  const intents = [...el.querySelectorAll<HTMLButtonElement>('.zi-intent')];
  const instruction = find<HTMLTextAreaElement>('instruction');
  const [status, warning, diff] = [find('status'), find('voice-warning'), find('diff')];
  const [generate, stopButton, retry, accept] = ['generate', 'stop', 'retry', 'accept'].map(
    (name) => find<HTMLButtonElement>(name),
  ) as [HTMLButtonElement, HTMLButtonElement, HTMLButtonElement, HTMLButtonElement];

  let passage: ImprovePassage | undefined;
  let lastRequest: ImproveRequest | undefined;
  let output = '';
  let isRunning = false;
  /** The answer so far must not be applied. */
  let isSpoilt = false;
  /** Only the newest run is heard; ending it stops its model. */
  let latest = new AbortController();
  let lastStatus: Status = {};
  /** Says how many words change, once they are counted. */
  let ready: { icon: UiIcon; key: string } | undefined;

  const proposal = () => (passage ? cleanRewriteOutput(output, passage.text) : '');
  const isTargetUsable = () => passage !== undefined && isUsableTarget(passage.text);
  const formatted = (n: number) => n.toLocaleString(currentLocale());
  const painter = createPainter(paint);

  function say(next: Status): void {
    lastStatus = next;
    const text = next.text ?? (next.key ? translate(next.key, next.values) : '');
    status.innerHTML = next.icon ? `${iconHtml(next.icon)} ` : '';
    status.append(text);
  }

  function label(): void {
    const language = translate(`lang.name.${lang()}`);
    for (const button of intents) {
      const { labelKey } = IMPROVE_INTENTS[button.dataset.intent as ImproveIntent];
      button.textContent = translate(labelKey, { lang: language });
    }
    find('scope').textContent = passage ? translate(`improve.scope.${passage.scope}`) : '';
    find('hint').textContent = translate('improve.custom.hint', modifierPlaceholders());
    say(lastStatus);
  }

  function refresh(): void {
    const focused = document.activeElement;
    const isUsable = isTargetUsable();
    const held = [...intents, instruction, generate].some((control) => control === focused);
    // A control that goes must not take the focus with it.
    if ((isRunning && held) || (!isRunning && focused === stopButton)) el.focus();
    el.classList.toggle('is-running', isRunning);
    stopButton.hidden = !isRunning;
    for (const button of intents) button.disabled = isRunning || !isUsable;
    instruction.disabled = isRunning || !isUsable;
    generate.disabled = isRunning || !isUsable || !isUsableInstruction(instruction.value);
    retry.disabled = isRunning || !isUsable || lastRequest === undefined;
    accept.disabled = isRunning || isSpoilt || proposal() === '';
  }

  function forgetAnswer(): void {
    latest.abort();
    output = '';
    isRunning = isSpoilt = false;
    ready = undefined;
    warning.hidden = true;
    painter.cancel();
    showDiff([]);
  }

  function showDiff(segments: readonly DiffSegment[]): { removed: number; added: number } {
    diff.replaceChildren(
      ...segments.map(({ kind, text }) => {
        if (kind === 'eq') return text;
        const change = document.createElement('span');
        change.className = `zi-${kind}`;
        change.textContent = text;
        return change;
      }),
    );
    const counts = countDiffWords(segments);
    diff.dataset.removed = String(counts.removed);
    diff.dataset.added = String(counts.added);
    return counts;
  }

  function paint(): void {
    if (!passage) return;
    const { removed, added } = showDiff(longWordDiff(passage.text, proposal()));
    if (!isRunning && ready) {
      say({ ...ready, values: { removed: formatted(removed), added: formatted(added) } });
    }
    // While the model writes, what it has not come to yet stands struck out behind its last words.
    const rest = isRunning ? diff.querySelector(':scope > .zi-del:last-child') : null;
    const next = rest === diff.lastChild ? rest?.getClientRects()[0] : undefined;
    if (next) diff.scrollTop += next.bottom - diff.getBoundingClientRect().bottom;
    else diff.scrollTop = diff.scrollHeight;
  }

  function end(next?: Status): void {
    latest.abort();
    isRunning = false;
    painter.cancel();
    if (next) say(next);
    refresh();
  }

  async function run(request: ImproveRequest): Promise<void> {
    if (!passage || isRunning || !isTargetUsable()) return;
    if ('instruction' in request && !isUsableInstruction(request.instruction)) return;
    forgetAnswer();
    const { signal } = (latest = new AbortController());
    const source = passage.text;
    lastRequest = request;
    isRunning = true;
    const chosen = 'intent' in request ? request.intent : undefined;
    for (const button of intents) {
      button.ariaPressed = String(button.dataset.intent === chosen);
    }
    say({ icon: 'hourglass', key: 'improve.status.streaming' });
    refresh();

    const onChunk = (delta: string) => {
      if (signal.aborted) return;
      if (output.length + delta.length > MAX_OUTPUT) {
        isSpoilt = true;
        end({ icon: 'warn', key: 'improve.status.outputTooLong' });
        return;
      }
      output += delta;
      painter.schedule(true);
    };
    try {
      const target = { selection: source, noteTitle: options.noteTitle(), lang: lang() };
      const messages = buildImprovePrompt(request, target);
      const call = { origin: 'user', tier: 'quick', identity: false, temperature: 0.3 } as const;
      const { code } = await stream({ ...call, messages }, { onChunk, signal });
      if (signal.aborted) return;
      if (code && proposal() !== '') {
        isSpoilt = true; // the end is missing: it would replace the whole passage
        end({ icon: 'warn', text: llmFailureMessage({ code }, lang()) });
        painter.schedule(false);
        return;
      }
    } catch (error) {
      if (signal.aborted) return;
      isSpoilt = true;
      end({ icon: 'warn', text: llmFailureMessage(error as Error, lang()) });
      return;
    }
    const text = proposal();
    if (text === '') {
      end({ icon: 'warn', key: 'improve.status.empty' });
      return;
    }
    warning.hidden = chosen === 'fix' || lintProse(text, { kind: 'rewrite' }).length === 0;
    offer('spark', 'improve.status.ready');
  }

  function offer(icon: UiIcon, key: string): void {
    ready = { icon, key };
    end();
    painter.schedule(false);
  }

  function stop(): void {
    if (!isRunning) return;
    if (proposal() === '') end({ icon: 'stop', key: 'improve.status.stopped' });
    else offer('stop', 'improve.status.stoppedReady');
  }

  function takeProposal(): void {
    const text = proposal();
    if (!passage || isRunning || isSpoilt || text === '') return;
    if (text === passage.text) {
      say({ icon: 'spark', key: 'improve.status.identical' });
    } else if (apply(text)) {
      const message = translate('improve.applied', modifierPlaceholders());
      eventBus.emit('toast:success', { message });
      close();
    } else {
      say({ icon: 'warn', key: 'improve.status.moved' });
      accept.disabled = true;
    }
  }

  function close(): void {
    if (el.hidden) return;
    const hadFocus = el.contains(document.activeElement);
    forgetAnswer();
    el.hidden = true;
    passage = undefined;
    refresh();
    if (hadFocus) options.restoreFocus?.();
  }

  const actions: Readonly<Record<string, () => void>> = {
    close,
    reject: close,
    stop,
    retry: () => lastRequest && void run(lastRequest),
    accept: takeProposal,
  };
  el.addEventListener('click', (event) => {
    event.stopPropagation();
    const { intent, act } = (event.target as Element).closest('button')?.dataset ?? {};
    if (intent) void run({ intent: intent as ImproveIntent });
    else if (act) actions[act]?.();
  });
  // The selection in the note stays while one decides.
  el.querySelector('.zi-foot')!.addEventListener('mousedown', (event) => event.preventDefault());
  el.querySelector('form')!.addEventListener('submit', (event) => {
    event.preventDefault();
    void run({ instruction: instruction.value });
  });
  instruction.addEventListener('input', refresh);
  instruction.addEventListener('keydown', (event) => {
    if (event.key === 'Escape') return; // closes the panel, as everywhere
    event.stopPropagation();
    if (event.key !== 'Enter' || event.isComposing || !(event.metaKey || event.ctrlKey)) return;
    event.preventDefault();
    void run({ instruction: instruction.value });
  });
  sheet.append(el);
  const unregister = registerOverlay({ el, close, isOpen: () => !el.hidden });
  const unsubscribe = eventBus.on('language-changed', label);

  return {
    el,
    open(next: ImprovePassage): void {
      forgetAnswer();
      passage = next;
      lastRequest = undefined;
      instruction.value = '';
      for (const button of intents) button.ariaPressed = 'false';
      const n = formatted(next.text.length);
      if (next.text.trim() === '') lastStatus = { icon: 'warn', key: 'improve.status.emptyTarget' };
      else if (isTargetUsable()) lastStatus = { key: 'improve.status.pick' };
      else {
        const values = { n, max: formatted(IMPROVE_TARGET_MAX) };
        lastStatus = { icon: 'warn', key: 'improve.status.tooLong', values };
      }
      label();
      el.hidden = false;
      refresh();
      el.focus();
    },
    close,
    isOpen: () => !el.hidden,
    destroy(): void {
      unsubscribe();
      unregister();
      close();
      el.remove();
    },
  };
}
