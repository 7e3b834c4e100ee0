import { expect, test } from 'vitest';
import { noteHandOff } from '#features/thinking/common/hand-off.ts';
import { type ChatMessage, parseChatNote } from '#vault/common/chat-note.ts';
import { buildNoteIndexManifest } from '#vault/common/note-index/model.ts';
import type { VaultIndexService } from '#vault/page/note-index/service.ts';
import { setNoteIndexService } from '#vault/page/note-index/slot.ts';
import { notesGiven, notesOfAnswer } from './given-notes.ts';
import type { AgentStep } from './types.ts';

const found = (tool: string, observation: string): AgentStep => ({
  call: { tool, params: {} },
  outcome: { status: 'ok', tool, observation, sources: ['a.md', 'b.md'] },
});
const said = (content: string, ...madeFrom: string[]): ChatMessage[] => [
  { role: 'user', content: '?', ts: 0 },
  { role: 'assistant', content, ts: 0, madeFrom },
];
const long = 'x'.repeat(3000);
const question = 'Crée une note sur le thé vert';

test.each<[string, Parameters<typeof notesGiven>[0], AgentStep[], string[]]>([
  [
    'named notes, also beside the question, but no empty one',
    {
      question,
      mentions: [
        { path: 'a.md', excerpt: 'Thé.' },
        { path: 'b.md', excerpt: 'Eau.', isBackground: true },
        { path: 'c.md', excerpt: ' ', isSubject: true },
      ],
    },
    [],
    ['a.md', 'b.md'],
  ],
  [
    'of a search the notes whose words it told',
    { question },
    [found('search_vault', '2 note(s) pour « thé » :\n- a (a.md) : Le thé.\n- b (b.md)')],
    ['a.md'],
  ],
  [
    'no notes that were only listed',
    { question },
    [found('list_recent', 'Notes récentes :\n- a (a.md)\n- b (b.md)')],
    [],
  ],
  ['what is attached or selected', { question, enclosed: ['a.pdf'] }, [], ['a.pdf']],
  [
    'a note that was handed over as text, now or before',
    {
      question: noteHandOff({ title: 'A', path: 'a.md', text: 'Thé.' }),
      history: [
        {
          role: 'user',
          content: noteHandOff({ title: 'B', path: 'b.md', text: 'Eau.' }),
          ts: 0,
        },
      ],
    },
    [],
    ['a.md', 'b.md'],
  ],
  [
    'a note so long that of the answer to it only the name of a page still stands there',
    {
      question,
      history: [
        {
          role: 'user',
          content: noteHandOff({ title: 'A', path: 'a.md', text: long + long }),
          ts: 0,
        },
        { role: 'assistant', content: 'Page créée : paul-part', ts: 0 },
      ],
    },
    [],
    ['a.md'],
  ],
  [
    'earlier answers that the prompt still holds',
    { question, history: [...said(long, 'a.md'), ...said(long, 'b.md'), ...said('Oui.')] },
    [],
    ['b.md'],
  ],
])('a new note is made of %s', (_case, input, steps, notes) => {
  expect(notesGiven(input, { steps })).toEqual(notes);
});

const history = [...said(long, 'old.md'), ...said(long), ...said('Oui.', 'a.md')];
const named = [{ path: 'new.md', excerpt: 'Thé.' }];

test.each([
  ['starts anew', question, named, ['new.md']],
  ['goes on', 'Et le prix ?', named, ['new.md', 'a.md']],
  ['has nothing but the conversation', 'Fais-en un poème avec des rimes croisées', [], ['a.md']],
])('an answer that %s rests on what it should', (_case, asked, mentions, notes) => {
  expect(notesOfAnswer({ question: asked, mentions, history }, [])).toEqual(notes);
});

test('a summary of the conversation counts where the request builds on it', () => {
  const isSummed = true;
  const sum = (asked: string) =>
    notesGiven({ question: asked, mentions: named, history }, { isSummed });
  expect(sum(question)).not.toContain('old.md');
  for (const asked of [
    'Et en résumé ?',
    "Fais une note de tout ce qu'on a dit depuis le début",
    'Mets les conclusions de notre échange dans une nouvelle note',
    'Write a note with everything we talked about so far',
    'Crea una nota nueva con todo lo que hemos hablado hoy',
  ]) {
    expect(sum(asked), asked).toContain('old.md');
  }
});

test('a conversation from before answers remembered their notes tells them by its links', () => {
  const notes = ['Journal/a.md', 'b.md', 'c.md'].map((path) => ({ path, content: '', mtime: 1 }));
  const manifest = buildNoteIndexManifest(notes);
  setNoteIndexService({ getManifest: () => manifest } as unknown as VaultIndexService);
  const kept =
    '**Toi** — 10:00\n\n> Que dit [[Journal/a]] ?\n\n**Kivo** — 10:00\n\nPaul part [[b]].';
  const history = parseChatNote(`# X\n\n${kept}`, 0)!.messages;
  expect(notesGiven({ question, history })).toEqual(['Journal/a.md', 'b.md']);
  expect(notesGiven({ question, history: said('Voir [[c]].') })).toEqual([]);
});
