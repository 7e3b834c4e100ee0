import { expect, test } from 'vitest';
import { sanitizeSvg } from './sanitize.ts';

const svg = (inner: string, more = '') =>
  `<svg xmlns="http://www.w3.org/2000/svg"${more}>${inner}</svg>`;
const nested = (levels: number) => svg('<g>'.repeat(levels) + '</g>'.repeat(levels));

test('a harmless drawing comes back in one form', () => {
  const font = ` font-family="Geist, 'Segoe UI', sans-serif"`;
  const drawn = svg(
    '<defs><marker id="zv-1" orient="auto"><path d="M0 0L8 3z" fill="#333"/></marker></defs>' +
      '<text x="1" y="2.5"><tspan>a &lt; b&apos;s </tspan><tspan> é</tspan></text>' +
      '<path d="M1 1H-2.5" stroke="url(#zv-1)" marker-end="url(#zv-1)"/>',
    font,
  );
  expect(sanitizeSvg(drawn)).toEqual({ ok: true, svg: drawn });
  const loose = svg(" <g  fill = '#fff'\n id='a' > </g>\n<rect x='1' /> ", font);
  expect(sanitizeSvg(` ${loose}\n`)).toEqual({
    ok: true,
    svg: svg('<g fill="#fff" id="a"/><rect x="1"/>', font),
  });
});

test.each([
  [' ', 'empty'],
  [`<?xml version="1.0"?>${svg('')}`, 'processing-instruction'],
  [`<!doctype svg [<!ENTITY a "b">]>${svg('')}`, 'doctype'],
  [`\ufeff${svg('')}`, 'content-outside-root'],
  [svg('') + svg(''), 'content-outside-root'],
  ['<svg/>', 'namespace-missing'],
  ['<g/>', 'not-svg-root'],
  [svg('<script>alert(1)</script>'), 'element-forbidden:script'],
  [svg('<animateMotion/>'), 'element-forbidden:animateMotion'],
  [svg('<switch/>'), 'element-not-allowed:switch'],
  [svg('<marker/>'), 'child-not-allowed:svg>marker'],
  [svg('<g>a</g>'), 'text-not-allowed'],
  [svg('<title><!-- a --></title>'), 'comment'],
  [svg('<title>&#60;</title>'), 'entity-invalid'],
  [svg('<title>a\u202eb</title>'), 'illegal-character'],
  [svg('<g></svg>'), 'mismatched-tag'],
  [svg('<g fill=red/>'), 'malformed-tag'],
  [svg('<g>'), 'mismatched-tag'],
  [svg('').replace('</svg>', ''), 'unclosed-element'],
  [svg('', ' onLoad="a()"'), 'attribute-forbidden:onLoad'],
  [svg('<g STYLE="a"/>'), 'attribute-forbidden:style'],
  [svg('<g xlink:href="#a"/>'), 'attribute-forbidden:xlink:href'],
  [svg('<g id="a" id="b"/>'), 'attribute-duplicate:id'],
  [svg('<g fill="url(https://a.example)"/>'), 'url-external:fill'],
  [svg('<g fill="URL(#a)"/>'), 'url-external:fill'],
  [svg('<g fill="red"/>'), 'attribute-invalid:fill'],
  [svg('<text font-size="1e9">a</text>'), 'attribute-invalid:font-size'],
  [nested(64), 'too-deep'],
  [svg('<g/>'.repeat(20_000)), 'too-many-elements'],
  [svg(`<title>${'é'.repeat(262_144)}</title>`), 'too-large'],
  [undefined, 'not-a-string'],
])('what could do harm is refused: %.60s', (text, reason) => {
  expect(sanitizeSvg(text)).toEqual({ ok: false, reason });
});

test('the largest drawing is read in a moment, whatever stands in it', () => {
  const most = 520_000;
  expect(sanitizeSvg(nested(63)).ok).toBe(true);
  expect(sanitizeSvg(svg(`<polyline points="1${' 1'.repeat(most / 2 - 100)}"/>`)).ok).toBe(true);
  for (const hostile of [
    svg(`<polyline points="1${' 1'.repeat(most / 2 - 100)}x"/>`),
    svg(`<g transform="${'scale(1) '.repeat(most / 9 - 100)}x"/>`),
    svg(`<g${' '.repeat(most)}`),
    svg(`<g fill="${'expression '.repeat(most / 11 - 100)}"/>`),
    '<svg '.repeat(most / 5),
  ]) {
    expect(sanitizeSvg(hostile).ok).toBe(false);
  }
});
