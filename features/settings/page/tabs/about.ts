// What is installed, where it keeps its files, and the texts that come with it.

import { translate } from '#base/page/i18n.ts';
import { getOrvane } from '#base/page/orvane-bridge.ts';
import { getAppDocViewer } from '#features/desktop/page/doc-viewer.ts';
import {
  LEGAL_DOC_IDS,
  LEGAL_DOC_LABEL_KEYS,
  TERMS_VERSION,
} from '#features/first-run/common/legal-docs.ts';
import { getLegalDocViewer } from '#features/first-run/page/legal-doc-viewer.ts';
import { logFileRow, placeText, readAppInfo } from '../places.ts';
import { actionButton, alsoFoundBy, buttonRow, hint, intro, settingRow } from '../rows.ts';
import type { SettingsTab } from '../tab.ts';
import { updateRow } from '../update-row.ts';

export const aboutTab: SettingsTab = {
  id: 'about',
  labelKey: 'settings.tab.about',
  words:
    'à propos about acerca nouvelle version new nueva versión mise à jour update updates upgrade actualizar actualizaciones licence license licencia légal legal documentation aide help ayuda avis feedback opinión bug erreur error',
  render(context) {
    const info = readAppInfo();
    const fact = (name: string, value: HTMLElement) =>
      settingRow(translate(`settings.about.${name}`), value);
    const platform = document.createElement('span');
    platform.className = 'ui-hint';
    platform.textContent = getOrvane()?.app?.platform ?? '?';
    context.pane.replaceChildren(
      intro('settings.about.intro'),
      fact(
        'version',
        placeText(info, ({ version }) => version),
      ),
      fact('platform', platform),
      fact(
        'universe',
        placeText(info, ({ vaultRoot }) => vaultRoot),
      ),
      updateRow(),
      logFileRow(context, info),
      alsoFoundBy(
        'orthographe spelling ortografía dictionnaire dictionary diccionario', // the guide says how
        settingRow(
          translate('settings.about.documentation'),
          actionButton(translate('settings.about.userGuide'), () =>
            getAppDocViewer().open('readme'),
          ),
        ),
      ),
      legalRow(),
    );
  },
};

function legalRow(): HTMLElement {
  const documents = buttonRow(
    ...LEGAL_DOC_IDS.map((id) =>
      actionButton(translate(LEGAL_DOC_LABEL_KEYS[id]), () => getLegalDocViewer().open(id)),
    ),
  );
  const row = settingRow(translate('legal.about.title'), documents, 'legal.about.intro');
  row.classList.add('set-wide');
  row.append(hint(translate('legal.lastUpdated', { date: TERMS_VERSION })));
  return row;
}
