/*
 * Checks the steps an inbox note goes through: whether it still waits, its excerpt, the prompt and
 * request for the model, the answer read back and the move planned at the end. Many cases use
 * untidy input, such as odd folder names or an answer cut short.
 */
import { expect, test } from 'vitest';
import {
  isPendingInboxNote,
  parseTriageAnswer,
  planInboxMove,
  triageExcerpt,
  triagePrompt,
  triageRequest,
} from './triage.ts';

// The third column holds the new path, or the reason when there is no move.
test.each([
  ['\\Projets\\Alpha/', ' Idée: claire.md ', 'Projets/Alpha/Idée claire.md'],
  ['Inbox', 'a', 'same'],
  ['', 'a', 'required'],
  ['Projets', '???', 'required'],
  ['Projets/../..', 'a', 'invalid'],
  ['Projets//Alpha', 'a', 'invalid'],
])('a note for %s called %s goes to %s', (folder, title, expected) => {
  const plan = planInboxMove(folder, title, 'Inbox/a.md');
  expect(plan.ok ? plan.path : plan.reason).toBe(expected);
});

test('what was looked at already does not wait any more', () => {
  expect(isPendingInboxNote('Une idée')).toBe(true);
  expect(isPendingInboxNote('---\ntags: ["#Discarded"]\n---\n')).toBe(false);
  expect(isPendingInboxNote('> Moved to [[Notes/a]] on 2024-01-02\n')).toBe(false);
});

test('an answer in prose, or cut short, still gives what it says in full', () => {
  // The second proposal and the outer object are never closed, so only `a.md` can be read.
  const answer =
    'Bien sûr :\n```json\n{"proposals":[{"path":"a.md","destination":"Notes","title":"A"},{"path":"b.md","desti';
  expect([...parseTriageAnswer(answer)!]).toEqual([
    ['a.md', { destination: 'Notes', title: 'A', rationale: '' }],
  ]);
  expect(parseTriageAnswer('Je ne sais pas.')).toBeNull();
});

test('the excerpt begins after the title and ends with a whole word', () => {
  expect(triageExcerpt('- Idée\n\nDes mots', 'Inbox/idée.md')).toBe('Des mots');
  // The cut at 180 characters ends on a blank at index 179, which leaves 45 whole words.
  expect(triageExcerpt('mot '.repeat(60), 'a.md')).toBe(`${'mot '.repeat(44)}mot…`);
});

test('the model sees the folders of this vault and the notes', () => {
  const layout = { topFolders: ['00. Inbox', 'Projets'], clusters: ['Projets/Alpha'] };
  const prompt = triagePrompt('fr', layout, '00. Inbox');
  expect(prompt).toContain('- "Projets/Alpha/{Sous-dossier}"');
  expect(prompt).not.toContain('- "00. Inbox/{');
  expect(triageRequest([{ path: 'a.md', raw: 'x' }])).toBe(
    'Voici les 1 notes à classer :\n\n### a.md\nx\n',
  );
});
