// How the user works, as the assistant learned it.

import { escapeHtml } from '#base/common/escape-html.ts';
import { clipText } from '#base/common/prose/cuts.ts';
import { translate, translatePlural } from '#base/page/i18n.ts';
import { getOrvane } from '#base/page/orvane-bridge.ts';
import type { CardFile } from '#features/memory/common/cards.ts';
import { createWidget } from './kit/create-widget.ts';
import { compactNumber, relativeDayLabel } from './kit/formats.ts';
import {
  actionList,
  ctaButton,
  emptyState,
  statTile,
  subLine,
  unavailableState,
} from './kit/markup.ts';

const STEPS = 4;
const OTHERS = 2;

export const createRoutinesCard = createWidget({
  async read() {
    const read = getOrvane()?.card?.read;
    return { cards: read ? (await read()).cards : null };
  },
  draw({ cards }, { host: { openProcess } }) {
    if (!cards) return unavailableState();
    const say = (name: string, values = {}) => translate(`dashgrid.w.process.${name}`, values);
    const latest = latestCard(cards);
    if (!latest) return emptyState(say('none'), ctaButton(say('open'), 'open', openProcess));
    const { lastPassAt } = latest.meta;
    const steps = latest.steps
      .slice(0, STEPS)
      .map((step) => `<li>${escapeHtml(clipText(step, 52))}</li>`);
    const others = cards
      .filter(({ card }) => card !== latest.card)
      .slice(0, OTHERS)
      .map(({ title, card, steps }) => {
        const meta = translatePlural('dashgrid.w.process.steps', steps.length);
        return { act: 'open', title: clipText(title || card, 30), meta };
      });
    return `
      ${statTile(compactNumber(cards.length), translatePlural('dashgrid.w.process.count', cards.length))}
      ${subLine(lastPassAt > 0 ? say('learned', { when: relativeDayLabel(lastPassAt) }) : say('neverPassed'))}
      <b class="dash-w-lead">${escapeHtml(clipText(latest.title || latest.card, 44))}</b>
      <ul class="dash-w-steps is-plain">${steps.join('')}</ul>
      ${others.length > 0 ? actionList(others) : ''}`;
  },
  act: (_action, _data, { host }) => host.openProcess?.(),
});

function latestCard(cards: readonly CardFile[]): CardFile | undefined {
  return cards.toSorted((a, b) => (b.meta.lastPassAt || 0) - (a.meta.lastPassAt || 0))[0];
}
