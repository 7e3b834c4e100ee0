import { expect, test } from 'vitest';
import {
  defaultUniverseManifest,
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
