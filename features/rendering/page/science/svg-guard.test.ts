import { expect, test } from 'vitest';
import { sanitizeDiagramSvg } from './svg-guard.ts';

const svg = (inner: string, attributes = '') =>
  `<svg xmlns="http://www.w3.org/2000/svg" ${attributes}>${inner}</svg>`;

test.each([
  ['a script', svg('<script>x</script>'), 'balise <script>'],
  ['a handler', svg('<g onclick="x"/>'), 'attribut onclick'],
  ['a script address', svg('<a href="javascript:x"/>'), 'URL javascript:x…'],
  ['an outside image', svg('<image href="a.png"/>'), 'href externe'],
  ['a style that loads', svg('<style>@import "x"</style>'), 'style avec url()'],
  [
    'a link that turns into a script',
    svg('<a><animate attributeName="href" values="#;javascript:x"/><text>a</text></a>'),
    'balise <animate>',
  ],
  ['a policy of its own', svg('<meta/>'), 'balise <meta>'],
  ['another document', '<html/>', 'document non SVG'],
])('a drawing with %s stays out', (_case, text, reason) => {
  expect(() => sanitizeDiagramSvg(text)).toThrow(reason);
});

test('a drawing with links to its own parts comes in', () => {
  const drawing = sanitizeDiagramSvg(svg('<g style="fill: url(#a)"><use href="#a"/></g>'));
  expect(drawing.ownerDocument).toBe(document);
});
