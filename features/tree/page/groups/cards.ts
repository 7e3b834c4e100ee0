// The groups as cards, in the order in which they claim notes.

import { escapeHtml } from '#base/common/escape-html.ts';
import { FRAME_ICONS, iconHtml } from '#base/common/icons.ts';
import { eventBus } from '#base/page/event-bus.ts';
import { translate, translatePlural } from '#base/page/i18n.ts';
import { readStoredJson, writeStoredJson } from '#base/page/storage/index.ts';
import { askToConfirm } from '#base/ui/confirm-dialog.ts';
import { baseName } from '#vault/common/paths/entries.ts';
import {
  COLOR_GROUP_PALETTE,
  type ColorGroup,
  deleteColorGroup,
  listColorGroups,
  loadColorGroups,
  pathsCoveredByEach,
  saveColorGroups,
  updateColorGroup,
} from '#vault/page/color-groups.ts';
import { semanticColorOf, tintColor } from '#vault/page/semantic-colors.ts';

export interface GroupCardsOptions {
  dom: HTMLElement;
  /** Every note that a group could have. */
  notes(): readonly string[];
  titleOf(path: string): string;
  onEditMembers(group: ColorGroup): void;
  /** Shows the notes in the graph. */
  onFocusGraph?: ((paths: readonly string[]) => void) | undefined;
}

/** Notes in the preview of a group. */
const MOST_PREVIEWED = 24;
/** Members that a card lists: a proposed group may have thousands. */
const MOST_MEMBERS = 100;

export function createGroupCards(options: GroupCardsOptions) {
  const { dom, notes, titleOf } = options;
  const folded = new Set(storedFolded());
  let covered = new Map<string, readonly string[]>();

  dom.addEventListener('click', clicked);
  dom.addEventListener('dblclick', ({ target }) => {
    const group = groupOf(target);
    if (!group || (target as Element).closest('button, input, label')) return;
    const paths = covered.get(group.id) ?? [];
    if (paths.length === 0 || !options.onFocusGraph) return;
    options.onFocusGraph(paths);
    eventBus.emit('toast:info', {
      message: translate('groups.focusToast', { name: group.name }),
      sub: translatePlural('groups.cardNotes', paths.length),
    });
  });
  dom.addEventListener('input', ({ target }) => {
    const group = groupOf(target);
    const input = target as HTMLInputElement;
    if (!group || input.dataset.field !== 'color') return;
    updateColorGroup(group.id, { color: input.value });
    const card = cardOf(input)!;
    card.style.setProperty('--cgp-color', input.value);
    card.style.setProperty('--cgp-glow', tintColor(input.value, 0.5));
  });
  dom.addEventListener('change', ({ target }) => {
    const group = groupOf(target);
    const input = target as HTMLInputElement;
    if (!group || input.dataset.field !== 'name') return;
    const name = input.value || translate('groups.defaultNameFallback');
    updateColorGroup(group.id, { name });
    input.value = name;
  });
  dom.addEventListener('keydown', (event) => {
    const { key, target } = event;
    const group = groupOf(target);
    const step = { ArrowUp: -1, ArrowDown: 1 }[key];
    if (!group || !step || !(target as Element).matches('.cgp-card-grip')) return;
    event.preventDefault();
    const at = loadColorGroups().findIndex(({ id }) => id === group.id);
    const other = loadColorGroups()[at + step];
    if (!other) return;
    moveGroup(group.id, other.id);
    dom.querySelectorAll<HTMLElement>('.cgp-card-grip')[at + step]?.focus();
  });
  bindDrag();

  return { draw };

  function draw(): void {
    const groups = loadColorGroups();
    const paths = pathsCoveredByEach(
      groups.map(({ members }) => members),
      notes(),
    );
    covered = new Map(groups.map(({ id }, at) => [id, paths[at]!]));
    dom.innerHTML =
      groups.length === 0
        ? emptyMarkup()
        : groups.map((group) => cardMarkup(group, covered.get(group.id)!.length, folded)).join('');
  }

  async function remove(id: string, name: string): Promise<void> {
    const isSure = await askToConfirm({
      title: translate('groups.confirmDeleteGroup', { name }),
      body: '',
      okLabel: translate('groups.cardDelete'),
    });
    if (!isSure) return;
    deleteColorGroup(id);
    draw();
  }

  function clicked({ target }: MouseEvent): void {
    const group = groupOf(target);
    if (!group) return;
    const { id, name, members } = group;
    const button = (target as Element).closest<HTMLElement>('button');
    const { action, paletteColor, removeMember } = button?.dataset ?? {};
    if (action === 'toggle-collapse') fold(id);
    else if (action === 'add-notes') options.onEditMembers(group);
    else if (action === 'delete') {
      void remove(id, name);
    } else if (paletteColor) change(id, { color: paletteColor });
    else if (removeMember !== undefined) {
      change(id, { members: members.filter((member) => member !== removeMember) });
    } else if (!(target as Element).closest('button, input, label')) togglePreview(id);
  }

  function change(id: string, changes: Partial<ColorGroup>): void {
    updateColorGroup(id, changes);
    draw();
  }

  function fold(id: string): void {
    if (!folded.delete(id)) folded.add(id);
    writeStoredJson('COLOR_GROUPS_COLLAPSED', [...folded]);
    const card = cardWith(id)!;
    const isFolded = folded.has(id);
    card.classList.toggle('cgp-card-collapsed', isFolded);
    const button = card.querySelector<HTMLElement>('[data-action="toggle-collapse"]')!;
    button.ariaExpanded = String(!isFolded);
    button.title = button.ariaLabel = foldLabel(isFolded);
  }

  function togglePreview(id: string): void {
    const preview = cardWith(id)?.querySelector<HTMLElement>('.cgp-card-preview');
    if (!preview) return;
    preview.hidden = !preview.hidden;
    if (!preview.hidden) preview.innerHTML = previewMarkup(covered.get(id) ?? [], titleOf);
  }

  /** The dragged card takes the place of the one it is dropped on. */
  function bindDrag(): void {
    const unmark = (name: string) => {
      for (const card of dom.querySelectorAll(`.${name}`)) card.classList.remove(name);
    };
    dom.addEventListener('dragstart', ({ target, dataTransfer }) => {
      const card = cardOf(target);
      dataTransfer?.setData('text/plain', card?.dataset.id ?? '');
      card?.classList.add('cgp-dragging');
    });
    dom.addEventListener('dragover', (event) => {
      const card = cardOf(event.target);
      unmark('cgp-drag-over');
      if (!card || !dom.querySelector('.cgp-dragging')) return;
      event.preventDefault();
      card.classList.add('cgp-drag-over');
    });
    dom.addEventListener('dragleave', () => unmark('cgp-drag-over'));
    dom.addEventListener('dragend', () => unmark('cgp-dragging'));
    dom.addEventListener('drop', (event) => {
      event.preventDefault();
      unmark('cgp-drag-over');
      const dragged = event.dataTransfer?.getData('text/plain');
      const onto = cardOf(event.target)?.dataset.id;
      if (dragged && onto) moveGroup(dragged, onto);
    });
  }

  function moveGroup(id: string, onto: string): void {
    const groups = listColorGroups();
    const from = groups.findIndex((group) => group.id === id);
    const to = groups.findIndex((group) => group.id === onto);
    if (from === -1 || to === -1 || from === to) return;
    groups.splice(to, 0, ...groups.splice(from, 1));
    saveColorGroups(groups);
    draw();
  }

  function groupOf(target: EventTarget | null): ColorGroup | undefined {
    const id = cardOf(target)?.dataset.id;
    return loadColorGroups().find((group) => group.id === id);
  }

  function cardWith(id: string): HTMLElement | undefined {
    const cards = [...dom.querySelectorAll<HTMLElement>('.cgp-card')];
    return cards.find(({ dataset }) => dataset.id === id);
  }
}

function cardOf(target: EventTarget | null): HTMLElement | null {
  return (target as Element).closest<HTMLElement>('.cgp-card');
}

/** Groups that are gone leave nothing behind. */
function storedFolded(): string[] {
  const stored = readStoredJson<unknown>('COLOR_GROUPS_COLLAPSED', []);
  const ids = loadColorGroups().map(({ id }) => id);
  return Array.isArray(stored) ? ids.filter((id) => stored.includes(id)) : [];
}

function foldLabel(isFolded: boolean): string {
  return translate(isFolded ? 'groups.cardExpandMembers' : 'groups.cardCollapseMembers');
}

function cardMarkup(group: ColorGroup, count: number, folded: ReadonlySet<string>): string {
  const { id, name, color, members } = group;
  const { label, description } = semanticColorOf('knowledge', name, members[0]);
  const isFolded = folded.has(id);
  const say = (key: string) => escapeHtml(translate(key));
  const counted = (key: string, values = {}) => escapeHtml(translatePlural(key, count, values));
  const named = (key: string) => `title="${say(key)}" aria-label="${say(key)}"`;
  const fold = escapeHtml(foldLabel(isFolded));
  return `
    <div class="cgp-card ui-card${isFolded ? ' cgp-card-collapsed' : ''}" draggable="true" data-id="${escapeHtml(id)}" style="--cgp-color: ${escapeHtml(color)}" title="${counted('groups.cardTitleTip', { label })}">
      <div class="cgp-card-head">
        <span class="cgp-card-grip" tabindex="0" role="button" ${named('groups.cardMove')}>⋮⋮</span>
        <button type="button" class="cgp-card-fold" data-action="toggle-collapse" aria-expanded="${!isFolded}" title="${fold}" aria-label="${fold}">${FRAME_ICONS.down}</button>
        <label class="cgp-swatch"><span class="cgp-dot"></span><input type="color" data-field="color" value="${escapeHtml(color)}" aria-label="${say('groups.colorAria')}"></label>
        <input class="cgp-card-name" data-field="name" value="${escapeHtml(name)}" placeholder="${say('groups.cardNamePh')}" aria-label="${say('groups.cardNamePh')}">
        <button type="button" class="btn-icon btn-sm" data-action="add-notes" ${named('groups.cardEditMembers')}>⊕</button>
        <button type="button" class="btn-icon btn-sm cgp-icon-btn-danger" data-action="delete" ${named('groups.cardDelete')}>${iconHtml('close')}</button>
      </div>
      <div class="cgp-card-meta"><span class="cgp-badge">${escapeHtml(label)}</span> · ${counted('groups.cardNotes')} · ${escapeHtml(description)}</div>
      <div class="cgp-card-body">
        <div class="cgp-palette">${paletteMarkup(color)}</div>
        ${members.length === 0 ? `<p class="cgp-card-none">${say('groups.noMembers')}</p>` : membersMarkup(members)}
        <div class="cgp-card-preview" hidden></div>
      </div>
    </div>`;
}

export function paletteMarkup(current: string): string {
  return COLOR_GROUP_PALETTE.map(({ key, color }) => {
    const name = escapeHtml(translate(`palette.${key}`));
    const isCurrent = color.toLowerCase() === current.toLowerCase();
    return `<button type="button" class="cgp-palette-dot" data-palette-color="${color}" style="background: ${color}" title="${name}" aria-label="${name}" aria-pressed="${isCurrent}"></button>`;
  }).join('');
}

function membersMarkup(members: readonly string[]): string {
  const more = members.length - MOST_MEMBERS;
  const rest = more > 0 ? `<p>${escapeHtml(translate('groups.previewMore', { n: more }))}</p>` : '';
  return members.slice(0, MOST_MEMBERS).map(memberMarkup).join('') + rest;
}

function memberMarkup(member: string): string {
  const isFolder = member.endsWith('/') || !baseName(member).includes('.');
  const path = escapeHtml(member);
  const remove = escapeHtml(translate('groups.memberRemove'));
  return `<div class="cgp-member">${iconHtml(isFolder ? 'folder' : 'doc')}<span class="cgp-member-path">${path}</span><button type="button" class="btn-icon btn-sm" data-remove-member="${path}" title="${remove}" aria-label="${remove}">${iconHtml('close')}</button></div>`;
}

function previewMarkup(paths: readonly string[], titleOf: (path: string) => string): string {
  if (paths.length === 0) return escapeHtml(translate('groups.previewEmpty'));
  const rows = paths
    .slice(0, MOST_PREVIEWED)
    .map((path) => `<div title="${escapeHtml(path)}">${escapeHtml(titleOf(path))}</div>`);
  const more = paths.length - MOST_PREVIEWED;
  if (more > 0) rows.push(`<div>${escapeHtml(translate('groups.previewMore', { n: more }))}</div>`);
  return rows.join('');
}

function emptyMarkup(): string {
  const smart = translate('groups.aiSuggest');
  const newBtn = translate('groups.addGroup');
  return `<div class="cgp-empty ui-empty">${iconHtml('palette')}<strong>${escapeHtml(translate('groups.emptyTitle'))}</strong><p>${escapeHtml(translate('groups.emptySub', { smart, newBtn }))}</p></div>`;
}
