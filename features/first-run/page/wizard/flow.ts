// How an answer changes the setup. What decides over the folders ticks all of them again.

import { isLanguage } from '#contract/texts/languages.ts';
import type { Archetype, OrganizationSystem } from '#vault/common/structure/systems.ts';
import type { NoteArchetype } from '#vault/page/profile.ts';
import { toggleItem } from '../answers.ts';
import type { SetupAnswers, SetupQuiz } from './answers.ts';
import type { SetupState } from './state.ts';

export type SetupChanges = Partial<SetupState>;

export function chooseArchetype(state: SetupState, archetype: Archetype): SetupChanges {
  return decide(state, { archetype, expertSystem: null });
}

export function chooseSystem(state: SetupState, expertSystem: OrganizationSystem): SetupChanges {
  return decide(state, { expertSystem });
}

export function chooseNoteForm(state: SetupState, noteArchetype: NoteArchetype): SetupChanges {
  return { answers: { ...state.answers, noteArchetype } };
}

/** The same answer again takes it back: nobody has to answer. */
export function answerQuiz(
  state: SetupState,
  question: keyof SetupQuiz,
  answer: string,
): SetupChanges {
  const { quiz } = state.answers;
  const isTakenBack = quiz[question] === answer;
  return decide(state, { quiz: { ...quiz, [question]: isTakenBack ? null : answer } });
}

export function toggleFolder(state: SetupState, name: string): SetupChanges {
  return { excludedFolders: toggleItem(state.excludedFolders, name) };
}

export function toggleAddition(state: SetupState, name: string): SetupChanges {
  return { excludedAdditions: toggleItem(state.excludedAdditions, name) };
}

/** `field` as the screens name it. */
export function fillField(state: SetupState, field: string, value: string): SetupChanges {
  switch (field) {
    case 'language':
      return isLanguage(value) ? decide(state, { language: value }) : {};
    case 'apiProvider':
    case 'apiKey':
      return { answers: { ...state.answers, [field]: value } };
    case 'uni-name':
      return { typedName: value };
    default:
      return {};
  }
}

function decide(state: SetupState, answers: Partial<SetupAnswers>): SetupChanges {
  return { answers: { ...state.answers, ...answers }, excludedFolders: [] };
}
