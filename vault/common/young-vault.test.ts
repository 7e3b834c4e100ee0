import { expect, test } from 'vitest';
import type { NoteIndexEntry } from './note-index/entry.ts';
import { isUserNotePath, isYoungVault } from './young-vault.ts';

test.each([
  ['Ideas/Tea.md', true],
  ['.\\Ideas\\Tea.MD', true],
  ['Projects/Inbox/Welcome.md', true],
  ['Template — Meeting.md', true],
  ['Index — my source.md', true],
  ['', false],
  ['photo.png', false],
  ['AGENTS.md', false],
  ['00. Inbox/Welcome.md', false],
  ['Inbox/bienvenue.md', false],
  ['00. Bandeja/Bienvenida.md', false],
  ['Orvane — Guide/1 Notes.md', false],
  ['Work/_Template — Meeting.md', false],
  ['Index — abc12 (2).md', false],
  ['tasks/metrics/2026-04.md', false],
  ['Archives/Tea.md', false],
])('somebody wrote "%s": %s', (path, expected) => {
  expect(isUserNotePath(path)).toBe(expected);
});

test('a universe is young below twenty notes of its user', () => {
  const manifest = (count: number) => {
    const paths = Array.from({ length: count }, (_, i) => `Tea/Cup ${i}.md`);
    const entries = [...paths, 'Inbox/Welcome.md'].map((path) => [path, { path }]);
    return { entries: Object.fromEntries(entries) as Record<string, NoteIndexEntry> };
  };
  expect([isYoungVault(manifest(19)), isYoungVault(manifest(20))]).toEqual([true, false]);
  expect([isYoungVault(undefined), isYoungVault({})]).toEqual([undefined, undefined]);
});
