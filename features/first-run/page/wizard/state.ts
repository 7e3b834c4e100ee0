// What an open setup knows, and what follows from it.

import { pathBaseName } from '#base/common/path-display.ts';
import { sanitizeUniverseName } from '#base/common/universe-id.ts';
import { translateIn } from '#base/page/i18n.ts';
import type { Language } from '#contract/texts/languages.ts';
import type { Say } from '../screens/parts.ts';
import { emptySetupQuiz, type SetupAnswers } from './answers.ts';
import { type ExistingVault, pathsOf, proposedFolders } from './proposal.ts';

export type SetupStep = (typeof SETUP_STEPS)[number];

const SETUP_STEPS = ['welcome', 'essentials', 'questionnaire', 'universe', 'proposition'] as const;

/** The folder of an existing vault, looked at before anything happens to it. */
export type Inspection =
  | { status: 'idle' | 'loading' | 'unreadable'; path: string }
  | { status: 'ready'; path: string; proposal: ExistingVault };

export interface ApplyFailure {
  /** Some folders were made. */
  isPartial: boolean;
  /** Of its text. */
  key: string;
  /** Folders that are still missing. */
  folders: readonly string[];
}

export interface SetupState {
  answers: SetupAnswers;
  /** One more universe: language and key stay as they are. */
  isNewUniverse: boolean;
  step: SetupStep;
  vaultMode: 'create' | 'existing' | 'obsidian';
  /** With notes in it; only in the modes that use one. */
  pickedFolder: string;
  /** Null until someone types. */
  typedName: string | null;
  usesDefaultParent: boolean;
  /** Empty while it is unknown, as the picked one until there is one. */
  defaultParent: string;
  pickedParent: string;
  /** The place of one more universe is nothing that most people think of. */
  showsPlace: boolean;
  /** A place that cannot be had, with the key of the reason: it says nothing about any other. */
  refused: { path: string; reason: string } | null;
  inspection: Inspection;
  /** Names that were unticked. */
  excludedFolders: readonly string[];
  excludedAdditions: readonly string[];
  isBusy: boolean;
  /** Among the methods, in a question over the screen. */
  isChoosing: boolean;
  /** The universe is there, and waits to be opened. */
  applied: { suggestRelaunch: boolean } | null;
  failure: ApplyFailure | null;
  /** A text key. */
  handoffError: string | null;
}

export function newSetupState(
  language: Language,
  isNewUniverse: boolean,
  apiProvider: string,
  apiKey = '',
): SetupState {
  return {
    answers: {
      language,
      apiProvider,
      apiKey,
      quiz: emptySetupQuiz,
      archetype: null,
      expertSystem: null,
      noteArchetype: null,
    },
    isNewUniverse,
    step: isNewUniverse ? 'questionnaire' : 'welcome',
    vaultMode: 'create',
    pickedFolder: '',
    typedName: null,
    usesDefaultParent: true,
    defaultParent: '',
    pickedParent: '',
    showsPlace: false,
    refused: null,
    inspection: { status: 'idle', path: '' },
    excludedFolders: [],
    excludedAdditions: [],
    isBusy: false,
    isChoosing: false,
    applied: null,
    failure: null,
    handoffError: null,
  };
}

export function stepsOf({ isNewUniverse }: SetupState): readonly SetupStep[] {
  return isNewUniverse ? SETUP_STEPS.slice(2) : SETUP_STEPS;
}

export function neighbourStep(state: SetupState, by: 1 | -1): SetupStep | undefined {
  const steps = stepsOf(state);
  return steps[steps.indexOf(state.step) + by];
}

/** As the folder of a new universe can bear it; empty when nothing usable was typed. */
export function newUniverseName({ typedName, answers }: SetupState): string {
  return sanitizeUniverseName(
    typedName ?? translateIn(answers.language, 'onboarding.uniNameDefault'),
  );
}

/** Where the universe is, or will be; empty until that is known. */
export function universePath(state: SetupState): string {
  if (state.vaultMode !== 'create') return state.pickedFolder;
  const parent = state.usesDefaultParent ? state.defaultParent : state.pickedParent;
  const name = newUniverseName(state);
  return parent && name ? `${parent.replace(/[/\\]+$/, '')}/${name}` : '';
}

export function universeName(state: SetupState): string {
  const name = state.vaultMode === 'create' ? newUniverseName(state) : '';
  return name || pathBaseName(universePath(state)) || 'ORVANE-Vault';
}

/** The key of what speaks against the place of the new universe, if anything does. */
export function placeErrorOf(state: SetupState): string | null {
  const { refused, vaultMode } = state;
  if (vaultMode !== 'create') return null;
  if (newUniverseName(state) === '') return 'onboarding.uniNameEmpty';
  return refused?.path === universePath(state) ? refused.reason : null;
}

export function canAdvance(state: SetupState): boolean {
  const { answers, inspection, isBusy, isChoosing, step, vaultMode } = state;
  if (isBusy || isChoosing) return false;
  switch (step) {
    case 'questionnaire':
      return (
        (answers.archetype !== null || answers.expertSystem !== null) &&
        answers.noteArchetype !== null
      );
    case 'universe':
      return universePath(state) !== '' && placeErrorOf(state) === null;
    case 'proposition':
      return vaultMode === 'create' || inspection.status !== 'loading';
    default:
      return true;
  }
}

/** What is ticked of the proposal, parents first. */
export function foldersToCreate(state: SetupState): string[] {
  const { answers, vaultMode, inspection, excludedFolders, excludedAdditions } = state;
  if (vaultMode !== 'create') {
    if (inspection.status !== 'ready') return [];
    const { proposal } = inspection;
    if (proposal.kind === 'existing') {
      const names = proposal.additions.map(({ name }) => name);
      return names.filter((name) => !excludedAdditions.includes(name));
    }
  }
  const folders = proposedFolders(answers);
  return pathsOf(
    folders.filter(({ name, required }) => required || !excludedFolders.includes(name)),
  );
}

export interface SetupView {
  state: SetupState;
  say: Say;
}
