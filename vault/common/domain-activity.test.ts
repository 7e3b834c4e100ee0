import { expect, test } from 'vitest';
import { domainActivity } from './domain-activity.ts';
import { mapsOfContent } from './structure/maps-of-content.ts';

test('domains tell when they were worked in, and where last', () => {
  const now = new Date(2026, 2, 10, 12);
  const daysAgo = (days: number) => new Date(2026, 2, 10 - days, 1).getTime();
  const notes = [
    { path: 'root.md', mtime: daysAgo(0) },
    { path: '_archive/n.md', mtime: daysAgo(0) },
    { path: 'A/B/C/n.md', mtime: daysAgo(0) },
    { path: 'A/B/m.md', mtime: daysAgo(0) + 0.4 },
    { path: 'A/B/old.md', mtime: daysAgo(6) },
    { path: 'A/_drafts/n.md', mtime: daysAgo(7) },
    { path: 'Z/n.md', mtime: 0 },
  ];
  expect(domainActivity(notes, 7, now)).toEqual({
    days: 7,
    max: 2,
    domains: [
      {
        domain: 'A/B',
        total: 3,
        active: 3,
        series: [50, 0, 0, 0, 0, 0, 100],
        lastTouchedAt: daysAgo(0),
        entryPath: 'A/B/C/n.md',
      },
      {
        domain: 'A',
        total: 1,
        active: 0,
        series: [0, 0, 0, 0, 0, 0, 0],
        lastTouchedAt: daysAgo(7),
        entryPath: 'A/_drafts/n.md',
      },
      {
        domain: 'Z',
        total: 1,
        active: 0,
        series: [0, 0, 0, 0, 0, 0, 0],
        lastTouchedAt: 0,
        entryPath: 'Z/n.md',
      },
    ],
  });
});

test('a new template does not hide that its domain rests', () => {
  const notes = [
    { path: 'Projects/boat.md', mtime: 1 },
    { path: 'Projects/_Template — Projects.md', mtime: 2 },
  ];
  const { domains } = domainActivity(notes, 7, new Date(2026, 2, 10));
  expect(domains).toMatchObject([{ lastTouchedAt: 1, entryPath: 'Projects/boat.md' }]);
});

test.each([
  ['MOC — Physique.md', 'Physique'],
  ['A/MOC   Physique .md', 'Physique'],
  ['moc-physique.md', 'physique'],
  ['MOC - a.md.md', 'a.md'],
  ['MOC – Physique.md', '– Physique'],
  ['MOCPhysique.md', undefined],
  ['MOC/Physique.md', undefined],
])('%s is a map of %s', (path, topic) => {
  expect(mapsOfContent([path])).toEqual(topic === undefined ? [] : [{ path, topic }]);
});
