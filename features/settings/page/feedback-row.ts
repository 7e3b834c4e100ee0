// What Kivo has learned from the user's choices, and the button that has it forgotten.

import { translate } from '#base/page/i18n.ts';
import { getOrvane } from '#base/page/orvane-bridge.ts';
import { removeStoredKey } from '#base/page/storage/index.ts';
import { askToConfirm } from '#base/ui/confirm-dialog.ts';
import { whenNear } from '#features/rendering/page/near.ts';
import { buildWriteContext } from '#vault/common/registry/write-context.ts';
import { actionButton, hint, settingRow, whileResting } from './rows.ts';
import type { SettingsTabContext } from './tab.ts';

export function feedbackRow({ signal, status }: SettingsTabContext): HTMLElement {
  const text = (key: string, values?: Record<string, number>) =>
    translate(`settings.privacy.proposalJournal${key}`, values);

  const clear = actionButton(text('Clear'), async () => {
    const isSure = await askToConfirm({
      title: text('ConfirmTitle'),
      body: text('Confirm'),
      okLabel: text('Clear'),
    });
    if (!isSure) return;
    const isCleared = await whileResting([clear], forgetFeedback);
    if (isCleared) status(text('Cleared'));
    else status(text('ClearFailed'), 'err');
    await count();
  });
  const row = settingRow(text(''), clear, 'settings.privacy.proposalJournalDesc');
  row.dataset.proposalJournal = '';
  const known = hint();
  row.firstElementChild!.append(known);

  async function count(): Promise<void> {
    const stats = await getOrvane()
      ?.proposalJournal?.stats?.()
      .catch(() => undefined);
    if (signal.aborted) return;
    if (!stats?.ok) known.textContent = '';
    else
      known.textContent = stats.proposals ? text('Count', { n: stats.proposals }) : text('Empty');
  }
  // The journal of all changes is read for it, and grows for years: only for whoever looks.
  whenNear(row, count);
  return row;
}

/** The journal keeps its lines: nobody learns from them any more. */
async function forgetFeedback(): Promise<boolean> {
  const context = buildWriteContext('user', 'feedback-reset', ['.orvane/journal'], {
    confirmed: true,
  });
  const answer = await getOrvane()
    ?.proposalJournal?.clear?.(context)
    .catch(() => undefined);
  if (answer?.ok !== true) return false;
  removeStoredKey('DECISION_JOURNAL');
  return true;
}
