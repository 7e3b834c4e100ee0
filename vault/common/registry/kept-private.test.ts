import { expect, test } from 'vitest';
import {
  keptPrivate,
  keptPrivateFor,
  privateSourceAmong,
  releasedFromPrivate,
  withFormerPrivacy,
} from './kept-private.ts';

test.each([
  ['without a header', '# Bilan\n', '---\n---\n# Bilan\n'],
  ['with a header', '---\ntags: [a]\n---\n# Bilan\n', '---\ntags: [a]\n---\n# Bilan\n'],
  ['that a model called public', '---\npublish: true\n---\nBilan', '---\n---\nBilan'],
])('a note %s is kept private, and let go again', (_case, text, released) => {
  const kept = keptPrivate(text, '2026-03-01');
  expect(kept).toContain('publish: false\n');
  expect(keptPrivateFor(kept)).toBe('2026-03-01');
  expect(releasedFromPrivate(kept)).toBe(released);
});

test.each([
  ['Journal/Paul.md', 'Er geht.', true],
  ['Journal/Vertrag.pdf', '', true],
  ['Notizen/Paul.md', '---\npublish: false\n---\nEr geht.', true],
  ['Notizen/Zitat.md', "---\r\ntags: [a]\r\n'Publish' : No # nie\r\n---\r\nEr geht.", true],
  ['Notizen/Klammer.md', '---\n{publish: false}\n---\nEr geht.', true],
  ['Notizen/Ja.md', '---\n"publish": true\ntitle: "publish: false"\n---\nEr geht.', false],
  ['Notizen/Weg.md', null, true],
  ['Mein Tagebuch/Paul.md', 'Er geht.', true],
  ['Chats/2026-03-01.md', 'Er geht.', true],
  ['Journal/_source.md', 'Ein Buch.', true],
  ['Notizen/Tee.md', 'Grün.', false],
  ['Anhänge/Tee.pdf', '', false],
  ['assets/Tee.pdf', '', false],
  ['_Inbox/Tee.md', 'Grün.', false],
  ['Bücher/Tee/_source.md', 'Ein Buch.', false],
  ['Templates/Buch.md', '# Titel', false],
  ['_INDEX.md', 'Paul.', false],
  ['.orvane/identity.json', '{}', false],
  ['.orvane/memory/episodes.md', 'Paul.', false],
  ['.orvane/pages/paul.md', 'Paul.', true],
  ['AGENTS.md', 'Paul.', false],
])('whether "%s" makes private what is made of it', (path, text, isPrivate) => {
  expect(privateSourceAmong([{ path, text }]) !== undefined).toBe(isPrivate);
});

test.each([
  ['stays private', 'Neu.', '---\npublish: false\n---\nAlt.', /^publish: "?false/m],
  [
    'keeps the reason',
    '---\npublish: false\n---\nNeu.',
    keptPrivate('Alt.', 'Paul'),
    /^made_from: "Paul"/m,
  ],
  [
    'may say otherwise itself',
    '---\npublish: true\n---\nNeu.',
    keptPrivate('Alt.', 'P'),
    /^publish: true/m,
  ],
])('a note that is written anew %s', (_case, text, before, found) => {
  expect(withFormerPrivacy(text, before)).toMatch(found);
});

test('a private note is not written anew under a header that cannot say so', () => {
  const write = () =>
    withFormerPrivacy('---\n{"a":1}\n---\nNeu.', '---\npublish: false\n---\nAlt.');
  expect(write).toThrow('INVALID_FRONTMATTER');
});
