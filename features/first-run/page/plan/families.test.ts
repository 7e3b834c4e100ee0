/*
 * Checks the table of note families as data, and then the functions that read it. The three source
 * lists are compared with the merged table, and each family is tried in each language for a title
 * that can name a folder, a proper description and headings that differ. The last tests cover
 * titles that meet under one parent and the fallback to French.
 */
import { expect, test } from 'vitest';
import { LANGUAGES } from '#contract/texts/languages.ts';
import { DEPARTMENT_FAMILIES } from './families/department.ts';
import { DISCIPLINE_FAMILIES } from './families/discipline.ts';
import { PROFILE_FAMILIES } from './families/profile.ts';
import {
  type FamilyId,
  familyChildren,
  familySubs,
  familyTitle,
  NOTE_FAMILIES,
  pickLanguage,
} from './families.ts';
import { isExcludedFolder } from './names.ts';

/**
 * `Object.entries` gives its keys as plain strings; the cast brings the ids back for the calls
 * below.
 */
const families = Object.entries(NOTE_FAMILIES) as [FamilyId, (typeof NOTE_FAMILIES)[FamilyId]][];

// Merging lets a later list silently replace an entry of the same id. The total of 37, 39 and 29
// is 105, and one clash would make it 104. Adding a family means changing both figures.
test('no family hides another of the same id', () => {
  const lists = [PROFILE_FAMILIES, DISCIPLINE_FAMILIES, DEPARTMENT_FAMILIES];
  expect(lists.map((list) => Object.keys(list).length)).toEqual([37, 39, 29]);
  expect(families).toHaveLength(105);
});

test.each(LANGUAGES)('every family can be written out in %s', (language) => {
  for (const [id, { title, description, headings = [] }] of families) {
    const name = title[language];
    // The title becomes the name of a folder, so it must not be empty or hold characters that file
    // systems refuse; the dot is ruled out too.
    expect(name, id).toMatch(/^[^\\/:*?"<>|.]+$/);
    expect(name.split(' ').length, id).toBeLessThanOrEqual(3);
    expect(isExcludedFolder(name), `${name} would never be made`).toBe(false);
    // One sentence: a capital first, and a single full stop at the very end.
    expect(description[language], id).toMatch(/^\p{Lu}[^.]+\.$/u);
    const written = headings.map((heading) => heading[language]);
    expect(new Set(written).size, id).toBe(headings.length);
    expect(headings.length, id).toBeLessThanOrEqual(7);
  }
});

// Two subfolders with the same title in some language would end up as one folder there, even
// though their ids differ.
test('the folders of one department have names of their own', () => {
  for (const [id] of families) {
    for (const language of LANGUAGES) {
      const names = familySubs(id).map((sub) => familyTitle(sub, language));
      expect(new Set(names).size, id).toBe(names.length);
    }
  }
});

test('a language that is missing reads in French', () => {
  expect(familyTitle('courses', 'de')).toBe('Cours');
  // `constructor` is no language, but a plain lookup in the table would find something inherited
  // under that name.
  expect(familyChildren('practice', 'constructor')).toEqual(['Annales', 'Exercices']);
  expect(pickLanguage({ fr: 1, en: 2, es: 3 }, 'es')).toBe(3);
});
