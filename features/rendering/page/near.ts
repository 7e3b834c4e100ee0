// What takes time to draw waits until it comes near the screen, and is then drawn a few pieces at a
// time, so that the page goes on answering.

const MARGIN = '800px';
const SLICE_MS = 8;

const waiting = new WeakMap<Element, () => void>();
/** In the order in which they came near; who scrolled past them takes them out again. */
const near = new Set<Element>();
let observer: IntersectionObserver | undefined;
let isDrawing = false;

/** The first `atOnce` are drawn now: whoever comes back to a text sees no sources flash. */
export function drawNear<Kind extends Element>(
  elements: Iterable<Kind>,
  draw: (element: Kind) => void,
  atOnce: number,
): void {
  let count = 0;
  for (const element of elements) {
    if (count++ < atOnce) draw(element);
    else whenNear(element, () => draw(element));
  }
}

export function whenNear(element: Element, run: () => void): void {
  waiting.set(element, run);
  observer ??= new IntersectionObserver(onMove, { rootMargin: MARGIN, scrollMargin: MARGIN });
  observer.observe(element);
}

function onMove(entries: readonly IntersectionObserverEntry[]): void {
  for (const { target, isIntersecting } of entries) {
    if (isIntersecting) near.add(target);
    else near.delete(target);
  }
  if (!isDrawing) drawSome();
}

function drawSome(): void {
  isDrawing = false; // also where one of them fails
  const end = performance.now() + SLICE_MS;
  for (const element of near) {
    if (performance.now() > end) break;
    near.delete(element);
    observer?.unobserve(element);
    waiting.get(element)?.();
    waiting.delete(element);
  }
  isDrawing = near.size > 0;
  if (isDrawing) setTimeout(drawSome);
}
