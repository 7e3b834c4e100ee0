import { expect, test } from 'vitest';
import { indexNoteNames, rewriteLinksForMerge } from '#vault/common/links/merged-links.ts';
import { createRelinker } from '#vault/common/links/moved-links.ts';
import { keptPrivate, releasedFromPrivate } from '#vault/common/registry/kept-private.ts';
import { stampProvenance } from '#vault/common/registry/provenance-stamp.ts';
import { buildWriteContext } from '#vault/common/registry/write-context.ts';
import { addLinksToNote } from './connections.ts';
import { hasSameWords, wordsOf } from './words-of-note.ts';

const NOTE = `---
title: 'Thé'
tags: [a]
links:
  - "[[Eau]]"
---
# Thé

Voir [[Eau]], [[Eau|l’eau]] et [l’eau](Eau.md). Marta en boit.

## Connexions Manquantes

| Note A | Note B |
| --- | --- |
| *(à compléter)* | |

\`\`\`js
m = [[1]];
\`\`\`
`;
const PATHS = ['Thé.md', 'Eau.md', 'Lait.md'];

function afterMove(from: string, to: string): string {
  const paths = PATHS.map((path) => (path === from ? to : path));
  const notes = new Map(paths.map((path) => [path, []]));
  const relink = createRelinker({ notes, files: [] }, [{ from, to }]);
  return relink(NOTE, from === 'Thé.md' ? to : 'Thé.md').text;
}

function afterMerge(): string {
  const group = { from: ['Eau.md', 'Lait.md'], to: 'Boissons.md', shortOk: true };
  return rewriteLinksForMerge(NOTE, 'Thé.md', { ...group, names: indexNoteNames(PATHS) }).text;
}

const signed = (reason?: string) =>
  stampProvenance(
    'Thé.md',
    NOTE,
    buildWriteContext('user', 'validate', [], reason ? { reason } : {}),
    NOTE,
  );
const LINKED = addLinksToNote(NOTE, [{ title: 'Lait', reason: 'même matin' }, { title: 'Sucre' }]);
const WITH_SECTION = NOTE.replace(/## Connexions.*/s, '');
const NEW_SECTION = addLinksToNote(WITH_SECTION, [{ title: 'Lait' }], 'en');

test.each([
  ['a signature', NOTE, signed()],
  ['a review', NOTE, signed('validate-provenance')],
  ['a note that stays private', NOTE, keptPrivate(NOTE, '2026-03-01')],
  [
    'one that may be published',
    keptPrivate(NOTE, 'x'),
    releasedFromPrivate(keptPrivate(NOTE, 'x')),
  ],
  ['a tag', NOTE, NOTE.replace('[a]', "['a', 'b']\nupdated: '2026-03-01'")],
  ['another name', NOTE, afterMove('Thé.md', 'Thé vert.md')],
  ['links to a note that was renamed', NOTE, afterMove('Eau.md', 'Cuisine/Eau chaude.md')],
  ['links to notes that were merged', NOTE, afterMerge()],
  ['accepted links in a section that was there', NOTE, LINKED],
  ['accepted links in a section of their own', WITH_SECTION, NEW_SECTION],
  ['a word that became a link', NOTE, NOTE.replace('Marta', '[[Marta]]')],
  ['the score of a quiz', NOTE, NOTE.replace('tags', 'quiz_last: "3/4"\ntags')],
  ['other line ends', NOTE, NOTE.replaceAll('\n', '\r\n')],
])('%s is nobody’s change', (_case, before, after) => {
  expect(after).not.toBe(before);
  expect(hasSameWords(before, after)).toBe(true);
});

test.each([
  ['a sentence', NOTE, `${NOTE}Noir.\n`],
  ['a property of one’s own', NOTE, NOTE.replace('tags', 'status: lu\ntags')],
  ['what a link shows', NOTE, NOTE.replace('|l’eau', '|l’eau du matin')],
  ['a link of one’s own', NOTE, NOTE.replace('Marta', 'Marta, comme [[Ada]],')],
  ['a picture', NOTE, NOTE.replace('Marta', '![[Marta.png]] Marta')],
  ['an address on the web', `${NOTE}[a](https://a.org)`, `${NOTE}[a](https://b.org)`],
  ['brackets in code', NOTE, NOTE.replace('[[1]]', '[[2]]')],
  ['what was to be filled in below connections', NOTE, NOTE.replace('| |', '| Le matin |')],
  ['a line among accepted links', NEW_SECTION, `${NEW_SECTION}- [[Ada]] en buvait\n`],
  ['a line below accepted links', NEW_SECTION, `${NEW_SECTION}\nNoir.\n`],
])('somebody changed %s', (_case, before, after) => {
  expect(after).not.toBe(before);
  expect(hasSameWords(before, after)).toBe(false);
  expect(wordsOf(after)).not.toBe(wordsOf(before));
});
