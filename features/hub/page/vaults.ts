// The vaults whose figures the home page can show, in its settings view.

import { escapeHtml } from '#base/common/escape-html.ts';
import { iconHtml } from '#base/common/icons.ts';
import { translate } from '#base/page/i18n.ts';
import { askToConfirm } from '#base/ui/confirm-dialog.ts';
import { redrawMarkup } from '#base/ui/redraw.ts';
import { PRIMARY_VAULT_KEY } from '#vault/page/analytics.ts';
import {
  forgetSecondaryVault,
  getHubAnalyticsTarget,
  setHubAnalyticsTarget,
} from '#vault/page/analytics-target.ts';
import { addSecondaryVault, listKnownVaults } from '#vault/page/known-vaults.ts';

const ERROR_MS = 3000;

export async function paintTargets(root: HTMLElement): Promise<void> {
  const vaults = await listKnownVaults();
  let target = getHubAnalyticsTarget();
  if (target !== null && !vaults.some(({ absPath }) => absPath === target)) {
    target = null;
    setHubAnalyticsTarget(null);
  }
  const options = vaults.map(({ name, absPath, isPrimary }) => {
    const label = isPrimary ? translate('hub.targetSelect.primaryOption', { name }) : name;
    return `<option value="${escapeHtml(absPath ?? PRIMARY_VAULT_KEY)}">${escapeHtml(label)}</option>`;
  });
  const select = root.querySelector<HTMLSelectElement>('[data-slot="target-select"]')!;
  select.innerHTML = options.join('');
  select.value = target ?? PRIMARY_VAULT_KEY;
  const others = vaults.filter(({ isPrimary }) => !isPrimary);
  const count = `settingsView.vaults.count${others.length === 1 ? 'One' : 'Many'}`;
  root.querySelector('[data-slot="settings-vault-count"]')!.textContent = translate(count, {
    n: others.length,
  });
  const rows = others.map(({ name, absPath }) => {
    const path = escapeHtml(absPath!);
    const remove = escapeHtml(translate('settingsView.vaults.removeAria', { name }));
    return `
      <div class="vh-secondary ${absPath === target ? 'vh-secondary-active' : ''}">
        <b>${escapeHtml(name)}</b><small>${path}</small>
        <button type="button" class="btn-icon btn-sm" data-remove-vault="${path}" title="${escapeHtml(translate('settingsView.vaults.removeTip'))}" aria-label="${remove}">${iconHtml('close')}</button>
      </div>`;
  });
  const none = `<p class="ui-hint">${escapeHtml(translate('settingsView.vaults.empty'))}</p>`;
  redrawMarkup(root.querySelector('[data-slot="secondary-list"]')!, rows.join('') || none);
}

export async function addVaultFromHub(root: HTMLElement, refresh: () => unknown): Promise<void> {
  const answer = await addSecondaryVault();
  if (!answer) return;
  if ('error' in answer) {
    showHubError(root, answer.error);
    setTimeout(() => showHubError(root, ''), ERROR_MS);
  }
  await refresh();
}

export async function removeVaultFromHub(path: string, refresh: () => unknown): Promise<void> {
  if (path === '') return;
  const isMeant = await askToConfirm({
    title: translate('settingsView.vaults.removeTip'),
    body: translate('settingsView.vaults.removeConfirm', { path }),
    okLabel: translate('settingsView.vaults.remove'),
  });
  if (!isMeant) return;
  await forgetSecondaryVault(path);
  await refresh();
}

/** Nothing hides it. */
export function showHubError(root: HTMLElement, text: string): void {
  const line = root.querySelector<HTMLElement>('[data-slot="error"]')!;
  line.textContent = text;
  line.hidden = text === '';
}
