// Finds a quoted passage in the note that is shown, whatever its marks, quotes and dashes, and lights
// it up for a while.

import { normalizeQuoteText, quotableForm } from '#base/common/prose/quotes.ts';
import { prefersStillness } from '#base/page/motion.ts';

const HIGHLIGHT = 'orvane-recall-passage';
const FLASH = 'zr-passage-flash';
const SHOWN_MS = 8000;
const RETRY_MS = 100;
const GIVE_UP_MS = 4000;
/** The note may still be finding its place. */
const SETTLE_MS = 180;

export function findPassageRange(root: HTMLElement, passage: string): Range | null {
  const query = normalizeQuoteText(passage);
  if (query === '') return null;
  const nodes: { node: Node; from: number }[] = [];
  let source = '';
  const texts = document.createTreeWalker(root, NodeFilter.SHOW_TEXT);
  for (let node = texts.nextNode(); node; node = texts.nextNode()) {
    nodes.push({ node, from: source.length });
    source += `${node.textContent} `;
  }
  const { form, origins } = quotableForm(source);
  const at = form.indexOf(query);
  if (at === -1) return null;
  const range = document.createRange();
  const start = placeOf(origins[at]!);
  const end = placeOf(origins[at + query.length - 1]!);
  range.setStart(start.node, start.offset);
  range.setEnd(end.node, Math.min(end.offset + 1, end.length));
  return range;

  function placeOf(index: number) {
    const { node, from } = nodes.findLast((piece) => piece.from <= index)!;
    const length = node.textContent!.length;
    return { node, offset: Math.min(index - from, length), length };
  }
}

let clearing: ReturnType<typeof setTimeout> | undefined;

/** False when the passage is not there. */
export function highlightPassage(root: HTMLElement, passage: string): boolean {
  const range = findPassageRange(root, passage);
  const parent = range?.startContainer.parentElement;
  if (!range || !parent) return false;
  const block = parent.closest('p, li, blockquote, h1, h2, h3, h4, h5, h6, td, div') ?? parent;
  clearMarks(root);
  if (CSS.highlights) CSS.highlights.set(HIGHLIGHT, new Highlight(range));
  else block.classList.add(FLASH);
  block.setAttribute('data-recall-passage', '');
  block.scrollIntoView({ block: 'center', behavior: prefersStillness() ? 'instant' : 'smooth' });
  clearTimeout(clearing);
  clearing = setTimeout(() => clearMarks(root), SHOWN_MS);
  return true;
}

function clearMarks(root: HTMLElement): void {
  CSS.highlights?.delete(HIGHLIGHT);
  for (const marked of root.querySelectorAll('[data-recall-passage]')) {
    marked.classList.remove(FLASH);
    marked.removeAttribute('data-recall-passage');
  }
}

/** Waits until the note of the passage is shown; a newer request takes over. */
export function createPassageRevealer(options: {
  currentId(): string | null;
  contentEl(): HTMLElement | null;
}) {
  let latest = 0;
  return ({ path, passage }: { path: string; passage: string }): void => {
    const request = ++latest;
    const start = performance.now();
    /** A note that was searched without success is searched again only once it has changed. */
    let searched: { first: Node | null; length: number } | undefined;
    const shownContent = () => (options.currentId() === path ? options.contentEl() : null);
    attempt();

    function attempt(): void {
      if (request !== latest) return;
      const content = shownContent();
      if (content && isNew(content) && findPassageRange(content, passage)) {
        setTimeout(() => {
          const shown = request === latest ? shownContent() : null;
          if (shown) highlightPassage(shown, passage);
        }, SETTLE_MS);
      } else if (performance.now() - start < GIVE_UP_MS) {
        setTimeout(attempt, RETRY_MS);
      }
    }

    function isNew(content: HTMLElement): boolean {
      const now = { first: content.firstChild, length: content.childNodes.length };
      const isSame = searched?.first === now.first && searched.length === now.length;
      searched = now;
      return !isSame;
    }
  };
}
