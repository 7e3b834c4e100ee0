import { expect, test } from 'vitest';
import { lastPageSlug, meansPageAbove, startsNewPage } from './last-page.ts';

test.each([
  ['Crée une page sur le thé', true],
  ['Make a page about tea', true],
  ['/page nouvelle page sur le thé', true],
  ['/page le thé', true],
  ['/page change la couleur', false],
  ['Une autre page, plus sombre', true],
  ['Make the page darker', false],
  ['Ajoute une section', false],
  ['Change la couleur du titre', false],
])('"%s" starts another page: %s', (request, isNew) => {
  expect(startsNewPage(request)).toBe(isNew);
});

test('right below a page, “fais-la plus courte” means the page', () => {
  const page = { role: 'assistant', content: '', ts: 0, kind: 'page' } as const;
  const answer = { role: 'assistant', content: 'Sept heures.', ts: 0 } as const;
  expect(meansPageAbove('Fais-la plus courte', [page])).toBe(true);
  expect(meansPageAbove('un peu plus courte', [page])).toBe(true);
  expect(meansPageAbove('shorter', [page])).toBe(true);
  expect(meansPageAbove('Plus tard', [page])).toBe(false);
  expect(meansPageAbove('Fais-la plus courte', [page, answer])).toBe(false);
  expect(meansPageAbove('Fais la liste de mes notes', [page])).toBe(false);
  expect(meansPageAbove('Mets le texte dans une note', [page])).toBe(false);
  expect(meansPageAbove('Make it a quiz', [page])).toBe(false);
});

test('the last page of a conversation is the one that was made last', () => {
  const page = (slug: string) =>
    ({ role: 'assistant', content: '', ts: 0, kind: 'page', artifact: { slug } }) as const;
  expect(lastPageSlug([page('a'), page('b'), { role: 'user', content: 'Merci', ts: 0 }])).toBe('b');
  expect(lastPageSlug([page('../x')])).toBeNull();
});
