// Makes a card of two functions: one reads what it shows, the other draws that. A refresh overtakes the
// one before it, and a card that is gone reads and draws no more.

import { eventBus } from '#base/page/event-bus.ts';
import { translate } from '#base/page/i18n.ts';
import { readStoredJson } from '#base/page/storage/index.ts';
import { redrawMarkup } from '#base/ui/redraw.ts';
import { configIn } from '../../../common/dashboard/layout.ts';
import type { WidgetConfig } from '../../../common/dashboard/placement.ts';
import type { HubOptions } from '../../options.ts';
import type { DashboardWidget } from './definition.ts';
import { keepCardData, keptCardData } from './kept-data.ts';

export interface Card {
  /** Of this card; that of its kind, and a number from the second one on. */
  id: string;
  host: HubOptions;
  /** What its settings say. */
  config(): WidgetConfig;
  refresh(): Promise<void>;
  /** What it shows changed elsewhere: it is read again once somebody can see it. */
  becomeOld(): void;
}

export interface CardBody<Data> {
  /**
   * Undefined means that nothing can be said yet: the card stays as it is. Texts come in the language of
   * the draw, so data holds none. `signal` ends with the next refresh and with the card.
   */
  read(card: Card, signal: AbortSignal): Data | undefined | Promise<Data | undefined>;
  /** Markup, in which everything that comes from data is escaped. */
  draw(data: Data, card: Card): string;
  /** For what markup cannot say, such as a chart; after every draw. */
  finish?(body: HTMLElement, data: Data, card: Card): void;
  /** A click on an element with `data-act`. */
  act?(action: string, data: Data, card: Card): void;
  /** Once for the card, before it reads. What is subscribed here ends with the signal. */
  start?(card: Card, signal: AbortSignal): void;
  /** What was read is shown at once after the next start: it must be plain and small. */
  isKept?: true;
}

const SKELETON = `
  <div class="dash-w-skel" aria-hidden="true">
    <i class="ui-skel dash-w-skel-num"></i><i class="ui-skel"></i><i class="ui-skel is-short"></i>
  </div>`;

export function createWidget<Data>(body: CardBody<Data>) {
  return (host: HubOptions, id: string): DashboardWidget => {
    const life = new AbortController();
    let element: HTMLElement | undefined;
    let shown: { data: Data } | undefined;
    let reading: AbortController | undefined;

    const card: Card = {
      id,
      host,
      config: () => configIn(readStoredJson<unknown>('DASHBOARD_LAYOUT', null), id),
      refresh,
      becomeOld: () => eventBus.emit('widget:refresh', { id }),
    };

    function show(data: Data): void {
      if (!element) return;
      shown = { data };
      const hadFocus = element.contains(document.activeElement);
      redrawMarkup(element, body.draw(data, card));
      body.finish?.(element, data, card);
      // A card that shows something else goes on to be used by keyboard.
      const isLost = hadFocus && !element.contains(document.activeElement);
      if (isLost) element.querySelector<HTMLElement>('button, a, input')?.focus();
    }

    /** False for what an earlier version kept in another form. */
    function canShow(data: Data): boolean {
      try {
        show(data);
        return true;
      } catch {
        shown = undefined;
        return false;
      }
    }

    async function refresh(): Promise<void> {
      if (!element || life.signal.aborted) return;
      reading?.abort();
      const { signal } = (reading = new AbortController());
      try {
        const data = await body.read(card, signal);
        if (signal.aborted || data === undefined) return;
        show(data);
        if (body.isKept) keepCardData(id, data);
      } catch (error) {
        if (signal.aborted) return;
        console.warn(`[dashboard] widget "${id}" refresh failed:`, error);
        shown = undefined;
        element.innerHTML = `<div class="dash-w-empty"><p class="dash-w-empty-t" data-i18n="dashgrid.widget.error">${translate('dashgrid.widget.error')}</p></div>`;
      }
    }

    return {
      render(into: HTMLElement): void {
        const isFirst = !element;
        element = into;
        const known = shown ?? (body.isKept && keptCardData<Data>(id));
        if (!known || !canShow(known.data)) element.innerHTML = SKELETON;
        if (!isFirst) return;
        into.addEventListener('click', ({ target }) => {
          const action = (target as Element).closest<HTMLElement>('[data-act]')?.dataset.act;
          if (action && shown) body.act?.(action, shown.data, card);
        });
        body.start?.(card, life.signal);
      },
      refresh,
      destroy(): void {
        life.abort();
        reading?.abort();
        element?.replaceChildren();
        element = undefined;
      },
    };
  };
}

/** While cards are moved, a click on one that is a button as a whole means the card. */
export function isArranging(): boolean {
  return document.querySelector('.dash-arranging') !== null;
}
