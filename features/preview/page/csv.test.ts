import { expect, test } from 'vitest';
import { parseCsv } from './csv.ts';

test.each<[string, string, string[][]]>([
  [
    'semicolons',
    'a;b;c\n1;2;3',
    [
      ['a', 'b', 'c'],
      ['1', '2', '3'],
    ],
  ],
  ['one line', 'a,b', [['a', 'b']]],
  [
    'one column, with a blank line',
    'x\ny, z\n\n',
    [
      ['x', ''],
      ['y', ' z'],
    ],
  ],
  [
    'quotes',
    '\uFEFF"a,b","c""d"\r\n"e\nf",g\r\n',
    [
      ['a,b', 'c"d'],
      ['e\nf', 'g'],
    ],
  ],
  [
    'text around quotes',
    '"ab"c|d"e"\n1|2',
    [
      ['abc', 'd"e"'],
      ['1', '2'],
    ],
  ],
  [
    'rows of several widths',
    'a,b\n1\n1,2,3',
    [
      ['a', 'b', ''],
      ['1', '', ''],
      ['1', '2', '3'],
    ],
  ],
  ['nothing', '\n', []],
])('a table with %s', (_case, text, records) => {
  const { header, rows } = parseCsv(text);
  expect(header ? [header, ...rows] : rows).toEqual(records);
});

test('even rows tell the delimiter, and a long table is cut', () => {
  const row = '1,5;2,5;3,5;4,5,6\n';
  const { delimiter, rows, totalRows } = parseCsv(`a;b;c;d\n${row.repeat(501)}`);
  expect([delimiter, rows.length, totalRows]).toEqual([';', 500, 501]);
});
