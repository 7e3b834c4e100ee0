// Where Orvane keeps its files, and the way there in the system's file manager.

import { translate } from '#base/page/i18n.ts';
import { ipcErrorMessage } from '#base/page/ipc-errors.ts';
import { getOrvane } from '#base/page/orvane-bridge.ts';
import type { AppInfo } from '#contract/channels/app.ts';
import { actionButton, settingRow } from './rows.ts';
import type { SettingsTabContext } from './tab.ts';

/** Undefined when nobody can tell. */
export async function readAppInfo(): Promise<AppInfo | undefined> {
  return getOrvane()
    ?.app?.info?.()
    .catch(() => undefined);
}

/** Without a path yet, a click does nothing. */
export function revealButton(
  { status }: SettingsTabContext,
  pathOf: () => string | undefined | Promise<string | undefined>,
): HTMLElement {
  const button = actionButton('↗', async () => {
    try {
      const path = await pathOf();
      if (path) await getOrvane()?.shell?.reveal?.(path);
    } catch (error) {
      status(ipcErrorMessage(error, translate('settings.status.revealFailed')), 'err');
    }
  });
  button.title = button.ariaLabel = translate('settings.common.revealTip');
  return button;
}

/** The button beside it shows the folder that holds it. */
export function logFileRow(
  context: SettingsTabContext,
  info: Promise<AppInfo | undefined>,
): HTMLElement {
  const reveal = revealButton(context, async () => (await info)?.userData);
  const row = settingRow(translate('settings.data.logFile'), reveal);
  const path = placeText(info, ({ diagLog, userData }) => diagLog || userData);
  row.firstElementChild!.append(path);
  return row;
}

/** Says that it loads until the information is there. */
export function placeText(
  info: Promise<AppInfo | undefined>,
  textOf: (info: AppInfo) => string,
): HTMLElement {
  const dom = document.createElement('p');
  dom.className = 'ui-hint set-place';
  dom.textContent = translate('settings.about.loading');
  void info.then((known) => {
    if (known) dom.textContent = textOf(known);
  });
  return dom;
}
