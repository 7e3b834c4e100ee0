// What may leave the machine.

import { translate } from '#base/page/i18n.ts';
import { ipcErrorMessage } from '#base/page/ipc-errors.ts';
import { getOrvane } from '#base/page/orvane-bridge.ts';
import type { SettingsTabContext } from '../panel.ts';
import { settingRow, toggle } from '../rows.ts';

export function renderPrivacyTab(context: SettingsTabContext): void {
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
function hostedAiSwitch({ settings, setSettings, status }: SettingsTabContext): HTMLElement {
  const dom = toggle(settings.privacy.hostedAiConsent === 'granted', async (isOn) => {
    const { hostedAi, settings } = getOrvane() ?? {};
    try {
      await hostedAi?.setConsent?.(isOn ? 'granted' : 'denied');
      const read = await settings?.read?.();
      if (read) setSettings(read);
      status(translate('settings.saved.now'), 'ok');
    } catch (error) {
      dom.ariaChecked = String(!isOn);
      status(ipcErrorMessage(error), 'err');
    }
  });
  dom.dataset.hostedAi = '';
  return dom;
}

function imageSwitch({ settings, save }: SettingsTabContext): HTMLElement {
  const dom = toggle(settings.privacy.ocrVisionEnabled === true, async (isOn) => {
    if (!(await save({ privacy: { ocrVisionEnabled: isOn } }))) dom.ariaChecked = String(!isOn);
  });
  dom.dataset.priv = 'ocrVisionEnabled';
  return dom;
}
