// The statistics of the home page: the five scores and what feeds them, and sentences that the figures
// say, three at a time.

import './intelligence.css';
import { escapeHtml } from '#base/common/escape-html.ts';
import { clipText } from '#base/common/prose/cuts.ts';
import { translate } from '#base/page/i18n.ts';
import { createElement } from '#base/ui/markup.ts';
import type { IntelAxisKey } from '../../common/archetype.ts';
import { type Insight, rotatingPick } from '../../common/insights.ts';
import { axesOfSnapshot } from '../../common/radar-log.ts';
import { archetypeDisplayName } from '../archetype.ts';
import { formatCompact, formatPercent, renderBars, renderRadar } from '../charts.ts';
import type { IntelReading } from './reading.ts';

const INSIGHTS_SHOWN = 3;
const TURN_MS = 12_000;
const DOMAINS_SHOWN = 10;

export type StatisticsView = ReturnType<typeof createStatisticsView>;

export function createStatisticsView(place: HTMLElement) {
  const dom = createElement(`
    <section class="vh-card vh-card-wide vh-intel">
      <header class="vh-card-head">
        <h3 data-i18n="dash.intel.title"></h3>
        <button type="button" class="vh-intel-back btn-ghost btn-sm" data-view="dashboard" data-i18n="dash.intel.back"></button>
      </header>
      <div class="vh-intel-flags" data-slot="floating-letters"></div>
      <div class="vh-intel-top">
        <div class="vh-intel-who">
          <b class="vh-stat-num" data-slot="intel-archetype-name">—</b>
          <p data-slot="intel-archetype-meta"></p>
          <small data-slot="intel-history"></small>
          <p class="vh-intel-note" data-i18n="dash.intel.note"></p>
        </div>
        <div class="vh-intel-radar" data-slot="intelligence-radar"></div>
      </div>
      <div class="vh-intel-below">
        <div class="vh-list vh-intel-axes" data-slot="intel-axes"></div>
        <div class="vh-intel-drill" data-slot="intel-drill"></div>
      </div>
    </section>`);
  place.replaceChildren(dom);
  const part = (name: string) => dom.querySelector<HTMLElement>(`[data-slot="${name}"]`)!;
  // Undefined until the first showReading. paintAxes and paintDrill read it with `!`, so they may
  // run only behind the check in paint, or from the click below, which has found an axis in it.
  let reading: IntelReading | undefined;
  let chosen: IntelAxisKey | undefined;
  let insights: readonly Insight[] = [];
  let turn = 0;
  let timer: ReturnType<typeof setInterval> | undefined;

  // The listener sits on the container because paintAxes replaces the buttons inside it each time;
  // a listener on a button would go with it.
  part('intel-axes').addEventListener('click', ({ target }) => {
    const row = (target as Element).closest<HTMLElement>('[data-axis]');
    // Looking the key up in the reading gives undefined for a click beside the rows or before
    // there is a reading, and such clicks end here.
    const axis = reading?.radar.axes.find(({ key }) => key === row?.dataset.axis)?.key;
    if (!axis) return;
    // A second click on the open axis closes it again.
    chosen = chosen === axis ? undefined : axis;
    paintAxes();
    // paintAxes has thrown away the button that was clicked. Its replacement takes the focus, or
    // someone at the keyboard would lose their place.
    part('intel-axes').querySelector<HTMLElement>(`[data-axis="${axis}"]`)?.focus();
  });

  function paint(): void {
    // Without a reading only this one text is written; the radar, the axes and the drill wait.
    if (!reading) {
      part('intel-archetype-meta').textContent = translate('dash.intel.pending');
      return;
    }
    const { radar, domain, previous } = reading;
    part('intel-archetype-name').textContent = archetypeDisplayName(radar.axes);
    const meta = part('intel-archetype-meta');
    // The text is cut to 44, while the tooltip set below holds the whole domain.
    meta.textContent = domain
      ? translate('dash.intel.qualifier', { domain: clipText(domain, 44) })
      : translate('dash.intel.noDomain');
    meta.title = domain;
    part('intel-history').textContent = previous
      ? translate('dash.intel.was', {
          title: archetypeDisplayName(axesOfSnapshot(previous)),
          date: previous.date,
        })
      : '';
    const axes = radar.axes.map(({ key, value }) => {
      return { label: translate(`dash.intel.axis.${key}`), value, sub: formatPercent(value) };
    });
    renderRadar(part('intelligence-radar'), axes, { size: 260 });
    paintAxes();
  }

  function paintAxes(): void {
    part('intel-axes').innerHTML = reading!.radar.axes
      .map(
        ({ key, value }) => `
          <button type="button" class="ui-row vh-list-row vh-intel-axis ${key === chosen ? 'is-open' : ''}" data-axis="${key}" aria-expanded="${key === chosen}">
            <span class="ui-row-t">${translate(`dash.intel.axis.${key}`)}</span><span class="tx-tag">${formatPercent(value)}</span>
          </button>`,
      )
      .join('');
    // The drill shows the chosen axis, so it is redrawn with the rows. As `chosen` outlives a
    // reading, the same axis stays open when new figures come.
    paintDrill();
  }

  function paintDrill(): void {
    const drill = part('intel-drill');
    const { axes, domains } = reading!.radar;
    const axis = axes.find(({ key }) => key === chosen);
    // Escapes after the values are filled in, so that a value with markup in it is shown as text
    // too.
    const say = (key: string, values = {}) => escapeHtml(translate(`dash.intel.${key}`, values));
    // Nothing is chosen, or this reading lacks the chosen axis: a hint takes the place of the
    // figures.
    if (!axis) {
      drill.innerHTML = `<p class="ui-hint">${say('pickAxis')}</p>`;
      return;
    }
    const { key } = axis;
    const rows = axis.subScores.map(({ key: name, value, detail }) => {
      // The two counts behind a score follow its percentage; a score without `detail` shows the
      // percentage alone.
      const counts = detail ? ` · ${formatCompact(detail.n)}/${formatCompact(detail.of)}` : '';
      return `
        <li>
          <span>${say(`sub.${name}`)}</span><span class="tx-tag">${formatPercent(value)}${counts}</span>
          <i class="tx-bar-track"><i style="width: ${(value * 100).toFixed(2)}%"></i></i>
          <small>${say(`sub.${name}.desc`)}</small>
        </li>`;
    });
    // Domains without a value on this axis drop out. The test is for undefined, so a value of 0
    // stays in the list. A domain with an empty label goes by its key.
    const scored = domains.flatMap(({ label, key: domain, values }) => {
      const value = values[key];
      return value === undefined ? [] : [{ label: label || domain, value }];
    });
    // Sorted before the cut below, so the ten highest are shown. flatMap made a new array, so
    // sorting in place leaves the reading as it was.
    scored.sort((a, b) => b.value - a.value);
    // With 13 scored domains this is 3 and the line about more appears; with 4 it is -6 and the
    // line is left out.
    const hidden = scored.length - DOMAINS_SHOWN;
    drill.innerHTML = `
      <h4>${say('subStats', { noun: translate(`dash.intel.archetype.${key}`) })}</h4>
      <ul class="vh-intel-subs">${rows.join('')}</ul>
      <h4>${say('byDomain')}</h4>
      <div class="vh-intel-domains">${scored.length === 0 ? `<p class="ui-hint">${say('noBreakdown')}</p>` : ''}</div>
      ${hidden > 0 ? `<p class="ui-hint">${say('moreDomains', { n: hidden })}</p>` : ''}`;
    if (scored.length === 0) return;
    // The bars go into the element that the markup above has just created, so this has to come
    // last. Values are fractions, hence the fixed maximum of 1.
    renderBars(
      drill.querySelector<HTMLElement>('.vh-intel-domains')!,
      scored.slice(0, DOMAINS_SHOWN),
      { color: 'accent', labelCap: 34, max: 1, formatValue: formatPercent },
    );
  }

  function paintInsights(): void {
    // The same pool and turn go in on a relocalize, so only a new turn or a new pool is meant to
    // move the choice on.
    part('floating-letters').innerHTML = rotatingPick(insights, INSIGHTS_SHOWN, turn)
      .map(({ kind, textKey, values }, i) => {
        const text = translate(`insight.${textKey}`, values);
        return `<p class="vh-flag vh-flag-${kind}" style="--tx-flag-i: ${i}" data-flag-tick="${turn}"><i class="vh-flag-glyph"></i><span class="vh-flag-text">${escapeHtml(text)}</span></p>`;
      })
      .join('');
  }

  paint();

  return {
    showReading(next: IntelReading | undefined): void {
      reading = next;
      paint();
    },
    showInsights(pool: readonly Insight[]): void {
      insights = pool;
      // A new pool begins at its first turn. A running timer is not restarted, so that turn may
      // last less than the full 12 seconds.
      turn = 0;
      paintInsights();
    },
    /** The sentences only take turns while somebody can read them. */
    watch(isWatched: boolean): void {
      // Clearing first keeps a repeated `watch(true)` from leaving two timers running. Call
      // `watch(false)` before letting go of the view, or the interval goes on. `turn` is kept, so
      // watching again resumes where it stopped.
      clearInterval(timer);
      if (!isWatched) return;
      timer = setInterval(() => {
        turn++;
        paintInsights();
      }, TURN_MS);
    },
    // Texts that came from translate are fixed in the markup, so both parts are drawn anew from
    // the kept state.
    relocalize(): void {
      paint();
      paintInsights();
    },
  };
}
