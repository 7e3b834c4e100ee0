// The pages of a document, each picture beside its text. The text may be put right where the caller
// wants to go on with it.

import { messageOf } from '#base/common/message-of.ts';
import './ocr-review.css';
import { translate } from '#base/page/i18n.ts';
import { createElement } from '#base/ui/markup.ts';
import { copyToClipboard } from '#features/rendering/page/copy.ts';
import type { OcrPageResult } from './text-extraction.ts';

export interface PageImage {
  url: string;
  release?(): void;
}

export interface OcrReviewOptions {
  /** Pages of the document. */
  total: number;
  /** Defaults to 1. */
  startPage?: number;
  /** Defaults to false. */
  editable?: boolean;
  loadImage(page: number): Promise<PageImage | null>;
  /** Left out where results come through `setPage`. */
  loadText?(page: number): Promise<OcrPageResult>;
  onEdit?(page: number, text: string): void;
  /** Makes a note of all pages; `tellPage` hears which one is read. */
  makeNote?(tellPage: (page: number) => void): Promise<void>;
}

export type OcrReview = ReturnType<typeof createOcrReview>;

const COPIED_MS = 1200;
const MOST_IMAGES = 2;
const SURE = 70; // percent

export function createOcrReview(options: OcrReviewOptions) {
  const { editable = false, loadImage, loadText } = options;
  const count = Math.max(1, options.total);
  const results = new Map<number, OcrPageResult>();
  const images: PageImage[] = [];
  let page = Math.min(Math.max(1, options.startPage ?? 1), count);
  let latest = 0;
  let isDisposed = false;

  const el = createElement(`<div class="ocrv">
    <div class="ocrv-bar">
      <button type="button" class="ocrv-nav btn-icon btn-sm" data-dir="-1" data-i18n-title="ocr.review.prev" data-i18n-aria-label="ocr.review.prev">‹</button>
      <span class="ocrv-label" aria-live="polite"></span>
      <button type="button" class="ocrv-nav btn-icon btn-sm" data-dir="1" data-i18n-title="ocr.review.next" data-i18n-aria-label="ocr.review.next">›</button>
      <span class="ocrv-badge"></span>
      <span class="ocrv-grow"></span>
      <button type="button" class="ocrv-copy btn-ghost btn-sm" data-i18n="ocr.review.copy"></button>
      <button type="button" class="ocrv-note btn-secondary btn-sm" data-i18n="ocr.review.note" data-i18n-title="ocr.review.noteHint"></button>
    </div>
    <div class="ocrv-split">
      <div class="ocrv-img"><img decoding="async" alt=""></div>
      <div class="ocrv-text">
        <textarea spellcheck="false" data-i18n-aria-label="ocr.review.textAria"></textarea>
        <div class="ocrv-msg">
          <p></p>
          <button type="button" class="btn-secondary btn-sm" data-i18n="common.retry"></button>
        </div>
      </div>
    </div>
  </div>`);
  const find = <Kind extends HTMLElement>(selector: string) => el.querySelector<Kind>(selector)!;
  const label = find('.ocrv-label');
  const badge = find('.ocrv-badge');
  const copy = find<HTMLButtonElement>('.ocrv-copy');
  const note = find<HTMLButtonElement>('.ocrv-note');
  const imageBox = find('.ocrv-img');
  const image = find<HTMLImageElement>('img');
  const text = find<HTMLTextAreaElement>('textarea');
  const message = find('.ocrv-msg > p');
  const retry = find<HTMLButtonElement>('.ocrv-msg > button');
  const [previous, next] = el.querySelectorAll<HTMLButtonElement>('.ocrv-nav');
  text.readOnly = !editable;
  note.hidden = !options.makeNote;

  function paint(): void {
    const result = results.get(page);
    const { label: state, tone } = ocrBadgeFor(result);
    badge.textContent = state;
    badge.dataset.tone = tone;
    const hasText = result?.status === 'native' || result?.status === 'ocr';
    text.hidden = !hasText;
    // What is being typed here is never written over.
    const isTyping = text === document.activeElement && text.dataset.page === String(page);
    if (hasText && !isTyping) {
      text.value = result.text;
      text.dataset.page = String(page);
    }
    if (hasText) message.textContent = text.value ? '' : translate('ocr.review.empty');
    else message.textContent = (result?.status === 'failed' && result.error) || state;
    message.parentElement!.hidden = message.textContent === '';
    retry.hidden = result?.status !== 'failed' || !loadText;
    copy.disabled = !hasText || text.value.trim() === '';
  }

  function setPage(result: OcrPageResult): void {
    results.set(result.page, result);
    if (!isDisposed && result.page === page) paint();
  }

  async function readText(of: number): Promise<void> {
    setPage({ page: of, status: 'pending', text: '' });
    try {
      setPage(await loadText!(of));
    } catch (error) {
      const reason = messageOf(error);
      setPage({ page: of, status: 'failed', text: '', error: reason });
    }
  }

  async function show(wanted: number): Promise<void> {
    if (isDisposed) return;
    page = Math.min(Math.max(1, wanted), count);
    const turn = ++latest;
    label.textContent = translate('ocr.review.page', { page, total: count });
    previous!.disabled = page === 1;
    next!.disabled = page === count;
    image.alt = translate('ocr.review.imageAlt', { page });
    imageBox.dataset.state = 'loading';
    paint();
    if (loadText && !results.has(page)) void readText(page);

    const picture = await loadImage(page).catch(() => null);
    if (isDisposed || turn !== latest) {
      picture?.release?.();
      return;
    }
    imageBox.dataset.state = picture ? 'ready' : 'error';
    if (!picture) {
      image.removeAttribute('src');
      return;
    }
    image.src = picture.url;
    images.push(picture);
    if (images.length > MOST_IMAGES) images.shift()!.release?.();
  }

  el.addEventListener('click', ({ target }) => {
    const direction = (target as Element).closest<HTMLElement>('.ocrv-nav')?.dataset.dir;
    if (direction) void show(page + Number(direction));
  });
  el.addEventListener('keydown', (event) => {
    const step = { ArrowLeft: -1, ArrowRight: 1 }[event.key];
    if (!step || event.target === text || page + step < 1 || page + step > count) return;
    event.preventDefault();
    void show(page + step);
  });
  text.addEventListener('input', () => {
    const result = results.get(page);
    if (!result) return;
    result.text = text.value;
    copy.disabled = text.value.trim() === '';
    options.onEdit?.(page, text.value);
  });
  retry.addEventListener('click', () => void readText(page));
  copy.addEventListener('click', async () => {
    if (!(await copyToClipboard(text.value))) return;
    copy.textContent = translate('ocr.review.copied');
    setTimeout(() => {
      copy.textContent = translate('ocr.review.copy');
    }, COPIED_MS);
  });
  note.addEventListener('click', async () => {
    note.disabled = true;
    await options.makeNote!((read) => {
      note.textContent = translate('ocr.review.reading', { page: read, total: count });
    });
    note.disabled = false;
    note.textContent = translate('ocr.review.note');
  });
  void show(page);

  return {
    el,
    setPage,
    show: (wanted: number): void => void show(wanted),
    current: () => page,
    dispose(): void {
      isDisposed = true;
      for (const { release } of images.splice(0)) release?.();
      image.removeAttribute('src');
    },
  };
}

function ocrBadgeFor(result: OcrPageResult | undefined): {
  label: string;
  tone: 'ok' | 'warn' | 'err' | 'wait';
} {
  const badge = (key: string, tone: 'ok' | 'warn' | 'err' | 'wait', values = {}) => ({
    label: translate(`ocr.review.${key}`, values),
    tone,
  });
  const { status = 'pending', engine, confidence } = result ?? {};
  if (status === 'pending') return badge('pending', 'wait');
  if (status === 'native') return badge('native', 'ok');
  if (status === 'failed') return badge('failed', 'err');
  if (status === 'cancelled') return badge('cancelled', 'wait');
  if (engine === 'vision') return badge('vision', 'warn');
  if (confidence === undefined) return badge('ocr', 'ok');
  const n = Math.round(confidence);
  return badge('ocrConfidence', n < SURE ? 'warn' : 'ok', { n });
}
