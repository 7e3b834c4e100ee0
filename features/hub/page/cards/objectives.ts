// What the user set out to do today.

import { escapeHtml } from '#base/common/escape-html.ts';
import { iconHtml } from '#base/common/icons.ts';
import { clipText } from '#base/common/prose/cuts.ts';
import { translate } from '#base/page/i18n.ts';
import type { DailyObjective, HubOptions } from '../options.ts';
import { createWidget } from './kit/create-widget.ts';
import { ctaButton, emptyState, listShape, statTile } from './kit/markup.ts';

const TEXT_LENGTH = 96;
const WHY_LENGTH = 92;

export function createObjectivesCard(host: HubOptions, id: string) {
  /** New ones were asked for and are not there yet. */
  let isPending = false;
  return createWidget({
    read: () => ({ objectives: host.getDailyObjectives?.() ?? [], isPending }),
    draw: ({ objectives, isPending }) =>
      objectives.length > 0
        ? listHtml(objectives, isPending, host.regenerateDailyObjectives)
        : emptyHtml(isPending, host.regenerateDailyObjectives),
    act(action, _data, card) {
      if (action === 'regen') {
        if (isPending) return;
        isPending = true;
        void host.regenerateDailyObjectives?.().then(() => {
          isPending = false;
          void card.refresh();
        });
      } else host.toggleDailyObjective?.(action.slice('toggle:'.length));
      void card.refresh();
    },
  })(host, id);
}

function emptyHtml(isPending: boolean, canAsk: unknown): string {
  const text = translate(`dashgrid.w.objectives.${isPending ? 'pending' : 'empty'}`);
  const generate = translate('dashgrid.w.objectives.generate');
  return emptyState(text, ctaButton(generate, 'regen', canAsk && !isPending), listShape());
}

function listHtml(
  objectives: readonly DailyObjective[],
  isPending: boolean,
  canAsk: unknown,
): string {
  const done = objectives.filter((objective) => objective.done).length;
  const isOver = done === objectives.length;
  const rows = objectives.map(
    ({ id, text, why, done }) => `
      <li><button type="button" class="dash-w-goal ${done ? 'is-done' : ''}" data-act="toggle:${escapeHtml(id)}" aria-pressed="${done}">
        <span class="ui-check ${done ? 'on' : ''}"></span>
        <span>
          <b>${escapeHtml(clipText(text, TEXT_LENGTH))}</b>
          ${why ? `<small>${escapeHtml(clipText(why, WHY_LENGTH))}</small>` : ''}
        </span>
      </button></li>`,
  );
  const label = translate('dashgrid.w.objectives.regen');
  const regenerate = canAsk
    ? `<button type="button" class="btn-icon btn-sm dash-w-obj-regen" data-act="regen" title="${label}" aria-label="${label}" ${isPending ? 'disabled aria-busy="true"' : ''}>${iconHtml('reset')}</button>`
    : '';
  return `
    ${statTile(String(done), translate('dashgrid.w.objectives.done'), { of: String(objectives.length), ...(isOver && { tone: 'ok' as const }) })}
    <ul class="dash-w-goals">${rows.join('')}</ul>
    ${regenerate}`;
}
