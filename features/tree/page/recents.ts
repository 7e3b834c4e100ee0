// The Recent section: the notes changed last, and the colour groups that are alive in them.

import { escapeHtml } from '#base/common/escape-html.ts';
import { iconHtml, UI_ICONS } from '#base/common/icons.ts';
import { nameFilter } from '#base/common/prose/letters.ts';
import { currentLocale, translate } from '#base/page/i18n.ts';
import { rememberLast } from '#base/page/remember-last.ts';
import { isChatPath } from '#vault/common/chat-note.ts';
import { type ColorGroup, loadColorGroups, pathsCoveredByEach } from '#vault/page/color-groups.ts';
import { fileKindOf, fileKindStyleOf } from '#vault/page/file-kinds.ts';
import { isHiddenPath, readHiddenPaths } from '#vault/page/hidden-paths.ts';
import { matchesProvenanceView } from '#vault/page/provenance-view.ts';
import { type SemanticType, semanticColorOf } from '#vault/page/semantic-colors.ts';
import type { TreeNode } from './model.ts';
import type { RecentNote } from './options.ts';
import type { TreeState } from './state.ts';

const MOST_ROWS = 5;

interface LiveGroup {
  group: ColorGroup;
  type: SemanticType;
  noteIds: readonly string[];
}

export function createRecents(state: TreeState) {
  /** Whoever lists the groups again and again must not go through all notes each time. */
  const notesOfGroups = rememberLast(
    (groups: readonly ColorGroup[], tree: TreeNode, _hidden: unknown) => {
      const covered = pathsCoveredByEach(
        groups.map(({ members }) => members),
        tree.noteIds,
      );
      return new Map(
        groups.map(({ id }, at) => [id, covered[at]!.filter((id) => !isHiddenPath(id))]),
      );
    },
  );

  return { rows, markup, notesOf: (groupId: string) => groupNotes().get(groupId) ?? [] };

  function rows(): RecentNote[] {
    const isMeant = nameFilter(state.query.trim());
    return state.recents
      .filter(({ path }) => !isChatPath(path) && !isHiddenPath(path) && matchesProvenanceView(path))
      .filter((note) => isMeant(titleOf(note)))
      .slice(0, MOST_ROWS);
  }

  function markup(hasHistory: boolean): string {
    const chips = liveGroups().map(chipMarkup).join('');
    const notes = rows().map(rowMarkup).join('');
    return [
      chips && `<div class="ft-group-chips">${chips}</div>`,
      notes || emptyMarkup('tree.recents.empty'),
      hasHistory &&
        `<div class="ft-recents-foot"><button type="button" class="btn-ghost btn-sm ft-recents-history" aria-haspopup="dialog" data-recents-history data-i18n="tree.recents.history">${translate('tree.recents.history')}</button></div>`,
    ]
      .filter(Boolean)
      .join('');
  }

  /** Those that a search finds, and of these the ones with a recent note. */
  function liveGroups(): LiveGroup[] {
    const isMeant = nameFilter(state.query.trim());
    const recent = new Set(state.recents.map(({ path }) => path));
    const groups = loadColorGroups().map((group) => ({
      group,
      type: semanticColorOf('knowledge', group.name, group.members[0]),
      noteIds: groupNotes().get(group.id) ?? [],
    }));
    return groups
      .filter(({ group, type }) => isMeant(`${group.name}\n${type.label}`))
      .filter(({ noteIds }) => recent.size === 0 || noteIds.some((id) => recent.has(id)))
      .sort((a, b) => rankOf(a.group) - rankOf(b.group));
  }

  function groupNotes() {
    return notesOfGroups(loadColorGroups(), state.model, readHiddenPaths());
  }

  function rowMarkup(note: RecentNote): string {
    const path = escapeHtml(note.path);
    const { icon, color } = fileKindStyleOf(note.path);
    const selected = state.selection.has(note.path) ? ' ft-row-multisel' : '';
    return `<div class="ft-row ft-row-file ft-row-recent${selected}" data-sel-path="${path}" data-family="${fileKindOf(note.path)}" style="--ft-depth: 0; --ft-type-tint: ${color}"><button type="button" class="ft-row-btn" data-recent-path="${path}"><span class="tx-ic ft-icon ft-icon-file">${UI_ICONS[icon]}</span><span class="ft-name">${escapeHtml(titleOf(note))}</span></button></div>`;
  }

  function titleOf({ path, title }: RecentNote): string {
    return state.knowsNote(path) ? state.titleOf(path) : title || state.titleOf(path);
  }
}

export function emptyMarkup(key: string): string {
  return `<div class="ft-empty ft-empty-sm" data-i18n="${key}">${translate(key)}</div>`;
}

export function bannerMarkup(label: string | undefined, count: number): string {
  const clear = escapeHtml(translate('tree.focus.clear'));
  return `<div class="ft-focus-banner"><span class="ft-focus-icon">${iconHtml('target')}</span><span class="ft-focus-label">${escapeHtml(label || translate('tree.focus.defaultLabel'))}</span><span class="ft-focus-count"${count === 0 ? ' hidden' : ''}>${count.toLocaleString(currentLocale())}</span><button type="button" class="btn-icon btn-sm ft-focus-clear" title="${clear}" aria-label="${clear}">✕</button></div>`;
}

function chipMarkup({ group, type, noteIds }: LiveGroup): string {
  const name = group.name.replace(/^[^·]*·\s*/, '');
  const count = noteIds.length;
  return `<button type="button" class="ctl-chip ft-group-chip" data-group-id="${escapeHtml(group.id)}" title="${escapeHtml(type.description)}"><span class="ui-dot ft-group-dot" style="background: ${escapeHtml(group.color)}"></span><span class="ft-group-chip-name">${escapeHtml(name)}</span><span class="ft-group-chip-count"${count === 0 ? ' hidden' : ''}>${count.toLocaleString(currentLocale())}</span></button>`;
}

const PROJECTS = /(?:^|\/)(?:\d+\.\s*)?(?:projects?|projets?|proyectos?)\//i;
const MEDIA =
  /(?:^|\/)(?:\d+\.\s*)?(?:inbox|capture|captura|bandeja)\/|\/(?:sources?|fuentes?|media)\//i;

/** Knowledge first, then projects, then what came in. */
function rankOf({ members: [first = ''] }: ColorGroup): number {
  if (PROJECTS.test(first)) return 1;
  return MEDIA.test(first) ? 2 : 0;
}
