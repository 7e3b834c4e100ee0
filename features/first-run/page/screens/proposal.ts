// What the answers come to: a universe as a table of contents, before anything of it is made.

import { escapeHtml } from '#base/common/escape-html.ts';
import { translateIn } from '#base/page/i18n.ts';
import { API_KEY_PROVIDERS } from '#features/models/common/labels.ts';
import { MAX_DASHBOARD_MODULES, type ModuleId } from '#vault/common/universe-manifest.ts';
import { MODULE_KEY_PREFIX, PRESET_KEY_PREFIX } from '../answers.ts';
import { openSuggestions, planOf, suggestionKey } from '../interview/state.ts';
import type { InterviewPlan, PlanRow } from '../plan/types.ts';
import { LANGUAGE_NAMES } from './essentials.ts';
import { alertLine, heading, mark, methodChoice, type Say, type ScreenView } from './parts.ts';
import { previewUniversePath } from './universe.ts';

export function renderProposalStep(view: ScreenView): string {
  const { state, options, say } = view;
  const plan = planOf(state);
  const place = previewUniversePath(plan.universeName, options.universesDir);
  return `
    ${heading(say('onboarding.propTitle'), say('onboarding.propLeadCreate'))}
    <div class="osf-scroll">
      ${alertLine(state.createError ? say(state.createError) : '')}
      <div class="fw-rows osf-plan" role="group" aria-labelledby="osf-title">${folderRows(plan, view)}</div>
      ${methodChoice(state.answers, say)}
      ${renderModules(plan, view)}
      ${renderSuggestions(state, say)}
    </div>
    <p class="osf-recap">${recap(view, plan)}<span>${say('onboarding.willUse')} <b>${escapeHtml(place)}</b></span></p>`;
}

function folderRows(plan: InterviewPlan, { state, say }: ScreenView): string {
  const { excludedRoots } = state.answers;
  const rows = plan.rows.map((row) => folderRow(row, !excludedRoots.includes(row.name), say));
  const { folder } = state.accepted;
  if (folder !== null && !plan.rows.some(({ name }) => name === folder)) {
    const added = { name: folder, role: null, children: [], required: false };
    const isLast = plan.rows.at(-1)?.key !== 'import'; // what is imported stays last
    const place = isLast ? rows.length : rows.length - 1;
    rows.splice(place, 0, folderRow(added, true, say, true));
  }
  return rows.join('');
}

/** `isFixed`: it cannot be unticked. */
function folderRow(
  row: Pick<PlanRow, 'name' | 'role' | 'children' | 'required'> &
    Partial<Pick<PlanRow, 'key' | 'seeds'>>,
  isKept: boolean,
  say: Say,
  isFixed = row.required,
): string {
  const { name, role, children, required, key, seeds } = row;
  const family = seeds?.find(({ sub }) => sub === '')?.family; // tells more than some names do
  const kind = key === 'domains' ? 'topics' : (role ?? family); // fields, not parts of one's life
  const purpose = kind && say(`onboarding.folderRole.${kind}`);
  const details = [
    escapeHtml(children.join(' · ')),
    purpose?.startsWith('onboarding.') ? '' : purpose, // a role without a text of its own
  ].filter(Boolean);
  const tag = required
    ? `<span class="tx-tag" title="${say('onboarding.propRequiredWhy')}">${say('onboarding.propRequired')}</span>`
    : '';
  return `
    <button type="button" class="ui-row" role="checkbox" data-root="${escapeHtml(name)}" aria-checked="${isFixed || isKept}" ${isFixed ? 'aria-disabled="true"' : ''}>
      ${mark(isFixed || isKept)}<span class="ui-row-t">${escapeHtml(name)}</span>
      <small title="${details.join('\n')}">${details.join(' — ')}</small>${tag}
    </button>`;
}

function renderModules(
  { modules, pinnedModules, presetId }: InterviewPlan,
  { state, say }: ScreenView,
): string {
  const { language } = state.answers;
  const labelOf = (id: ModuleId) => say(MODULE_KEY_PREFIX + id);
  const squares = Array.from({ length: MAX_DASHBOARD_MODULES }, (_, at) => {
    const id = modules[at];
    if (!id) return '<i class="empty"></i>';
    return `<i class="${pinnedModules.includes(id) ? 'pinned' : 'default'}" title="${labelOf(id)}"></i>`;
  });
  const preset = translateIn(language, PRESET_KEY_PREFIX + presetId);
  return `
    <div class="osf-modules" role="group" aria-label="${say('interview.preview.modules')}">
      <span class="osf-squares" aria-hidden="true">${squares.join('')}</span>
      <span><b>${say('interview.preview.universe', { preset })}</b><br>${modules.map(labelOf).join(' · ')}</span>
    </div>`;
}

function renderSuggestions(state: ScreenView['state'], say: Say): string {
  if (state.suggestionState === 'loading') {
    return `<p class="ui-hint" role="status">${say('interview.kivo.loading')}</p>`;
  }
  const rows = openSuggestions(state).map((suggestion) => {
    const key = escapeHtml(suggestionKey(suggestion));
    const name =
      suggestion.kind === 'folder'
        ? suggestion.name
        : translateIn(state.answers.language, MODULE_KEY_PREFIX + suggestion.id);
    return `
      <div class="osf-suggestion"><span>${say(`interview.kivo.${suggestion.kind}`, { name })}</span>
        <button type="button" class="btn-secondary btn-sm" data-kivo-accept="${key}">${say('interview.kivo.accept')}</button>
        <button type="button" class="btn-ghost btn-sm" data-kivo-decline="${key}">${say('interview.kivo.decline')}</button>
      </div>`;
  });
  if (rows.length === 0) return '';
  return `<div role="group" aria-labelledby="osf-kivo"><span class="ui-label" id="osf-kivo">${say('interview.kivo.title')}</span>${rows.join('')}</div>`;
}

function recap({ state, say }: ScreenView, { workType }: InterviewPlan): string {
  const { language, apiKey, apiProvider } = state.answers;
  const provider = API_KEY_PROVIDERS.find(({ id }) => id === apiProvider)?.label ?? apiProvider;
  const hosted = {
    granted: 'onboarding.recapAiHosted',
    denied: 'onboarding.recapAiLocal',
    unset: 'onboarding.recapAiNone',
  }[state.hostedConsent];
  const facts = [
    ['onboarding.recapLang', LANGUAGE_NAMES[language]],
    ['onboarding.recapAi', apiKey.trim() ? escapeHtml(provider) : say(hosted)],
    ['onboarding.recapProfile', say(`onboarding.workTypeShort.${workType}`)],
  ] as const;
  return facts.map(([key, value]) => `<span>${say(key)} <b>${value}</b></span>`).join('');
}
