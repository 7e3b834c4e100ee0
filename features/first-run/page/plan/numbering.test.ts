import { expect, test } from 'vitest';
import {
  addNumberedChild,
  detectNumbering,
  formatNumbered,
  freeSlot,
  leadingNumber,
  stripNumber,
} from './numbering.ts';

test.each([
  ['00. Inbox', 0, 'Inbox'],
  ['10 Cours', 10, 'Cours'],
  ['10. Domaines', 10, 'Domaines'],
  ['Inbox', null, 'Inbox'],
  ['2.Notes', null, '2.Notes'],
])('%s has the number %s and the name %s', (folder, number, name) => {
  expect([leadingNumber(folder), stripNumber(folder)]).toEqual([number, name]);
});

const byTens = { kind: 'num', sep: ' ', width: 2, step: 10 } as const;

test.each([
  [['00. Inbox', '01. Projects', '02. Areas'], { ...byTens, sep: '. ', step: 1 }],
  [['10. Domains', '20. Reference', '90. Archive'], { ...byTens, sep: '. ' }],
  [['0 Inbox', '100 Archive'], { ...byTens, width: 3 }],
  [['Inbox', 'Archive'], { kind: 'none' }],
])('%j are numbered as %j', (names, scheme) => {
  expect(detectNumbering(names)).toEqual(scheme);
});

test('a number is padded, never cut', () => {
  const names = [0, 5, 100].map((number) => formatNumbered(byTens, number, 'A'));
  expect(names).toEqual(['00 A', '05 A', '100 A']);
});

test('a folder takes the next free number', () => {
  const rows = [{ slot: 60 }, { slot: 70 }];
  expect(freeSlot(rows, byTens, 55)).toBe(80);
  expect(freeSlot(rows, { kind: 'none' }, 60)).toBe(60);
});

test.each([
  ['numbers go on', ['11. Concepts'], '12. Philosophie'],
  ['the highest number counts', ['021 B', '003 A'], '022 Philosophie'],
  ['names without numbers stay so', ['Concepts'], 'Philosophie'],
  ['one that is there is not added', ['04 Philosophie'], undefined],
])('inside a folder %s', (_case, children, added) => {
  const row = { children: [...children] };
  addNumberedChild(row, 'Philosophie');
  expect(row.children).toEqual(added ? [...children, added] : children);
});
