// Tabs over panels: one is open, arrows move between them, a line marks the open one.

import { nextElementNumber } from './element-ids.ts';

export interface TabStrip {
  /** `user`: the choice counts as the user's and is told to the caller. */
  select(index: number, options?: { focus?: boolean; user?: boolean }): void;
}

/** Tabs and panels belong together by rank; a panel may be missing. */
export function createTabStrip(
  strip: HTMLElement,
  tabs: readonly HTMLButtonElement[],
  panels: readonly HTMLElement[],
  onChange?: (index: number) => void,
): TabStrip {
  strip.role = 'tablist';
  const ink = document.createElement('span');
  ink.className = 'zr-tab-ink';
  ink.ariaHidden = 'true';
  strip.append(ink);
  tabs.forEach((tab, index) => {
    const number = nextElementNumber();
    const panel = panels[index];
    tab.type = 'button';
    tab.role = 'tab';
    tab.id = `zr-tab-${number}`;
    if (!panel) return;
    panel.id ||= `zr-tabpanel-${number}`;
    panel.role = 'tabpanel';
    panel.setAttribute('aria-labelledby', tab.id);
    tab.setAttribute('aria-controls', panel.id);
  });

  const select: TabStrip['select'] = (index, { focus = false, user = false } = {}) => {
    const chosen = tabs[index];
    if (!chosen) return;
    for (const tab of tabs) {
      tab.ariaSelected = String(tab === chosen);
      tab.tabIndex = tab === chosen ? 0 : -1;
    }
    panels.forEach((panel, rank) => {
      panel.hidden = rank !== index;
    });
    placeInk();
    if (focus) chosen.focus();
    if (user) onChange?.(index);
  };

  function current(): number {
    return tabs.findIndex((tab) => tab.ariaSelected === 'true');
  }

  function placeInk(): void {
    const tab = tabs[Math.max(0, current())];
    if (!tab) return;
    ink.style.transform = `translateX(${tab.offsetLeft}px) scaleX(${Math.max(1, tab.offsetWidth)})`;
  }

  strip.addEventListener('click', (event) => {
    const index = tabs.findIndex((tab) => tab.contains(event.target as Node));
    if (index === -1) return;
    event.stopPropagation();
    select(index, { user: true });
  });
  strip.addEventListener('keydown', (event) => {
    const last = tabs.length - 1;
    const at = current();
    const target = {
      ArrowRight: at === last ? 0 : at + 1,
      ArrowLeft: at <= 0 ? last : at - 1,
      Home: 0,
      End: last,
    }[event.key];
    if (target === undefined) return;
    event.preventDefault();
    select(target, { focus: true, user: true });
  });
  requestAnimationFrame(() => {
    placeInk();
    strip.classList.add('zr-tabs-ready');
  });
  return { select };
}
