// The headings of a note that is read, as links and the table of contents lead to them.

import { wikilinkKey } from '#vault/common/links/wikilinks.ts';

const FOCUS_MS = 1400;

export function showHeading(heading: HTMLElement): void {
  const isStill = matchMedia('(prefers-reduced-motion: reduce)').matches;
  heading.scrollIntoView({ block: 'start', behavior: isStill ? 'instant' : 'smooth' });
  heading.classList.add('zr-h-focus');
  setTimeout(() => heading.classList.remove('zr-h-focus'), FOCUS_MS);
}

/** The heading that `#name` means: its own words, or those words as an address writes them. */
export function findHeading(note: Element, name: string): HTMLElement | undefined {
  const wanted = headingKey(name);
  const headings = note.querySelectorAll<HTMLElement>('h1, h2, h3, h4, h5, h6');
  return wanted === ''
    ? undefined
    : [...headings].find((heading) => headingKey(heading.textContent) === wanted);
}

function headingKey(text: string): string {
  return wikilinkKey(text).replace(/[^\p{L}\p{N}]+/gu, '');
}
