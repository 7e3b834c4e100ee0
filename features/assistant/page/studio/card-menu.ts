// The menu of what can be done with one page or script, where it was asked for.

import './card-menu.css';
import { createElement } from '#base/ui/markup.ts';
import { stepFocus } from '#base/ui/step-focus.ts';

export interface CardMenuEntry {
  id: string;
  label: string;
  isDangerous?: boolean;
  run(): void;
}

export type MenuPlace = HTMLElement | { x: number; y: number };

const GAP = 4;
const MARGIN = 8;

export function createPageCardMenu() {
  const dom = createElement(
    '<div class="ctl-menu np-menu" role="menu" data-i18n-aria-label="kivoPages.actions" hidden></div>',
  );
  document.body.append(dom);
  const listeners = new AbortController();
  const first = { capture: true, signal: listeners.signal };
  let opener: HTMLElement | undefined;

  window.addEventListener(
    'mousedown',
    ({ target }) => {
      if (!dom.contains(target as Node)) close();
    },
    first,
  );
  window.addEventListener('keydown', pressKey, first);

  function pressKey(event: KeyboardEvent): void {
    if (dom.hidden || event.isComposing) return;
    const step = ({ ArrowDown: 1, ArrowUp: -1 } as const)[event.key];
    if (event.key === 'Tab') close();
    if (event.key !== 'Escape' && !step) return;
    event.preventDefault();
    event.stopImmediatePropagation();
    if (step) {
      stepFocus([...dom.querySelectorAll('button')], step);
    } else {
      close();
      opener?.focus();
    }
  }

  function close(): void {
    dom.hidden = true;
  }

  return {
    open(entries: readonly CardMenuEntry[], place: MenuPlace): void {
      dom.replaceChildren(...entries.map(entryButton));
      dom.hidden = false;
      opener = place instanceof HTMLElement ? place : undefined;
      const { x, y } = place instanceof HTMLElement ? below(place) : place;
      const { width, height } = dom.getBoundingClientRect();
      dom.style.left = `${Math.max(MARGIN, Math.min(x, innerWidth - width - MARGIN))}px`;
      dom.style.top = `${Math.max(MARGIN, Math.min(y, innerHeight - height - MARGIN))}px`;
      dom.querySelector('button')?.focus();
    },
    close,
    destroy(): void {
      listeners.abort();
      dom.remove();
    },
  };

  function entryButton({ id, label, isDangerous, run }: CardMenuEntry): HTMLElement {
    const button = createElement(
      `<button type="button" class="ctl-item ${isDangerous ? 'ctl-item-danger' : ''}" role="menuitem"><span class="ctl-item-title"></span></button>`,
    );
    button.dataset.act = id;
    button.firstElementChild!.textContent = label;
    button.addEventListener('click', () => {
      close();
      opener?.focus(); // a question that follows gives it back
      run();
    });
    return button;
  }
}

function below(anchor: HTMLElement) {
  const { left, bottom } = anchor.getBoundingClientRect();
  return { x: left, y: bottom + GAP };
}
