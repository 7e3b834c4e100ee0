// Reads the text of a document's pages where it has none of its own: on this machine, or with a model
// that sees. What was read once is kept as long as the window lives.

import { messageOf } from '#base/common/message-of.ts';
import { detectOcrLanguage, type OcrLanguage } from '#base/common/prose/language.ts';
import { classifyPdfPages, mergeOcrPages } from './page-text.ts';

export type OcrEngine = 'local' | 'vision';

export interface OcrPageResult {
  /** From 1 on; an image is page 1. */
  page: number;
  /** `native`: the document's own text. */
  status: 'pending' | 'native' | 'ocr' | 'failed' | 'cancelled';
  text: string;
  engine?: OcrEngine;
  /** 0 to 100, where this machine has read. */
  confidence?: number;
  error?: string;
}

export type PageSource =
  { kind: 'pdf'; rel: string; page: number } | { kind: 'image'; rel: string };

/** What reads. The first three are those of the bridge. */
export interface OcrIo {
  /** Fetches what a language needs, once. */
  prepare(languages: OcrLanguage[]): Promise<unknown>;
  recognize(request: {
    source: PageSource;
    langs: OcrLanguage[];
  }): Promise<{ text: string; confidence: number }>;
  /** Stops the page under way and those that wait. */
  cancel(): Promise<unknown>;
  vision?(source: PageSource): Promise<{ text: string }>;
}

export interface ExtractionProgress {
  phase: 'preparing' | 'reading' | 'done';
  done: number;
  total: number;
  page: number | null;
  lang: OcrLanguage;
}

export interface ExtractionOptions {
  source:
    | { kind: 'pdf'; rel: string; pageTexts: readonly string[] }
    | { kind: 'image'; rel: string };
  lang: OcrLanguage;
  engine: OcrEngine;
  /** Of the file, so that a changed one is read again. */
  version?: string;
  /** Keeps the language whatever the text says. */
  lockLang?: boolean;
  io: OcrIo;
  onProgress?(progress: ExtractionProgress): void;
  onPage?(result: OcrPageResult): void;
  errorText?(error: unknown): string;
}

export interface TextExtraction {
  pages: OcrPageResult[];
  text: string;
  pageTexts: string[];
  cancelled: boolean;
  failed: number[];
  /** In use at the end. */
  lang: OcrLanguage;
  ocrPages: number[];
}

const OCR_CACHE_LIMIT = 2000;
/** The page used last stands last. */
const cache = new Map<string, OcrPageResult>();

/**
 * Reads every page that needs it, one after the other. Rejects only when the first language cannot be
 * had; a page that cannot be read is marked, and a cancelled run answers with what it has.
 */
export function runTextExtraction(options: ExtractionOptions): {
  promise: Promise<TextExtraction>;
  cancel(): void;
} {
  const { source, engine, io, onPage } = options;
  const cancelling = new AbortController();
  const { signal } = cancelling;
  const isCancelled = () => signal.aborted;
  const errorText = options.errorText ?? messageOf;
  const nativeTexts = source.kind === 'pdf' ? source.pageTexts : [''];
  const ocrPages = source.kind === 'pdf' ? classifyPdfPages(nativeTexts).ocrPages : [1];
  const pages = nativeTexts.map((text, index): OcrPageResult => {
    const page = index + 1;
    return ocrPages.includes(page)
      ? { page, status: 'pending', text: '' }
      : { page, status: 'native', text };
  });
  let { lang } = options;
  let done = 0;

  function tell(phase: ExtractionProgress['phase'], page: number | null): void {
    options.onProgress?.({ phase, done, total: ocrPages.length, page, lang });
  }

  function keep(result: OcrPageResult): void {
    pages[result.page - 1] = result;
    onPage?.(result);
  }

  const readPage = (page: number) =>
    cached([source.rel, options.version, page, lang, engine], async () => {
      const from: PageSource =
        source.kind === 'pdf'
          ? { kind: 'pdf', rel: source.rel, page }
          : { kind: 'image', rel: source.rel };
      if (engine === 'local') return readLocally(io, from, page, lang, signal);
      if (!io.vision) throw new Error('Lecture par modèle vision indisponible');
      const { text } = await unlessAborted(signal, io.vision(from));
      return { page, status: 'ocr', text, engine };
    });

  /** The first page with words tells the language of all. */
  async function readInItsLanguage(page: number): Promise<OcrPageResult> {
    const first = await readPage(page);
    const detected = detectOcrLanguage(first.text);
    if (!detected || detected === lang || isCancelled()) return first;
    const asked = lang;
    try {
      tell('preparing', page);
      await unlessAborted(signal, io.prepare([detected]));
      lang = detected;
      return await readPage(page);
    } catch {
      lang = asked;
      return first;
    }
  }

  async function run(): Promise<TextExtraction> {
    if (ocrPages.length > 0 && engine === 'local') {
      tell('preparing', null);
      try {
        await unlessAborted(signal, io.prepare([lang]));
      } catch (error) {
        if (!isCancelled()) throw error;
      }
    }
    let isLocked = options.lockLang === true || engine !== 'local';
    for (const page of ocrPages) {
      if (isCancelled()) break;
      tell('reading', page);
      let result: OcrPageResult;
      try {
        result = isLocked ? await readPage(page) : await readInItsLanguage(page);
        isLocked ||= result.text.trim() !== '';
      } catch (error) {
        if (isCancelled()) break;
        result = { page, status: 'failed', text: '', engine, error: errorText(error) };
      }
      done++;
      keep(result);
    }
    for (const { page, status } of pages) {
      if (status === 'pending') keep({ page, status: 'cancelled', text: '' });
    }
    tell('done', null);
    return {
      pages,
      ...mergedText(),
      cancelled: isCancelled(),
      failed: pages.filter(({ status }) => status === 'failed').map(({ page }) => page),
      lang,
      ocrPages,
    };
  }

  function mergedText(): { text: string; pageTexts: string[] } {
    const read = pages.filter(({ status }) => status === 'ocr');
    if (source.kind === 'pdf') {
      return mergeOcrPages(nativeTexts, new Map(read.map(({ page, text }) => [page, text])));
    }
    const text = read[0]?.text ?? '';
    return { text, pageTexts: [text] };
  }

  return {
    promise: run(),
    cancel(): void {
      if (isCancelled()) return;
      cancelling.abort(new Error('Lecture du texte annulée'));
      io.cancel().catch(() => {}); // nothing was under way
    },
  };
}

/** One page, on this machine; again in the language that it turns out to be written in. */
export async function recognizePage({
  source,
  lang,
  io,
  version,
}: {
  source: PageSource;
  lang: OcrLanguage;
  io: OcrIo;
  version?: string;
}): Promise<OcrPageResult> {
  const page = source.kind === 'pdf' ? source.page : 1;
  const readIn = (language: OcrLanguage) =>
    cached([source.rel, version, page, language, 'local'], async () => {
      await io.prepare([language]);
      return readLocally(io, source, page, language);
    });
  const first = await readIn(lang);
  const detected = detectOcrLanguage(first.text);
  return detected && detected !== lang ? readIn(detected).catch(() => first) : first;
}

async function readLocally(
  io: OcrIo,
  source: PageSource,
  page: number,
  lang: OcrLanguage,
  signal?: AbortSignal,
): Promise<OcrPageResult> {
  const reading = io.recognize({ source, langs: [lang] });
  const { text, confidence } = await (signal ? unlessAborted(signal, reading) : reading);
  return { page, status: 'ocr', text, confidence, engine: 'local' };
}

async function cached(
  parts: readonly (string | number | undefined)[],
  read: () => Promise<OcrPageResult>,
): Promise<OcrPageResult> {
  const key = parts.map((part) => part ?? '').join('\0');
  const result = cache.get(key) ?? (await read());
  cache.delete(key);
  cache.set(key, result);
  if (cache.size > OCR_CACHE_LIMIT) cache.delete(cache.keys().next().value!);
  return result;
}

/** Gives up waiting at once; what was begun may still end by itself. */
function unlessAborted<Value>(signal: AbortSignal, work: Promise<Value>): Promise<Value> {
  return new Promise((resolve, reject) => {
    const stop = () => reject(signal.reason);
    if (signal.aborted) stop();
    signal.addEventListener('abort', stop, { once: true });
    work.then(resolve, reject).finally(() => signal.removeEventListener('abort', stop));
  });
}
