// Decisions with the confidence in which they were made, and what became of them.

import { escapeHtml } from '#base/common/escape-html.ts';
import { iconHtml } from '#base/common/icons.ts';
import { clipText } from '#base/common/prose/cuts.ts';
import { currentLocale, translate, translatePlural } from '#base/page/i18n.ts';
import type { DecisionOutcome } from '#vault/common/decision-notes.ts';
import { type DecisionSummary, listRecentDecisions } from '#vault/page/decision-notes.ts';
import { createWidget } from '../kit/create-widget.ts';
import { compactNumber } from '../kit/formats.ts';
import { emptyState, statTile } from '../kit/markup.ts';
import { beginButton, beginNote } from './begin-note.ts';
import { moduleFrame } from './frame.ts';
import { ownNotes, titleOf } from './notes.ts';

const ROWS = 4;

const MARKS: Readonly<Record<DecisionOutcome, string>> = {
  right: '<circle cx="6" cy="6" r="5" fill="currentColor"/>',
  wrong: '<circle cx="6" cy="6" r="4.6"/>',
  revisit:
    '<circle cx="6" cy="6" r="4.6"/><path d="M2.8 6.6 6.6 2.8M3.6 8.8 8.8 3.6M5.6 9.4 9.4 5.6"/>',
  open: '<circle cx="6" cy="6" r="2.2" fill="currentColor" stroke="none"/>',
};

export const createDecisionsCard = createWidget({
  isKept: true,
  async read({ host }) {
    const own = ownNotes();
    if (!own) return undefined;
    const decisions = await listRecentDecisions(own.entries);
    const judged = decisions.filter(({ outcome }) => outcome !== 'open').length;
    const rows = decisions.slice(0, ROWS).map((row) => ({ ...row, title: titleOf(row, host) }));
    return { total: decisions.length, judged, rows };
  },
  draw({ total, judged, rows }, { host }) {
    const make = translate('dashmod.decisions.new');
    if (total === 0) {
      const say = translate('dashmod.decisions.empty');
      return moduleFrame('decisions', emptyState(say, beginButton('decisions', host), SHAPE));
    }
    const label = translatePlural('dashmod.decisions.unit', judged);
    const legend = (Object.keys(MARKS) as DecisionOutcome[]).map(
      (outcome) => `<span>${markHtml(outcome)}${escapeHtml(outcomeLabel(outcome))}</span>`,
    );
    return moduleFrame(
      'decisions',
      `<div class="dash-m-head">
        ${statTile(compactNumber(total), label)}
        <button type="button" class="btn-icon btn-sm" data-act="new" title="${escapeHtml(make)}" aria-label="${escapeHtml(make)}">${iconHtml('plus')}</button>
      </div>
      <div class="dash-m-dec">${SCALE}${rows.map(rowHtml).join('')}</div>
      <div class="dash-m-legend">${legend.join('')}<span><i></i>${escapeHtml(translate('dashmod.decisions.legend.range'))}</span></div>`,
    );
  },
  act(action, { rows }, { host }) {
    if (action === 'new') void beginNote('decisions', host);
    else host.openNote(rows[Number(action.slice('open:'.length))]!.path);
  },
});

const SCALE =
  '<span></span><span class="dash-m-scale"><i>0</i><i>50</i><i>100 %</i></span><span></span>';

const SHAPE = `<div class="dash-m-dec">${'<span class="dash-w-line"></span><span class="dash-m-axis"></span><span></span>'.repeat(ROWS)}</div>`;

function rowHtml({ title, min, max, outcome, reviewOn }: DecisionSummary, i: number): string {
  const name = escapeHtml(title);
  const axis =
    min !== undefined && max !== undefined
      ? `<span class="dash-m-axis" role="img" aria-label="${min}–${max} %" style="--a: ${min}; --b: ${Math.max(max, min + 1)}"><i></i>${markHtml(outcome)}</span>`
      : `<span class="dash-w-sub">${escapeHtml(translate('dashmod.decisions.noRange'))}</span>`;
  const day = reviewOn && outcome === 'open' ? dayLabel(reviewOn) : '';
  return `
    <button type="button" class="ui-row-t" data-act="open:${i}" title="${name}">${escapeHtml(clipText(title, 48))}</button>
    ${axis}<time>${escapeHtml(day)}</time>`;
}

function dayLabel(date: string): string {
  const [year, month, day] = date.slice(0, 10).split('-').map(Number);
  const time = new Date(year!, month! - 1, day);
  if (Number.isNaN(time.getTime())) return date;
  return time.toLocaleDateString(currentLocale(), { day: 'numeric', month: 'short' });
}

function markHtml(outcome: DecisionOutcome): string {
  const label = escapeHtml(outcomeLabel(outcome));
  return `<svg class="dash-m-mark is-${outcome}" viewBox="0 0 12 12" role="img" aria-label="${label}"><title>${label}</title>${MARKS[outcome]}</svg>`;
}

function outcomeLabel(outcome: DecisionOutcome): string {
  return translate(`dashmod.decisions.legend.${outcome}`);
}
