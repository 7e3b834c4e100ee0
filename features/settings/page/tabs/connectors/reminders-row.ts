// The reminders and the calendar of macOS: what may be read, and whether Orvane may change anything.

import { translate } from '#base/page/i18n.ts';
import { ipcErrorText, storageRefusal } from '#base/page/ipc-errors.ts';
import { getOrvane } from '#base/page/orvane-bridge.ts';
import { whileResting } from '../../rows.ts';
import type { SettingsTabContext } from '../../tab.ts';
import { createActionLine, createConsent } from './fields.ts';
import { type ConnectorRow, createRowFrame, createStaticRow, sourceText } from './row.ts';

const text = (name: string, values?: Record<string, number>) =>
  sourceText('eventkit', name, values);

export function createRemindersRow({ getSettings, save }: SettingsTabContext): ConnectorRow {
  if (getOrvane()?.app?.platform !== 'darwin') {
    return { dom: createStaticRow('eventkit', text('macOnly')), update() {} };
  }
  const connectors = () => getSettings().connectors;
  const reading = createConsent({
    flag: 'eventkitEnabled',
    label: text('enableRead'),
    read: () => connectors().eventkitEnabled,
    async keep(eventkitEnabled) {
      // Who may not read may not change anything either.
      const change = eventkitEnabled ? {} : { eventkitWriteEnabled: false };
      const isSaved = await save({ connectors: { eventkitEnabled, ...change } });
      update();
      return isSaved;
    },
  });
  const writing = createConsent({
    flag: 'eventkitWriteEnabled',
    label: text('enableWrite'),
    hint: text('enableWriteHint'),
    read: () => connectors().eventkitWriteEnabled,
    keep: (eventkitWriteEnabled) => save({ connectors: { eventkitWriteEnabled } }, refusalText),
  });
  const { dom: line, button, result } = createActionLine('ek', text('testAccess'));
  button.setAttribute('data-conn-ek-test', '');
  button.addEventListener('click', async () => {
    result.textContent = '…';
    const answer = await whileResting([button], async () =>
      getOrvane()
        ?.connectors?.eventkit?.overdueReminders?.()
        .catch(() => undefined),
    );
    if (answer?.ok) result.textContent = text('testOk', { count: answer.reminders.length });
    else {
      const isDenied = answer?.error === 'permission_denied';
      result.textContent = text(isDenied ? 'permissionDenied' : 'testFailed');
    }
  });
  const frame = createRowFrame('eventkit', [reading.dom, writing.dom, line]);
  update();
  return { dom: frame.dom, update };

  function update(): void {
    const isOn = connectors().eventkitEnabled;
    reading.update();
    writing.update();
    writing.input.disabled = !isOn;
    const cta = isOn ? translate('settings.connectors.manage') : text('activate');
    frame.say(text(isOn ? 'enabledStatus' : 'disabledStatus'), cta);
  }
}

/** The user's own no, said in a box of the system, needs no words. */
function refusalText(error: unknown): string {
  if (ipcErrorText(error).includes('eventkit-write-declined')) return '';
  return storageRefusal(error) ?? translate('settings.saveFailed');
}
