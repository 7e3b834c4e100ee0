import { expect, test } from 'vitest';
import { emptySetupQuiz, type SetupAnswers } from './answers.ts';
import { analyseExistingVault, pathsOf, proposedFolders } from './proposal.ts';

const answers: SetupAnswers = {
  language: 'fr',
  apiProvider: '',
  apiKey: '',
  quiz: emptySetupQuiz,
  archetype: 'order',
  expertSystem: null,
  noteArchetype: 'deep',
};
const quiz = (goal: string, activeProjects: string | null = null) => ({
  quiz: { ...emptySetupQuiz, goal, activeProjects },
});

test('who writes and has much under way gets drafts, and projects in two folders', () => {
  const folders = proposedFolders({ ...answers, ...quiz('write', '6-15') });
  expect(pathsOf(folders).join(', ')).toBe(
    'Inbox, Idées, Brouillons, Publié, Projets, Projets/En cours, Projets/En pause, Sources',
  );
  expect(folders.filter(({ required }) => required).map(({ name }) => name)).toEqual(['Inbox']);
});

test.each([
  ['para', 'research', '00. Inbox', ['03. Resources/Papers', '03. Resources/Transcripts']],
  ['gtd', 'write', '00. Inbox', ['05. Reference/Sources', '05. Brouillons/Publié']], // numbers as they are
  ['johnny-decimal', 'learn', undefined, ['90. Archive']],
] as const)('%s keeps its own folders, for %s', (expertSystem, goal, inbox, paths) => {
  const folders = proposedFolders({ ...answers, ...quiz(goal), expertSystem });
  expect(folders.find(({ required }) => required)?.name).toBe(inbox);
  expect(pathsOf(folders)).toEqual(expect.arrayContaining([...paths]));
});

const wanted = { system: 'order', lang: 'fr' } as const;
const scan = (notes: Record<string, number>) => ({
  exists: true,
  totalNotes: 9,
  rootNotes: 0,
  truncated: false,
  folders: Object.entries(notes).map(([path, notes]) => ({ path, notes })),
});

test('an existing vault is told as it is, with the inbox that it lacks', () => {
  const found = analyseExistingVault(
    scan({
      '02. Notes': 4,
      _assets: 0,
      Chats: 1,
      '01. Projets': 3,
      Jardin: 8,
      'Jardin/a': 1,
      'Jardin/b': 4,
      'Jardin/c': 1,
      'Jardin/d': 2,
      'Jardin/.x': 9,
    }),
    wanted,
  );
  expect(found).toMatchObject({
    folders: [
      { name: '01. Projets', role: 'projects', notes: 3 },
      { name: '02. Notes', role: 'notes' },
      { name: 'Jardin', role: null, moreSubfolders: 1 },
    ],
    systemFolders: ['_assets', 'Chats'],
    additions: [{ role: 'inbox', name: '00. Inbox' }],
    stats: { folders: 3, recognized: 2 },
  });
  expect(found).toHaveProperty('folders[2].subfolders', [
    { name: 'b', notes: 4 },
    { name: 'd', notes: 2 },
    { name: 'a', notes: 1 },
  ]);
  expect(analyseExistingVault(scan({ 'My Capture': 1 }), wanted)).toMatchObject({ additions: [] });
});

test('a folder without notes begins as a new universe does', () => {
  const empty = { ...scan({ Photos: 0 }), totalNotes: 0 };
  const found = analyseExistingVault(empty, { ...wanted, shape: { workType: 'study' } });
  expect(found).toMatchObject({
    kind: 'empty',
    tree: [{ name: 'Inbox' }, { name: 'Cours' }, {}, {}, {}],
  });
});
