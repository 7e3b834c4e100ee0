// What the robot has read on a page, and the words that it marked there.

import { translate } from '#base/page/i18n.ts';
import { createElement } from '#base/ui/markup.ts';

export const ANNOTATIONS = ['frame', 'highlight', 'underline', 'circle'] as const;
export type Annotation = { word: HTMLElement; kind: (typeof ANNOTATIONS)[number] };

export type PageNotes = ReturnType<typeof createPageNotes>;

const SHOWN_KEYWORDS = 3;
const PACE_MS = 1000;

export function createPageNotes() {
  const dom = createElement(`
    <div class="crawler-counters" aria-hidden="true" data-on="false">
      <span class="crawler-counter"></span><span class="crawler-counter"></span>
    </div>`);
  const [readCounter, keywordCounter] = dom.children as unknown as [HTMLElement, HTMLElement];
  /** When each word was read. */
  let read = new Map<HTMLElement, number>();
  let annotations: Annotation[] = [];
  let wordCount = 0;
  let isCounted = false;

  /** Once a frame is enough: whole pages may be read in one. */
  function showCounts(): void {
    if (isCounted) return;
    isCounted = true;
    const digits = (n: number, width: number) => String(n).padStart(width, '0');
    readCounter.textContent = translate('crawler.counters.read', {
      read: digits(read.size, 4),
      total: digits(wordCount, 4),
    });
    const last = annotations.slice(-SHOWN_KEYWORDS).map(({ word }) => bareText(word));
    const count = translate('crawler.counters.keywords', { n: digits(annotations.length, 3) });
    keywordCounter.textContent = [count, ...last].join(' · ');
  }

  return {
    dom,
    /** Starts a page anew. */
    open(words: readonly HTMLElement[]): void {
      [read, annotations, wordCount] = [new Map(), [], words.length];
      dom.dataset.on = 'true';
      isCounted = false;
    },
    close(): void {
      dom.dataset.on = 'false';
    },
    isOpen: () => dom.dataset.on === 'true',
    /** What is drawn on the page that stands open. */
    annotations: (): readonly Annotation[] => annotations,
    forget(): void {
      annotations = [];
    },
    isRead: (word: HTMLElement) => read.has(word),
    markRead(word: HTMLElement): void {
      if (read.has(word)) return;
      read.set(word, performance.now());
      word.dataset.read = 'true';
      isCounted = false;
    },
    annotate(annotation: Annotation): void {
      annotations.push(annotation);
      isCounted = false;
    },
    showCounts,
    wordsPerSecond(): number {
      const since = performance.now() - PACE_MS;
      return [...read.values()].filter((at) => at > since).length;
    },
  };
}

/** Without the signs around it. */
export function bareText({ textContent }: HTMLElement): string {
  return textContent.replace(/^[^\p{L}\p{N}]+|[^\p{L}\p{N}]+$/gu, '');
}
