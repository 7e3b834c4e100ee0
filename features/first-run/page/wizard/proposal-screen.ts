// What the setup will do: the folders to create, or what is found in a folder and left as it is.

import { escapeHtml } from '#base/common/escape-html.ts';
import { shortenHomePath } from '#base/common/path-display.ts';
import { translatePlural } from '#base/page/i18n.ts';
import { API_KEY_PROVIDERS } from '#features/models/common/labels.ts';
import { LANGUAGE_NAMES } from '../screens/essentials.ts';
import { heading, mark, methodChoice } from '../screens/parts.ts';
import { folderRow } from '../screens/proposal.ts';
import { workTypeOfQuiz } from './answers.ts';
import { type ExistingVault, proposedFolders } from './proposal.ts';
import { type ApplyFailure, type SetupView, universeName, universePath } from './state.ts';

export function renderProposition(view: SetupView): string {
  const { title, lead, content } = proposalOf(view);
  const { failure } = view.state;
  return `
    ${heading(title, lead)}
    <div class="osf-scroll">${failure ? failureLines(failure, view) : ''}${content}</div>
    <p class="osf-recap">${recap(view)}</p>`;
}

function proposalOf(view: SetupView): { title: string; lead: string; content: string } {
  const { state, say } = view;
  const { vaultMode, inspection } = state;
  const name = universeName(state);
  if (vaultMode === 'create') {
    const lead = say('onboarding.propLeadCreate');
    return { title: say('onboarding.propTitle'), lead, content: checklist(view) };
  }
  const title = say('onboarding.propTitleImport');
  if (inspection.status === 'loading') {
    const content = '<div class="ui-skel" aria-hidden="true"></div>';
    return { title, lead: say('onboarding.propLoading', { name }), content };
  }
  if (inspection.status !== 'ready') {
    return { title, lead: say('registry.unavailable'), content: '' };
  }
  const { proposal } = inspection;
  if (proposal.kind === 'existing') {
    const lead = say('onboarding.propLeadImport', { name });
    return { title, lead, content: foundFolders(proposal, view) };
  }
  return {
    title: say('onboarding.propTitleEmptyImport'),
    lead: say('onboarding.propLeadEmptyImport'),
    content: checklist(view),
  };
}

function failureLines({ key, folders }: ApplyFailure, { say }: SetupView): string {
  const names = folders.map((folder) => `<li>${escapeHtml(folder)}</li>`).join('');
  return `<div class="ui-hint err" role="alert">${say(key)}${names && `<ul>${names}</ul>`}</div>`;
}

function checklist({ state, say }: SetupView): string {
  const rows = proposedFolders(state.answers).map((folder) =>
    folderRow(folder, !state.excludedFolders.includes(folder.name), say),
  );
  return `
    <div class="fw-rows osf-plan" role="group" aria-labelledby="osf-title">${rows.join('')}</div>
    ${methodChoice(state.answers, say)}`;
}

function foundFolders(
  { folders, systemFolders, additions, stats }: ExistingVault & { kind: 'existing' },
  { state, say }: SetupView,
): string {
  const count = (key: string, n: number) => translatePlural(state.answers.language, key, n);
  const added = additions.map(({ name }) => {
    const isKept = !state.excludedAdditions.includes(name);
    return `
      <button type="button" class="ui-row" role="checkbox" data-add="${escapeHtml(name)}" aria-checked="${isKept}">
        ${mark(isKept)}<span class="ui-row-t">${escapeHtml(name)}</span>
        <small>${say('onboarding.importAddInboxWhy')}</small><span class="tx-tag">${say('onboarding.importAddTag')}</span>
      </button>`;
  });
  const found = folders.map(({ name, notes, role, subfolders, moreSubfolders }) => {
    const inside = subfolders.map((folder) => escapeHtml(folder.name));
    if (moreSubfolders > 0) inside.push(`+${moreSubfolders}`);
    return `
      <li class="ui-row"><span class="ui-row-t">${escapeHtml(name)}</span>
        <small>${role ? say(`onboarding.folderRole.${role}`) : inside.join(' · ')}</small>
        <span class="ui-row-m">${count('onboarding.notes', notes)}</span></li>`;
  });
  const system = systemFolders.join(', ');
  return `
    <p class="ui-hint sw-stats">${count('onboarding.notes', stats.totalNotes)} · ${count('onboarding.folders', stats.folders)}</p>
    ${
      added.length > 0
        ? `<span class="ui-label" id="sw-add">${say('onboarding.importAddHeading')}</span>
           <div class="fw-rows osf-plan" role="group" aria-labelledby="sw-add">${added.join('')}</div>`
        : `<p class="ui-hint">${say('onboarding.importNothingToAdd')}</p>`
    }
    <ul class="fw-rows sw-found">${found.join('')}</ul>
    ${system && `<p class="ui-hint">${say('onboarding.importSystem', { list: system })}</p>`}`;
}

function recap({ state, say }: SetupView): string {
  const { language, apiKey, apiProvider, quiz } = state.answers;
  const provider = API_KEY_PROVIDERS.find(({ id }) => id === apiProvider)?.label ?? apiProvider;
  const path = universePath(state);
  const facts = [
    ...(state.isNewUniverse
      ? []
      : [
          [say('onboarding.recapLang'), LANGUAGE_NAMES[language]],
          [
            say('onboarding.recapAi'),
            apiKey.trim() ? escapeHtml(provider) : say('onboarding.recapAiDefault'),
          ],
        ]),
    [say('onboarding.recapProfile'), say(`onboarding.workTypeShort.${workTypeOfQuiz(quiz)}`)],
  ];
  const place = escapeHtml(shortenHomePath(path, state.defaultParent));
  return `
    ${facts.map(([name, value]) => `<span>${name} <b>${value}</b></span>`).join('')}
    <span title="${escapeHtml(path)}">${say('onboarding.willUse')} <b>${place}</b></span>`;
}
