// What Orvane does by itself.

import { translate } from '#base/page/i18n.ts';
import { getOrvane } from '#base/page/orvane-bridge.ts';
import type { DeviceTier } from '#contract/channels/device.ts';
import { defaultLayoutOf } from '#features/graph/common/default-layout.ts';
import { ficheRow } from '../fiche-row.ts';
import { choice, intro, settingRow, toggle } from '../rows.ts';
import type { SettingsTab, SettingsTabContext } from '../tab.ts';

export const behaviorTab: SettingsTab = {
  id: 'behavior',
  labelKey: 'settings.tab.behavior',
  words: 'comportement behavior behaviour comportamiento vitesse speed velocidad lent slow lento',
  render(context) {
    const { pane, getSettings, save } = context;
    const layout = choice(
      [
        ['planet', translate('settings.behavior.layoutPlanet')],
        ['force', translate('settings.behavior.layoutForce')],
      ] as const,
      defaultLayoutOf(getSettings().behavior.defaultMode),
      (id) => save({ behavior: { defaultMode: `explore:${id}` } }),
    );
    pane.replaceChildren(
      intro('settings.behavior.intro'),
      settingRow(translate('settings.behavior.defaultLayout'), layout),
      settingRow(
        translate('settings.behavior.autoBriefing'),
        toggle(getSettings().behavior.autoBriefingOnLaunch !== false, (isOn) =>
          save({ behavior: { autoBriefingOnLaunch: isOn } }),
        ),
        'settings.behavior.autoBriefingHint',
      ),
      performanceRow(context),
      ficheRow(context),
    );
  },
};

const TIER_TEXTS: Readonly<Record<DeviceTier, string>> = {
  light: 'settings.behavior.tierLight',
  standard: 'settings.behavior.tierStandard',
  strong: 'settings.behavior.tierStrong',
};

/** How much the machine may be made to work, and what Orvane takes it for. */
function performanceRow({ getSettings, save, signal }: SettingsTabContext): HTMLElement {
  const modes = choice(
    [
      ['auto', translate('settings.behavior.perfAuto')],
      ['economy', translate('settings.behavior.perfEconomy')],
      ['max', translate('settings.behavior.perfMax')],
    ] as const,
    getSettings().performance.mode,
    (mode) => save({ performance: { mode } }),
  );
  const row = settingRow(
    translate('settings.behavior.performance'),
    modes,
    'settings.behavior.perfHint',
  );
  const hint = row.querySelector('.ui-hint')!;
  const showTier = ({ tier }: { tier: DeviceTier }) => {
    const machine = translate('settings.behavior.perfNow', { tier: translate(TIER_TEXTS[tier]) });
    hint.textContent = `${translate('settings.behavior.perfHint')} ${machine}`;
  };
  const device = getOrvane()?.device;
  device?.profile?.().then(showTier, () => {}); // the hint is true without it
  const unsubscribe = device?.onProfileChanged?.(showTier);
  if (unsubscribe) signal.addEventListener('abort', unsubscribe);
  return row;
}
