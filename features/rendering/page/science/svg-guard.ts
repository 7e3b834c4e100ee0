// Lets a drawing into the page only when nothing in it can run or reach outside.

export class SciSvgRejected extends Error {
  override readonly name = 'SciSvgRejected';
  readonly reason: string;

  constructor(reason: string) {
    super(`SVG refusé : ${reason}`);
    this.reason = reason;
  }
}

const REFUSED_TAGS = new Set([
  'script',
  'iframe',
  'object',
  'embed',
  'audio',
  'video',
  'meta',
  'base',
  'link',
]);
const ADDRESSES = new Set(['href', 'xlink:href', 'src', 'data', 'action', 'formaction']);
const STYLE_REACHES_OUT = /url\(\s*(?!["']?#)|expression\(|@import/i;

/** The root of the drawing, imported into the page. */
export function sanitizeDiagramSvg(text: string, page: Document = document): SVGSVGElement {
  const parsed = new DOMParser().parseFromString(text, 'image/svg+xml');
  const root = parsed.documentElement;
  if (root?.localName !== 'svg') throw new SciSvgRejected('document non SVG');
  if (parsed.querySelector('parsererror')) throw new SciSvgRejected('SVG mal formé');
  for (const element of [root, ...root.querySelectorAll('*')]) check(element);
  return page.importNode(root, true) as unknown as SVGSVGElement;
}

function check(element: Element): void {
  const tag = element.localName.toLowerCase();
  if (REFUSED_TAGS.has(tag)) throw new SciSvgRejected(`balise <${tag}>`);
  if (tag === 'style' && STYLE_REACHES_OUT.test(element.textContent ?? '')) {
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
