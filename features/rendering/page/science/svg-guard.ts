// Lets a drawing into the page only when nothing in it can run or reach outside.

import purifier from 'dompurify';

class SciSvgRejected extends Error {
  override readonly name = 'SciSvgRejected';
  readonly reason: string;

  constructor(reason: string) {
    super(`SVG refusé : ${reason}`);
    this.reason = reason;
  }
}

/** What `use` names is a part of the same drawing: see `checkReach`. */
const RULES = {
  USE_PROFILES: { svg: true, svgFilters: true },
  ADD_TAGS: ['use'],
  IN_PLACE: true,
} as const;
const ADDRESSES = new Set(['href', 'xlink:href', 'src', 'data', 'action', 'formaction']);
const STYLE_REACHES_OUT = /url\(\s*(?!["']?#)|expression\(|@import/i;

/** The root of the drawing, imported into the page. */
export function sanitizeDiagramSvg(text: string, page: Document = document): SVGSVGElement {
  const parsed = new DOMParser().parseFromString(text, 'image/svg+xml');
  const root = parsed.documentElement;
  if (root?.localName !== 'svg') throw new SciSvgRejected('document non SVG');
  if (parsed.querySelector('parsererror')) throw new SciSvgRejected('SVG mal formé');
  for (const element of [root, ...root.querySelectorAll('*')]) checkReach(element);
  purifier.sanitize(root, { ...RULES, ADD_TAGS: [...RULES.ADD_TAGS] });
  for (const removed of purifier.removed) {
    // A drawing without one of its parts would say something else.
    if ('element' in removed) {
      throw new SciSvgRejected(`balise <${removed.element.nodeName.toLowerCase()}>`);
    }
  }
  return page.importNode(root, true) as unknown as SVGSVGElement;
}

function checkReach(element: Element): void {
  if (element.localName === 'style' && STYLE_REACHES_OUT.test(element.textContent ?? '')) {
    throw new SciSvgRejected('style avec url()');
  }
  for (const { name, value: written } of element.attributes) {
    const attribute = name.toLowerCase();
    const value = written.trim();
    if (attribute.startsWith('on')) throw new SciSvgRejected(`attribut ${name}`);
    if (/^(?:javascript|data|vbscript):/i.test(value)) {
      throw new SciSvgRejected(`URL ${value.slice(0, 12)}…`);
    }
    if (ADDRESSES.has(attribute) && value !== '' && !value.startsWith('#')) {
      throw new SciSvgRejected(`${name} externe`);
    }
    if (attribute === 'style' && STYLE_REACHES_OUT.test(value)) {
      throw new SciSvgRejected('style avec url()');
    }
  }
}
