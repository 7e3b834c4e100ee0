// What calls to models cost: counted here, and read from the bills of those who make them.

import { translate } from '#base/page/i18n.ts';
import { getOrvane } from '#base/page/orvane-bridge.ts';
import { whileResting } from '../../rows.ts';
import type { SettingsTabContext } from '../../tab.ts';
import { bodyNote, createActionLine, createConsent, createCredentialField } from './fields.ts';
import { type ConnectorRow, createRowFrame, sourceText } from './row.ts';

const text = (name: string) => sourceText('aiCosts', name);

export function createCostsRow({ getSettings, save }: SettingsTabContext): ConnectorRow {
  const costs = () => getSettings().connectors.aiCosts;
  const keyField = (name: 'anthropicAdminKey' | 'openaiKey', placeholder: string) =>
    createCredentialField({
      label: text(placeholder),
      marker: ['data-conn-aicosts', name],
      isSecret: true,
      read: () => costs()[name],
      keep: (value) => save({ connectors: { aiCosts: { [name]: value } } }),
    });
  const keys = [
    keyField('anthropicAdminKey', 'anthropicPlaceholder'),
    keyField('openaiKey', 'openaiPlaceholder'),
  ];
  const metering = createConsent({
    flag: 'localMetering',
    label: text('localMetering'),
    read: () => costs().localMetering,
    keep: (localMetering) => save({ connectors: { aiCosts: { localMetering } } }),
  });
  const consent = createConsent({
    flag: 'aiCostsEnabled',
    label: text('enable'),
    read: () => costs().enabled,
    async keep(enabled) {
      const isSaved = await save({ connectors: { aiCosts: { enabled } } });
      showState();
      return isSaved;
    },
  });
  const { dom: line, button, result } = createActionLine('aicosts', text('refreshNow'));
  button.setAttribute('data-conn-aicosts-refresh', '');
  button.addEventListener('click', async () => {
    const refreshing = () => getOrvane()?.metrics?.refreshConnectors?.();
    if (!getOrvane()?.metrics) return;
    result.textContent = '…';
    await whileResting([button], async () => {
      try {
        await Promise.all(keys.map((key) => key.saved()));
        await refreshing();
        result.textContent = text('refreshOk');
      } catch (error) {
        console.warn('[settings]', error);
        result.textContent = text('refreshFailed');
      }
    });
  });
  const frame = createRowFrame('aiCosts', [
    bodyNote(text('localNote')),
    ...keys.map(({ dom }) => dom),
    metering.dom,
    consent.dom,
    line,
  ]);
  showState();
  return {
    dom: frame.dom,
    update(): void {
      for (const part of [...keys, metering, consent]) part.update();
      showState();
    },
  };

  function showState(): void {
    const state = text(costs().enabled ? 'enabledStatus' : 'disabledStatus');
    frame.say(state, translate('settings.connectors.manage'));
  }
}
