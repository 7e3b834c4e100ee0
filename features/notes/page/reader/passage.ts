// Finds a quoted passage in the note that is shown, whatever its marks, quotes and dashes, and lights
// it up for a while.

/** Marks of Markdown, quotation marks, and characters that nobody sees. */
const DROPPED =
  /[*_`[\]#>~"'\u2018-\u201e\u2032\u00ab\u00bb\u2039\u203a\u200b-\u200f\u2060\ufeff\u00ad]/;
const DASH = /[\u2010-\u2014\u2212]/;

const HIGHLIGHT = 'orvane-recall-passage';
const FLASH = 'zr-passage-flash';
const SHOWN_MS = 8000;
const RETRY_MS = 100;
const GIVE_UP_MS = 4000;
/** The note may still be finding its place. */
const SETTLE_MS = 180;

/** `map` holds, for each character of `text`, its index in the source. */
export function normalizePassageText(source: string): { text: string; map: number[] } {
  let text = '';
  const map: number[] = [];
  let blank = -1;
  for (let at = 0; at < source.length; at++) {
    const character = source[at]!;
    if (DROPPED.test(character)) continue;
    if (/\s/.test(character)) {
      if (text !== '' && blank === -1) blank = at;
      continue;
    }
    if (blank !== -1) {
      text += ' ';
      map.push(blank);
      blank = -1;
    }
    const plain = DASH.test(character) ? '-' : character === '…' ? '...' : character.toLowerCase();
    text += plain;
    for (let piece = 0; piece < plain.length; piece++) map.push(at);
  }
  return { text, map };
}

/** Signs at either end say nothing about where the passage is. */
export function normalizePassageQuery(passage: string | null | undefined): string {
  const { text } = normalizePassageText((passage ?? '').normalize('NFC'));
  return text.replace(/^[ .,;:!?-]+/, '').replace(/[ .,;:!?-]+$/, '');
}

export function findPassageRange(root: HTMLElement, passage: string): Range | null {
  const query = normalizePassageQuery(passage);
  if (query === '') return null;
  const nodes: { node: Node; from: number }[] = [];
  let source = '';
  const texts = document.createTreeWalker(root, NodeFilter.SHOW_TEXT);
  for (let node = texts.nextNode(); node; node = texts.nextNode()) {
    nodes.push({ node, from: source.length });
    source += `${node.textContent} `;
  }
  const { text, map } = normalizePassageText(source);
  const at = text.indexOf(query);
  if (at === -1) return null;
  const range = document.createRange();
  const start = placeOf(map[at]!);
  const end = placeOf(map[at + query.length - 1]!);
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
  const isStill = matchMedia('(prefers-reduced-motion: reduce)').matches;
  block.scrollIntoView({ block: 'center', behavior: isStill ? 'instant' : 'smooth' });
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
