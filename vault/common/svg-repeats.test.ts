import { expect, test } from 'vitest';
import { repeatedShapes } from './svg-repeats.ts';

/** Each part shows the one before it ten times. */
function nested(levels: number, show: (id: string) => string): string {
  const groups = Array.from({ length: levels }, (_, i) => {
    return `<g id="a${i + 1}">${show(`a${i}`).repeat(10)}</g>`;
  });
  return `<svg><rect id="a0"/>${groups.join('')}</svg>`;
}

test.each([
  ['a plain drawing', '<svg><g id="a"><path d="M0 0" fill="#a"/></g><rect/></svg>', 0],
  ['a letter shown twice', '<svg><g id="a"><path/></g><use href="#a"/><use href="#a"/></svg>', 4],
  ['a part that shows itself', '<svg><g id="a"><use href="#a"/></g></svg>', 0],
  [
    'an arrow with a head',
    '<svg><marker id="a"/><path d="M0 0L9 9" marker-end="url(#a)"/></svg>',
    2,
  ],
  ['what stands in a comment', '<svg><g id="a"/><!-- <use href="#a"/> --></svg>', 0],
])('%s', (_case, svg, repeated) => {
  expect(repeatedShapes(svg)).toBe(repeated);
});

test.each([
  ['use', (id: string) => `<use xlink:href='#${id}'/>`],
  [
    'letters as numbers',
    (id: string) => `<use href='&#35;&#x${id.charCodeAt(0).toString(16)};${id.slice(1)}'/>`,
  ],
  ['masks', (id: string) => `<rect mask="url(#${id})"/>`],
  ['markers', (id: string) => `<path d="M0 0L1 1L2 2" marker-mid="url(#${id})"/>`],
  ['clips', (id: string) => `<rect style="clip-path: url( '#${id}' )"/>`],
])('a drawing of billions of shapes by %s is told at once', (_case, show) => {
  expect(repeatedShapes(nested(10, show))).toBeGreaterThan(1e10);
});

test.each([
  ['by classes', (id: string) => `.${id}{mask:url(#${id})}`],
  ['with disguised names', (id: string) => `svg>.${id} , b{/* x */m\\61sk:\\75rl( '#${id}' )}`],
  ['in a condition', (id: string) => `@media screen{rect.${id}:first-child{mask:url(#${id})}}`],
])('style sheets hide no billions of shapes: %s', (_case, rule) => {
  const drawing = nested(10, (id) => `<rect class="one ${id}"/>`);
  const rules = Array.from({ length: 11 }, (_, level) => rule(`a${level}`)).join('');
  const svg = drawing.replace('<svg>', `<svg><style><![CDATA[${rules}]]></style>`);
  expect(repeatedShapes(svg)).toBeGreaterThan(1e10);
  expect(repeatedShapes(drawing)).toBe(0);
});

test.each([
  '<a "',
  '<a b="',
  '<',
  '<!--',
  '<g id="a">',
  '<use href="#a"/>',
  '<style>/*',
  '<style>{url(#a)}<a/>',
])('a long text of %s takes no time', (piece) => {
  const started = process.cpuUsage();
  repeatedShapes(piece.repeat(200_000));
  expect(process.cpuUsage(started).user).toBeLessThan(5_000_000);
});
