// Draws a part of the page anew under the hands of whoever uses it.

/**
 * What has the focus is replaced too: the control in its place gets the focus and the caret, or the last
 * one of a list that is shorter now, or the empty list.
 */
export function redrawInPlace(root: HTMLElement, redraw: () => void): void {
  const focused = document.activeElement as HTMLInputElement | null;
  if (!focused || focused === root || !root.contains(focused)) {
    redraw();
    return;
  }
  const place = placeBelow(root, focused);
  const { selectionStart, selectionEnd } = focused;
  redraw();
  const successor = atPlace(root, place) as HTMLInputElement | undefined;
  if (!successor || successor.contains(document.activeElement)) return;
  successor.focus({ preventScroll: true });
  // Lists and buttons have no caret, and some kinds of fields do not tell it.
  if (typeof selectionStart === 'number' && successor.type === focused.type) {
    successor.setSelectionRange(selectionStart, selectionEnd);
  }
}

/** The way down to `element`, as the position among its siblings at each step. */
function placeBelow(root: Element, element: Element): number[] {
  const parent = element.parentElement!;
  const position = [...parent.children].indexOf(element);
  return parent === root ? [position] : [...placeBelow(root, parent), position];
}

function atPlace(root: Element, place: readonly number[]): Element | undefined {
  const parent = place
    .slice(0, -1)
    .reduce<Element | undefined>((parent, position) => parent?.children[position], root);
  return parent?.children[place.at(-1)!] ?? parent?.lastElementChild ?? parent;
}

/**
 * Shows `markup` in `root`. An element that has its place in both stays, and with it the focus, the
 * caret, what was typed and how far it was scrolled.
 */
export function redrawMarkup(root: Element, markup: string): void {
  const template = document.createElement('template');
  template.innerHTML = markup;
  redrawChildren(root, template.content);
}

/**
 * Like `redrawMarkup`, for a list whose items each have a `data-item` of their own: an item stays the
 * same element while others come before it, so that a key or a click meant for it reaches no other.
 */
export function redrawItems(root: Element, markup: string): void {
  const template = document.createElement('template');
  template.innerHTML = markup;
  const nameOf = (item: Element) => item.getAttribute('data-item');
  const wanted = [...template.content.children];
  const names = new Set(wanted.map(nameOf));
  const kept = new Map([...root.children].map((item) => [nameOf(item), item]));
  for (const [name, item] of kept) if (!names.has(name)) item.remove();
  let next = root.firstElementChild;
  for (const item of wanted) {
    const own = kept.get(nameOf(item));
    if (own) redrawElement(own, item);
    if (own && own === next) next = own.nextElementSibling;
    else root.insertBefore(own ?? item, next);
  }
}

function redrawChildren(current: Element, wanted: ParentNode): void {
  const old = [...current.childNodes];
  const nodes = [...wanted.childNodes]; // those that are taken over leave `wanted`
  for (const [at, node] of nodes.entries()) {
    const place = old[at];
    if (!place) current.append(node);
    else if (place.isEqualNode(node)) continue;
    else if (place instanceof Element && place.nodeName === node.nodeName) {
      redrawElement(place, node as Element);
    } else place.replaceWith(node);
  }
  for (const rest of old.slice(nodes.length)) rest.remove();
}

function redrawElement(current: Element, wanted: Element): void {
  // Once it was clicked, a box no longer follows its attribute.
  if (
    current instanceof HTMLInputElement &&
    current.defaultChecked !== (wanted as HTMLInputElement).defaultChecked
  ) {
    current.checked = !current.defaultChecked;
  }
  for (const { name } of [...current.attributes]) {
    if (!wanted.hasAttribute(name)) current.removeAttribute(name);
  }
  for (const { name, value } of wanted.attributes) {
    if (current.getAttribute(name) !== value) current.setAttribute(name, value);
  }
  redrawChildren(current, wanted);
}
