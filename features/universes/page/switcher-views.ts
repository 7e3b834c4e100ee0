// What the universe switcher shows, drawn from what it knows.

import { escapeHtml } from '#base/common/escape-html.ts';
import { iconHtml, type UiIcon } from '#base/common/icons.ts';
import { pathBaseName } from '#base/common/path-display.ts';
import { translate } from '#base/page/i18n.ts';
import type { SecondaryVault } from '#contract/channels/app.ts';
import type { TextValues } from '#contract/texts/lookup.ts';
import { readProfilePreferences } from '#vault/page/profile.ts';
import { groupUniverses, isSamePath } from '../common/known.ts';
import { formatLastOpened } from './last-opened.ts';
import { placeOf, revealKey, say, universesPlace } from './universe-words.ts';

/**
 * What the dialog is drawn from. The functions here read it and change nothing in it; switcher.ts
 * puts a new object in its place for each change and draws again while the dialog is open.
 */
export interface SwitcherState {
  view: 'list' | 'create' | 'universes-root';
  /** How a universe is made: as the active one is, or through the interview. */
  mode: 'quick' | 'scratch';
  /**
   * True while a folder is picked, a universe is made or a switch is under way: the submit button
   * is disabled, and switcher.ts ignores clicks on the controls.
   */
  isBusy: boolean;
  /**
   * As typed, blanks included; create() in switcher.ts trims it before anything is made.
   */
  typedName: string;
  /** What the typed name would give. */
  candidatePath: string;
  /** What is wrong with the typed name. */
  problem: string;
  /**
   * An empty `root` means that the active universe is not known yet or could not be asked for: the
   * list then shows a hint in place of its row.
   */
  active: { root: string; name: string; isDemo: boolean };
  universesDir: string;
  known: readonly SecondaryVault[];
  /** What stands in the folder of the universes, when somebody tried to open that folder itself. */
  inRoot: readonly { name: string; absPath: string }[];
  /**
   * Whether the bridge has a way to open the demo, not whether the demo is installed.
   */
  hasDemo: boolean;
}

/**
 * Gives plain text, not HTML: switcher.ts sets it through textContent, so the folder is not
 * escaped here as it is in nameFormHtml.
 */
export function headTexts({ view, ...state }: SwitcherState): { title: string; sub: string } {
  // The cast is needed because TypeScript takes these arrays for string[], not for pairs.
  const [title, sub] = {
    list: ['vaultSwitcher.title', 'vaultSwitcher.sub'],
    create: ['vaultSwitcher.create.title', 'vaultSwitcher.create.sub'],
    'universes-root': ['vaultSwitcher.root.title', 'vaultSwitcher.root.body'],
  }[view] as [string, string];
  return {
    title: translate(title),
    sub: translate(sub, { dir: universesPlace(state.universesDir) }),
  };
}

export function bodyHtml(state: SwitcherState): string {
  // The table holds the functions themselves, so only the one for the view runs. A new view needs
  // an entry here, in headTexts, in keysHtml and in focusFirst of switcher.ts.
  return { list: listHtml, create: createHtml, 'universes-root': rootHtml }[state.view](state);
}

/**
 * The other views bring their buttons in the body, so the empty string clears this part when one
 * of them opens.
 */
export function actionsHtml(state: SwitcherState): string {
  if (state.view !== 'list') return '';
  const offersDemo = state.hasDemo && !state.active.isDemo;
  // `title` and `hint` are the ends of text keys: 'createVault' becomes
  // 'vaultSwitcher.createVault' below. `act` has to be a key of ACTS in switcher.ts, or a click
  // does nothing.
  const actions: readonly [act: string, icon: UiIcon, title: string, hint: string][] = [
    ['create', 'plus', 'createVault', 'createHint'],
    ['open', 'folder', 'openExisting', 'openHint'],
    ['demo', 'compass', 'exploreDemo', 'exploreDemoHint'],
    ['reveal-parent', 'expand', revealKey('revealParent'), 'revealParentHint'],
  ];
  return actions
    .filter(([act]) => act !== 'demo' || offersDemo)
    .map(
      ([act, icon, title, hint]) => `
        <button type="button" class="ui-row vs-action${act === 'create' ? ' vs-action-primary' : ''}" data-nav data-act="${act}">
          ${iconHtml(icon)}<span>${say(`vaultSwitcher.${title}`)}</span>
          <span class="ui-row-m">${say(`vaultSwitcher.${hint}`, { dir: universesPlace(state.universesDir) })}</span>
        </button>`,
    )
    .join('');
}

/**
 * The keys are only named here. Escape is answered by onEscape in switcher.ts, the arrows and
 * Enter on a chosen radio by its onKey, so a change there has to be told here too.
 */
export function keysHtml({ view }: SwitcherState): string {
  const keys = {
    list: [
      ['↑↓', 'vaultSwitcher.navHint'],
      ['↵', 'vaultSwitcher.openKey'],
      ['esc', 'vaultSwitcher.escHint'],
    ],
    create: [
      ['↵', 'vaultSwitcher.create.submit'],
      ['esc', 'vaultSwitcher.create.back'],
    ],
    'universes-root': [
      ['↵', 'vaultSwitcher.openKey'],
      ['esc', 'vaultSwitcher.create.back'],
    ],
  }[view];
  return keys.map(([key, does]) => `<span><kbd>${key}</kbd> ${say(does!)}</span>`).join('');
}

function listHtml(state: SwitcherState): string {
  const { active, known, universesDir } = state;
  const { inParent, elsewhere } = groupUniverses(known, active.root, universesDir);
  const row = (universe: SecondaryVault) => rowHtml(universe, state);
  // Puts the active universe in the shape that rowHtml takes. It has no lastOpenedAt, and needs
  // none: an active row shows a badge where the others show the time.
  const current: SecondaryVault = { absPath: active.root, name: active.name };
  if (active.isDemo) current.demo = true;
  // The first two sections stay when they have no rows and show a hint instead; the third is left
  // out.
  return (
    sectionHtml(
      say('vaultSwitcher.activeLabel'),
      active.root ? [rowHtml(current, state)] : [],
      say('vaultSwitcher.activeFallbackName'),
    ) +
    sectionHtml(
      say('vaultSwitcher.inParentLabel', { dir: universesPlace(state.universesDir) }),
      inParent.map(row),
      say('vaultSwitcher.noUniverses'),
    ) +
    (elsewhere.length > 0
      ? sectionHtml(say('vaultSwitcher.externalLabel'), elsewhere.map(row))
      : '')
  );
}

function rootHtml(state: SwitcherState): string {
  const rows = state.inRoot.map((universe) => {
    const known = state.known.find(({ absPath }) => isSamePath(absPath, universe.absPath));
    // The order of the spread matters: name and path come from what was found in the folder, the
    // time of the last opening and the demo mark from the known entry. If there is no such entry,
    // `known` is undefined and adds nothing.
    return rowHtml({ ...known, ...universe }, state);
  });
  return `
    ${sectionHtml(say('vaultSwitcher.root.listLabel'), rows, say('vaultSwitcher.root.empty'))}
    <div class="vs-buttons">
      ${buttonHtml('btn-ghost', 'back', 'vaultSwitcher.create.back')}
      ${buttonHtml('btn-secondary', 'open', 'vaultSwitcher.root.pickOther')}
      ${buttonHtml('btn-secondary', 'create', 'vaultSwitcher.createVault')}
    </div>`;
}

function createHtml(state: SwitcherState): string {
  // The quick way copies how the active universe is organised, so its card names that: 'flow'
  // gives one label, any other value the other.
  const isFlow = readProfilePreferences().organizationSystem === 'flow';
  const shell = translate(isFlow ? 'onboarding.archFlowLabel' : 'onboarding.archOrderLabel');
  return `
    <div class="vs-choices" role="radiogroup" aria-label="${say('vaultSwitcher.create.title')}">
      ${choiceHtml('quick', state, { shell })}
      ${choiceHtml('scratch', state)}
    </div>
    ${state.mode === 'quick' ? nameFormHtml(state) : scratchHtml(state)}`;
}

/**
 * A radio made of a button. The chosen one has tabindex 0 and the other -1, so Tab stops at the
 * group once. Neither has data-nav: on them the arrows change the choice, in onKey, and do not
 * step through the dialog.
 */
function choiceHtml(mode: SwitcherState['mode'], state: SwitcherState, values?: TextValues) {
  const isOn = state.mode === mode;
  return `
    <button type="button" role="radio" class="ui-row vs-choice${isOn ? ' is-on' : ''}" aria-checked="${isOn}" tabindex="${isOn ? 0 : -1}" data-act="mode" data-mode="${mode}">
      <span class="ui-check${isOn ? ' on' : ''}" aria-hidden="true"></span>
      <span><b>${say(`vaultSwitcher.create.${mode}Title`)}</b><small>${say(`vaultSwitcher.create.${mode}Desc`, values)}</small></span>
    </button>`;
}

function nameFormHtml(state: SwitcherState): string {
  const { typedName, candidatePath, problem, isBusy } = state;
  // Until there is a candidate, the folder of the universes stands here, followed by /…. The
  // result goes into the markup as it is, so both branches have to give finished HTML.
  const place = candidatePath
    ? placeOf(candidatePath, state.universesDir, 60)
    : `${escapeHtml(universesPlace(state.universesDir))}/…`;
  // The error line is there without a problem too, only hidden, so aria-describedby keeps its
  // target. Sending the form reaches create() through the submit event: ACTS has no entry for
  // `submit`.
  return `
    <form novalidate>
      <label class="ui-label" for="vs-new-name">${say('vaultSwitcher.create.nameLabel')}</label>
      <input class="ctl-field" id="vs-new-name" data-nav autocomplete="off" spellcheck="false" placeholder="${say('vaultSwitcher.create.namePlaceholder')}" value="${escapeHtml(typedName)}" aria-describedby="vs-new-path vs-new-error" aria-invalid="${problem !== ''}">
      <p class="ui-hint" id="vs-new-path">${say('vaultSwitcher.create.pathLabel')} <span title="${escapeHtml(candidatePath)}">${place}</span></p>
      <p class="ui-hint err" id="vs-new-error" role="alert"${problem ? '' : ' hidden'}>${escapeHtml(problem)}</p>
      <div class="vs-buttons">
        ${buttonHtml('btn-ghost', 'back', 'common.cancel')}
        <button type="submit" class="btn-primary" data-nav data-act="submit"${isBusy ? ' disabled aria-busy="true"' : ''}>${say(`vaultSwitcher.create.${isBusy ? 'creating' : 'submit'}`)}</button>
      </div>
    </form>`;
}

/**
 * No form and no name here: the primary button carries the act `scratch`, which closes the dialog
 * and hands over to onboarding.
 */
function scratchHtml(state: SwitcherState): string {
  return `
    <p class="ui-hint">${say('vaultSwitcher.create.scratchNote', { dir: universesPlace(state.universesDir) })}</p>
    <div class="vs-buttons">
      ${buttonHtml('btn-ghost', 'back', 'common.cancel')}
      ${buttonHtml('btn-primary', 'scratch', 'vaultSwitcher.create.scratchCta')}
    </div>`;
}

/**
 * Puts all it is given into the markup unescaped, so callers have to pass finished HTML.
 */
function sectionHtml(title: string, rows: readonly string[], empty = ''): string {
  const content = rows.length > 0 ? rows.join('') : `<p class="ui-hint">${empty}</p>`;
  return `<section class="vs-section"><h3>${title}</h3>${content}</section>`;
}

/**
 * One universe as a button. Its data-path and data-name come back through the dataset as the
 * arguments of the `switch` act, so they hold the full path and name, not the shortened place that
 * is shown.
 */
function rowHtml(universe: SecondaryVault, state: SwitcherState): string {
  const { absPath, lastOpenedAt, demo } = universe;
  const isActive = isSamePath(absPath, state.active.root);
  // With || an empty name, too, gives way to the one taken from the path.
  const name = universe.name || pathBaseName(absPath);
  const path = escapeHtml(absPath);
  const end = isActive
    ? `<span class="ctl-chip">${say('vaultSwitcher.activeBadge')}</span>`
    : `<span class="ui-row-m">${escapeHtml(formatLastOpened(lastOpenedAt))}</span>`;
  // ACTS has no `noop`, so the active row takes the focus like the others but a click on it does
  // nothing. The mark is the first code point of the name, which keeps a simple emoji whole:
  // 'travail' gives 'T'.
  const row = `
    <button type="button" class="ui-row vs-item${isActive ? ' vs-item-active' : ''}" data-nav data-act="${isActive ? 'noop' : 'switch'}" data-path="${path}" data-name="${escapeHtml(name)}"${isActive ? ' aria-current="true"' : ''}>
      <span class="vs-mark" aria-hidden="true">${escapeHtml([...name][0]?.toUpperCase() ?? '·')}</span>
      <span class="vs-name"><b>${escapeHtml(name)}</b><small title="${path}">${placeOf(absPath, state.universesDir)}</small></span>
      ${demo ? `<span class="ctl-chip">${say('vaultSwitcher.demoBadge')}</span>` : ''}${end}
    </button>`;
  if (!isActive) return row;
  const reveal = say(revealKey('vaultSwitcher.reveal'));
  // The reveal button stands beside the row because a button may not hold another one. Without
  // data-nav the arrows pass over it; Tab still reaches it.
  return `
    <div class="vs-current">${row}
      <button type="button" class="btn-icon vs-reveal" data-act="reveal" data-path="${path}" title="${reveal}" aria-label="${reveal}">${iconHtml('folder')}</button>
    </div>`;
}

/**
 * With type="button", Cancel can stand inside the form without sending it.
 */
function buttonHtml(kind: string, act: string, key: string): string {
  return `<button type="button" class="${kind}" data-nav data-act="${act}">${say(key)}</button>`;
}
