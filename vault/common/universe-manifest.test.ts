import { expect, test } from 'vitest';
import {
  defaultUniverseManifest,
  isCreatedToday,
  readUniverseManifest,
  sanitizeModules,
} from './universe-manifest.ts';

test('a dashboard gets known modules, each once, six at most', () => {
  const wished = [
    'cards',
    'cards',
    'games',
    'graph',
    'ideas',
    'drafts',
    'journal',
    'atomq',
    'reading',
  ];
  expect(sanitizeModules(wished)).toEqual([
    'cards',
    'graph',
    'ideas',
    'drafts',
    'journal',
    'atomq',
  ]);
  expect(sanitizeModules({ length: 2 })).toEqual([]);
});

test.each([
  ['a missing file', undefined],
  ['broken JSON', '{'],
  ['something else', 'null'],
  ['an unknown preset', '{"presetId":"party","modules":["cards"]}'],
])('%s gives no dashboard', (_case, text) => {
  expect(readUniverseManifest(text)).toBeUndefined();
});

test('the default is read back', () => {
  const manifest = defaultUniverseManifest(new Date(0));
  const { presetId, modules } = manifest;
  expect(readUniverseManifest(JSON.stringify(manifest))).toEqual({ presetId, modules });
});

test.each([
  ['made today', '{"createdAt":"2026-03-05T10:00:00"}', true],
  ['made yesterday', '{"createdAt":"2026-03-04T23:59:00"}', false],
  ['without a day', '{"createdAt":0}', false],
  ['broken', '{', false],
])('a universe %s', (_case, text, isToday) => {
  expect(isCreatedToday(text, new Date('2026-03-05T23:00:00'))).toBe(isToday);
});
