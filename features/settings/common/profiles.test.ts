import { expect, test } from 'vitest';
import { profilesByName, profilesOf } from './profiles.ts';

test('a profile holds no keys, even when somebody put them there', () => {
  const snapshot = { general: {}, apiKeys: { openai: 'sk' }, mcp: [], connectors: {} };
  const stored = { Travel: { savedAt: 1, snapshot }, Work: { savedAt: 2, snapshot: {} }, odd: 5 };
  expect(profilesOf(stored)).toEqual([
    { name: 'Work', savedAt: 2, snapshot: {} },
    { name: 'Travel', savedAt: 1, snapshot: { general: {} } },
  ]);
  expect([profilesOf(null), profilesOf([]), profilesOf({ a: { snapshot: [] } })]).toEqual([
    [],
    [],
    [],
  ]);
});

test('any name can be given', () => {
  const profile = { name: '__proto__', savedAt: 1, snapshot: {} };
  const stored = JSON.stringify(profilesByName([profile]));
  expect(profilesOf(JSON.parse(stored))).toEqual([profile]);
});
