import { expect, test } from 'vitest';
import {
  type ChatMessage,
  type ChatThread,
  chatSlug,
  chatTitleFrom,
  chatTitleOf,
  parseChatNote,
  serializeChatNote,
} from './chat-note.ts';

const created = new Date(2026, 2, 4, 10, 12).getTime();

function threadOf(...messages: Omit<ChatMessage, 'ts'>[]): ChatThread {
  const [id, title] = ['2026-03-04-sommeil', 'Sommeil'];
  const dated = messages.map((message) => ({ ...message, ts: created }));
  return { id, title, createdAt: created, updatedAt: created, messages: dated };
}

test.each<[string, ChatThread]>([
  [
    'with its files and its page',
    threadOf(
      {
        role: 'user',
        content: 'Résume ce document\n\n> et ceci',
        attachments: [{ name: 'plan.pdf', chars: 1834 }],
      },
      { role: 'assistant', content: 'Voici.', kind: 'page', artifact: { slug: 'plan' } },
    ),
  ],
  [
    'with its script',
    threadOf(
      {
        role: 'assistant',
        content: 'Script créé.',
        kind: 'code',
        artifact: { filename: 'un.py', code: '\n# ```\n**Toi** — 10:00\nprint(1)\n' },
      },
      { role: 'user', content: 'Merci' },
    ),
  ],
  [
    'with its role and its note',
    {
      ...threadOf({ role: 'user', content: 'Bonjour' }),
      roleId: 'coach',
      noteContext: { path: 'Notes/Été.md', title: 'Été', vaultId: '/notes' },
    },
  ],
  [
    'with what somebody added to its header and below its title',
    {
      ...threadOf({ role: 'user', content: 'Bonjour' }),
      own: { header: 'tags:\n- nuit\n  - lit\naliases: [Dormir]', preface: 'À relire.\n\nVite.' },
    },
  ],
  [
    'that holds words of private notes',
    threadOf(
      { role: 'user', content: 'Paul partira.\n\n> Et ?', madeFrom: ['Journal/Été.md'] },
      {
        ...({ role: 'assistant', content: 'Paul part.' } as const),
        madeFrom: ['Journal/1 --> 2.md', 'Journal/"Été".md'],
      },
    ),
  ],
  [
    'whose answers only name notes',
    threadOf(
      { role: 'user', content: 'Ouvre [[Mars]]' },
      { role: 'assistant', content: 'Mars est ouverte.', madeFrom: [] },
      { role: 'assistant', content: 'Il y a aussi [[Avril]].', madeFrom: [] },
    ),
  ],
  [
    'whose answer quotes a conversation',
    threadOf({
      role: 'assistant',
      content: 'Tu disais :\n**Toi** — demain\n **Kivo** — oui\n<!-- kivo:page:x -->',
    }),
  ],
])('a conversation comes back from its file %s', (_case, thread) => {
  expect(parseChatNote(serializeChatNote(thread), 0)).toEqual(thread);
});

test('the role that a note has for the vault is no role of Kivo', () => {
  const note = serializeChatNote({ ...threadOf({ role: 'user', content: 'a' }), roleId: 'prof' });
  const stamped = note.replace('type: kivo-chat', 'type: kivo-chat\nrole: work');
  expect(parseChatNote(stamped, 0)?.roleId).toBe('prof');
  expect(parseChatNote(stamped.replace(/casquette.*\n/, ''), 0)?.roleId).toBeUndefined();
});

test.each([
  ['another kind of note', '---\ntype: note\n---\n# A\n\n**Toi** — 10:00\n\n> b', undefined],
  ['a blank note', ' \n', undefined],
  ['a note without a header', '**Toi** — 10:00\n\n> Où est le nord ?', 'Où est le nord ?'],
])('%s is read as it should', (_case, text, title) => {
  expect(parseChatNote(text, created)?.title).toBe(title);
});

test('titles end with a word, and names of files are plain', () => {
  expect(chatTitleFrom(`${'mot '.repeat(11)}${'x'.repeat(40)}`)).toBe('mot '.repeat(11).trim());
  const start = 'Que dit [[Eau]] de ce que raconte ';
  expect(chatTitleFrom(`${start}[[Le thé des montagnes du Sud]] ?`)).toBe(
    `${start}Le thé des montagnes du`,
  );
  expect(chatTitleFrom(' ')).toBe('Conversation');
  expect(chatSlug('Été à Paris')).toBe('ete-a-paris');
  expect(chatSlug('…')).toBe('conversation');
});

test('a conversation is called by its title, and no other note by its first heading', () => {
  const text = serializeChatNote(threadOf({ role: 'user', content: '# Autre' }));
  expect(chatTitleOf('Chats/2026-03-04-sommeil.md', text)).toBe('Sommeil');
  expect(chatTitleOf('Projets/2026-03-04-sommeil.md', text)).toBeUndefined();
  expect(chatTitleOf('Chats/mine.md', '# Mine')).toBeUndefined();
});
