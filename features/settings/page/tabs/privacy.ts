// What may leave the machine.

import { translate } from '#base/page/i18n.ts';
import { ipcErrorMessage } from '#base/page/ipc-errors.ts';
import { getOrvane } from '#base/page/orvane-bridge.ts';
import { settingRow, toggle } from '../rows.ts';
import type { SettingsTab, SettingsTabContext } from '../tab.ts';

export const privacyTab: SettingsTab = { id: 'privacy', labelKey: 'settings.tab.privacy', render };

function render(context: SettingsTabContext): void {
  context.pane.replaceChildren(
    settingRow(
      translate('settings.privacy.hostedAi'),
      hostedAiSwitch(context),
      'settings.privacy.hostedAiDesc',
    ),
    settingRow(
      translate('settings.privacy.ocrVision'),
      imageSwitch(context),
      'settings.privacy.ocrVisionDesc',
    ),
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

function imageSwitch({ getSettings, save }: SettingsTabContext): HTMLElement {
  const dom = toggle(getSettings().privacy.ocrVisionEnabled === true, (isOn) =>
    save({ privacy: { ocrVisionEnabled: isOn } }),
  );
  dom.dataset.priv = 'ocrVisionEnabled';
  return dom;
}
