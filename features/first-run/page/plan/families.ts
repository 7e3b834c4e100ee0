// The kinds of note that a new universe can be laid out by.

import { isLanguage } from '#contract/texts/languages.ts';
import { DEPARTMENT_FAMILIES } from './families/department.ts';
import { DISCIPLINE_FAMILIES } from './families/discipline.ts';
import type { ByLanguage, NoteFamily } from './families/family.ts';
import { PROFILE_FAMILIES } from './families/profile.ts';

/**
 * Taken from the keys of the three tables, so a family added to one of them becomes a valid id by
 * itself.
 */
export type FamilyId =
  | keyof typeof PROFILE_FAMILIES
  | keyof typeof DISCIPLINE_FAMILIES
  | keyof typeof DEPARTMENT_FAMILIES;

/**
 * On a clash of ids the later table would win without a word, so ids must be unique across all
 * three.
 */
export const NOTE_FAMILIES: Readonly<Record<FamilyId, NoteFamily<FamilyId>>> = {
  ...PROFILE_FAMILIES,
  ...DISCIPLINE_FAMILIES,
  ...DEPARTMENT_FAMILIES,
};

/** French for a language that the table lacks. */
export function pickLanguage<Value>(table: ByLanguage<Value>, language: string): Value {
  // Takes any string: the check narrows it to a known language before the table is read, so names
  // that objects inherit are never looked up.
  return table[isLanguage(language) ? language : 'fr'];
}

export function familyGroup(id: FamilyId): string {
  // A family that names no group stands for a group of its own.
  return NOTE_FAMILIES[id].group ?? id;
}

export function familyTitle(id: FamilyId, language: string): string {
  return pickLanguage(NOTE_FAMILIES[id].title, language);
}

export function familySubs(id: FamilyId): readonly FamilyId[] {
  // Callers can loop over the result without a check, as a family without subfolders gives an
  // empty list.
  return NOTE_FAMILIES[id].subs ?? [];
}

export function familyChildren(id: FamilyId, language: string): string[] {
  return (NOTE_FAMILIES[id].children ?? []).map((child) => pickLanguage(child, language));
}
