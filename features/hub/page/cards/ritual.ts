// How far the ritual of this day has come.

import { escapeHtml } from '#base/common/escape-html.ts';
import { iconHtml } from '#base/common/icons.ts';
import { localDateIso } from '#base/common/local-date.ts';
import { parseRecord } from '#base/common/parse-json.ts';
import { isNumber, isRecord, listOf } from '#base/common/records.ts';
import { translate } from '#base/page/i18n.ts';
import { readStoredString } from '#base/page/storage/index.ts';
import { RITUAL_KIND_TEXTS } from '#features/learning/common/resurface/ritual-cards.ts';
import { createWidget } from './kit/create-widget.ts';
import { ctaButton, emptyState, statTile, subLine } from './kit/markup.ts';

interface Step {
  kind: string;
  isEmpty: boolean;
}

type Ritual = { steps: Step[]; done: number } | { isOver: boolean };

export const createRitualCard = createWidget<Ritual>({
  read() {
    const today = localDateIso(new Date());
    const shownAt = Number(readStoredString('RESURFACE_LAST_SHOWN'));
    const isOver = shownAt > 0 && localDateIso(new Date(shownAt)) === today;
    return readSession(today) ?? { isOver };
  },
  draw(ritual, { host: { openDailyResurface } }) {
    const cta = (name: string) =>
      ctaButton(translate(`dashgrid.w.resurface.${name}`), 'open', openDailyResurface);
    if ('steps' in ritual) {
      const { steps, done } = ritual;
      return progressHtml(steps, done) + cta(done < steps.length ? 'resume' : 'replay');
    }
    if (!ritual.isOver) {
      return emptyState(translate('dashgrid.w.resurface.idle'), cta('start'), SHAPE);
    }
    return statTile('✓', translate('dashgrid.w.resurface.done'), { tone: 'ok' }) + cta('replay');
  },
  act: (_action, _ritual, { host }) => host.openDailyResurface?.(),
});

const SHAPE = `<div class="dash-w-progress">${'<i></i>'.repeat(7)}</div>`;

function readSession(today: string): { steps: Step[]; done: number } | undefined {
  const { dateKey, cards, idx } = parseRecord(readStoredString('RESURFACE_SESSION')) ?? {};
  const steps = listOf(cards)
    .filter(isRecord)
    .map(({ kind, empty }) => ({ kind: String(kind), isEmpty: Boolean(empty) }));
  if (dateKey !== today || steps.length === 0 || !isNumber(idx) || idx < 0) return undefined;
  return { steps, done: Math.min(idx, steps.length) };
}

function progressHtml(steps: readonly Step[], done: number): string {
  const total = steps.length;
  const stateOf = (i: number) => (i < done ? 'is-done' : i === done ? 'is-next' : 'is-todo');
  const pips = steps.map(
    ({ kind, isEmpty }, i) =>
      `<i class="${stateOf(i)} ${isEmpty ? 'is-empty' : ''}" title="${escapeHtml(kindLabel(kind))}"></i>`,
  );
  const rows = steps.map(({ kind }, i) => {
    const mark = i < done ? iconHtml('check') : i === done ? iconHtml('chevron') : '<span>·</span>';
    return `<li class="${stateOf(i)}">${mark}${escapeHtml(kindLabel(kind))}</li>`;
  });
  const label = translate('dashgrid.w.resurface.progress', { done, total });
  const next = steps[done];
  const state = next
    ? translate('dashgrid.w.resurface.remaining', { n: total - done })
    : translate('dashgrid.w.resurface.done');
  return `
    ${statTile(String(done), state, { of: String(total) })}
    <div class="dash-w-progress" role="img" aria-label="${escapeHtml(label)}">${pips.join('')}</div>
    <ul class="dash-w-steps">${rows.join('')}</ul>
    ${next ? subLine(translate('dashgrid.w.resurface.next', { kind: kindLabel(next.kind) })) : ''}`;
}

function kindLabel(kind: string): string {
  const texts: Readonly<Record<string, string>> = RITUAL_KIND_TEXTS;
  return Object.hasOwn(texts, kind) ? translate(texts[kind]!) : kind;
}
