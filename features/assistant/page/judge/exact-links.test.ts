import { expect, test } from 'vitest';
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
