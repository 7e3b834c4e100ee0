// Turns a source into notes before the user's eyes: its text is gathered and checked, the run is
// followed, and what it wrote can be opened. Only one source at a time.

import './panel.css';
import { cutAtWord } from '#base/common/prose/cuts.ts';
import { eventBus } from '#base/page/event-bus.ts';
import { translate } from '#base/page/i18n.ts';
import { ipcErrorMessage } from '#base/page/ipc-errors.ts';
import { getOrvane } from '#base/page/orvane-bridge.ts';
import { writeStoredJson } from '#base/page/storage/index.ts';
import { createElement } from '#base/ui/markup.ts';
import { registerOverlay } from '#base/ui/overlays.ts';
import type { Language } from '#contract/texts/languages.ts';
import { readLinkForIngest } from '#features/extraction/page/reach/reader.ts';
import { classifyPdfPages } from '#features/preview/page/page-text.ts';
import { baseName } from '#vault/common/paths/entries.ts';
import type { SourceOrigin } from '#vault/common/sources/sheets.ts';
import { whenPdfsAllow } from '#vault/page/pdfs.ts';
import { createPrivacyChoice, createPrivacyNotice } from '#vault/page/privacy-line.ts';
import { readNotes } from '#vault/page/private-sources.ts';
import { readProfilePreferences } from '#vault/page/profile.ts';
import { type IngestWriteOutcome, leftToDo } from '../../common/checkpoint.ts';
import { ingestTypesLabel, isIngestImage } from '../../common/file-types.ts';
import type { CreatedNote } from '../../common/progress.ts';
import type { SourceType } from '../../common/source-type.ts';
import type { AutoAtomizeDeps } from '../run/follow-up.ts';
import { type IngestInput, ingestSource, originFile } from '../run/ingest.ts';
import { pdfTitle } from '../run/pdf.ts';
import { readPdfImages } from '../run/pictures.ts';
import { detectSourceType } from '../run/source-type.ts';
import { createConceptReviewPanel } from './concept-panel.ts';
import { ingestErrorMessage } from './error-message.ts';
import { createOtherSourcesPanel } from './other-sources-panel.ts';
import { PANEL_MARKUP } from './panel-markup.ts';
import {
  type IngestRun,
  type RunSource,
  ingestRunStore as store,
  storedNotesLanguage,
} from './run-store.ts';
import { createRunView } from './run-view.ts';
import { createScanReading } from './scan-reading.ts';

export interface IngestPanelOptions {
  autoAtomize?: AutoAtomizeDeps;
  openNote(path: string): void;
  onNotesCreated(paths: readonly string[]): void;
  aliasesOf?(path: string): readonly string[];
}

type Mode = 'pdf' | 'text' | 'link';

type Facts =
  | 'text'
  | 'title'
  | 'author'
  | 'origin'
  | 'isFromFile'
  | 'former'
  | 'domain'
  | 'lang'
  | 'madeFrom'
  | 'pageTexts';

/** All that the form said: a run goes on from it, also once the form is closed. */
interface TakenSource extends Pick<IngestInput, Facts> {
  /** As the store has it. */
  source: RunSource;
  /** Undefined until it is known. */
  type: SourceType | undefined;
  /** What it is when nobody can tell. */
  otherwise: SourceType;
}

const LEAST_CHARS = 20;
const TITLE_CHARS = 80;
const FOCUS_MS = 60;
export type IngestPanel = ReturnType<typeof createIngestPanel>;

export function createIngestPanel(options: IngestPanelOptions) {
  const dom = createElement(PANEL_MARKUP);
  const find = <Kind extends HTMLElement = HTMLElement>(selector: string) =>
    dom.querySelector<Kind>(selector)!;
  const input = (name: string) => find<HTMLInputElement>(`.pi-${name}`);
  const button = (name: string) => find<HTMLButtonElement>(`.pi-${name}`);
  const [status, ready] = [find('.tx-status'), find('.pi-ready')];
  const view = createRunView(dom);
  const modes: Readonly<Record<Mode, HTMLElement>> = {
    pdf: find('.pi-mode-pdf'),
    text: find('.pi-mode-text'),
    link: find('.pi-mode-link'),
  };
  const [textInput, textTitle, url] = [input('text-input'), input('text-title'), input('link-url')];
  const [type, language] = [
    find<HTMLSelectElement>('.pi-type'),
    find<HTMLSelectElement>('.pi-notes-lang'),
  ];
  const [analyze, fetchLink] = [button('analyze'), button('fetch')];
  const stop = button('stop');
  const linkNote = find('.pi-link-note');

  let mode: Mode = 'text';
  let source: {
    text: string;
    title: string;
    origin: SourceOrigin;
    pageTexts?: readonly string[] | undefined;
  } = { text: '', title: '', origin: { kind: 'text' } };
  let isTypeTouched = false;
  /** The vault file from which the text in the field comes. */
  let sourceFile: string | undefined;
  /** The text in the field as a file has it. */
  let fileText: string | undefined;
  /** The typed text of which notes were to come; it may be corrected since. */
  let triedText = '';
  /** Of which the last run made notes, or was to make them. */
  let taken: TakenSource | undefined;
  /** Moves with every other source: what was read for an earlier one comes too late. */
  let form = 0;
  let formOfRun = -1;
  let written: IngestWriteOutcome | undefined;
  let stopping: AbortController | undefined;
  let addSheet: (() => Promise<void>) | undefined;
  /** Under way until the type of the source is known. */
  let detection:
    | { done: Promise<SourceType>; call: AbortController; otherwise: SourceType }
    | undefined;

  const scan = createScanReading({
    useText(text, pageTexts) {
      source = { ...source, text, pageTexts };
    },
    showForm(author, detect) {
      showForm(author);
      if (detect) void detectType('book');
    },
    hideForm: () => void (ready.hidden = true),
    say,
    author: () => input('author').value,
    onReview: (isOpen) => dom.classList.toggle('pi-reviewing', isOpen),
  });
  modes.pdf.after(scan.dom);
  const privacy = createPrivacyChoice();
  privacy.dom.classList.add('wide');
  find('.pi-go-row').before(privacy.dom);
  const keptPrivate = createPrivacyNotice();
  find('.pi-sum-count').after(keptPrivate.dom);
  const concepts = createConceptReviewPanel(find('.pi-sum-main'), {
    open: openNote,
    async updated(outcome) {
      written = outcome;
      endRun(outcome, store.get().mocPath);
      if (outcome.notesCreated.length + outcome.notesReused.length > 0) {
        await addSheet?.().catch((error) => console.warn('[ingest] no sheet:', error));
      }
      announce(outcome.notesCreated, outcome.indexPath);
    },
  });
  find('.pi-sum-main').append(find('.pi-sum-main > .pi-acts')); // last, below what there is to do
  const others = createOtherSourcesPanel({
    host: find('.pi-other-sources'),
    openNote,
  });

  for (const field of [textInput, textTitle, url]) field.addEventListener('input', invalidate);
  analyze.addEventListener('click', () => void analyzeText());
  fetchLink.addEventListener('click', () => void readLink());
  url.addEventListener('keydown', (event) => {
    if (event.key === 'Enter' && !event.isComposing) void readLink();
  });
  type.addEventListener('change', () => void (isTypeTouched = true));
  language.addEventListener('change', () => writeStoredJson('INGEST_NOTES_LANG', language.value));
  ready.addEventListener('submit', (event) => {
    event.preventDefault();
    void atomize();
  });
  stop.addEventListener('click', () => {
    stopping?.abort();
    stop.disabled = true;
    stop.textContent = translate('ingest.concepts.stopping');
  });
  button('sum-back').addEventListener('click', () => {
    if (mayGoOn(store.get())) void run(taken!);
    else backToSource();
  });
  for (const selector of ['.tx-close', '.tx-backdrop', '.pi-sum-close']) {
    find(selector).addEventListener('click', close);
  }
  find('.pi-sum-list').addEventListener('click', ({ target }) => {
    const row = (target as Element).closest('button');
    if (row) openNote(row.value);
  });
  const isOpen = () => dom.classList.contains('on');
  const unregister = registerOverlay({ el: dom, close });
  const unsubscribe = store.subscribe((run) => isOpen() && drawRun(run));
  document.body.append(dom);

  return {
    openWithPath,
    openDocument,
    openText,
    openLink,
    openRunning,
    close,
    isOpen,
    destroy(): void {
      unsubscribe();
      unregister();
      concepts.destroy();
      dom.remove();
    },
  };

  // ---------- The form ----------

  function say(text: string, tone: '' | 'err' | 'busy' | 'ok' = ''): void {
    status.textContent = text;
    status.className = `tx-status ${tone}`;
  }

  /** What was read belongs to something else by now. */
  function invalidate(): void {
    form++;
    if (!store.isRunning()) detection?.call.abort(); // else the run waits for it
    detection = undefined;
    source = { ...source, text: '', pageTexts: undefined };
    ready.hidden = true;
    fetchLink.disabled = false;
    linkNote.textContent = '';
    linkNote.className = 'pi-link-note';
    lightSteps(true);
    say('');
  }

  /** The lit button is the next one to press. */
  function lightSteps(isFirst: boolean): void {
    for (const step of [analyze, fetchLink]) {
      step.classList.toggle('btn-primary', isFirst);
      step.classList.toggle('btn-secondary', !isFirst);
    }
  }

  function reset(): void {
    invalidate();
    source = { text: '', title: '', origin: { kind: 'text' } };
    for (const section of Object.values(modes)) section.hidden = true;
    others.close();
    view.clear();
    isTypeTouched = false;
    sourceFile = fileText = undefined;
    triedText = '';
    for (const name of ['author', 'title', 'domaine']) input(name).value = '';
    scan.reset();
  }

  /** True when nothing else may be opened now. */
  function refusesWhileRunning(): boolean {
    if (!store.isRunning()) return false;
    openRunning();
    say(translate('ingest.panel.alreadyRunning'), 'err');
    return true;
  }

  function show(next: Mode, field?: HTMLElement): void {
    mode = next;
    modes[next].hidden = false;
    dom.classList.add('on');
    if (field) focusSoon(field);
  }

  function focusSoon(field: HTMLElement): void {
    const turn = form;
    setTimeout(() => turn === form && isOpen() && field.focus(), FOCUS_MS);
  }

  /** `fileName`: of the file that has the text. */
  function openText(text = '', fileName = ''): void {
    if (refusesWhileRunning()) return;
    reset();
    textInput.value = text;
    textTitle.value = withoutExtension(fileName);
    if (fileName) fileText = textInput.value.trim();
    show('text', textInput);
  }

  async function analyzeText(): Promise<void> {
    const text = textInput.value.trim();
    if (text.length < LEAST_CHARS) {
      say(translate('ingest.panel.needText'), 'err');
      textInput.focus();
      return;
    }
    const title = textTitle.value.trim() || firstLineTitle(text);
    source = { text, title, origin: { kind: 'text', ...(sourceFile && { ref: sourceFile }) } };
    showForm('');
    await detectType('other');
  }

  function openLink(link = ''): void {
    if (refusesWhileRunning()) return;
    reset();
    url.value = link;
    show('link', url);
  }

  function createPasteButton(): HTMLElement {
    const paste = createElement(
      '<button type="button" class="btn-secondary btn-sm" data-i18n="ingest.link.paste"></button>',
    );
    paste.addEventListener('click', () => openText());
    return paste;
  }

  async function readLink(): Promise<void> {
    const typed = url.value.trim();
    const link = /^[\w-]+(?:\.[\w-]+)+(?:[/?#]|$)/.test(typed) ? `https://${typed}` : typed;
    if (link === '') {
      say(translate('ingest.panel.needUrl'), 'err');
      url.focus();
      return;
    }
    if (!getOrvane()) return say(translate('ingest.panel.noIpc'), 'err');
    invalidate();
    const turn = form;
    fetchLink.disabled = true;
    say(translate('ingest.panel.link.fetching'), 'busy');
    try {
      const found = await readLinkForIngest(link);
      if (turn !== form) return;
      say('');
      linkNote.classList.add(found.ok ? 'ok' : 'err');
      if (!found.ok) {
        linkNote.textContent = translate('ingest.link.fail.reach', { reason: found.reason });
        linkNote.append(createPasteButton());
        return;
      }
      const { text, title, author = '' } = found;
      const likely = { video: 'course', article: 'article' }[found.kind as string] ?? 'other';
      source = { text, title: title || link, origin: { kind: 'link', ref: link } };
      linkNote.textContent = translate('ingest.panel.link.got', {
        kind: translate(`ingest.type.${likely}`),
        chars: Math.round(text.length / 1000),
      });
      showForm(author);
      void detectType(likely as SourceType);
    } catch (error) {
      if (turn === form) say(`✗ ${ipcErrorMessage(error, 'fetch failed')}`, 'err');
    } finally {
      if (turn === form) fetchLink.disabled = false;
    }
  }

  async function openWithPath(path: string, authorHint = ''): Promise<void> {
    if (refusesWhileRunning()) return;
    reset();
    const turn = form;
    showFacts(baseName(path), '…', '…');
    show('pdf');
    say(translate('ingest.panel.reading'), 'busy');
    const parse = getOrvane()?.vault?.parsePDF;
    if (!parse) return say(translate('ingest.panel.noIpc'), 'err');
    try {
      const { pages, text, title, author, pageTexts } = await whenPdfsAllow(() => parse(path));
      if (turn !== form) return;
      showFacts(baseName(path), String(pages), title || translate('ingest.panel.pdfTitleNone'));
      const name = pdfTitle(title, path);
      source = { text, title: name, origin: { kind: 'pdf', ref: path }, pageTexts };
      const writer = author.trim() || authorHint;
      if (pageTexts.length === pages && classifyPdfPages(pageTexts).kind !== 'text') {
        say('');
        scan.start({ kind: 'pdf', rel: path, pageTexts }, writer);
        return;
      }
      const read = `✓ ${pages} p · ${Math.round(text.length / 1000)}k`;
      showForm(writer);
      await detectType('book');
      if (turn === form && !ready.hidden) say(read, 'ok');
    } catch (error) {
      if (turn === form) say(`✗ ${ipcErrorMessage(error, 'parse failed')}`, 'err');
    }
  }

  async function openDocument(path: string): Promise<void> {
    const name = baseName(path);
    const extension = /\.[^.]+$/.exec(name)?.[0].toLowerCase() ?? '';
    if (extension === '.pdf') return openWithPath(path);
    if (isIngestImage(path)) return openImage(path);
    if (extension !== '.txt') {
      eventBus.emit('toast:error', {
        message: translate('ingest.drop.unsupported', { ext: extension || '?' }),
        sub: translate('ingest.drop.supported', { types: ingestTypesLabel() }),
      });
      return;
    }
    if (refusesWhileRunning()) return;
    reset();
    const turn = form;
    try {
      const text = (await getOrvane()?.vault?.readNote?.(path)) ?? '';
      if (turn !== form) return;
      openText(text, name);
      sourceFile = path;
    } catch (error) {
      eventBus.emit('toast:error', { message: `✗ ${ipcErrorMessage(error)}` });
    }
  }

  function openImage(path: string): void {
    if (refusesWhileRunning()) return;
    reset();
    const name = baseName(path);
    showFacts(name, '1', translate('ingest.panel.pdfTitleNone'));
    source = { text: '', title: withoutExtension(name), origin: { kind: 'text', ref: path } };
    show('pdf');
    scan.start({ kind: 'image', rel: path }, '');
  }

  function showFacts(...facts: string[]): void {
    for (const [at, fact] of dom.querySelectorAll('.pi-rows dd').entries()) {
      fact.textContent = facts[at] ?? '';
    }
  }

  function showForm(author: string): void {
    if (author) input('author').value = author;
    input('title').value = source.title;
    void privacy.update(originFile(source.origin));
    language.value = storedNotesLanguage(readProfilePreferences().outputLanguage);
    ready.hidden = false;
    lightSteps(false);
    focusSoon(input('author'));
  }

  function detectType(otherwise: SourceType): Promise<SourceType> {
    const call = new AbortController();
    detection = { call, otherwise, done: findType(otherwise, call.signal) };
    return detection.done;
  }

  async function findType(otherwise: SourceType, stop: AbortSignal): Promise<SourceType> {
    const turn = form;
    say(translate('ingest.panel.detecting'), 'busy');
    const { text, title } = source;
    const lang = readProfilePreferences().outputLanguage;
    const author = input('author').value;
    const found = await detectSourceType({ text, title, author }, { lang, otherwise, stop });
    if (turn !== form || stop.aborted) return found;
    detection = undefined;
    if (!isTypeTouched) type.value = found;
    if (!ready.hidden) say('');
    return found;
  }

  // ---------- The run ----------

  async function atomize(): Promise<void> {
    if (refusesWhileRunning()) return;
    if (scan.isReading()) return say(translate('ocr.review.pending'), 'err');
    const { text, origin, pageTexts } = source;
    if (text.trim().length < LEAST_CHARS) return say(translate('ingest.panel.needText'), 'err');
    const typed = (name: string) => input(name).value.trim();
    formOfRun = form;
    taken = {
      ...{ text, origin, pageTexts },
      source: { origin, text: origin.ref ? null : text },
      title: typed('title') || source.title,
      author: typed('author'),
      domain: typed('domaine'),
      type: detection && !isTypeTouched ? undefined : (type.value as SourceType),
      otherwise: detection?.otherwise ?? 'other',
      lang: language.value as Language,
      madeFrom: privacy.madeFrom(),
      isFromFile: mode !== 'text' || text === fileText,
      former: triedText,
    };
    if (mode === 'text') triedText = text;
    await run(taken, detection);
  }

  /** The form may be closed by now. */
  async function run(from: TakenSource, looking?: typeof detection): Promise<void> {
    const { source, title, otherwise, origin } = from;
    ready.hidden = true;
    for (const section of Object.values(modes)) section.hidden = true;
    scan.show(false);
    view.clear();
    say(translate('ingest.panel.atomizing'), 'busy');
    concepts.set(null);
    written = undefined;
    stopping = new AbortController();
    const { signal } = stopping;
    signal.addEventListener('abort', () => looking?.call.abort());
    stop.disabled = false;
    stop.textContent = translate('ingest.concepts.stop');
    store.start(title, source);
    const facts = { ...from };
    from.former = from.text;
    /** Under another type, the same source would be read and paid for again. */
    async function findItsType(): Promise<SourceType> {
      const about = { otherwise, stop: signal, lang: readProfilePreferences().outputLanguage };
      const found = await (looking?.done ?? detectSourceType(from, about));
      if (!signal.aborted) from.type = found;
      return found;
    }
    try {
      const { images, cover } =
        origin.kind === 'pdf' && origin.ref
          ? await readPdfImages(origin.ref)
          : { images: undefined, cover: undefined };
      const {
        notesCreated,
        mocPath,
        concepts: outcome,
        ...result
      } = await ingestSource({
        ...facts,
        type: from.type ?? findItsType(),
        pdfImages: images,
        coverPng: cover,
        signal,
        auto: options.autoAtomize,
        aliasesOf: options.aliasesOf,
        onProgress: store.update,
      });
      addSheet = result.addSheet;
      written = outcome ?? undefined;
      concepts.set(outcome, mayGoOn(store.get()));
      if (outcome) endRun(outcome, mocPath);
      else store.finish(notesCreated, mocPath);
      announce(notesCreated, mocPath);
      if (result.words) options.onNotesCreated([result.words]);
    } catch (error) {
      console.warn('[ingest] run failed:', error);
      store.fail(ingestErrorMessage(error));
    }
    if (isOpen()) store.markSeen();
  }

  function endRun(outcome: IngestWriteOutcome, moc: string | null): void {
    const { failed, notesCreated, notesReused } = outcome;
    if (failed > 0 && notesCreated.length + notesReused.length === 0) {
      const wasStopped = stopping?.signal.aborted;
      const key = wasStopped ? 'ingest.error.stopped' : 'ingest.concepts.partial';
      store.fail(translate(key, { count: 0, failed }));
    } else {
      store.finish(notesCreated, moc, leftToDo(outcome));
    }
  }

  function announce(notes: readonly CreatedNote[], more: string | null): void {
    const paths = [...notes.map(({ path }) => path), ...(more ? [more] : [])];
    if (paths.length > 0) options.onNotesCreated(paths);
    eventBus.emit('biblio:refresh', {});
  }

  function openRunning(): void {
    const run = store.get();
    if (run.status === 'idle') return;
    for (const section of Object.values(modes)) section.hidden = true;
    ready.hidden = true;
    view.clear();
    dom.classList.add('on');
    if (run.status === 'running') say(translate('ingest.panel.atomizing'), 'busy');
    else say('');
    drawRun(run);
    if (run.status !== 'running') store.markSeen();
  }

  function drawRun(run: IngestRun): void {
    if (run.status === 'running') view.showProgress(run);
    if (run.status === 'running' || run.status === 'idle') return;
    ready.hidden = true;
    const count = view.showSummary(run, {
      reused: written?.notesReused.length ?? 0,
      deleted: written?.notesDeleted.length ?? 0,
      back: mayGoOn(run) ? 'goOn' : canGoBack(run) ? 'source' : undefined,
    });
    void showPrivacy(run);
    if (run.status === 'done') {
      say(count, run.left > 0 || written?.notesDeleted.length ? '' : 'ok');
      void others.show();
    } else say(`✗ ${run.error || translate('ipcError.UNKNOWN')}`, 'err');
  }

  async function showPrivacy({ notesCreated }: IngestRun): Promise<void> {
    const notes = await readNotes(notesCreated.map(({ path }) => path));
    if (store.get().notesCreated === notesCreated) keptPrivate.show(notes, written?.indexPath);
  }

  /** One button for all that is left, also once the form is closed: nothing is read or paid for twice. */
  function mayGoOn({ source, status }: IngestRun): boolean {
    if (!taken || source !== taken.source) return false;
    const wasStopped = stopping?.signal.aborted ?? false;
    if (!written) return wasStopped && status === 'error';
    // What could not be kept on the disk is only known here: it is written, not worked out again.
    const isKept = wasStopped || !written.notices.includes('checkpoint-failed');
    return isKept && leftToDo(written) > 0;
  }

  function canGoBack({ source }: IngestRun): boolean {
    return formOfRun === form || Boolean(source?.origin.ref || source?.text);
  }

  function backToSource(): void {
    const { status: ending, source: from, left } = store.get();
    if (ending !== 'error' && left === 0) return;
    store.reset();
    if (formOfRun === form && source.text !== '') {
      view.clear();
      say('');
      modes[mode].hidden = false;
      scan.show(true);
      ready.hidden = false;
      lightSteps(false);
      return;
    }
    const { kind, ref } = from?.origin ?? {};
    if (!ref) {
      openText(from?.text ?? '');
      triedText = from?.text ?? '';
    } else if (kind === 'pdf') void openWithPath(ref);
    else if (kind === 'link') openLink(ref);
    else void openDocument(ref);
  }

  /** In front of the notes; the badge leads back. */
  function openNote(path: string): void {
    store.keepForLater();
    close();
    options.openNote(path);
  }

  /** A run under way goes on: the badge shows it. */
  function close(): void {
    if (!isOpen()) return;
    dom.classList.remove('on');
    reset();
    store.reset();
  }
}

function firstLineTitle(text: string): string {
  const line = text.split('\n').find((line) => line.trim() !== '') ?? '';
  return cutAtWord(line.trim().replace(/^#+\s*/, ''), TITLE_CHARS) || 'Note';
}

function withoutExtension(name: string): string {
  return name.replace(/(?!^)\.[^.]*$/, '');
}
