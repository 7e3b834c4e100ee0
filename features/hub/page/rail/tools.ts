// The tools that people put on the rail, and the menu in which they choose them.

import { escapeHtml } from '#base/common/escape-html.ts';
import { iconHtml, type UiIcon } from '#base/common/icons.ts';
import { listOf } from '#base/common/records.ts';
import { translate } from '#base/page/i18n.ts';
import { readStoredJson, writeStoredJson } from '#base/page/storage/index.ts';

interface RailTool {
  id: string;
  action: string;
  /** Stem of its name and tooltip. */
  textKey: string;
  icon: UiIcon;
  shortcut?: string;
}

/** In the order of the rail, whatever the order in which they were added. */
const RAIL_TOOLS: readonly RailTool[] = [
  { id: 'review', action: 'open-review', textKey: 'rail.revue', icon: 'revue' },
  { id: 'tensions', action: 'open-tensions', textKey: 'rail.tensions', icon: 'bolt' },
  {
    id: 'firmware',
    action: 'open-firmware',
    textKey: 'rail.firmware',
    icon: 'chip',
    shortcut: 'firmware',
  },
];

/** Three tools of earlier versions are one now. */
const LEGACY_TOOL_IDS: Readonly<Record<string, string>> = {
  inbox: 'review',
  weave: 'review',
  reorg: 'review',
};

export function readAddedToolIds(): string[] {
  const ids = listOf(readStoredJson<unknown>('RAIL_ADDED_TOOL_IDS', [])).map((id) =>
    typeof id === 'string' && Object.hasOwn(LEGACY_TOOL_IDS, id) ? LEGACY_TOOL_IDS[id] : id,
  );
  const known = RAIL_TOOLS.map(({ id }) => id);
  return [...new Set(ids)].filter((id): id is string => known.includes(id as string));
}

export function addRailTool(id: string): void {
  const added = readAddedToolIds();
  const isOffered = RAIL_TOOLS.some((tool) => tool.id === id);
  if (isOffered && !added.includes(id)) writeStoredJson('RAIL_ADDED_TOOL_IDS', [...added, id]);
}

export function removeRailTool(id: string): void {
  const added = readAddedToolIds();
  const left = added.filter((other) => other !== id);
  if (left.length < added.length) writeStoredJson('RAIL_ADDED_TOOL_IDS', left);
}

export function railToolLabel(id: string): string {
  const tool = RAIL_TOOLS.find((tool) => tool.id === id);
  return tool ? translate(`${tool.textKey}.label`) : '';
}

export function railToolsHtml(): string {
  const added = readAddedToolIds();
  const tools = RAIL_TOOLS.filter(({ id }) => added.includes(id));
  return tools
    .map(
      ({ id, action, textKey, icon, shortcut }) => `
        <button type="button" class="vh-rail-tab vh-rail-tab-action" data-action="${action}" data-rail-tool="${id}" data-i18n-title="${textKey}.tip" title="${escapeHtml(translate(`${textKey}.tip`))}" ${shortcut ? `data-shortcut-id="${shortcut}"` : ''}>
          ${iconHtml(icon)}<span class="vh-rail-label" data-i18n="${textKey}.label">${escapeHtml(translate(`${textKey}.label`))}</span>
        </button>`,
    )
    .join('');
}

export function addToolMenuHtml(): string {
  const added = readAddedToolIds();
  const rows = RAIL_TOOLS.map(({ id, textKey, icon }) => {
    const isOn = added.includes(id);
    const tip = translate(`rail.tools.${isOn ? 'rowRemove' : 'rowAdd'}`);
    const about = translate(`${textKey}.tip`).split(' — ').at(-1)!; // its name stands above
    return `
      <button type="button" class="vh-add-item vh-tool-item ctl-item ${isOn ? 'vh-tool-item-on' : ''}" role="menuitemcheckbox" aria-checked="${isOn}" data-toggle-tool="${id}" title="${escapeHtml(tip)}">
        <span class="ctl-item-ico">${iconHtml(icon)}</span>
        <span class="vh-add-item-label ctl-item-title">${escapeHtml(translate(`${textKey}.label`))}</span>
        <span class="vh-add-item-desc ctl-item-sub">${escapeHtml(about)}</span>
        <span class="vh-tool-item-mark ctl-item-aside">${iconHtml(isOn ? 'check' : 'plus')}</span>
      </button>`;
  });
  return `
    <p class="vh-add-group-label ctl-pop-head">${escapeHtml(translate('rail.tools.menuTitle'))}</p>
    ${rows.join('')}
    <p class="vh-add-group-hint ctl-pop-head">${escapeHtml(translate('rail.tools.menuHint'))}</p>`;
}
