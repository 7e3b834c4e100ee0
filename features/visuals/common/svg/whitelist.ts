// The elements, attributes and values that a drawing may be made of.

const SHAPES = ['rect', 'line', 'polyline', 'path', 'circle', 'ellipse'];
const NOTES = ['title', 'desc'];
const FLOW = ['g', 'defs', 'text', ...SHAPES, ...NOTES];

const PRESENTATION =
  'fill fill-opacity fill-rule stroke stroke-width stroke-opacity stroke-dasharray stroke-dashoffset ' +
  'stroke-linecap stroke-linejoin stroke-miterlimit opacity transform id';
const TEXT_STYLE =
  'font-family font-size font-weight font-style text-anchor dominant-baseline letter-spacing ' +
  'text-decoration';
const LINE = `${PRESENTATION} marker-start marker-mid marker-end`;
const LETTERS = `x y dx dy textLength lengthAdjust ${PRESENTATION} ${TEXT_STYLE}`;

interface ElementRule {
  children: readonly string[];
  attributes: ReadonlySet<string>;
  holdsText: boolean;
}

export const ELEMENTS: ReadonlyMap<string, ElementRule> = new Map([
  rule('svg', FLOW, `xmlns width height viewBox preserveAspectRatio id ${TEXT_STYLE}`),
  rule('g', FLOW, `${PRESENTATION} ${TEXT_STYLE}`),
  rule('defs', ['marker', 'g', ...NOTES, ...SHAPES], 'id'),
  rule(
    'marker',
    ['g', ...NOTES, ...SHAPES],
    'id viewBox refX refY markerWidth markerHeight orient markerUnits',
  ),
  rule('rect', NOTES, `x y width height rx ry ${LINE}`),
  rule('line', NOTES, `x1 y1 x2 y2 ${LINE}`),
  rule('polyline', NOTES, `points ${LINE}`),
  rule('path', NOTES, `d ${LINE}`),
  rule('circle', NOTES, `cx cy r ${LINE}`),
  rule('ellipse', NOTES, `cx cy rx ry ${LINE}`),
  rule('text', ['tspan', ...NOTES], LETTERS, true),
  rule('tspan', ['tspan'], LETTERS, true),
  rule('title', [], 'id', true),
  rule('desc', [], 'id', true),
]);

function rule(
  name: string,
  children: readonly string[],
  attributes: string,
  holdsText = false,
): [string, ElementRule] {
  return [name, { children, attributes: new Set(attributes.split(' ')), holdsText }];
}

/** Refused by name, in any case. */
export const FORBIDDEN_ELEMENT =
  /^(?:script|foreignobject|use|image|a|set|style|iframe|object|embed|link|meta|handler|listener|animate.*)$/i;

/** A second line of defence behind the values below. */
export const EXTERNAL =
  /(?:^|[^a-z])(?:javascript|vbscript|data|https?|ftp|file|blob):|\/\/|@import|expression\s*\(|\\/i;

const UNSIGNED = '\\d+(?:\\.\\d+)?';
const NUMBER = `-?${UNSIGNED}`;
const GAP = '[ ,]+';
const NUMBERS = `${NUMBER}(?:${GAP}${NUMBER})*`;
const ID = '[A-Za-z][A-Za-z0-9_-]{0,63}';
const REFERENCE = `url\\(#${ID}\\)`;
const OPACITY = '0|1|0?\\.\\d+|1\\.0+';

export const LOCAL_REFERENCE = whole(REFERENCE);

export const VALUES: ReadonlyMap<string, RegExp> = new Map([
  ...values('xmlns', 'http://www\\.w3\\.org/2000/svg'),
  ...values('id', ID),
  ...values('width height x y dx dy x1 y1 x2 y2 cx cy r rx ry refX refY stroke-dashoffset', NUMBER),
  ...values('viewBox', `${NUMBER}(?:${GAP}${NUMBER}){3}`),
  ...values('preserveAspectRatio', 'none|xM(?:in|id|ax)YM(?:in|id|ax)(?: (?:meet|slice))?'),
  ...values('points', NUMBERS),
  ...values('d', '[MmLlHhVvCcSsQqTtAaZz0-9 ,.-]+'),
  ...values(
    'transform',
    `(?:(?:translate|rotate|scale|matrix|skewX|skewY)\\(\\s*${NUMBERS}\\s*\\)\\s*)+`,
  ),
  ...values('fill stroke', `none|transparent|#(?:[0-9A-Fa-f]{3}){1,2}|${REFERENCE}`),
  ...values('fill-opacity stroke-opacity opacity', OPACITY),
  ...values('fill-rule', 'nonzero|evenodd'),
  ...values(
    'stroke-width stroke-miterlimit markerWidth markerHeight font-size textLength',
    UNSIGNED,
  ),
  ...values('stroke-dasharray', `none|${UNSIGNED}(?:${GAP}${UNSIGNED})*`),
  ...values('stroke-linecap', 'butt|round|square'),
  ...values('stroke-linejoin', 'miter|round|bevel'),
  ...values('marker-start marker-mid marker-end', `none|${REFERENCE}`),
  ...values('orient', `auto|auto-start-reverse|${NUMBER}`),
  ...values('markerUnits', 'userSpaceOnUse|strokeWidth'),
  ...values('font-family', "[A-Za-z0-9 ,'_-]{1,200}"),
  ...values('font-weight', '[1-9]00|normal|bold'),
  ...values('font-style', 'normal|italic|oblique'),
  ...values('text-anchor', 'start|middle|end'),
  ...values('dominant-baseline', 'auto|middle|central|hanging|alphabetic|mathematical'),
  ...values('letter-spacing', `normal|${NUMBER}`),
  ...values('text-decoration', 'none|underline|overline|line-through'),
  ...values('lengthAdjust', 'spacing|spacingAndGlyphs'),
]);

function values(names: string, pattern: string): [string, RegExp][] {
  return names.split(' ').map((name) => [name, whole(pattern)]);
}

function whole(pattern: string): RegExp {
  return new RegExp(`^(?:${pattern})$`);
}
