import { expect, test } from 'vitest';
import type { MenuItem, TextTarget } from '#shell/types.ts';
import { buildAppMenuTemplate, isValidMenuLabels, kivoMenuRows } from './app.ts';
import { editMenuRows } from './edit.ts';

const drawn = (items: readonly MenuItem[]): string =>
  items
    .map(({ id, kind, enabled }) => {
      if (kind === 'separator') return '|';
      return enabled === false ? `(${id})` : id;
    })
    .join(' ');

const ALL = { askKivo: 'A', newNote: ' N ', addDocument: 'D', resurface: 'R', settings: 'S' };

test.each([
  ['everything', ALL, 'askKivo newNote addDocument resurface | settings'],
  ['the settings alone', { settings: 'S' }, 'settings'],
  ['no settings', { ...ALL, settings: ' ' }, 'askKivo newNote addDocument resurface'],
])('the menu shows what has a name: %s', (_case, labels, rows) => {
  expect(drawn(kivoMenuRows(labels))).toBe(rows);
});

test('the assistant has a submenu once it is there, and keys are those of the system', () => {
  expect(drawn(buildAppMenuTemplate(ALL, 'Quit'))).toBe('kivo | quit');
  expect(drawn(buildAppMenuTemplate({ newNote: 'N' }, 'Quit'))).toBe('newNote | quit');
  const keys = kivoMenuRows(ALL).flatMap(({ accelerator }) => accelerator ?? []);
  const mac = process.platform === 'darwin';
  expect(keys).toEqual(
    mac ? ['⌘L', '⌘N', '⌘⌥R', '⌘,'] : ['Ctrl+L', 'Ctrl+N', 'Ctrl+Alt+R', 'Ctrl+,'],
  );
});

test.each([
  ['a title without rows', { kivo: 'Kivo' }],
  ['a row that is no text', { ...ALL, newNote: null }],
  ['blanks', { newNote: ' ' }],
  ['a list', ['N']],
])('leaves the menu as it is: %s', (_case, labels) => {
  expect(isValidMenuLabels(labels)).toBe(false);
});

const labels = {
  cut: 'X',
  copy: 'C',
  paste: 'V',
  addToDictionary: '+',
  noSuggestions: '0',
  spelling: 'S',
};
const can = { cut: true, copy: true, paste: false };

test.each<[string, Partial<TextTarget>, string]>([
  [
    'a misspelled word',
    { isEditable: true, misspelledWord: 'tset', suggestions: ['test', 'R&D', 'c', 'd', 'e', 'f'] },
    'suggestion:test suggestion:R&D suggestion:c suggestion:d suggestion:e | addToDictionary | cut copy (paste)',
  ],
  [
    'a word that nobody knows',
    { isEditable: true, misspelledWord: 'xqz' },
    '(noSuggestions) | addToDictionary | cut copy (paste)',
  ],
  ['a field', { isEditable: true, misspelledWord: ' ' }, 'cut copy (paste)'],
  ['prose', { isEditable: true, isSpellChecked: true }, 'spelling | cut copy (paste)'],
  ['selected text', { selectionText: 'tea', misspelledWord: 'tea' }, 'copy'],
  ['nothing', { selectionText: ' ' }, ''],
])('a right-click on %s', (_case, target, rows) => {
  const clicked = { isEditable: false, selectionText: '', can, ...target };
  expect(drawn(editMenuRows(clicked, labels))).toBe(rows);
});
