// One line that says what the assistant is doing, and lets the user end what seems stuck.

import './indicator.css';
import { translate, translatePlural } from '#base/page/i18n.ts';
import { registerRelocalizer } from '#base/page/relocalize.ts';
import { createElement } from '#base/ui/markup.ts';
import { type ActivityState, isBusy } from './state.ts';
import type { ActivityHandle, ActivityStore } from './store.ts';

const TICK_MS = 1000;
const NAMED_ACTIONS = ['reading', 'writing', 'synthesizing'];

export function activityLabel({ phase, stalled, action = '', count = 0 }: ActivityState): string {
  if (phase === 'error' || phase === 'idle') return translate(`kivoActivity.${phase}`);
  if (stalled) return translate('kivoActivity.stillWorking');
  if (action === 'reading' && count > 0) return translatePlural('kivoActivity.readingCount', count);
  return translate(`kivoActivity.${NAMED_ACTIONS.includes(action) ? action : phase}`);
}

export interface IndicatorOptions {
  cancel?(): void;
  /** Asked at each change. Defaults to always. */
  canCancel?(): boolean;
}

export function mountActivityIndicator(
  store: Pick<ActivityStore | ActivityHandle, 'get' | 'send' | 'subscribe'>,
  { cancel, canCancel = () => true }: IndicatorOptions = {},
) {
  const el = createElement(`
    <div class="kivo-activity">
      <span class="kivo-activity-dot" aria-hidden="true"></span>
      <span class="kivo-activity-label" role="status" aria-live="polite" aria-atomic="true"></span>
      <button type="button" class="kivo-activity-cancel btn-ghost btn-sm" data-i18n="kivoActivity.cancel"></button>
    </div>`);
  const label = el.querySelector('.kivo-activity-label')!;
  const cancelButton = el.querySelector('button')!;
  cancelButton.addEventListener('click', () => cancel?.());
  let timer: ReturnType<typeof setInterval> | undefined;

  function show(state: ActivityState): void {
    el.dataset.phase = state.phase;
    const text = activityLabel(state);
    if (label.textContent !== text) label.textContent = text; // said again, it would be heard again
    cancelButton.hidden = !cancel || !state.stalled || !canCancel();
    if (isBusy(state)) timer ??= setInterval(() => store.send({ type: 'tick' }), TICK_MS);
    else stopTimer();
  }

  function stopTimer(): void {
    clearInterval(timer);
    timer = undefined;
  }

  const subscriptions = [store.subscribe(show), registerRelocalizer(() => show(store.get()))];
  return {
    el,
    destroy(): void {
      for (const unsubscribe of subscriptions) unsubscribe();
      stopTimer();
    },
  };
}
