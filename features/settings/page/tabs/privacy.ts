// What may leave the machine.

import { translate } from '#base/page/i18n.ts';
import { ipcErrorMessage } from '#base/page/ipc-errors.ts';
import { getOrvane } from '#base/page/orvane-bridge.ts';
import type { SettingsTabContext } from '../panel.ts';
import { settingRow, toggle } from '../rows.ts';

export const privacyTab = { id: 'privacy', labelKey: 'settings.tab.privacy', render } as const;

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
    } catch (error) {
      dom.ariaChecked = String(!isOn);
      status(ipcErrorMessage(error), 'err');
    }
  });
  dom.dataset.hostedAi = '';
  return dom;
}

function imageSwitch({ getSettings, save }: SettingsTabContext): HTMLElement {
  const dom = toggle(getSettings().privacy.ocrVisionEnabled === true, async (isOn) => {
    if (!(await save({ privacy: { ocrVisionEnabled: isOn } }))) dom.ariaChecked = String(!isOn);
  });
  dom.dataset.priv = 'ocrVisionEnabled';
  return dom;
}
