// The language of the interface, how notes are put in order, and what Orvane does with its window.

import { applyLanguageSetting, currentLanguage, translate } from '#base/page/i18n.ts';
import { getOrvane } from '#base/page/orvane-bridge.ts';
import { readKivoReplyLanguage } from '#features/models/common/output-language.ts';
import { readProfilePreferences, saveProfilePreferences } from '#vault/page/profile.ts';
import {
  actionButton,
  alsoFoundBy,
  choice,
  hint,
  intro,
  note,
  settingRow,
  toggle,
} from '../rows.ts';
import type { SettingsTab, SettingsTabContext } from '../tab.ts';

const LANGUAGES = [
  ['fr', 'Français'],
  ['en', 'English'],
  ['es', 'Español'],
] as const;

const text = (key: string) => translate(`settings.general.${key}`);

export const generalTab: SettingsTab = {
  id: 'general',
  labelKey: 'settings.tab.general',
  words:
    'général general langue language idioma fenêtre window ventana démarrage startup inicio arranque tutoriel tutorial visite tour guide guía aide help ayuda',
  render,
};

function render({ pane, getSettings, save, saved, closePanel, deps }: SettingsTabContext): void {
  const { rememberWindowPosition, backgroundEnabled } = getSettings().general;
  const { onReplayOnboarding, onReplayStartGuide, onShowWrapped } = deps;

  const language = choice(LANGUAGES, currentLanguage(), async (id) => {
    if (!(await save({ general: { uiLanguage: id } }))) return false;
    applyLanguageSetting(id);
    return true;
  });
  const replies = choice(
    [['auto', text('kivoReplyAuto')], ...LANGUAGES] as const,
    readKivoReplyLanguage(getSettings()),
    (id) => save({ general: { kivoReplyLanguage: id } }),
  );
  const organization = choice(
    [
      ['order', text('archetypeOrder')],
      ['flow', text('archetypeFlow')],
    ] as const,
    readProfilePreferences().organizationSystem,
    (id) => {
      saveProfilePreferences({ organizationSystem: id });
      saved();
    },
  );
  const background = toggle(backgroundEnabled === true, async (isOn) => {
    const isSaved = await save({ general: { backgroundEnabled: isOn } });
    if (isSaved) void tellOfIcon();
    return isSaved;
  });
  const noIcon = hint(text('backgroundNoIcon'));
  noIcon.hidden = true;
  const position = toggle(rememberWindowPosition !== false, (isOn) =>
    save({ general: { rememberWindowPosition: isOn } }),
  );
  const backgroundRow = settingRow(
    text('background'),
    background,
    'settings.general.backgroundHint',
  );
  backgroundRow.firstElementChild!.append(noIcon);
  pane.replaceChildren(
    intro('settings.general.intro'),
    alsoFoundBy(
      'traduction language translation idioma traducción french english spanish anglais espagnol inglés francés',
      settingRow(text('language'), language),
    ),
    settingRow(text('kivoReplyLanguage'), replies, 'settings.general.kivoReplyLanguageHint'),
    settingRow(text('archetype'), organization, 'settings.general.archetypeHint'),
    note('registry.alwaysConfirmNotes'),
    alsoFoundBy(
      'window size position ventana tamaño',
      settingRow(text('rememberWindow'), position),
    ),
    alsoFoundBy(
      'fermer quitter tray background close quit exit bandeja segundo plano cerrar salir',
      backgroundRow,
    ),
  );
  void tellOfIcon();

  /** Without a way back the window never hides: the switch alone would promise too much. */
  async function tellOfIcon(): Promise<void> {
    const isOn = background.ariaChecked === 'true'; // it may have been pressed again
    const ask = isOn ? getOrvane()?.app?.setBackgroundMode : undefined;
    const mode = await ask?.({ enabled: true }).catch(() => undefined);
    noIcon.hidden = mode?.tray !== false;
  }

  /** Leads out of the settings. */
  const leadTo = (name: string, label: string, tip: string, go?: () => void) => {
    if (!go) return;
    const button = actionButton(text(label), () => {
      closePanel();
      go();
    });
    pane.append(settingRow(text(name), button, `settings.general.${tip}`));
  };
  leadTo('wrapped', 'wrappedOpen', 'wrappedTip', onShowWrapped);
  leadTo('onboarding', 'replayOnboarding', 'replayTip', onReplayOnboarding);
  leadTo('startGuide', 'startGuideOpen', 'startGuideTip', onReplayStartGuide);
}
