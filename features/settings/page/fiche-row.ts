// How far the cards of the notes are, and the button that starts them in a large vault.

import { currentLocale, translate } from '#base/page/i18n.ts';
import { providersWithKeys } from '#features/models/common/configured.ts';
import { LOCAL_PROVIDER } from '#features/models/common/profiles.ts';
import { type FicheSnapshot, HOSTED_DAILY_FICHES } from '#features/search/page/fiches/scheduler.ts';
import {
  currentFicheSnapshot,
  onFicheSnapshot,
  startFicheBuild,
} from '#features/search/page/fiches/start.ts';
import { actionButton, settingRow, whileResting } from './rows.ts';
import type { SettingsTabContext } from './tab.ts';

const COST_PER_NOTE = 0.0008; // US dollars
const LEAST_COST = 0.1;

const STATE_TEXTS: Readonly<Partial<Record<FicheSnapshot['state'], string>>> = {
  running: 'settings.behavior.fichesRunning',
  'waiting-idle': 'settings.behavior.fichesWaiting',
  'paused-battery': 'settings.behavior.fichesBattery',
  'paused-quota': 'settings.behavior.fichesQuota',
  backoff: 'settings.behavior.fichesBackoff',
  'no-ai': 'settings.behavior.fichesNoAi',
};

/** Hidden until there are notes to make cards for. */
export function ficheRow({ signal, getSettings }: SettingsTabContext): HTMLElement {
  const button = actionButton(translate('settings.behavior.fichesStart'), () =>
    whileResting([button], startFicheBuild),
  );
  button.ariaLabel = button.textContent; // the row's name changes all the time
  const row = settingRow('', button, 'settings.behavior.fichesHint');
  const line = row.querySelector('b')!;
  line.role = 'status';
  const bar = document.createElement('div');
  bar.className = 'ui-progress';
  bar.role = 'progressbar';
  row.firstElementChild!.append(bar);

  const show = (snapshot: FicheSnapshot) => {
    const { state, done, total } = snapshot;
    const isWaiting = state === 'awaiting-start';
    row.hidden = state === 'idle' || state === 'off' || total === 0;
    const isLocal = providersWithKeys(getSettings()).every((id) => id === LOCAL_PROVIDER);
    line.textContent = ficheProgressLine(snapshot, currentLocale(), isLocal);
    button.hidden = !isWaiting;
    bar.hidden = isWaiting || total === 0 || done >= total;
    const percent = total === 0 ? 0 : Math.round((100 * done) / total);
    bar.style.setProperty('--value', String(percent / 100));
    bar.ariaValueNow = String(percent);
    bar.ariaLabel = line.textContent;
  };
  signal.addEventListener('abort', onFicheSnapshot(show));
  show(currentFicheSnapshot());
  return row;
}

function ficheProgressLine(
  { state, done, total, pending, ai }: FicheSnapshot,
  locale: string,
  isLocal: boolean,
): string {
  if (state === 'awaiting-start') {
    const n = pending.toLocaleString(locale);
    if (ai === 'hosted') {
      return translate('settings.behavior.fichesBigHosted', { n, daily: HOSTED_DAILY_FICHES });
    }
    return isLocal
      ? translate('settings.behavior.fichesBigLocal', { n })
      : translate('settings.behavior.fichesBigOwn', { n, cost: costText(pending, locale) });
  }
  const isDone = total > 0 && done >= total;
  const stateText = STATE_TEXTS[state] ?? (isDone ? 'settings.behavior.fichesDone' : undefined);
  const progress = translate('settings.behavior.fichesProgress', { done, total });
  return stateText ? `${progress} · ${translate(stateText)}` : progress;
}

function costText(notes: number, locale: string): string {
  const cost = notes * COST_PER_NOTE;
  const digits = { minimumFractionDigits: 1, maximumFractionDigits: 1 };
  const amount = Math.max(cost, LEAST_COST).toLocaleString(locale, digits);
  return `${cost < LEAST_COST ? '< ' : ''}${amount} $`;
}
