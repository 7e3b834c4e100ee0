// Keeps clicks and keys from a page while a question stands before it.

/**
 * Runs from its source text in the page. Nothing in the page loses its focus or its selection, and
 * the page still notices that its window comes to the front.
 */
export function coverPage(isCovered: boolean): void {
  dispatchEvent(new Event('shell-uncover'));
  if (!isCovered) return;

  // Above everything else, also above frames, whose events would not pass here.
  const cover = document.createElement('div');
  cover.popover = 'manual';
  cover.style.cssText = 'all: unset; position: fixed; inset: 0';
  document.documentElement.append(cover);
  cover.showPopover();

  const uncovered = new AbortController();
  const options = { capture: true, passive: false, signal: uncovered.signal };
  const presses = ['pointerdown', 'pointerup', 'mousedown', 'mouseup'];
  const clicks = ['click', 'auxclick', 'dblclick', 'contextmenu', 'wheel'];
  for (const name of [...presses, ...clicks, 'keydown', 'keypress', 'keyup']) {
    addEventListener(name, swallow, options);
  }
  function swallow(event: Event): void {
    event.preventDefault();
    event.stopImmediatePropagation();
  }
  const uncover = () => {
    uncovered.abort();
    cover.remove();
  };
  addEventListener('shell-uncover', uncover, { once: true });
}
