// The three ways to look at the vault, and the marks by which the page knows which one holds.

import type { UiIcon } from '../common/icons.ts';
import {
  buildShortcutGroups,
  formatShortcut,
  SHORTCUTS,
  type ShortcutGroup,
} from '../common/shortcuts.ts';
import { translate } from './i18n.ts';
import { tellPage } from './page-events.ts';

export type ModeId = 'hub' | 'explore' | 'map';

export interface Mode {
  id: ModeId;
  icon: UiIcon;
  name: string;
  shortLabel: string;
  /** As this computer's users write it. */
  shortcut: string;
}

/** Their places are the digits of their shortcuts. */
export const MODES: readonly Mode[] = [
  mode('hub', 'chart', 'Hub', 'mod+1'),
  mode('explore', 'globe', 'Explore', 'mod+2'),
  mode('map', 'galaxy', 'Map', 'mod+3'),
];

export const DEFAULT_MODE = 'hub' satisfies ModeId;

// `focus` and `stark` are modes of earlier versions.
const MODE_CLASSES = ['explore', 'hub', 'map', 'focus', 'stark'].map((id) => `tx-mode-${id}`);

/** Marks the body and tells the page; whether the mode is new or known is the caller's business. */
export function applyMode(mode: string): void {
  const { body } = document;
  body.classList.remove(...MODE_CLASSES);
  body.classList.add(`tx-mode-${mode}`);
  body.dataset.orvaneMode = mode;
  tellPage('orvane:mode-change', { mode });
}

function modeShortcutEntries(): { id: ModeId; name: string; keys: string }[] {
  return MODES.map(({ id, name, shortcut }) => ({ id, name, keys: shortcut }));
}

/** All shortcuts in the interface language, the modes among those that work everywhere. */
export function shortcutOverlayGroups(): ShortcutGroup[] {
  const nav = modeShortcutEntries().map(({ id, name, keys }) => ({
    id: `mode-${id}`,
    keys,
    label: `${name} — ${translate(`mode.${id}.best`)}`,
  }));
  return buildShortcutGroups(translate, { nav }, SHORTCUTS);
}

function mode(id: ModeId, icon: UiIcon, name: string, spec: string): Mode {
  return { id, icon, name, shortLabel: name, shortcut: formatShortcut(spec) };
}
