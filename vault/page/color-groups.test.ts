import { beforeEach, expect, onTestFinished, test } from 'vitest';
import { onPageEvent } from '#base/page/page-events.ts';
import {
  colorGroupInFolder,
  colorGroupOfPath,
  coveredPaths,
  createColorGroup,
  DEFAULT_NODE_COLOR,
  listColorGroups,
  moveColorGroupMembers,
  nodeColorOfPath,
  saveColorGroups,
} from './color-groups.ts';
import { fileKindOf } from './file-kinds.ts';
import { semanticColorOf, semanticColorShade, tintColor } from './semantic-colors.ts';

beforeEach(() => saveColorGroups([]));

const group = (name: string, color: string, ...members: string[]) =>
  createColorGroup({ name, color, members });

test('the first group that claims a note has it', () => {
  group('Alpha', '#7c3aed', 'Projects/Alpha/');
  group('Projects', '#2563eb', 'Projects');
  group('One note', 'purple', 'Projects/Beta/n.md', 'Loose/n.md');
  const nameOf = (path: string) => colorGroupOfPath(path)?.name;
  expect(['Projects/Alpha/n.md', 'Projects/Beta/n.md', 'ProjectsOld/n.md'].map(nameOf)).toEqual([
    'Alpha',
    'Projects',
    undefined,
  ]);
  expect(nodeColorOfPath('Projects/Alpha/n.md')).toBe(0x7c3aed);
  expect([nodeColorOfPath('Loose/n.md'), nodeColorOfPath('x.md')]).toEqual([
    DEFAULT_NODE_COLOR,
    DEFAULT_NODE_COLOR,
  ]);
  expect(colorGroupInFolder('Loose')?.name).toBe('One note');
  expect(coveredPaths(['A/', 'b.md'], ['A/x.md', 'AB/x.md', 'b.md'])).toEqual(['A/x.md', 'b.md']);
});

test('a renamed folder keeps its group', () => {
  group('A', '#059669', 'A/', 'A/x.md', 'AB/');
  let saves = 0;
  onTestFinished(onPageEvent('orvane:color-groups-changed', () => void saves++));
  moveColorGroupMembers('A', 'B/A');
  moveColorGroupMembers('C', 'D');
  expect(listColorGroups()[0]?.members).toEqual(['B/A/', 'B/A/x.md', 'AB/']);
  expect(saves).toBe(1);
});

test.each([
  ['knowledge', 'Crypto & bourse', '', 'trading'],
  ['knowledge', 'Notes', 'Books/Dune.md', 'books'],
  ['navigation', 'Trading MOC', '', 'navigation'],
  ['media', 'Média · IA générative', '', 'ai'],
  ['media', 'Daily', '', 'media'],
  ['whatever', 'Divers', '', 'knowledge'],
])('a group of %s called %s (%s) is about %s', (role, name, member, key) => {
  expect(semanticColorOf(role, name, member).key).toBe(key);
});

test('groups of one type are told apart by their shade', () => {
  const shades = [0, 1, 2, 3].map((nth) => semanticColorShade('knowledge', 'Notes', nth));
  expect(shades).toEqual(['#9527ce', '#a33ada', '#8222b4', '#af54df']);
  expect(tintColor('#7c3aed')).toBe('rgba(153, 101, 241, 0.5)');
});

test.each([
  ['photo.JPG', 'image'],
  ['deck.quiz.json', 'quiz'],
  ['config.json', 'code'],
  ['.gitignore', 'other'],
  ['README', 'other'],
  ['a.constructor', 'other'],
])('%s is a file of the kind %s', (path, kind) => {
  expect(fileKindOf(path)).toBe(kind);
});
