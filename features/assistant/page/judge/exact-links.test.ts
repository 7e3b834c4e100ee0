import { expect, test } from 'vitest';
import { buildNoteIndexManifest } from '#vault/common/note-index/model.ts';
import type { VaultIndexService } from '#vault/page/note-index/service.ts';
import { setNoteIndexService } from '#vault/page/note-index/slot.ts';
import { withExactLinks } from './exact-links.ts';

const GIVEN = ['Décisions/Décision — arrêter le café.md', 'A/C.md', 'B/C++.md', 'Thé.md', '💡.md'];

test.each([
  ['[[Décision - arrêter le café]]', '[[Décision — arrêter le café]]'],
  ['[[Décision: arrêter le café|ma décision]]', '[[Décision — arrêter le café|ma décision]]'],
  ['[[the]] et [[Thé#Vert]]', '[[the]] et [[Thé#Vert]]'],
  [
    'vert [Thé], voir [Thé](https://t.he) et [lait]',
    'vert [[Thé]], voir [Thé](https://t.he) et [lait]',
  ],
  ['du thé [...]', 'du thé [...]'],
  ['`a[thé]`\n```\n[thé]\n```\n> [!thé]', '`a[thé]`\n```\n[thé]\n```\n> [!thé]'],
  ['[[C#]]', '[[C#]]'],
  ['[[Décision — arrêter le sucre]]', '[[Décision — arrêter le sucre]]'],
])('%s becomes %s', (written, exact) => {
  expect(withExactLinks(written, GIVEN)).toBe(exact);
});

test('the folder that tells two notes of one name apart does not show', () => {
  const notes = ['A/Thé.md', 'B/Thé.md'].map((path) => ({ path, content: '', mtime: 1 }));
  const manifest = buildNoteIndexManifest(notes);
  setNoteIndexService({ getManifest: () => manifest } as unknown as VaultIndexService);
  const written = 'Du [[Thé]], [Thé], [[Thé|vert]].';
  const exact = 'Du [[B/Thé|Thé]], [[B/Thé|Thé]], [[B/Thé|vert]].';
  expect(withExactLinks(written, ['B/Thé.md'])).toBe(exact);
});
