import { beforeAll, expect, test } from 'vitest';
import { setLanguage } from '#base/page/i18n.ts';
import { SETTINGS_TABS } from '#features/settings/page/registry.ts';
import { APP_ACTIONS } from './actions/catalogue.ts';
import { contextProvider } from './context-provider.ts';
import { everydayProvider } from './everyday.ts';
import {
  actionsCommandProvider,
  type CommandProvider,
  indexCategoriesProvider,
} from './providers.ts';
import { rankCommands } from './ranking.ts';
import { settingsProvider } from './settings-provider.ts';
import { firmwareProvider } from './thinking-rows.ts';
import type { UiContext } from './ui-context.ts';

const open = () => {};
const needs = APP_ACTIONS.flatMap((action) => (action.kind === 'runnable' ? action.needs : []));
const ports = Object.fromEntries(needs.map((port) => [port, open]));
const sources: CommandProvider[] = [
  contextProvider(
    { rename: open, delete: open, duplicate: open, publish: open, visualize: open, takeQuiz: open },
    () => 'Tea',
  ),
  everydayProvider({
    newNote: open,
    newFolder: open,
    showWriteHistory: open,
    chooseNoteToRename: open,
    addLink: open,
    chooseNoteToVisualize: open,
  }),
  actionsCommandProvider(ports),
  everydayProvider({ showBackgrounds: open, showLooseNotes: open, showPages: open }),
  settingsProvider({ tabs: SETTINGS_TABS, list: () => [], open }),
];
const firstFor = (words: string, noteId: string | null) => {
  const context = { noteId, selectedNodeId: null } as UiContext;
  const rows = sources.flatMap(({ list }) => list(words, context));
  return rankCommands(rows, words).rows[0]?.id;
};

beforeAll(() => setLanguage('es'));

test.each([
  ['do:newNote', 'new note, nouvelle note, crear'],
  ['do:newFolder', 'new folder, make a folder, créer un dossier, nueva carpeta'],
  ['a:vaultswitch', 'open folder, change vault, ouvrir un dossier, abrir carpeta'],
  ['do:showWriteHistory', 'history, undo, corbeille, copia de seguridad'],
  ['do:showBackgrounds', 'wallpaper, fond d’écran, fondo'],
  ['do:chooseNoteToRename', 'rename a note, renommer'],
  ['do:chooseNoteToVisualize', 'drawing, dessin, dibujo'],
  ['do:addLink', 'add a link, vidéo, añadir un enlace'],
  ['do:showPages', 'studio, mes pages, mis páginas'],
  ['a:flashcards', 'quiz, qcm, cuestionario'],
  ['a:firmware', 'prompt'],
  ['a:filters', 'filtros'],
  ['a:dashboard', 'home, accueil, hoy'],
  ['a:askkivo', 'ask a question, discuter, preguntar'],
  ['a:foldertree', 'sidebar, fichiers, árbol'],
  ['a:feedback', 'donner son avis, give feedback, dar mi opinión'],
  ['a:settings', 'ouvre les réglages, settings, abre los ajustes'],
  ['do:showLooseNotes', 'notes sans lien, unlinked notes, notas sin enlaces'],
  ['set:appearance', 'dark mode, clair, change the theme'],
  ['set:keys', 'key, ajouter une clé, clave'],
  ['set:publish', 'website, exporter'],
  ['set:budget', 'cost, coût, precio'],
])('%s answers to everyday words of three languages, whichever is shown', (id, words) => {
  expect(words.split(', ').map((word) => [word, firstFor(word, null)])).toEqual(
    words.split(', ').map((word) => [word, id]),
  );
});

test.each([
  ['ctx:rename', 'rename'],
  ['ctx:delete', 'supprimer la note'],
  ['ctx:duplicate', 'copia'],
  ['ctx:publish', 'share'],
  ['ctx:visualize', 'dibujo'],
  ['ctx:take-quiz', 'quiz'],
])('%s is for the open note', (id, words) => {
  expect(firstFor(words, 'Tea.md')).toBe(id);
});

test('the Council comes before the models that advise', () => {
  const { list } = firmwareProvider({ onActivate: open, openCouncil: open });
  for (const word of ['conseil', 'council', 'consejo']) {
    expect(rankCommands(list('', null), word).rows[0]?.id).toBe('firmware:council');
  }
});

test('a copy that a sync tool left can be told from its note', () => {
  const ids = ['Plan.md', 'Plan (conflicted copy).md'];
  const notes = new Map(ids.map((id) => [id, { id, title: 'Plan' }]));
  const { list } = indexCategoriesProvider({ notes, openNote() {} });
  expect(list('plan', {} as UiContext).map(({ title }) => title)).toEqual([
    'Plan',
    'Plan (conflicted copy)',
  ]);
});

test('a note is found, under its new name and no more as soon as it is made, renamed and deleted', () => {
  const notes = new Map(['Tea.md', 'Milk.md'].map((id) => [id, { id, title: id.slice(0, -3) }]));
  const { list } = indexCategoriesProvider({ notes, openNote() {} });
  const titles = () => list('x', null).map(({ title }) => title);
  expect(titles()).toEqual(['Tea', 'Milk']);
  notes.set('Rice.md', { id: 'Rice.md', title: 'Rice' });
  expect(titles()).toEqual(['Tea', 'Milk', 'Rice']);
  notes.get('Milk.md')!.title = 'Oat milk';
  expect(titles()).toEqual(['Tea', 'Oat milk', 'Rice']);
  notes.delete('Tea.md');
  notes.set('Sugar.md', { id: 'Sugar.md', title: 'Sugar' }); // as many as before
  expect(titles()).toEqual(['Oat milk', 'Rice', 'Sugar']);
});
