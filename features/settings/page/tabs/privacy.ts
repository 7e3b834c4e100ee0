// What may leave the machine, what is kept of the user's changes, and the way back to the beginning.

import { applyAppearanceFromSettings, UNCHOSEN_APPEARANCE } from '#base/page/appearance.ts';
import { applyLanguageSetting, translate } from '#base/page/i18n.ts';
import { ipcErrorMessage, ipcErrorText } from '#base/page/ipc-errors.ts';
import { getOrvane } from '#base/page/orvane-bridge.ts';
import { MCP_BRIDGE_DECLINED_ERROR, SETTINGS_RESET_DECLINED_ERROR } from '#contract/error-codes.ts';
import { confirmRegistryReset } from '#features/desktop/page/notices/registry-banner.ts';
import {
  type EntryFilesSyncResult,
  syncAgentEntryFiles,
} from '#features/review/page/agent-context/entry-files.ts';
import type { RegistryStatus } from '#vault/common/registry/refusals.ts';
import { feedbackRow } from '../feedback-row.ts';
import { resetPageSwitches } from '../page-switches.ts';
import {
  actionButton,
  alsoFoundBy,
  buttonRow,
  hint,
  intro,
  note,
  settingRow,
  toggle,
  whileResting,
} from '../rows.ts';
import { semanticRow } from '../semantic-row.ts';
import type { SettingsTab, SettingsTabContext } from '../tab.ts';

const TELEMETRY = 'télémétrie telemetry telemetría';

export const privacyTab: SettingsTab = {
  id: 'privacy',
  labelKey: 'settings.tab.privacy',
  words:
    'confidentialité privacy privacidad vie privée sécurité security seguridad données data datos hors ligne offline sin conexión historique history historial mémoire memory memoria réinitialiser reset restablecer effacer erase borrar suivi tracking rastreo statistiques statistics estadísticas',
  render,
};

function render(context: SettingsTabContext): void {
  context.pane.replaceChildren(
    intro('settings.privacy.intro'),
    settingRow(
      translate('settings.privacy.hostedAi'),
      hostedAiSwitch(context),
      'settings.privacy.hostedAiDesc',
    ),
    switchRow(context, 'hotMemory'),
    switchRow(context, 'kivoWeb'),
    settingRow(
      translate('settings.privacy.mcpBridge'),
      bridgeSwitch(context),
      'settings.privacy.mcpBridgeDesc',
    ),
    settingRow(
      translate('settings.privacy.agentEntry'),
      agentEntrySwitch(context),
      'settings.privacy.agentEntryDesc',
    ),
    switchRow(context, 'identityOnHosted'),
    switchRow(context, 'ocrVision'),
    alsoFoundBy(TELEMETRY, switchRow(context, 'installPing')),
    alsoFoundBy(TELEMETRY, switchRow(context, 'onboardingAnalytics')),
    alsoFoundBy(TELEMETRY, metricsRow(context)),
    note('settings.privacy.diagnosticsUnavailable'),
    feedbackRow(context),
    writeHistoryRow(context),
    semanticRow(context),
    wikiRow(context),
    resetRow(context),
  );
}

/** A consent has a channel of its own: no other change of the settings can give it. */
function hostedAiSwitch(context: SettingsTabContext): HTMLElement {
  const { getSettings, setSettings, saved, status } = context;
  const dom = toggle(getSettings().privacy.hostedAiConsent === 'granted', async (isOn) => {
    const { hostedAi, settings } = getOrvane() ?? {};
    try {
      await hostedAi?.setConsent?.(isOn ? 'granted' : 'denied');
      const read = await settings?.read?.();
      if (read) setSettings(read);
      saved();
      return true;
    } catch (error) {
      status(ipcErrorMessage(error), 'err');
      return false;
    }
  });
  dom.dataset.hostedAi = '';
  return dom;
}

type PrivacySwitch =
  | 'hotMemory'
  | 'kivoWeb'
  | 'identityOnHosted'
  | 'ocrVision'
  | 'installPing'
  | 'onboardingAnalytics'
  | 'pioneersMetrics';

function switchRow(context: SettingsTabContext, name: PrivacySwitch): HTMLElement {
  const key = `settings.privacy.${name}`;
  return settingRow(translate(key), privacySwitch(context, name), `${key}Desc`);
}

function privacySwitch(
  { getSettings, save }: SettingsTabContext,
  name: PrivacySwitch,
): HTMLElement {
  const setting = `${name}Enabled` as const;
  const dom = toggle(getSettings().privacy[setting] === true, (isOn) =>
    save({ privacy: { [setting]: isOn } }),
  );
  dom.dataset.priv = setting;
  return dom;
}

/** Asks in a native box before it opens the door to other assistants. */
function bridgeSwitch({ getSettings, save, status }: SettingsTabContext): HTMLElement {
  const dom = toggle(getSettings().privacy.mcpBridgeEnabled === true, async (isOn) => {
    const isSaved = await save({ privacy: { mcpBridgeEnabled: isOn } }, (error) =>
      ipcErrorText(error).includes(MCP_BRIDGE_DECLINED_ERROR) ? '' : ipcErrorMessage(error),
    );
    if (!isSaved) return false;
    const { start, stop } = getOrvane()?.kivoMcp ?? {};
    const answer = await (isOn ? start : stop)?.().catch(() => ({ ok: false }));
    if (answer?.ok === false) status(translate('settings.privacy.mcpBridgeFailed'), 'err');
    return true;
  });
  dom.dataset.priv = 'mcpBridgeEnabled';
  return dom;
}

/** The files change at once, and the status line names them. */
function agentEntrySwitch({ getSettings, save, status }: SettingsTabContext): HTMLElement {
  const dom = toggle(getSettings().privacy.agentEntryFilesEnabled === true, async (isOn) => {
    if (!(await save({ privacy: { agentEntryFilesEnabled: isOn } }))) return false;
    const result = await syncAgentEntryFiles(isOn);
    const said = describeAgentEntrySync(result);
    if (said) status(said, result.failed.length + result.malformed.length > 0 ? 'err' : undefined);
    return true;
  });
  dom.dataset.priv = 'agentEntryFilesEnabled';
  return dom;
}

function describeAgentEntrySync(result: EntryFilesSyncResult): string {
  const say = (name: string, files: readonly string[]) =>
    files.length > 0
      ? translate(`settings.privacy.agentEntry${name}`, { files: files.join(', ') })
      : '';
  return (
    say('Partial', [...result.failed, ...result.malformed]) ||
    [say('Written', result.written), say('Removed', result.removed), say('Trashed', result.trashed)]
      .filter(Boolean)
      .join(' ')
  );
}

function wikiRow({ getSettings, save }: SettingsTabContext): HTMLElement {
  const dom = toggle(getSettings().compiledWiki.enabled === true, (enabled) =>
    save({ compiledWiki: { enabled } }),
  );
  dom.dataset.wiki = 'enabled';
  const row = settingRow(translate('wiki.enable'), dom, 'wiki.enableDesc');
  row.dataset.wikiBlock = '';
  return row;
}

/** Numbers on the assistant's answers stay on this machine, unless the user hands them on. */
function metricsRow(context: SettingsTabContext): HTMLElement {
  const label = translate('settings.privacy.pioneersMetrics');
  const metrics = privacySwitch(context, 'pioneersMetrics');
  metrics.ariaLabel = label;
  const save = actionButton(translate('settings.privacy.pioneersExport'), async () => {
    const answer = await getOrvane()
      ?.pioneers?.export?.()
      .catch(() => ({ ok: false, reason: 'write_failed' }) as const);
    if (answer?.ok) context.status(translate('settings.privacy.pioneersExported'));
    else if (answer?.reason === 'empty') {
      context.status(translate('settings.privacy.pioneersEmpty'), 'err');
    } else if (answer?.reason === 'write_failed') {
      context.status(translate('settings.privacy.pioneersWriteFailed'), 'err');
    }
  });
  save.ariaLabel = save.textContent;
  return settingRow(label, buttonRow(save, metrics), 'settings.privacy.pioneersMetricsDesc');
}

/** Whether changes of notes can be recorded; where they cannot, the way out. */
function writeHistoryRow({ signal, saved }: SettingsTabContext): HTMLElement {
  const registry = getOrvane()?.registry;
  const reset = actionButton(translate('registry.reset.action'), async () => {
    const isReset = await whileResting([reset], confirmRegistryReset);
    if (isReset) saved();
    await refresh();
  });
  const row = settingRow(
    translate('settings.privacy.registryHistory'),
    reset,
    'settings.privacy.registryHistoryDesc',
  );
  row.dataset.registryHistory = '';
  const state = hint();
  row.firstElementChild!.append(state);

  function show(status: RegistryStatus): void {
    const isBlocked = status.state === 'blocked';
    reset.hidden = !isBlocked;
    state.textContent = isBlocked
      ? `${translate('registry.state.blocked')} ${translate(`registry.blocked.cause.${status.cause}`)}`
      : translate('registry.state.ok');
  }
  async function refresh(): Promise<void> {
    try {
      const status = await registry?.status?.();
      if (status) show(status);
    } catch {
      state.textContent = translate('registry.state.unknown');
    }
  }
  reset.hidden = true;
  void refresh();
  const unsubscribe = registry?.onStatusChanged?.(show);
  if (unsubscribe) signal.addEventListener('abort', unsubscribe);
  return row;
}

/** Asked twice: here for a word, then in a native box. */
function resetRow({
  deps,
  setSettings,
  rerenderAllTabs,
  saved,
  status,
}: SettingsTabContext): HTMLElement {
  const button = actionButton(translate('settings.privacy.resetAll'), async () => {
    const answer = await deps.askText?.({
      title: translate('settings.privacy.resetPrompt'),
      okLabel: translate('settings.privacy.resetOk'),
    });
    if (answer !== 'RESET') return;
    try {
      const settings = await getOrvane()?.settings?.reset?.();
      if (!settings) return;
      setSettings(settings);
      // At once, as the next start will have it.
      applyAppearanceFromSettings({ ...UNCHOSEN_APPEARANCE, ...settings.appearance });
      resetPageSwitches();
      applyLanguageSetting(settings.general.uiLanguage);
      rerenderAllTabs();
      saved();
    } catch (error) {
      if (ipcErrorText(error).includes(SETTINGS_RESET_DECLINED_ERROR)) return; // they have just said so
      status(ipcErrorMessage(error, translate('settings.status.resetFailed')), 'err');
    }
  });
  button.className = 'btn-danger btn-sm';
  button.dataset.action = 'reset-all';
  return settingRow(translate('settings.privacy.dangerZone'), button, 'settings.privacy.resetHint');
}
