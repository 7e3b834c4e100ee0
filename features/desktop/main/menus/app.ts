// The application's menu: its main places, each with the key that leads there too.

import { isRecord } from '#base/common/records.ts';
import { formatShortcut } from '#base/common/shortcuts.ts';
import type { AppMenuLabels } from '#contract/channels/desktop.ts';
import type { MenuItem } from '#shell/types.ts';

/** Shown beside the rows. The keys stay with the pages. */
const APP_MENU_ACCELERATOR: Readonly<Record<string, string>> = {
  askKivo: 'mod+L',
  newNote: 'mod+N',
  resurface: 'mod+alt+R',
  settings: 'mod+,',
};

/** What the main page is told when a row is chosen. */
export const APP_MENU_CHANNEL = {
  askKivo: 'app:openCommandBar',
  newNote: 'app:newNote',
  addDocument: 'app:openIngest',
  resurface: 'resurface:open',
  settings: 'settings:open',
} as const;

const GROUPS = [['askKivo', 'newNote', 'addDocument', 'resurface'], ['settings']] as const;

export function isValidMenuLabels(value: unknown): value is AppMenuLabels {
  if (!isRecord(value)) return false;
  const rows = Object.keys(APP_MENU_CHANNEL).map((id) => value[id]);
  return (
    [value.kivo, ...rows].every((label) => label === undefined || typeof label === 'string') &&
    rows.some((label) => typeof label === 'string' && label.trim() !== '')
  );
}

/** What has no label is left out. */
export function kivoMenuRows(labels: AppMenuLabels): MenuItem[] {
  const groups = GROUPS.map((ids) =>
    ids.flatMap((id) => {
      const label = labels[id]?.trim();
      const spec = APP_MENU_ACCELERATOR[id];
      return label ? [{ id, label, ...(spec && { accelerator: formatShortcut(spec) }) }] : [];
    }),
  ).filter((group) => group.length > 0);
  return groups.flatMap((group, at) =>
    at === 0 ? group : [{ id: 'separator', kind: 'separator' }, ...group],
  );
}

/** The rows are the assistant's submenu. Until it is there to be talked to, they stand by themselves. */
export function buildAppMenuTemplate(labels: AppMenuLabels, quit: string): MenuItem[] {
  const items = kivoMenuRows(labels);
  const label = labels.kivo?.trim() || 'Kivo';
  return [
    ...(labels.askKivo?.trim() ? [{ id: 'kivo', kind: 'submenu', label, items } as const] : items),
    { id: 'separator', kind: 'separator' },
    { id: 'quit', label: quit },
  ];
}
