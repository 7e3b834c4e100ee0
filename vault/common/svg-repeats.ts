// What a drawing shows more than once. A few lines can ask for billions of shapes, and the browser draws
// a picture where it also runs the page: the window would never answer again.

/** An element with an id, or the whole drawing, with all that stands in it. */
interface Part {
  shapes: number;
  parts: Part[];
  /** The parts that it shows, is cut by, or is filled with. */
  shown: { id: string; times: number }[];
  /** What it draws in all, once that is known. */
  drawn?: number;
}

const DEEPEST = 1000;
/** Of what style sheets have elements show: more would take too long to count. */
const MOST_STYLED = 1_000_000;

/** How many shapes are drawn besides those that the text holds. */
export function repeatedShapes(svg: string): number {
  const parts = new Map<string, Part>();
  const whole = newPart();
  const open = [whole];
  let written = 0;
  const styled = shownByStyles(svg);
  let left = MOST_STYLED;
  for (const { isEnd, isEmpty, name, attributes } of tagsOf(svg)) {
    if (isEnd) {
      if (open.length > 1) open.pop();
      continue;
    }
    let part = open.at(-1)!;
    const id = /\sid\s*=\s*["']([^"']*)/.exec(attributes)?.[1];
    if (id !== undefined) {
      const own = newPart();
      part.parts.push(own);
      if (!parts.has(id)) parts.set(id, own);
      part = own;
    }
    part.shapes++;
    written++;
    // A marker stands at each point of a line.
    const points = () => Math.max(1, (attributes.match(/[\d.]+/g)?.length ?? 0) / 2);
    const times = attributes.includes('marker-') ? points() : 1;
    for (const [, shown = ''] of attributes.matchAll(/["'(]\s*#([^"')]+)/g)) {
      part.shown.push({ id: shown, times });
    }
    if (styled.size > 0) {
      const classes = /\sclass\s*=\s*["']([^"']*)/.exec(attributes)?.[1]?.split(/\s+/) ?? [];
      const keys = new Set(['*', name, `#${id}`, ...classes.map((one) => `.${one}`)]);
      for (const key of keys) {
        for (const [shown, isMarker] of styled.get(key) ?? []) {
          part.shown.push({ id: shown, times: isMarker ? points() : 1 });
          if (--left < 0) return Number.POSITIVE_INFINITY;
        }
      }
    }
    if (!isEmpty) open.push(part);
  }
  return drawnBy(whole, parts) - written;
}

function newPart(): Part {
  return { shapes: 0, parts: [], shown: [] };
}

function drawnBy(part: Part, parts: ReadonlyMap<string, Part>, depth = 0): number {
  if (part.drawn !== undefined) return part.drawn;
  if (depth > DEEPEST) return Number.POSITIVE_INFINITY;
  part.drawn = 0; // browsers leave out what would show itself
  let drawn = part.shapes;
  for (const inner of part.parts) drawn += drawnBy(inner, parts, depth + 1);
  for (const { id, times } of part.shown) {
    const shown = parts.get(id);
    if (shown) drawn += times * drawnBy(shown, parts, depth + 1);
  }
  part.drawn = drawn;
  return drawn;
}

/**
 * What the rules of a drawing's style sheets have its elements show, and whether at each of their points:
 * by a name, a class or an id that such an element has at least.
 */
function shownByStyles(svg: string): Map<string, Map<string, boolean>> {
  const shown = new Map<string, Map<string, boolean>>();
  for (const sheet of svg.split(/<style\b/i).slice(1)) {
    const css = withoutEscapes(sheet.split(/<\/style/i, 1)[0]!);
    for (const rule of css.split('}')) {
      const start = rule.lastIndexOf('{');
      const ids = Array.from(
        rule.slice(start).matchAll(/url\(\s*["']?#([^"')]+)/gi),
        ([, id]) => id!,
      );
      if (ids.length === 0) continue;
      const selectors = rule.slice(rule.lastIndexOf('{', start - 1) + 1, start);
      for (const selector of selectors.includes('(') ? ['*'] : selectors.split(',')) {
        const key = keyOf(selector);
        const known = shown.get(key) ?? new Map<string, boolean>();
        shown.set(key, known);
        for (const id of ids) known.set(id.trim(), /marker/i.test(rule.slice(start)));
      }
    }
  }
  return shown;
}

/** Of the element that a selector means in the end, what is easily seen. */
function keyOf(selector: string): string {
  const last =
    selector
      .trim()
      .split(/[\s>+~]+/)
      .at(-1) ?? '';
  return /[.#][\w-]+/.exec(last)?.[0] ?? /^[a-z][\w-]*/i.exec(last)?.[0] ?? '*';
}

function withoutEscapes(css: string): string {
  return css
    .replace(/\/\*[^*]*(?:\*(?!\/)[^*]*)*\*\//g, '')
    .replace(/\\([\da-f]{1,6})\s?/gi, (_, code) => letter(Number.parseInt(code, 16)));
}

function letter(code: number): string {
  return code <= 0x10ffff ? String.fromCodePoint(code) : '';
}

/** With the letters that are written as their numbers. */
function withLetters(attributes: string): string {
  if (!attributes.includes('&#')) return attributes;
  return attributes.replace(/&#(?:x([\da-f]{1,6})|(\d{1,7}));/gi, (_, hex, decimal) =>
    letter(hex ? Number.parseInt(hex, 16) : Number(decimal)),
  );
}

/** Up to the first that has no end: there the browser stops reading, too. */
function* tagsOf(svg: string) {
  const tag = /(\/?)([a-z_][^\s/>]*)((?:[^>"']|"[^"]*"|'[^']*')*)>/iy;
  for (let at = svg.indexOf('<'); at !== -1; at = svg.indexOf('<', at)) {
    const closing = CLOSED_BY.find(([start]) => svg.startsWith(start, at))?.[1];
    if (closing !== undefined) {
      const end = svg.indexOf(closing, at);
      if (end === -1) return;
      at = end + closing.length;
      continue;
    }
    tag.lastIndex = at + 1;
    const [found, slash, name = '', attributes = ''] = tag.exec(svg) ?? [];
    if (found === undefined) return;
    yield {
      isEnd: slash === '/',
      isEmpty: attributes.endsWith('/'),
      name,
      attributes: withLetters(attributes),
    };
    at = tag.lastIndex;
  }
}

const CLOSED_BY = [
  ['<!--', '-->'],
  ['<![CDATA[', ']]>'],
  ['<?', '?>'],
  ['<!', '>'],
] as const;
