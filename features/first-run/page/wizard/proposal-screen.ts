// What the setup will do: the folders to create, or what is found in a folder and left as it is.

import { escapeHtml } from '#base/common/escape-html.ts';
import { iconHtml } from '#base/common/icons.ts';
import { shortenHomePath } from '#base/common/path-display.ts';
import { translatePluralIn } from '#base/page/i18n.ts';
import { API_KEY_PROVIDERS } from '#features/models/common/labels.ts';
import { LANGUAGE_NAMES } from '../screens/essentials.ts';
import { heading, mark, methodLink, methodName } from '../screens/parts.ts';
import { workTypeOfQuiz } from './answers.ts';
import { type ExistingVault, proposedFolders } from './proposal.ts';
import { type ApplyFailure, type SetupView, universeName, universePath } from './state.ts';

interface Proposal {
  title: string;
  lead: string;
  /** Stays in sight while the list scrolls. */
  summary?: string;
  list: string;
}

export function renderProposition(view: SetupView): string {
  const { title, lead, summary = '', list } = proposalOf(view);
  const { failure } = view.state;
  return `
    ${heading(title, lead)}
    ${summary}
    <div class="osf-scroll">${failure ? failureLines(failure, view) : ''}${list}</div>
    ${recap(view)}`;
}

function proposalOf(view: SetupView): Proposal {
  const { state, say } = view;
  const { vaultMode, inspection } = state;
  const name = universeName(state);
  if (vaultMode === 'create') {
    const lead = say('onboarding.propLeadCreate');
    return { title: say('onboarding.propTitle'), lead, ...checklist(view) };
  }
  const title = say('onboarding.propTitleImport');
  if (inspection.status === 'loading') {
    const dots = '<i class="ui-dot"></i>'.repeat(3);
    const list = `<div class="osf-prop-loading" aria-hidden="true">${dots}</div>`;
    return { title, lead: say('onboarding.propLoading', { name }), list };
  }
  if (inspection.status !== 'ready') {
    return { title, lead: say('registry.unavailable'), list: '' };
  }
  const { proposal } = inspection;
  if (proposal.kind === 'existing') {
    const lead = say('onboarding.propLeadImport', { name });
    return { title, lead, ...foundFolders(proposal, view) };
  }
  return {
    title: say('onboarding.propTitleEmptyImport'),
    lead: say('onboarding.propLeadEmptyImport'),
    ...checklist(view),
  };
}

function failureLines({ isPartial, key, folders }: ApplyFailure, { say }: SetupView): string {
  const names = folders.map((folder) => `<li>${escapeHtml(folder)}</li>`).join('');
  return `<div class="ui-hint err" role="alert" data-result="${isPartial ? 'partial' : 'failed'}" data-stage="${key}">${say(key)}${names && `<ul>${names}</ul>`}</div>`;
}

function checklist({ state, say }: SetupView): Pick<Proposal, 'summary' | 'list'> {
  const { answers, excludedFolders } = state;
  const rows = proposedFolders(answers).map(({ name, role, children, required }) =>
    checkRow({
      name,
      data: 'root',
      isRequired: required,
      isKept: required || !excludedFolders.includes(name),
      inside: escapeHtml(children.join(' · ')),
      tag: required
        ? `<span class="tx-tag" title="${say('onboarding.propRequiredWhy')}">${say('onboarding.propRequired')}</span>`
        : '',
      purpose: role ? say(`onboarding.folderRole.${role}`) : '',
    }),
  );
  const method = methodName(answers, say);
  return {
    summary: method && `<p class="osf-method">${method}</p>`,
    list: `
      <div class="fw-rows osf-prop-rows" role="group" aria-labelledby="osf-title">${rows.join('')}</div>
      <p class="osf-method">${methodLink(answers, say)}</p>`,
  };
}

/** A folder that can be unticked, unless it is required. All but its name is ready for markup. */
interface CheckRow {
  name: string;
  /** The data attribute that holds the name. */
  data: 'root' | 'add';
  isKept: boolean;
  isRequired?: boolean;
  inside?: string;
  tag: string;
  purpose: string;
}

function checkRow({ name, data, isKept, isRequired, inside, tag, purpose }: CheckRow): string {
  const classes = `ui-row osf-prop-row${isKept ? ' osf-prop-on' : ''}${isRequired ? ' osf-prop-req' : ''}`;
  return `
    <button type="button" class="${classes}" role="checkbox" data-${data}="${escapeHtml(name)}" aria-checked="${isKept}" ${isRequired ? 'aria-disabled="true"' : ''}>
      ${mark(isKept)}${iconHtml('folder')}<span class="ui-row-t">${escapeHtml(name)}</span>
      <small>${inside ?? ''}</small>${tag}
      <span class="ui-row-m">${purpose}</span>
    </button>`;
}

function foundFolders(
  { folders, systemFolders, additions, stats }: ExistingVault & { kind: 'existing' },
  { state, say }: SetupView,
): Pick<Proposal, 'summary' | 'list'> {
  const count = (key: string, n: number) => translatePluralIn(state.answers.language, key, n);
  const added = additions.map(({ name }) =>
    checkRow({
      name,
      data: 'add',
      isKept: !state.excludedAdditions.includes(name),
      tag: `<span class="tx-tag">${say('onboarding.importAddTag')}</span>`,
      purpose: say('onboarding.importAddInboxWhy'),
    }),
  );
  const found = folders.map(({ name, notes, role, subfolders, moreSubfolders }) => {
    const inside = subfolders.map((folder) => escapeHtml(folder.name));
    if (moreSubfolders > 0) inside.push(`+${moreSubfolders}`);
    return `
      <li class="ui-row${role ? ' osf-prop-known' : ''}">
        ${iconHtml('folder')}<span class="ui-row-t">${escapeHtml(name)}</span>
        <small>${count('onboarding.notes', notes)}</small>
        <span class="ui-row-m">${role ? say(`onboarding.folderRole.${role}`) : inside.join(' · ')}</span>
      </li>`;
  });
  const system = systemFolders.join(', ');
  return {
    summary: `
      <p class="ui-hint sw-stats">${count('onboarding.notes', stats.totalNotes)} · ${count('onboarding.folders', stats.folders)}</p>
      ${
        added.length > 0
          ? `<span class="ui-label" id="sw-add">${say('onboarding.importAddHeading')}</span>
             <div class="fw-rows osf-prop-rows" role="group" aria-labelledby="sw-add">${added.join('')}</div>`
          : `<p class="ui-hint">${say('onboarding.importNothingToAdd')}</p>`
      }`,
    list: `
      <ul class="fw-rows osf-prop-rows">${found.join('')}</ul>
      ${system && `<p class="ui-hint">${say('onboarding.importSystem', { list: system })}</p>`}`,
  };
}

function recap({ state, say }: SetupView): string {
  const { language, apiKey, apiProvider, quiz } = state.answers;
  const provider = API_KEY_PROVIDERS.find(({ id }) => id === apiProvider)?.label ?? apiProvider;
  const ai = apiKey.trim() ? escapeHtml(provider) : say('onboarding.recapAiDefault');
  const path = universePath(state);
  const facts = [
    ...(state.isNewUniverse
      ? []
      : [
          ['onboarding.recapLang', LANGUAGE_NAMES[language]],
          ['onboarding.recapAi', ai],
        ]),
    ['onboarding.recapProfile', say(`onboarding.workTypeShort.${workTypeOfQuiz(quiz)}`)],
  ] as [string, string][];
  const place = escapeHtml(shortenHomePath(path, state.defaultParent));
  return `
    <dl class="osf-recap">
      ${facts.map(([key, value]) => `<div><dt>${say(key)}</dt> <dd>${value}</dd></div>`).join('')}
      <div title="${escapeHtml(path)}"><dt>${say('onboarding.willUse')}</dt> <dd>${place}</dd></div>
    </dl>`;
}
