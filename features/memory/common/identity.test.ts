import { expect, test } from 'vitest';
import { clampCardContent, parseCardFile } from './cards.ts';
import { parseDomainFile } from './domains.ts';
import { emptyIdentityMeta, parseIdentityFile } from './identity.ts';

const json = JSON.stringify;

test.each([
  ['a list', '[]'],
  ['null', 'null'],
  ['a number', '5'],
  ['broken JSON', '{oops'],
  ['nothing', ' '],
  ['a version that is null', json({ version: null })],
  ['a version in words', json({ version: '2' })],
  ['a later version', json({ version: 3, user: 'keep' })],
])('a profile of %s is left alone', (_case, raw) => {
  expect(parseIdentityFile(raw)).toBeNull();
});

test('an old profile loses nothing, and what is unsound in a profile is empty', () => {
  expect(parseIdentityFile(json({ soul: 'x', user: 7, memory: '- m' }))).toEqual({
    file: { version: 2, soul: 'x', user: '', memory: '- m', meta: emptyIdentityMeta() },
    migrated: true,
  });
  const rejected = [...Array(45).keys()].map(String);
  const meta = { lastPassAt: -5, notesSeenAtLastPass: '9', rejected: [1, ...rejected] };
  expect(parseIdentityFile(json({ version: 2, meta }))).toMatchObject({
    file: { meta: { lastPassAt: 0, notesSeenAtLastPass: 0, rejected: rejected.slice(5) } },
    migrated: false,
  });
});

test('a domain is known by what its file says, and its text has a cap', () => {
  expect(parseDomainFile(json({ domain: 'work', content: 'x' }))).toBeNull();
  expect(parseDomainFile(json({ domain: 'tools', content: 'x'.repeat(900) }))).toMatchObject({
    version: 2,
    title: 'Outils',
    content: 'x'.repeat(800),
    meta: { confidence: 0, rejected: [] },
  });
});

test('a card needs a name', () => {
  expect(parseCardFile(json({ card: '  ' }))).toBeNull();
  expect(parseCardFile(json({ card: 'Ma Revue', steps: ['- a', 5] }))).toMatchObject({
    title: 'Ma Revue',
    trigger: '',
    steps: ['- a'],
  });
});

test.each([
  ['the short ones fit', 1, 0, [300, 10, 400], [300, 10]],
  ['a middle one is too long', 120, 240, [100, 150, 60], [100, 60]],
  ['the title is cut', 130, 0, [5], [5]],
])('a card keeps whole steps: %s', (_case, title, trigger, steps, kept) => {
  const card = { title: 't'.repeat(title), trigger: 'w'.repeat(trigger) };
  const clamped = clampCardContent({ ...card, steps: steps.map((length) => 's'.repeat(length)) });
  expect(clamped.steps.map(({ length }) => length)).toEqual(kept);
  expect(clamped).toMatchObject({ title: card.title.slice(0, 120), truncated: true });
});
