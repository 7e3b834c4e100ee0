import { expect, test } from 'vitest';
import { analyze, normalizeLinkTarget, queryTerms, splitWords } from './text.ts';

test.each([
  ['stratégies strategies strategy stratégie', 'strategi strategi strategi strategi'],
  ['cities city fatiguée fatigué notée notes', 'citi citi fatigu fatigu note note'],
  ['arrêter arrêt musculation lentement rápidamente', 'arret arret muscul lent rapida'],
  ['journaux heureux index prix bus class', 'journal heureu index prix bus class'],
  ['key keys canciones running', 'key key cancion runn'],
  ['décisions décidé decided decisiones décidément', 'decid decid decid decid decidement'],
  ['2026 7 x l', '2026 7'],
  ['Le thé, les thés, el té, the tea, théière, te', 'tea tea tea tea theier'],
  ['burn-out Straße œuvre', 'burn strass oeuvr'],
  ['est-ce que je devrais', ''],
  ['Привет Γειά', ''],
])('%s', (text, terms) => {
  expect(analyze(text).join(' ')).toBe(terms);
});

test('a term keeps the first word that gave it, as it was typed', () => {
  expect(queryTerms('Décisions, décidé ?', 9)).toEqual([{ term: 'decid', word: 'décisions' }]);
  expect(queryTerms('alpha beta gamma', 2).map(({ term }) => term)).toEqual(['alpha', 'beta']);
  expect(splitWords('burn-out')).toEqual(['burn', 'out']);
});

test.each([
  ['Dossier/Note#Titre|alias', 'note'],
  ['a\\|b', 'a'],
  ['#anchor', ''],
  [undefined, ''],
  ['Écrire  dans le journal', 'ecrire dans le journal'],
  [' x\\Ecrire dans le journal.MD', 'ecrire dans le journal'],
])('a link to %s looks for "%s"', (target, key) => {
  expect(normalizeLinkTarget(target)).toBe(key);
});
