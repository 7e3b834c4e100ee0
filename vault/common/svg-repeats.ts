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

/** How many shapes are drawn besides those that the text holds. */
export function repeatedShapes(svg: string): number {
  const parts = new Map<string, Part>();
  const whole = newPart();
  const open = [whole];
  let written = 0;
  for (const { isEnd, isEmpty, attributes } of tagsOf(svg)) {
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
    const points = attributes.includes('marker-')
      ? (attributes.match(/[\d.]+/g)?.length ?? 0) / 2
      : 1;
    for (const [, shown = ''] of attributes.matchAll(/["'(]\s*#([^"')]+)/g)) {
      part.shown.push({ id: shown, times: Math.max(1, points) });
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

/** Up to the first that has no end: there the browser stops reading, too. */
function* tagsOf(svg: string) {
  const tag = /(\/?)[a-z_][^\s/>]*((?:[^>"']|"[^"]*"|'[^']*')*)>/iy;
  for (let at = svg.indexOf('<'); at !== -1; at = svg.indexOf('<', at)) {
    const closing = CLOSED_BY.find(([start]) => svg.startsWith(start, at))?.[1];
    if (closing !== undefined) {
      const end = svg.indexOf(closing, at);
      if (end === -1) return;
      at = end + closing.length;
      continue;
    }
    tag.lastIndex = at + 1;
    const [found, slash, attributes = ''] = tag.exec(svg) ?? [];
    if (found === undefined) return;
    yield { isEnd: slash === '/', isEmpty: attributes.endsWith('/'), attributes };
    at = tag.lastIndex;
  }
}

const CLOSED_BY = [
  ['<!--', '-->'],
  ['<![CDATA[', ']]>'],
  ['<?', '?>'],
  ['<!', '>'],
] as const;
