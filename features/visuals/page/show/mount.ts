// Finds the embeds of a rendered note and puts drawings in their places. A note comes piece by piece, and
// parts of it change: each time, what is new is mounted and what has left is let go.

import { noteBaseName } from '#vault/common/paths/entries.ts';
import { isVisualNotePath, VISUAL_NOTE_NAME_RE } from '#vault/common/paths/index-infra.ts';
import { isEscaped } from '../../common/text/embeds.ts';
import { createVisualFigure, type FigureDisplay } from './figure.ts';
import { estimatedVisualHeight, renderVisualFigure, setFigureNear } from './figures.ts';
import { liveDrawing, releaseDrawing, wake } from './live.ts';
import { createVisualMini, renderVisualMini } from './mini.ts';
import type { VisualRequest } from './resolve.ts';
import { visualsRuntime } from './runtime.ts';

interface Mounted {
  request: VisualRequest;
  isMini: boolean;
  isStarted: boolean;
  /** Puts back what it replaced. */
  restore(): void;
  /** The drawing as text: it shows below a fault. */
  fence?: Element;
}

interface Mount {
  items: Map<HTMLElement, Mounted>;
  observer: IntersectionObserver;
}

/** What lies so far beyond the screen is drawn already. */
const NEAR = '400px 0px';
const AT_ONCE = 3;
/** They name no drawing, as was found out. */
const plainLinks = new WeakSet<Node>();
const mounts = new WeakMap<HTMLElement, Mount>();

export function mountVisualEmbeds(
  root: HTMLElement,
  { path, text }: { path: string; text: string },
): void {
  const runtime = visualsRuntime();
  if (!runtime) return;
  const mount = mounts.get(root);
  if (mount) letGo(root, mount, path, text);
  if (!text.includes('![[') && !isVisualNotePath(path)) return;

  const found = [...figuresIn(root, path), ...minisIn(root)];
  if (found.length === 0) return;
  const { items, observer } = mount ?? createMount(root);
  const isFirst = items.size === 0;
  for (const [at, { target, display, ...place }] of found.entries()) {
    const isMini = display === 'inline';
    const collapseKey = `${path}::${target}`;
    const element = isMini
      ? createVisualMini()
      : createVisualFigure({ display, actions: runtime.actions, collapseKey });
    element.dataset.target = target; // tells it from another embed of the same drawing
    if (display === 'block') element.style.minHeight = `${estimatedVisualHeight(target)}px`;
    const restore = place.put(element);
    const request = { target, hostPath: path, hostText: text };
    const item = { request, isMini, isStarted: false, restore, ...fenceOf(place) };
    items.set(element, item);
    observer.observe(element);
    // Those at the top are on their way before anybody has looked where they are.
    if (isFirst && at < AT_ONCE) void start(element, item, observer);
  }
}

function createMount(root: HTMLElement): Mount {
  const items = new Map<HTMLElement, Mounted>();
  const scroller = (element: Element | null): Element | null =>
    !element || /auto|scroll|overlay/.test(getComputedStyle(element).overflowY)
      ? element
      : scroller(element.parentElement);
  const observer = new IntersectionObserver(
    (entries) => {
      for (const {
        target,
        isIntersecting,
        boundingClientRect: { width },
      } of entries) {
        const item = items.get(target as HTMLElement);
        if (!item) continue;
        if (item.isStarted) setFigureNear(target as HTMLElement, isIntersecting);
        else if (isIntersecting) void start(target as HTMLElement, item, observer, width);
      }
    },
    { root: scroller(root), rootMargin: NEAR },
  );
  const mount = { items, observer };
  mounts.set(root, mount);
  return mount;
}

async function start(
  element: HTMLElement,
  item: Mounted,
  observer: IntersectionObserver,
  width?: number,
): Promise<void> {
  item.isStarted = true;
  if (item.isMini) observer.unobserve(element);
  const render = item.isMini ? renderVisualMini : renderVisualFigure;
  const isShown = render(element, item.request, width ? { width } : {});
  const live = liveDrawing(element);
  const giveUp = () => {
    releaseDrawing(element);
    item.restore();
  };
  if (live) live.giveUp = giveUp;
  if (!(await isShown)) giveUp();
  element.style.minHeight = '';
  if (item.fence && element.dataset.state === 'error') element.append(item.fence);
}

/** Others follow the text: it may be their source. */
function letGo(root: HTMLElement, { items, observer }: Mount, path: string, text: string): void {
  for (const [element, item] of items) {
    if (!root.contains(element)) {
      observer.unobserve(element);
      releaseDrawing(element);
      items.delete(element);
    } else if (item.request.hostText !== text) {
      item.request = { ...item.request, hostPath: path, hostText: text };
      const live = liveDrawing(element);
      if (!live) continue;
      live.request = item.request;
      wake(live, 'refresh');
    }
  }
}

interface EmbedPlace {
  target: string;
  display: FigureDisplay | 'inline';
  /** Answers what undoes it. */
  put(element: HTMLElement): () => void;
  fence?: Element;
}

function fenceOf({ fence }: Pick<EmbedPlace, 'fence'>): Pick<Mounted, 'fence'> {
  return fence ? { fence } : {};
}

/** Paragraphs that hold nothing but an embed; on a drawing's own page, the drawing itself. */
function figuresIn(root: HTMLElement, path: string): EmbedPlace[] {
  const places = [...root.children].flatMap((block): EmbedPlace[] => {
    if (block.localName !== 'p') return [];
    const nodes = [...block.childNodes].filter((node) => !isBlankText(node));
    const [sign, link] = nodes;
    if (nodes.length !== 2 || sign?.textContent?.trim() !== '!' || !isEmbedLink(link)) return [];
    return [
      {
        target: link.dataset.target!,
        display: link.textContent?.trim().toLowerCase() === 'page' ? 'page' : 'block',
        put(element) {
          const before = [...block.childNodes];
          block.replaceChildren(element);
          return () => {
            plainLinks.add(link);
            block.replaceChildren(...before);
          };
        },
      },
    ];
  });
  const fence =
    isVisualNotePath(path) &&
    root.querySelector<HTMLElement>(':scope > figure.zr-code[data-lang="orvane-visual"]');
  if (!fence) return places;
  const put = (element: HTMLElement) => {
    fence.replaceWith(element);
    return () => element.replaceWith(fence);
  };
  return [...places, { target: noteBaseName(path), display: 'large', put, fence }];
}

/** Embeds between words. */
function minisIn(root: HTMLElement): EmbedPlace[] {
  return [...root.querySelectorAll<HTMLElement>('a.zr-wiki')].flatMap((link): EmbedPlace[] => {
    const sign = link.previousSibling;
    if (!isEmbedLink(link) || !(sign instanceof Text) || !sign.data.endsWith('!')) return [];
    const at = sign.data.length - 1;
    const block = link.closest('p, li');
    if (!block || !root.contains(block) || isEscaped(sign.data, at)) return [];
    if (link.closest('.zr-props, .zv-figure, .zv-mini, code, pre')) return [];
    if (block.localName === 'li' && block.querySelector(':scope > p')) return [];
    if (!hasOtherContent(block, link, sign)) return [];
    return [
      {
        target: link.dataset.target!,
        display: 'inline',
        put(element) {
          sign.data = sign.data.slice(0, at);
          link.replaceWith(element);
          return () => {
            plainLinks.add(link);
            sign.data += '!';
            element.replaceWith(link);
          };
        },
      },
    ];
  });
}

function isEmbedLink(node: Node | undefined): node is HTMLElement {
  return (
    node instanceof HTMLElement &&
    node.matches('a.zr-wiki') &&
    !plainLinks.has(node) &&
    VISUAL_NOTE_NAME_RE.test(node.dataset.target ?? '')
  );
}

function isBlankText(node: Node): boolean {
  return node instanceof Text && node.data.trim() === '';
}

function hasOtherContent(block: Element, link: Element, sign: Text): boolean {
  if (block.querySelector('img, video, audio, svg')) return true;
  const texts = document.createTreeWalker(block, NodeFilter.SHOW_TEXT);
  for (let node = texts.nextNode() as Text | null; node; node = texts.nextNode() as Text | null) {
    const text = node === sign ? node.data.slice(0, -1) : node.data;
    if (!link.contains(node) && text.trim() !== '') return true;
  }
  return false;
}
