// The index of meanings in the settings: how it stands, and the button that builds it anew.

import { translate, translatePlural } from '#base/page/i18n.ts';
import { getOrvane } from '#base/page/orvane-bridge.ts';
import { askToConfirm } from '#base/ui/confirm-dialog.ts';
import type { SemanticStatus } from '#contract/channels/semantic.ts';
import { buildWriteContext } from '#vault/common/registry/write-context.ts';
import { actionButton, hint, settingRow, whileResting } from './rows.ts';
import type { SettingsTabContext } from './tab.ts';

/** While notes are being indexed. */
const REFRESH_MS = 2000;

export function semanticRow({ signal, status }: SettingsTabContext): HTMLElement {
  const semantic = getOrvane()?.semantic;
  const button = actionButton(translate('semantic.rebuild'), rebuild);
  button.hidden = true; // until there is a model to build it with
  const row = settingRow(translate('semantic.title'), button, 'semantic.enableDesc');
  row.dataset.semBlock = '';
  const state = hint();
  row.firstElementChild!.append(state);

  let next: ReturnType<typeof setTimeout> | undefined;
  signal.addEventListener('abort', () => clearTimeout(next));

  async function refresh(): Promise<void> {
    clearTimeout(next);
    const found = await semantic?.status?.().catch(() => undefined);
    if (signal.aborted) return;
    state.textContent = semanticStatusText(found);
    button.hidden = !found?.modelPresent;
    clearTimeout(next);
    const isUnderWay = found?.state === 'building' || button.disabled;
    if (isUnderWay) next = setTimeout(refresh, REFRESH_MS);
  }

  async function rebuild(): Promise<void> {
    await whileResting([button], async () => {
      button.textContent = translate('semantic.rebuild.running');
      void refresh();
      const [text, kind] = await build();
      status(text, kind);
      button.textContent = translate('semantic.rebuild');
    });
    await refresh();
  }

  void refresh();
  return row;
}

/** What there is to say when it is over. */
async function build(): Promise<[text: string, kind?: 'err']> {
  const index = (force: boolean) =>
    getOrvane()?.semantic?.rebuild?.(
      { force },
      buildWriteContext('system', 'tab-privacy', ['.orvane'], { confirmed: true }),
    );
  try {
    let answer = await index(false);
    if (answer?.ok === false && answer.reason === 'needs-confirm') {
      const minutes = Math.max(1, Math.round(answer.estimatedMs / 60_000));
      const question = { count: answer.total, minutes };
      const isSure = await askToConfirm({
        title: translate('semantic.rebuild'),
        body: translate('semantic.rebuild.confirmBig', question),
        okLabel: translate('semantic.rebuild'),
        isHarmless: true,
      });
      if (!isSure) {
        return [translate('semantic.rebuild.cancelled')];
      }
      answer = await index(true);
    }
    if (answer?.ok) return [translatePlural('semantic.rebuild.done', answer.indexed)];
  } catch {
    // said below
  }
  return [translate('semantic.rebuild.failed'), 'err'];
}

function semanticStatusText(status: SemanticStatus | undefined): string {
  if (!status) return '—';
  const { modelPresent, state, done, total, indexed, modelId, lastError } = status;
  if (!modelPresent) return translate('semantic.status.modelMissing');
  if (state === 'building') return translate('semantic.status.building', { done, total });
  if (indexed > 0) {
    return translatePlural('semantic.status.ready', indexed, {
      model: modelId ?? '?',
    });
  }
  return translate(lastError ? 'semantic.status.unavailable' : 'semantic.status.empty');
}
