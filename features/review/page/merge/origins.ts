// Shows in a merged text which note each part comes from, and what both notes say.

/** Compares what is read, so that it still holds after the text was changed by hand. */
export function markOrigins(host: HTMLElement): void {
  const [a, b] = ['a', 'b'].map((column) => partsOf(host, `[data-col="${column}"] .zr-content`));
  const merged = partsOf(host, '.mwb-merged-read .zr-content');
  const inA = new Set(a!.map(wordsOf));
  const inB = new Set(b!.map(wordsOf));
  for (const part of b!) part.classList.toggle('twice', inA.has(wordsOf(part)));
  let last = '';
  for (const part of merged) {
    const words = wordsOf(part);
    const origin = inA.has(words) ? 'A' : inB.has(words) ? 'B' : '';
    if (origin === '') delete part.dataset.from;
    else part.dataset.from = origin === last && origin === 'A' ? '' : origin;
    last = origin;
  }
}

function partsOf(host: HTMLElement, selector: string): HTMLElement[] {
  const content = host.querySelector(selector);
  const blocks = [...(content?.children ?? [])].filter(
    (block): block is HTMLElement => block instanceof HTMLElement && !block.matches('.zr-props'),
  );
  // A list may hold points of both.
  return blocks.flatMap((block) =>
    block.matches('ul, ol') ? ([...block.children] as HTMLElement[]) : [block],
  );
}

function wordsOf(part: HTMLElement): string {
  return (part.textContent ?? '').replace(/\s+/g, ' ').trim();
}
