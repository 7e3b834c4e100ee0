// Outside services that bring in what moves beside the notes: appointments, letters, sales, followers.

import './connectors.css';
import { getOrvane } from '#base/page/orvane-bridge.ts';
import { intro } from '../../rows.ts';
import type { SettingsTab } from '../../tab.ts';
import { createCostsRow } from './costs-row.ts';
import { createExpensesRow } from './expenses-row.ts';
import { createRemindersRow } from './reminders-row.ts';
import { createSourceRow } from './source-row.ts';
import { SOURCES } from './sources.ts';

export const connectorsTab: SettingsTab = {
  id: 'connectors',
  labelKey: 'settings.tab.connectors',
  words:
    'connecter connect conectar service services servicio agenda calendrier calendar calendario mail email correo rappels reminders recordatorios revenus revenue ingresos ventes sales ventas abonnés followers seguidores métriques metrics métricas chiffres figures cifras',
  render(context) {
    const list = document.createElement('div');
    list.className = 'conn-list';
    list.dataset.connList = '';
    const rows = [
      ...SOURCES.map((source) => createSourceRow(context, source)),
      createCostsRow(context),
      createExpensesRow(context),
      createRemindersRow(context),
    ];
    list.append(...rows.map(({ dom }) => dom));
    context.pane.replaceChildren(intro('settings.connectors.intro'), list);
    // Connectors change their own settings, too: a token that has died shows at once.
    const unsubscribe = getOrvane()?.settings?.onChanged?.(({ changed }) => {
      if (changed.includes('connectors')) for (const row of rows) row.update();
    });
    if (unsubscribe) context.signal.addEventListener('abort', unsubscribe);
  },
};
