// The catalogue of cards, each drawn in its own proportions.

import './picker.css';
import { escapeHtml } from '#base/common/escape-html.ts';
import { iconHtml } from '#base/common/icons.ts';
import { translate } from '#base/page/i18n.ts';
import { redrawMarkup } from '#base/ui/redraw.ts';
import { stepFocus } from '#base/ui/step-focus.ts';
import { MAX_WIDGETS_PER_BOARD } from '../../common/dashboard/placement.ts';
import { baseWidgetId, WIDGETS, widgetDescription, widgetLabel } from '../cards/index.ts';
import { WIDGET_CATEGORIES, type WidgetDefinition } from '../cards/kit/definition.ts';

interface PickerOptions {
  /** The cards on the board. */
  taken: readonly string[];
  /**
   * Gets the id of a kind from the catalogue. The picker does not redraw itself afterwards: counts
   * and disabled entries change when `showPicker` is called again with the new `taken`.
   */
  add(kindId: string): void;
}

/** One that goes online is added by a second click. */
let armed: string | undefined;

/**
 * Serves both to open the picker and to bring an open one up to date. The handlers are set as
 * properties, so a second call replaces them instead of adding more, and they use the latest
 * options.
 */
export function showPicker(picker: HTMLElement, options: PickerOptions): void {
  const wasHidden = picker.hidden;
  const items = () => [...picker.querySelectorAll<HTMLButtonElement>('.dash-picker-item')];
  // Noted before the redraw, which may disable the focused entry. It is -1 when the focus is not
  // on an entry.
  const focused = items().indexOf(document.activeElement as HTMLButtonElement);
  // A confirmation half given does not outlast closing, but it survives a redraw while open.
  if (wasHidden) armed = undefined;
  const draw = () => redrawMarkup(picker, pickerHtml(options.taken));
  draw();
  picker.onclick = ({ target }) => {
    // The click may land on the name or the drawing inside a button, hence the search upwards.
    const id = (target as Element).closest<HTMLElement>('[data-add]')?.dataset.add;
    const widget = WIDGETS.find((widget) => widget.id === id);
    if (!widget) return;
    // For a widget that asks first, the first click finds another id or none in `armed`, stores
    // its own and redraws with the question. The second finds its own id, clears it and adds. A
    // click on a different widget in between takes the confirmation back.
    const mustConfirm = widget.confirmOnAdd && armed !== widget.id;
    armed = mustConfirm ? widget.id : undefined;
    if (mustConfirm) draw();
    else options.add(widget.id);
  };
  picker.onkeydown = (event) => {
    const step = { ArrowDown: 1, ArrowUp: -1 }[event.key] as 1 | -1 | undefined;
    if (!step) return;
    // Keeps the arrow keys from scrolling the sheet as well.
    event.preventDefault();
    // Entries count as one column when their left edges are equal. Measuring at each key press
    // keeps this right when the layout changes.
    const column = document.activeElement!.getBoundingClientRect().left;
    const isNear = (item: HTMLElement) => item.getBoundingClientRect().left === column;
    stepFocus(
      items().filter((item) => isFree(item) && isNear(item)),
      step,
    );
  };
  // Must precede the `focus` call at the end, since a hidden element cannot take the focus.
  picker.hidden = false;
  document.body.classList.add('dash-picking');
  // A card that was just added cannot be added again: the nearest one takes over the focus.
  const distance = (item: HTMLButtonElement) => Math.abs(items().indexOf(item) - focused);
  // Say entry 4 had the focus and is now disabled: 3 and 5 are both one step away, and the stable
  // sort keeps 3 first. On opening, `focused` is normally -1, so the first free entry wins.
  const [next] = items()
    .filter(isFree)
    .sort((a, b) => distance(a) - distance(b));
  // When an open picker is redrawn while the focus is elsewhere, it stays there. With every entry
  // disabled there is no `next` and nothing happens.
  if (wasHidden || focused >= 0) next?.focus();
}

const isFree = ({ disabled }: HTMLButtonElement) => !disabled;

function pickerHtml(taken: readonly string[]): string {
  // The limit counts all cards on the board, several of one kind included.
  const isFull = taken.length >= MAX_WIDGETS_PER_BOARD;
  const sections = WIDGET_CATEGORIES.map((category) => {
    // Ids on the board are brought back to their kind before counting, so that copies of one
    // widget add up.
    const entries = WIDGETS.filter((widget) => widget.category === category).map((widget) =>
      entryHtml(widget, taken.filter((id) => baseWidgetId(id) === widget.id).length, isFull),
    );
    return `<h3>${translate(`dashgrid.cat.${category}`)}</h3><div class="dash-picker-list">${entries.join('')}</div>`;
  });
  const close = translate('dashgrid.picker.close');
  const values = { n: taken.length, max: MAX_WIDGETS_PER_BOARD };
  const full = isFull
    ? `<p class="dash-picker-full">${escapeHtml(translate('dashgrid.picker.full', { n: MAX_WIDGETS_PER_BOARD }))}</p>`
    : '';
  return `
    <header class="tx-head">
      <span class="tx-title">${translate('dashgrid.picker.title')}</span>
      <span class="tx-tag">${translate('dashgrid.picker.used', values)}</span>
      <button type="button" class="ctl-close" data-act="close-picker" aria-label="${close}" title="${close}">${iconHtml('close')}</button>
    </header>
    <div class="tx-body">${full}${sections.join('')}</div>`;
}

/**
 * Reads `armed` as well as its parameters, which is why a click that arms an entry needs a redraw
 * to show the question.
 */
function entryHtml(widget: WidgetDefinition, count: number, isFull: boolean): string {
  const { id, size, multiple, confirmOnAdd } = widget;
  const isArmed = confirmOnAdd !== undefined && armed === id;
  const name = isArmed ? translate(confirmOnAdd.titleKey) : widgetLabel(widget);
  const line = isArmed ? translate(confirmOnAdd.bodyKey) : widgetDescription(widget);
  const isAdded = count > 0 && !multiple;
  // With a count of 2, a widget allowed several times shows "2" and stays open to clicks; one
  // allowed once is marked as added and disabled from the first. A count of 0 leaves no badge.
  const badge = isAdded ? translate('dashgrid.picker.added') : count > 0 ? String(count) : '';
  return `
    <button type="button" class="dash-picker-item ${isArmed ? 'is-arming' : ''} ${isAdded ? 'is-added' : ''}" data-add="${id}" ${isAdded || isFull ? 'disabled' : ''}>
      <i style="--w: ${size[0]}; --h: ${size[1]}" aria-hidden="true"></i>
      <span><b>${escapeHtml(name)}</b><small>${escapeHtml(line)}</small></span>
      ${badge ? `<em>${escapeHtml(badge)}</em>` : ''}
    </button>`;
}
