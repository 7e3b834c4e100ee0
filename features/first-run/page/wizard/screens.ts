// The screens of the setup, but for the proposal. They are made of what the interview shows.

import { escapeHtml } from '#base/common/escape-html.ts';
import { shortenHomePath } from '#base/common/path-display.ts';
import { archetypeCards } from '../screens/archetype.ts';
import { languageAndKey } from '../screens/essentials.ts';
import { noteFormCards } from '../screens/note-form.ts';
import { choice, heading, mark, methodLink, methodName } from '../screens/parts.ts';
import { welcomeScreen } from '../screens/welcome.ts';
import { ACTIVE_PROJECT_RANGES, ONBOARDING_PERSONAS, personaForGoal } from '../tables.ts';
import { archetypeInUse } from './answers.ts';
import { renderProposition } from './proposal-screen.ts';
import {
  newUniverseName,
  placeErrorOf,
  type SetupState,
  type SetupStep,
  type SetupView,
  universePath,
} from './state.ts';

/**
 * What render in wizard.ts needs to draw a step. The markup comes back as a string, while
 * className and mode are put on the section once that markup is in place.
 */
interface SetupScreen {
  render(view: SetupView): string;
  /** Defaults to the name of the step. */
  screen?: string;
  className?: string;
  mode?: 'create' | 'import';
}

/**
 * The Record type makes the compiler ask for an entry for each step. The render functions further
 * down are function declarations, so they can be named here before their definitions.
 */
const SCREENS: Readonly<Record<SetupStep, SetupScreen>> = {
  welcome: {
    render: ({ state, say }) => welcomeScreen(state.answers.language, say),
    className: 'osf-section-welcome',
  },
  essentials: { render: renderEssentials },
  questionnaire: { render: renderQuestionnaire },
  universe: { render: renderUniverse, className: 'osf-section-vault' },
  proposition: { render: renderProposition, className: 'osf-prop' },
};

/**
 * Takes the entry of the current step and varies it by copying, because the entries are shared by
 * every call. With isNewUniverse at the step "universe", the result has the screen name
 * "new-universe" but keeps the class osf-section-vault from the table.
 */
export function screenOf({ step, isNewUniverse, vaultMode }: SetupState): SetupScreen {
  const screen = SCREENS[step];
  if (step === 'universe' && isNewUniverse) {
    return { ...screen, render: renderNewUniverse, screen: 'new-universe' };
  }
  if (step !== 'proposition') return screen;
  // Both "existing" and "obsidian" become "import", so data-mode on the section tells only whether
  // folders start from nothing or join a vault that is there.
  return { ...screen, mode: vaultMode === 'create' ? 'create' : 'import' };
}

/**
 * The markup is plain text without listeners, so its button says what it does through data-action.
 * The id osf-default ties the note to the button for screen readers.
 */
function renderEssentials({ state, say }: SetupView): string {
  return `
    ${heading(say('onboarding.essTitle'), say('onboarding.essDesc'))}
    <div class="osf-scroll">
      ${languageAndKey(state.answers, say)}
      <div class="fw-field">
        <button type="button" class="btn-secondary" data-action="default-mode" aria-describedby="osf-default">${say('onboarding.defaultMode')}</button>
        <p class="ui-hint" id="osf-default">${say('onboarding.defaultModeNote')}</p>
      </div>
    </div>`;
}

function renderQuestionnaire({ state, say }: SetupView): string {
  const { answers } = state;
  const { quiz, expertSystem, archetype, noteArchetype, language } = answers;
  // The chosen profile is found by comparing persona ids, not goals. Without a goal the persona is
  // null, which matches no id, so no profile is marked.
  const persona = quiz.goal === null ? null : personaForGoal(quiz.goal);
  const profiles = ONBOARDING_PERSONAS.map(({ id, goal }) =>
    quizChoice('goal', goal, say(`onboarding.profile.${id}`), id === persona),
  );
  const projects = ACTIVE_PROJECT_RANGES.map((range) =>
    quizChoice(
      'activeProjects',
      range,
      say(`onboarding.projects.${range}`),
      quiz.activeProjects === range,
    ),
  );
  // With a method chosen, the archetype cards mark the archetype that goes with the method, not
  // the one clicked earlier: after "evergreen" the card "flow" is the pressed one. The ids on the
  // h2 elements name the groups below them, so an id and its reference have to change together.
  return `
    ${heading(say('onboarding.questTitle'), say('onboarding.questDesc'))}
    <div class="osf-scroll">
      ${archetypeCards(expertSystem === null ? archetype : archetypeInUse(answers), say)}
      <h2 class="sw-question" id="sw-forms">${say('onboarding.noteFormQ')}</h2>
      ${noteFormCards(noteArchetype, language, say, 'sw-forms')}
      <h2 class="sw-question" id="sw-profile">${say('onboarding.profileQ')}</h2>
      <div class="osf-opts two" role="radiogroup" aria-labelledby="sw-profile">${profiles.join('')}</div>
      <h2 class="sw-question" id="sw-projects">${say('onboarding.projectsQ')}</h2>
      <div class="osf-opts three" role="radiogroup" aria-labelledby="sw-projects">${projects.join('')}</div>
      <p class="osf-method">${methodName(answers, say)}${methodLink({ expertSystem: null }, say)}</p>
    </div>`;
}

/**
 * Question and answer go into the attributes as they are, without escaping. Pass only fixed values
 * here, as both callers do with entries of the tables.
 */
function quizChoice(question: string, answer: string, label: string, isChosen: boolean): string {
  const data = `data-quiz="${question}" data-id="${answer}"`;
  return choice({ data, label, isChosen });
}

/**
 * The ids are the values of vaultMode in the state. Each key needs two texts, its own and one with
 * "Desc" appended, such as onboarding.optCreateDesc.
 */
const VAULT_MODES = [
  { id: 'create', key: 'onboarding.optCreate' },
  { id: 'existing', key: 'onboarding.optExisting' },
  { id: 'obsidian', key: 'onboarding.optObsidian' },
] as const;

function renderUniverse(view: SetupView): string {
  const { state, say } = view;
  const rows = VAULT_MODES.map(({ id, key }) => {
    // Only the modes that use a folder already on the disk carry the call to pick one.
    const call = id === 'create' ? '' : `<small>${say('onboarding.pickFolder')}</small>`;
    const isOn = state.vaultMode === id;
    return `
      <button type="button" class="ui-row osf-vault-row${isOn ? ' osf-vault-row-on' : ''}" role="radio" data-vault="${id}" aria-checked="${isOn}">
        ${mark(isOn)}<span class="ui-row-t">${say(key)}</span>${call}
        <span class="ui-row-m">${say(`${key}Desc`)}</span>
      </button>`;
  });
  // A folder name may hold characters that mean something in HTML, so the path is escaped. While
  // nothing is picked, a text that says so takes its place.
  const picked = state.pickedFolder
    ? `${say('onboarding.pickedAt')} <span class="fw-path">${escapeHtml(state.pickedFolder)}</span>`
    : say('onboarding.pendingPath');
  return `
    ${heading(say('onboarding.vaultTitle'), say('onboarding.vaultDesc'))}
    <div class="osf-scroll">
      <div class="fw-rows sw-modes" role="radiogroup" aria-labelledby="osf-title">${rows.join('')}</div>
      ${
        state.vaultMode === 'create'
          ? `${nameField(view)}${placeFields(view)}${placeLine(view, universePath(state))}`
          : `<p class="ui-hint sw-picked">${picked}</p>`
      }
    </div>`;
}

/**
 * The same step for one more universe, without the choice of modes. The location fields stay
 * behind a button until showsPlace is set.
 */
function renderNewUniverse(view: SetupView): string {
  const { state, say } = view;
  // Needed twice: shortened for the eye, and in full for the title of the line.
  const path = universePath(state);
  return `
    ${heading(say('onboarding.newUniverse.title'), say('onboarding.newUniverse.desc'))}
    <div class="osf-scroll">
      ${nameField(view)}
      ${placeLine(view, shortenHomePath(path, state.defaultParent), path)}
      ${
        state.showsPlace
          ? placeFields(view)
          : `<p class="osf-method"><button type="button" class="fw-link" data-action="place">${say('onboarding.newUniverse.advanced')}</button></p>`
      }
    </div>`;
}

function nameField({ state, say }: SetupView): string {
  // The cleaned name, not the typed one. The field shows typedName as it was entered, so a repaint
  // doesn't rewrite it: "a/b:c" stays in the input while the path already ends in "abc". Before
  // anyone types, typedName is null and the default name fills the field.
  const name = newUniverseName(state);
  const hint = say('onboarding.uniNameDefault');
  // The paragraph for the error is drawn even without one, only hidden, because aria-describedby
  // on the input refers to its id.
  const error = placeErrorOf(state);
  return `
    <div class="fw-field">
      <label class="ui-label" for="osf-uni-name">${say('onboarding.uniNameLabel')}</label>
      <input class="ctl-field" id="osf-uni-name" data-field="uni-name" value="${escapeHtml(state.typedName ?? name)}" placeholder="${hint}" autocomplete="off" spellcheck="false" aria-describedby="osf-name-error osf-place" ${error ? 'aria-invalid="true"' : ''}>
      <p class="ui-hint err" role="alert" id="osf-name-error" ${error ? '' : 'hidden'}>${error ? say(error, { name }) : ''}</p>
    </div>`;
}

/**
 * Without a third argument the title repeats the visible text. An empty place, which universePath
 * gives while the parent folder or the name is missing, shows as "…".
 */
function placeLine({ say }: SetupView, place: string, path = place): string {
  return `<p class="ui-hint sw-picked" id="osf-place">${say('onboarding.uniPreviewLabel')} <span class="fw-path" title="${escapeHtml(path)}">${escapeHtml(place) || '…'}</span></p>`;
}

/**
 * The button to pick a parent folder appears only once the default one is unticked, since
 * universePath ignores pickedParent until then.
 */
function placeFields({ state, say }: SetupView): string {
  const { usesDefaultParent } = state;
  const pick = `<button type="button" class="btn-secondary btn-sm" data-action="pick-parent">${say('onboarding.uniPickLocation')}</button>`;
  return `
    <div class="fw-field">
      <span class="ui-label">${say('onboarding.uniLocationLabel')}</span>
      <div class="sw-place">
        <button type="button" class="ui-row" role="checkbox" data-action="default-parent" aria-checked="${usesDefaultParent}">${mark(usesDefaultParent)}<span>${say('onboarding.uniUseDefault')}</span></button>
        ${usesDefaultParent ? '' : pick}
      </div>
    </div>`;
}
