// What the setup within the main window asks, and what its answers say about somebody's work.

import type { Language } from '#contract/texts/languages.ts';
import type { WorkProfile } from '#vault/common/structure/plans.ts';
import {
  type Archetype,
  archetypeOfSystem,
  type OrganizationSystem,
  type WorkType,
} from '#vault/common/structure/systems.ts';
import type { NoteArchetype } from '#vault/page/profile.ts';

/** As it is kept with the profile of a universe; this setup asks only for goal and projects. */
export const emptySetupQuiz = {
  goal: null,
  capture: null,
  orgPref: null,
  structureLevel: null,
  friction: null,
  activeProjects: null,
  experience: null,
} as const satisfies SetupQuiz;

export type SetupQuiz = Readonly<
  Record<
    | ('goal' | 'capture' | 'orgPref' | 'structureLevel')
    | ('friction' | 'activeProjects' | 'experience'),
    string | null
  >
>;

export interface SetupAnswers {
  /** Of every text of the setup, and of the folders that it makes. */
  language: Language;
  /** Whose key `apiKey` is. */
  apiProvider: string;
  apiKey: string;
  /** Null until it is chosen, as `noteArchetype`. */
  archetype: Archetype | null;
  /** Holds over `archetype`. */
  expertSystem: OrganizationSystem | null;
  noteArchetype: NoteArchetype | null;
  quiz: SetupQuiz;
}

export function workTypeOfQuiz({ goal }: Pick<SetupQuiz, 'goal'>): WorkType {
  if (goal === 'research') return 'research';
  if (goal === 'write') return 'writing';
  return goal === 'learn' || goal === 'teach' ? 'study' : 'mixed';
}

export function hasManyActiveProjects({
  activeProjects,
}: Pick<SetupQuiz, 'activeProjects'>): boolean {
  return activeProjects === '6-15' || activeProjects === '15+';
}

export function onboardingPlanInputs({ quiz }: Pick<SetupAnswers, 'quiz'>): WorkProfile {
  return { workType: workTypeOfQuiz(quiz), manyProjects: hasManyActiveProjects(quiz) };
}

/** By folders or by links, as chosen or as the method has it; by folders until somebody says so. */
export function archetypeInUse({ archetype, expertSystem }: SetupAnswers): Archetype {
  return expertSystem === null ? (archetype ?? 'order') : archetypeOfSystem(expertSystem);
}

/** The method behind the folders, chosen by name or not. */
export function systemInUse(answers: SetupAnswers): OrganizationSystem {
  return answers.expertSystem ?? (archetypeInUse(answers) === 'flow' ? 'zettelkasten' : 'para');
}
