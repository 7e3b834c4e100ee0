import { expect, test } from 'vitest';
import { sanitizeSnapshotSvg } from './budget.ts';

const svg = (inner: string, more = '') =>
  `<svg xmlns="http://www.w3.org/2000/svg"${more}>${inner}</svg>`;
const marker = (shapes: number) =>
  `<defs><marker id="a">${'<path d="M0 0"/>'.repeat(shapes)}</marker></defs>`;
const arrows = (count: number) => '<path d="M0 0" marker-end="url(#a)"/>'.repeat(count);
const title = (text: string) => `<title>${text}</title>`;
const dashed = (dash: string, count = 1) =>
  `<rect stroke-dasharray="${dash}" x="1"/>`.repeat(count);

test.each<[string, string]>([
  ['600 elements', svg('<g/>'.repeat(599))],
  ['a font for the whole drawing', svg('<g/>', ' font-family="Geist"')],
  ['a title of 1,024 characters', svg(title('&amp;'.repeat(1024)))],
  ['eight shapes in each marker', svg(marker(8) + marker(8) + arrows(64))],
  ['a drawing made smaller', svg('<g/>', ' width="380" viewBox="0 0 760 400"')],
  ['128 dashed boxes', svg(dashed('4 3', 128))],
])('%s can be drawn', (_case, drawing) => {
  expect(sanitizeSnapshotSvg(drawing)).toEqual({ ok: true, svg: drawing });
});

test.each([
  ['bytes', svg('<g fill-rule="evenodd"/>'.repeat(3000))],
  ['elements', svg('<g/>'.repeat(600))],
  ['text', svg(title('a'.repeat(1025)))],
  ['text', svg(`<text>${'<tspan>abcd</tspan>'.repeat(257)}</text>`)],
  ['text', svg(title('a'.repeat(1000)).repeat(9))],
  ['path', svg(`<path d="${'M0 0'.repeat(4097)}"/>`)],
  ['marker', svg(marker(9))],
  ['marker', svg(marker(1) + arrows(65))],
  ['marker', svg(marker(1).replace('/>', ' marker-end="url(#a)"/>'))],
  ['coordinate', svg('<path d="M0 0L-10000.5 1"/>')],
  ['font-size', svg('<text font-size="48.5">a</text>')],
  ['stroke-width', svg('<g stroke-width="17"/>')],
  ['dash', svg('<path stroke-dasharray="4 3" d="M0 0"/>')],
  ['dash', svg(dashed('0.5'))],
  ['dash', svg(dashed('4 3', 129))],
  ['scale', svg('', ' width="800" viewBox="0 0 760 400"')],
  ['attribute:opacity', svg('<g opacity="0.5"/>')],
  ['attribute:font-family', svg('<text font-family="Geist">a</text>')],
])('what costs too much is refused: %s', (rule, drawing) => {
  expect(sanitizeSnapshotSvg(drawing)).toEqual({ ok: false, reason: `budget:${rule}` });
});

test('what could do harm is told as such', () => {
  expect(sanitizeSnapshotSvg('<g/>')).toEqual({ ok: false, reason: 'not-svg-root' });
});
