/*
 * Checks the two text rules of the folder card: how a folder key becomes a title, and how visible
 * notes become a count and a leading role.
 */
import { expect, test } from 'vitest';
import type { NoteRole } from '../../common/note-rules.ts';
import { clusterTitle, summarizeCluster } from './cluster-marker-rules.ts';

test('a card names its folder without sorting marks', () => {
  expect(['Areas/02_Projects', '🗂️ 03. Art', '2024'].map(clusterTitle)).toEqual([
    'Projects',
    'Art',
    '2024',
  ]);
});

test('a card counts what is visible and names the role of most of it', () => {
  const roles = new Map<string, NoteRole>([
    ['a', 'projects'],
    ['b', 'media'],
    ['c', 'projects'],
  ]);
  const summary = (hidden: string) =>
    summarizeCluster(
      ['a', 'b', 'c', 'd'],
      (id) => !hidden.includes(id),
      (id) => roles.get(id),
    );
  expect(summary('')).toEqual({ count: 4, role: 'projects' });
  // Left are b (media) and d, which has no role and counts as knowledge. They tie at one each, and
  // the stable sort keeps the group met first.
  expect(summary('ac')).toEqual({ count: 2, role: 'media' });
  expect(summary('abcd')).toEqual({ count: 0, role: 'knowledge' });
});
