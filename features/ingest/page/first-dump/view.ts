// The card that asks newcomers for a first text, shows how notes come out of it, and what they hold.
// It stays away from everybody else.

import './first-dump.css';
import { readText } from '#base/common/text-of-file.ts';
import { createDeadline } from '#base/page/delay.ts';
import { eventBus } from '#base/page/event-bus.ts';
import { translate } from '#base/page/i18n.ts';
import { getOrvane } from '#base/page/orvane-bridge.ts';
import { readStoredString, writeStoredString } from '#base/page/storage/index.ts';
import { redrawMarkup } from '#base/ui/redraw.ts';
import { providersWithKeys } from '#features/models/common/configured.ts';
import { isYoungVault } from '#vault/common/young-vault.ts';
import { isDemoUniverse } from '#vault/page/demo-status.ts';
import { getNoteIndexManifest } from '#vault/page/note-index/slot.ts';
import {
  type DumpInput,
  type InputError,
  pickDumpFile,
  readDumpText,
} from '../../common/first-dump/input.ts';
import { FIRST_STEPS } from '../../common/first-dump/steps.ts';
import { isSameText } from '../../common/own-words.ts';
import { isKnownText } from '../run/source-type.ts';
import { storeWords } from '../ui/store-files.ts';
import { type DumpCard, dumpCardMarkup, hasContent, takesText } from './cards.ts';
import type { DumpOptions, DumpProgress } from './run.ts';

export interface DumpDoors {
  openNote(path: string): void;
  openNoteBeside(path: string): void;
  openTension(pair: { a: string; b: string }): void;
  openReviewer(cardId: string): void;
  openKeySettings(): void;
  openDemo(): void;
  createUniverse(): void;
  /** There is something to see for the first time. */
  onFirstResult(): void;
}

const ACCEPTED = '.pdf,.txt,.md,.markdown';
/** A killed application loses no more typing than this, in ms. */
const DRAFT_DELAY = 500;

export function mountDumpFlow(host: HTMLElement, options: DumpOptions & DumpDoors) {
  let card: DumpCard = { kind: 'hidden' };
  let context = { isDemo: false, isYoung: false, hasAi: true };
  /** Whoever has begun keeps the card, however many notes come of it. */
  let isEngaged = false;
  /** Kept until notes have come of it. */
  let typed = readStoredString('FIRST_TEXT_DRAFT', '');
  recallEarlierTry(typed);
  const draft = createDeadline(DRAFT_DELAY, keepDraft);
  let lastFile: DumpInput | undefined;
  let isToldOfResult = false;
  let latest = 0;
  let stopping = new AbortController();
  let depth = 0;
  const listening = new AbortController();
  const { signal } = listening;

  host.hidden = true;
  host.addEventListener('click', onClick, { signal });
  host.addEventListener(
    'input',
    ({ target }) => {
      typed = (target as HTMLTextAreaElement).value;
      draft.start();
      const isRefused = (card.kind === 'idle' || card.kind === 'no-ai') && card.error !== undefined;
      if (isRefused) show(cardOfContext()); // that was about another text
    },
    { signal },
  );
  for (const event of ['beforeunload', 'pagehide']) {
    window.addEventListener(event, keepDraft, { signal });
  }
  host.addEventListener(
    'keydown',
    (event) => {
      const isSubmit = event.key === 'Enter' && (event.ctrlKey || event.metaKey);
      if (!isSubmit || event.isComposing || !takesText(card)) return;
      event.preventDefault();
      if (card.kind === 'no-ai') void keepAsNote();
      else submitText();
    },
    { signal },
  );
  for (const type of ['dragenter', 'dragover', 'dragleave', 'drop'] as const) {
    host.addEventListener(type, onDrag, { signal });
  }
  const refresh = () => void update();
  const subscriptions = [
    eventBus.on('provenance:updated', refresh),
    getOrvane()?.settings?.onChanged?.(refresh),
  ];
  refresh();

  return {
    /** Also in another language. */
    refresh() {
      show(card);
      refresh();
    },
    destroy() {
      latest = Infinity;
      keepDraft();
      listening.abort();
      for (const unsubscribe of subscriptions) unsubscribe?.();
      host.replaceChildren();
      host.hidden = true;
    },
  };

  async function update(): Promise<void> {
    const [isDemo, hasAi] = await Promise.all([isDemoUniverse(), canAskModel()]);
    if (signal.aborted) return;
    context = { isDemo, hasAi, isYoung: isYoungVault(getNoteIndexManifest()) ?? false };
    const next = cardOfContext();
    const isBusy = ['running', 'done', 'error'].includes(card.kind);
    if (!isBusy && next.kind !== card.kind) show(next);
  }

  function cardOfContext(): DumpCard {
    if (context.isDemo) return { kind: 'demo' };
    if (!isEngaged && !context.isYoung && typed.trim() === '') return { kind: 'hidden' };
    return { kind: context.hasAi ? 'idle' : 'no-ai' };
  }

  function show(next: DumpCard): void {
    const hadFocus = host.contains(document.activeElement);
    const written = host.querySelector<HTMLTextAreaElement>('textarea:focus');
    const caret = written && ([written.selectionStart, written.selectionEnd] as const);
    const isSame = next.kind === card.kind && host.firstElementChild !== null;
    card = next;
    host.hidden = card.kind === 'hidden';
    const markup = dumpCardMarkup(card);
    if (isSame) redrawMarkup(host, markup);
    else host.innerHTML = markup;
    const area = host.querySelector('textarea');
    if (area && area.value !== typed) area.value = typed;
    const isInvalid = 'error' in card && card.error !== undefined && card.kind !== 'error';
    if (area && (isInvalid || caret)) {
      area.focus();
      if (caret) area.setSelectionRange(...caret);
    } else if (hadFocus && !host.contains(document.activeElement)) {
      host.querySelector<HTMLElement>('.tf-root')?.focus({ preventScroll: true });
    }
    if (isToldOfResult || !hasContent(card)) return;
    isToldOfResult = true;
    options.onFirstResult();
  }

  // ---------- What is handed over ----------

  function submitText(): void {
    take(readDumpText(typed, translate('today.first.defaultTitle')), true);
  }

  /** Into the inbox, as it stands: no model is asked. */
  async function keepAsNote(): Promise<void> {
    const text = typed.trim();
    if (text === '') return take('empty');
    const input = readDumpText(text, translate('today.first.defaultTitle'));
    const title = typeof input === 'object' && input.kind === 'text' ? input.title : text;
    const former = readStoredString('FIRST_TEXT_TRIED', '');
    const isKept = await storeWords(title, text, options.learnNotes, former);
    if (!isKept || typed.trim() !== text) return;
    forgetDraft();
    reset();
  }

  function keepDraft(): void {
    draft.stop();
    if (typed === readStoredString('FIRST_TEXT_DRAFT', '')) return;
    writeStoredString('FIRST_TEXT_DRAFT', typed);
  }

  /** Emptied, not removed: after a kill, only so do the copies tell that the texts are gone. */
  function forgetDraft(): void {
    typed = '';
    keepDraft();
    writeStoredString('FIRST_TEXT_TRIED', '');
    writeStoredString('FIRST_TEXT_NAME', '');
  }

  async function takeFiles(files: readonly File[]): Promise<void> {
    const picked = pickDumpFile(files);
    if (typeof picked === 'string') return take(picked);
    const { kind, file } = picked;
    const title = file.name.replace(/\.[^.]*$/, '').trim() || translate('today.first.defaultTitle');
    try {
      const bytes = new Uint8Array(await file.arrayBuffer());
      if (kind === 'pdf') return take({ kind, title, name: file.name, bytes });
      const input = readDumpText(readText(bytes.buffer), title);
      take(
        typeof input === 'object' && input.kind === 'text'
          ? { ...input, title, file: { name: file.name, bytes } }
          : input,
      );
    } catch (error) {
      console.warn('[today-first] could not read the dropped file', error);
      take('unsupported');
    }
  }

  function take(input: DumpInput | InputError, isTyped = false): void {
    if (!takesText(card)) return;
    if (typeof input !== 'string') void run(input, isTyped);
    else show({ kind: card.kind === 'no-ai' ? 'no-ai' : 'idle', error: input });
  }

  async function run(input: DumpInput, isTyped: boolean): Promise<void> {
    lastFile = isTyped ? undefined : input;
    keepDraft();
    if (!context.hasAi) return show({ kind: 'no-ai' });
    isEngaged = true;
    if (isTyped && input.kind === 'text') {
      input.former = readStoredString('FIRST_TEXT_TRIED', '');
      // Whoever corrects its first line goes on with the notes that stand.
      if (isSameText(input.former, input.text)) {
        input.title = readStoredString('FIRST_TEXT_NAME', '') || input.title;
      }
      writeStoredString('FIRST_TEXT_TRIED', input.text);
    }
    const turn = ++latest;
    stopping = new AbortController();
    const { signal } = stopping;
    const { title } = input;
    show({ kind: 'running', title, steps: FIRST_STEPS, notes: 0 });
    try {
      const { runDump } = await import('./run.ts');
      const tell = (progress: DumpProgress) => {
        if (turn === latest) show({ kind: 'running', title, ...progress });
      };
      const result = await runDump(input, options, tell, signal);
      if (turn !== latest) return;
      if (isTyped && result.waiting)
        writeStoredString('FIRST_TEXT_NAME', title); // it is tried again
      else if (isTyped) forgetDraft();
      show({ kind: 'done', ...result });
    } catch (error) {
      console.warn('[dump]', error);
      if (turn === latest) show({ kind: 'error', error, isTyped });
    }
  }

  // ---------- Hands ----------

  function onClick({ target }: Event): void {
    const {
      tfAct: act,
      a = '',
      b = '',
    } = (target as Element).closest<HTMLElement>('[data-tf-act]')?.dataset ?? {};
    const actions: Record<string, () => void> = {
      dump: submitText,
      pick: pickFile,
      keys: options.openKeySettings,
      demo: options.openDemo,
      create: options.createUniverse,
      keep: () => void keepAsNote(),
      retry: () => (lastFile ? void run(lastFile, false) : submitText()),
      again: reset,
      stop: () => stopping.abort(),
      answer: () => options.openReviewer(a),
      note: () => options.openNote(a),
      tension: () => options.openTension({ a, b }),
      pair: () => openPair(a, b),
    };
    actions[act ?? '']?.();
  }

  function openPair(a: string, b: string): void {
    options.openNote(a);
    options.openNoteBeside(b);
  }

  function reset(): void {
    show(cardOfContext());
    host.querySelector('textarea')?.focus();
  }

  function pickFile(): void {
    const input = document.createElement('input');
    Object.assign(input, { type: 'file', accept: ACCEPTED });
    input.addEventListener('change', () => void takeFiles([...(input.files ?? [])]));
    input.click();
  }

  function onDrag(event: DragEvent): void {
    if (card.kind !== 'idle' || !event.dataTransfer?.types.includes('Files')) return;
    event.preventDefault();
    event.dataTransfer.dropEffect = 'copy';
    if (event.type === 'dragenter') depth++;
    else if (event.type === 'dragleave') depth--;
    else if (event.type === 'drop') {
      depth = 0;
      void takeFiles([...event.dataTransfer.files]);
    }
    host.querySelector('.tf-root')?.classList.toggle('is-dragover', depth > 0);
  }
}

/** The hosted AI asks for itself, unless it was refused. */
async function canAskModel(): Promise<boolean> {
  const read = getOrvane()?.settings?.read;
  if (!read) return false;
  try {
    const settings = await read();
    return settings.privacy.hostedAiConsent !== 'denied' || providersWithKeys(settings).length > 0;
  } catch {
    return true;
  }
}

/** Earlier versions kept the draft alone: notes were to come of it when its text is known. */
function recallEarlierTry(draft: string): void {
  if (readStoredString('FIRST_TEXT_TRIED', '') !== '') return;
  const input = readDumpText(draft, translate('today.first.defaultTitle'));
  if (typeof input === 'string' || input.kind !== 'text' || !isKnownText(input.text)) return;
  writeStoredString('FIRST_TEXT_TRIED', input.text);
  writeStoredString('FIRST_TEXT_NAME', input.title);
}
