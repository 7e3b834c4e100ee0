import { expect, test } from 'vitest';
import { clarifyName } from '../plan/clarify.ts';
import { withChosenNotes } from './shared-names.ts';
import { buildTitleMatcher, wikilinkedNotes } from './titles.ts';

const paths = [
  'A/Sommeil.md',
  'B/Sommeil.md',
  'A/Point hebdomadaire.md',
  'B/Point hebdomadaire.md',
  'Thé.md',
];
const titles = buildTitleMatcher(paths.map((path) => ({ path, title: path.slice(2, -3) })));

test('a link with its folder means the note that lies there', () => {
  const request = 'Compare [[A/Sommeil]] et [[B/Sommeil#But|l’autre]] et [[B/Point hebdomadaire]]';
  const named = ['A/Sommeil.md', 'B/Sommeil.md', 'B/Point hebdomadaire.md'];
  expect(wikilinkedNotes(request, titles)).toEqual(named);
  expect(titles.mentionedIn(request)).toEqual([]);
  expect(named.map(titles.links().linkTo)).toEqual(named.map((path) => path.slice(0, -3)));
  expect(titles.links().linkTo('Thé.md')).toBe('Thé');
});

test.each([
  ['Que dit [[Sommeil]] ?', 'Que dit [[B/Sommeil]] ?'],
  ['Ouvre Sommeil', 'Ouvre [[B/Sommeil]]'],
  ['Corrige ma note « Sommeil »', 'Corrige ma note « [[B/Sommeil]] »'],
  ['Résume le point hebdomadaire.', 'Résume le [[B/Point hebdomadaire]].'],
  ['Que dit [[B/Sommeil]] du sommeil ?', undefined],
  ['Le sommeil est-il important ?', undefined],
  ['Crée une note Sommeil', undefined],
  ['Ouvre Thé', undefined],
])('"%s": which of two notes is meant is asked back when nobody can tell', (question, second) => {
  const ask = (question: string) => clarifyName({ question, lang: 'fr', titles });
  expect(ask(question)?.choices[1]?.message).toBe(second);
  if (second) expect(ask(second)).toBeUndefined();
  const chosen = ['B/Sommeil.md', 'B/Point hebdomadaire.md'];
  expect(withChosenNotes(question, titles, chosen)).toBe(second ?? question);
});
