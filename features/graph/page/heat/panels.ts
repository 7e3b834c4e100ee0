// Fills the panels beside the heat terrain. A page without them shows the terrain alone.

import type { GraphScene } from '../graph-scene.ts';
import type { GraphViewState } from '../view-state.ts';
import type { HeatModel } from './model.ts';
import './panels.css';
import { activityCurve, countHeat, heatIntensity, latestNotes, shortAge } from './stats.ts';

export interface HeatPanelOptions {
  graph: GraphScene;
  model: HeatModel;
  state: GraphViewState;
  selectNode(id: string): void;
  colorForNote(id: string): number;
  /** Another time was chosen. */
  onRange(days: number): void;
}

/**
 * Looked up anew at each call and null when the page lacks the element, so callers use `?.` or
 * test the result.
 */
const byId = (id: string) => document.getElementById(id);

/** Answers what writes everything anew. */
export function createHeatPanels(options: HeatPanelOptions): () => void {
  const { graph, model, state, selectNode, colorForNote, onRange } = options;
  const { nodes } = graph.data;

  // One listener on the container serves the tabs; `closest` finds the tab even when something
  // inside it was clicked.
  byId('heatmap-filter')?.addEventListener('click', ({ target }) => {
    const tab = (target as Element).closest<HTMLElement>('.hm-tab');
    const days = Number(tab?.dataset.range);
    // A click between tabs finds none and makes `days` NaN, which equals nothing, so the missing
    // tab needs its own test. A click on the range already in force stops here too.
    if (!tab || days === state.timeFilterDays) return;
    for (const each of document.querySelectorAll('.hm-tab')) {
      each.classList.toggle('on', each === tab);
      each.ariaPressed = String(each === tab);
    }
    // The choice is only reported: this code reads `state.timeFilterDays`, for the test above and
    // for the panels, but does not set it.
    onRange(days);
  });
  byId('hm-act-more')?.addEventListener('click', () => {
    // With 0 days `latestNotes` skips the age test, so the age function given here is not called.
    // The newest note of all time is taken, whatever range is chosen.
    const [latest] = latestNotes(nodes, () => 0, 0);
    if (latest) selectNode(latest.id);
  });
  byId('hm-act-rows')?.addEventListener('click', ({ target }) => {
    const row = (target as Element).closest<HTMLElement>('.hm-act-row');
    if (row?.dataset.id) selectNode(decodeURIComponent(row.dataset.id));
  });

  return () => {
    // With 2 high, 1 medium, 3 low and 4 inactive notes the intensity is 3 of 10, written as 30%.
    const counts = countHeat(model.values.values());
    write('hm-intens-val', `${heatIntensity(counts)}%`);
    write('hm-c-hi', counts.high);
    write('hm-c-med', counts.medium);
    write('hm-c-lo', counts.low);
    write('hm-c-inact', counts.inactive);
    const latest = latestNotes(nodes, model.ageOf, state.timeFilterDays);
    // The old rows are replaced, but clicks still work, since their listener sits on the
    // container.
    byId('hm-act-rows')?.replaceChildren(...latest.map(activityRow));
    drawCurve();
  };

  function activityRow({ id, title }: { id: string; title: string }): HTMLElement {
    const row = document.createElement('div');
    row.className = 'hm-act-row';
    row.dataset.id = encodeURIComponent(id);
    const dot = span('dot', '');
    // Without the padding a colour with little red would lose digits: 65408 is `ff80` in hex and
    // must become `#00ff80`.
    dot.style.background = `#${colorForNote(id).toString(16).padStart(6, '0')}`;
    row.append(dot, span('lbl', title), span('t', shortAge(model.ageOf(id))));
    return row;
  }

  function drawCurve(): void {
    const curve = byId('hm-spark');
    if (!curve) return;
    const ages = nodes.map(({ id }) => model.ageOf(id));
    const points = activityCurve(ages, state.timeFilterDays);
    // The curve runs from x 2 to 226 and stands on y 42, so the two extra corners of the polygon
    // close the area beneath it.
    curve.innerHTML = `<svg viewBox="0 0 228 44" preserveAspectRatio="none"><polygon points="2,42 ${points} 226,42"/><polyline points="${points}"/></svg>`;
  }
}

function write(id: string, value: string | number): void {
  const element = byId(id);
  if (element) element.textContent = String(value);
}

function span(className: string, text: string): HTMLElement {
  const element = document.createElement('span');
  element.className = className;
  element.textContent = text;
  return element;
}
