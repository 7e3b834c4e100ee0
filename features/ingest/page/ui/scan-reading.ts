// Documents whose pages are pictures: their text is read, by default on this machine alone, and can be
// put right page by page before it becomes notes.

import { type OcrLanguage, ocrLanguageCode } from '#base/common/prose/language.ts';
import { eventBus } from '#base/page/event-bus.ts';
import { translate } from '#base/page/i18n.ts';
import { ipcErrorMessage } from '#base/page/ipc-errors.ts';
import { getOrvane } from '#base/page/orvane-bridge.ts';
import { createElement } from '#base/ui/markup.ts';
import { transcribePageImage } from '#features/editor/page/transcription/vision.ts';
import {
  createOcrReview,
  type OcrReview,
  type PageImage,
} from '#features/preview/page/ocr-review.ts';
import {
  classifyPdfPages,
  letterCount,
  mergeOcrPages,
  pageRanges,
  stripPageMarkers,
} from '#features/preview/page/page-text.ts';
import {
  type ExtractionProgress,
  type OcrEngine,
  type OcrIo,
  type OcrPageResult,
  runTextExtraction,
  type TextExtraction,
} from '#features/preview/page/text-extraction.ts';
import { vaultMediaURL } from '#vault/common/links/media-paths.ts';
import { drawPdfPage } from '#vault/page/pdfs.ts';
import { readProfilePreferences } from '#vault/page/profile.ts';

export type ScanSource =
  { kind: 'pdf'; rel: string; pageTexts: readonly string[] } | { kind: 'image'; rel: string };

export interface ScanHost {
  /** What the form will send: the text as it is read by now, and its pages. */
  useText(text: string, pageTexts?: readonly string[]): void;
  /** The rest of the form; `detect` asks what kind of source it is. */
  showForm(author: string, detect: boolean): void;
  hideForm(): void;
  say(text: string, tone?: 'err'): void;
  /** As typed. */
  author(): string;
  onReview(isOpen: boolean): void;
}

const LANGUAGES: readonly OcrLanguage[] = ['fra', 'eng', 'spa'];
const LEAST_LETTERS = 20;
const PAGE_SCALE = 1.5;

export function createScanReading(host: ScanHost) {
  const dom = createElement(MARKUP);
  const find = <Kind extends HTMLElement = HTMLElement>(name: string) =>
    dom.querySelector<Kind>(`.pi-ocr-${name}`)!;
  const [title, fill, count, privacy, note] = ['title', 'fill', 'count', 'privacy', 'note'].map(
    (name) => find(name),
  ) as [HTMLElement, HTMLElement, HTMLElement, HTMLElement, HTMLElement];
  const language = find<HTMLSelectElement>('lang');
  const [cancel, resume, review, vision] = ['cancel', 'resume', 'review', 'vision'].map((name) =>
    find<HTMLButtonElement>(name),
  ) as [HTMLButtonElement, HTMLButtonElement, HTMLButtonElement, HTMLButtonElement];
  const warning = find('vision-warn');
  const reviewBox = find('reviewbox');

  let source: ScanSource | undefined;
  let records: OcrPageResult[] = [];
  /** What the user typed, by page: it holds over whatever is read. */
  let edits = new Map<number, string>();
  let extraction: ReturnType<typeof runTextExtraction> | undefined;
  let result: TextExtraction | undefined;
  let pane: OcrReview | undefined;
  let [author, engine, isLocked, latest] = ['', 'local' as OcrEngine, false, 0];

  cancel.addEventListener('click', () => extraction?.cancel());
  resume.addEventListener('click', () => restart(engine));
  language.addEventListener('change', () => {
    isLocked = true;
    restart(engine);
  });
  review.addEventListener('click', () => (pane ? closeReview() : openReview()));
  vision.addEventListener('click', () => {
    warning.hidden = false;
    find('vision-yes').focus();
  });
  find('vision-no').addEventListener('click', () => {
    warning.hidden = true;
  });
  find('vision-yes').addEventListener('click', () => restart('vision'));
  eventBus.on('language-changed', () => {
    if (source) review.textContent = reviewLabel();
  });

  return { dom, start, reset, show, isReading: () => extraction !== undefined };

  function start(next: ScanSource, nextAuthor: string): void {
    edits = new Map();
    source = next;
    author = nextAuthor;
    language.value = ocrLanguageCode(readProfilePreferences().outputLanguage);
    void read();
  }

  /** Put away while its text becomes notes; what was read and typed stays. */
  function show(isShown: boolean): void {
    dom.hidden = !isShown || !source;
    if (!isShown) closeReview();
  }

  function restart(nextEngine: OcrEngine): void {
    if (!source) return;
    author = host.author().trim() || author;
    engine = nextEngine;
    void read();
  }

  async function read(): Promise<void> {
    const from = source!;
    const turn = ++latest;
    extraction?.cancel();
    extraction = result = undefined;
    dom.hidden = false;
    warning.hidden = resume.hidden = vision.hidden = true;
    const { ocr, vault } = getOrvane() ?? {};
    if (!ocr?.recognize) {
      title.textContent = translate('ocr.panel.unavailable');
      cancel.hidden = true;
      const { text, pageTexts } = mergedText();
      host.useText(text, pageTexts);
      if (letterCount(text) >= LEAST_LETTERS) host.showForm(author, false);
      return;
    }
    const nativeTexts = from.kind === 'pdf' ? from.pageTexts : [''];
    const { ocrPages, total, kind } = classifyPdfPages(nativeTexts);
    records = nativeTexts.map((text, at) =>
      ocrPages.includes(at + 1)
        ? { page: at + 1, status: 'pending', text: '' }
        : { page: at + 1, status: 'native', text: stripPageMarkers(text) },
    );
    if (pane) openReview();
    const detected = from.kind === 'image' ? 'Image' : kind === 'scan' ? 'Scan' : 'Mixed';
    title.textContent = translate(`ocr.panel.detected${detected}`, { n: ocrPages.length, total });
    const isLocal = engine === 'local';
    privacy.textContent = translate(isLocal ? 'ocr.panel.localNote' : 'ocr.panel.visionNote');
    privacy.dataset.tone = isLocal ? 'ok' : 'warn';
    note.textContent = '';
    cancel.hidden = review.hidden = false;
    host.hideForm();
    const lang = language.value as OcrLanguage;
    showProgress({ phase: 'preparing', done: 0, total: ocrPages.length, page: null, lang });

    const stat = await vault?.stat?.(from.rel).catch(() => null);
    if (turn !== latest) return;
    const isCurrent = () => turn === latest;
    extraction = runTextExtraction({
      source: from,
      lang,
      engine,
      version: String(stat?.mtime ?? ''),
      lockLang: isLocked,
      io: { ...(ocr as OcrIo), vision: (page) => transcribePageImage(getOrvane()!, page) },
      onProgress: (progress) => isCurrent() && showProgress(progress),
      onPage: (page) => isCurrent() && keepPage(page),
      errorText: (error) => ipcErrorMessage(error, 'ocr failed'),
    });
    try {
      const found = await extraction.promise;
      if (isCurrent()) showResult(found);
    } catch (error) {
      if (isCurrent()) showFailure(ipcErrorMessage(error, 'ocr failed'));
    }
  }

  function keepPage(page: OcrPageResult): void {
    const edited = edits.get(page.page);
    const record = edited === undefined ? page : { ...page, text: edited };
    records[page.page - 1] = record;
    pane?.setPage(record);
    if (page.status === 'ocr') sendText(); // an earlier reading may have ended here, and become notes
  }

  function showProgress({ phase, done, total, page, lang }: ExtractionProgress): void {
    fill.style.setProperty('--value', String(total === 0 ? 0 : done / total));
    fill.style.setProperty('--n', String(Math.max(2, total)));
    language.value = lang;
    if (phase === 'preparing') {
      const name = translate(`ocr.lang.${lang}`);
      count.textContent = translate('ocr.panel.preparing', { lang: name });
    } else if (phase === 'reading') {
      const current = Math.min(done + 1, Math.max(1, total));
      const isElsewhere = source?.kind === 'pdf' && page !== current;
      const key = isElsewhere ? 'ocr.panel.progressDoc' : 'ocr.panel.progress';
      count.textContent = translate(key, { current, total, page });
    }
  }

  function showResult(found: TextExtraction): void {
    result = found;
    endReading();
    const n = records.filter(({ status }) => status === 'ocr').length;
    const { cancelled, failed, ocrPages } = found;
    const parts: string[] = [];
    if (cancelled) {
      parts.push(translate('ocr.panel.cancelled', { done: n, total: ocrPages.length }));
      offerAgain('ocr.panel.resume');
    } else {
      fill.style.setProperty('--value', '1');
      parts.push(translate(engine === 'vision' ? 'ocr.panel.doneVision' : 'ocr.panel.done', { n }));
    }
    if (failed.length > 0) {
      const pages = failed.join(', ');
      parts.push(translate('ocr.panel.failedPages', { n: failed.length, pages }));
      offerAgain('ocr.panel.retry');
    }
    note.textContent = parts.join(' ');
    void offerVision();
    if (sendText()) {
      host.say('');
      host.showForm(author, true);
    } else {
      host.say(translate('ocr.panel.noText'), 'err');
    }
  }

  function showFailure(message: string): void {
    endReading();
    note.textContent = message;
    offerAgain('ocr.panel.retry');
    if (!sendText()) {
      host.say(`✗ ${message}`, 'err');
      return;
    }
    const unread = records.filter(({ page, status }) => status === 'pending' && !edits.has(page));
    const pages = pageRanges(unread.map(({ page }) => page));
    const missing = translate('ocr.panel.missingPages', { pages });
    note.textContent = [missing, translate('ocr.panel.othersReady'), message].join(' ');
    host.say('');
    host.showForm(author, false);
  }

  function endReading(): void {
    extraction = undefined;
    cancel.hidden = true;
    count.textContent = '';
  }

  function offerAgain(key: string): void {
    resume.textContent = translate(key);
    resume.hidden = false;
  }

  /** Only those who let images leave the machine are asked. */
  async function offerVision(): Promise<void> {
    const turn = latest;
    const settings = await getOrvane()
      ?.settings?.read?.()
      .catch(() => undefined);
    if (turn !== latest) return;
    vision.hidden = settings?.privacy?.ocrVisionEnabled !== true || engine === 'vision';
  }

  /** False when hardly anything was read. */
  function sendText(): boolean {
    const { text, pageTexts } = mergedText();
    host.useText(text, pageTexts);
    return letterCount(text) >= LEAST_LETTERS;
  }

  function mergedText(): { text: string; pageTexts?: string[] } {
    const read = records.filter(({ status }) => status === 'ocr');
    const texts = new Map([...read.map(({ page, text }) => [page, text] as const), ...edits]);
    if (source?.kind === 'pdf') return mergeOcrPages(source.pageTexts, texts);
    return { text: (texts.get(1) ?? '').trim() };
  }

  function openReview(): void {
    closeReview();
    if (!source) return;
    const from = source;
    pane = createOcrReview({
      total: records.length,
      startPage: records.find(({ status }) => status !== 'native')?.page ?? 1,
      editable: true,
      loadImage: (page) => loadPageImage(from, page),
      onEdit(page, text) {
        edits.set(page, text);
        records[page - 1]!.text = text;
        if (result) sendText();
      },
    });
    for (const record of records) pane.setPage(record);
    reviewBox.append(pane.el);
    reviewBox.hidden = false;
    review.textContent = reviewLabel();
    host.onReview(true);
  }

  function closeReview(): void {
    pane?.dispose();
    pane = undefined;
    reviewBox.replaceChildren();
    reviewBox.hidden = true;
    review.textContent = reviewLabel();
    host.onReview(false);
  }

  function reviewLabel(): string {
    return translate(pane ? 'ocr.panel.reviewHide' : 'ocr.panel.review');
  }

  function reset(): void {
    latest++;
    extraction?.cancel();
    extraction = result = source = undefined;
    records = [];
    edits = new Map();
    closeReview();
    dom.hidden = warning.hidden = true;
    engine = 'local';
    isLocked = false;
  }
}

async function loadPageImage(source: ScanSource, page: number): Promise<PageImage | null> {
  if (source.kind === 'image') return { url: vaultMediaURL(source.rel) };
  const image = await drawPdfPage(getOrvane()?.vault, source.rel, page, PAGE_SCALE);
  if (!image) return null;
  const url = URL.createObjectURL(new Blob([image.data as Uint8Array<ArrayBuffer>]));
  return { url, release: () => URL.revokeObjectURL(url) };
}

const MARKUP = `
  <section class="pi-ocr" hidden>
    <div class="pi-ocr-title"></div>
    <div class="pi-ocr-acts">
      <label for="pi-ocr-lang" data-i18n="ocr.panel.lang"></label>
      <select id="pi-ocr-lang" class="pi-ocr-lang ctl-field ctl-sm">
        ${LANGUAGES.map((lang) => `<option value="${lang}" data-i18n="ocr.lang.${lang}"></option>`).join('')}
      </select>
      <button type="button" class="pi-ocr-cancel btn-ghost btn-sm" data-i18n="ocr.panel.cancel"></button>
      <button type="button" class="pi-ocr-resume btn-secondary btn-sm" hidden></button>
      <button type="button" class="pi-ocr-review btn-ghost btn-sm" hidden></button>
      <button type="button" class="pi-ocr-vision btn-ghost btn-sm" data-i18n="ocr.panel.visionBtn" hidden></button>
    </div>
    <div class="pi-ocr-row">
      <div class="pi-ocr-fill ui-progress"></div>
      <span class="pi-ocr-count" aria-live="polite"></span>
      <span class="pi-ocr-privacy"></span>
    </div>
    <p class="pi-ocr-note ui-hint" role="status"></p>
    <div class="pi-ocr-vision-warn" role="alert" hidden>
      <p data-i18n="ocr.panel.visionWarn"></p>
      <button type="button" class="pi-ocr-vision-no btn-secondary btn-sm" data-i18n="ocr.panel.cancel"></button>
      <button type="button" class="pi-ocr-vision-yes btn-primary btn-sm" data-i18n="ocr.panel.visionConfirm"></button>
    </div>
    <div class="pi-ocr-reviewbox" hidden></div>
  </section>`;
