// The room that the frame leaves to the managed windows.

import type { WorkArea } from './rules.ts';

const DEFAULTS = {
  '--rail-w': 104,
  '--sidebar-w': 260,
  '--sidebar-w-wide': 420,
  '--chrome-h': 36,
  '--sheet-gap': 12,
} as const;

export function layoutPixels(name: keyof typeof DEFAULTS): number {
  const text = getComputedStyle(document.documentElement).getPropertyValue(name);
  const value = Number.parseFloat(text);
  return Number.isFinite(value) ? value : DEFAULTS[name];
}

export function workArea(): WorkArea {
  return { left: chromeLeftInset(), width: window.innerWidth - dockInset() };
}

/** What a panel docked at the right takes. */
function dockInset(): number {
  return Number.parseFloat(getComputedStyle(document.body).getPropertyValue('--wm-dock')) || 0;
}

/** The rail and the folder tree, as far as they are there. */
function chromeLeftInset(): number {
  const { classList } = document.body;
  const hasRail = ['tx-view-hub', 'tx-mode-map', 'tx-mode-explore'].some((name) =>
    classList.contains(name),
  );
  const rail = hasRail ? layoutPixels('--rail-w') : 0;
  if (classList.contains('with-folder-tree-wide')) return rail + layoutPixels('--sidebar-w-wide');
  return classList.contains('with-folder-tree') ? rail + layoutPixels('--sidebar-w') : rail;
}
