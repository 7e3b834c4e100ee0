import { expect, test } from 'vitest';
import { frontmatterYaml } from '#vault/common/header/frontmatter.ts';
import { addLinksToNote } from './connections.ts';
import { rewrittenNote } from './rewritten-note.ts';

const BEFORE = "---\ntitle: 'Thé'\ntags: [a]\n---\n# Thé\n\nMarta en boit, voir [[Eau|l’eau]].\n";
const FRESH = "---\ntitle: 'Thé'\ntags: [a, b]\n---\n# Thé\n\nLe thé du matin.\n";
const written = (now: string) => rewrittenNote(FRESH, { before: BEFORE, now, lang: 'fr' });

test('a note that is written anew keeps its new name, and the links that it got', () => {
  expect(written(BEFORE)).toBe(FRESH);
  const renamed = BEFORE.replace("'Thé'", "'Thé vert'").replace('[[Eau|', '[[Eau chaude|');
  const links = [{ title: 'Lait', reason: 'même matin' }];
  const now = addLinksToNote(renamed, links).replace('Marta', '[[Marta]]');
  expect(written(now)).toBe(
    [
      ...["---\ntitle: 'Thé vert'", 'tags: [a, b]', 'connects_to:', '  - "[[Lait]]"'],
      ...['  - "[[Marta]]"', '---', '# Thé', '', 'Le thé du matin.', '', '---', ''],
      ...['## 🔗 Connexions automatiques', '', '- **[[Lait]]** — même matin', '- [[Marta]]', ''],
    ].join('\n'),
  );
});

test('the tags and the domain that somebody chose stay', () => {
  const file = (text: string) => text.replace(/tags: .*/, 'tags: [a, matin]\ndomain: Cuisine');
  expect(frontmatterYaml(written(file(BEFORE)))).toBe(frontmatterYaml(file(FRESH)));
});
