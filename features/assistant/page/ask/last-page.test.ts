import { expect, test } from 'vitest';
import { lastPageSlug, startsNewPage } from './last-page.ts';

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

test('the last page of a conversation is the one that was made last', () => {
  const page = (slug: string) =>
    ({ role: 'assistant', content: '', ts: 0, kind: 'page', artifact: { slug } }) as const;
  expect(lastPageSlug([page('a'), page('b'), { role: 'user', content: 'Merci', ts: 0 }])).toBe('b');
  expect(lastPageSlug([page('../x')])).toBeNull();
});
