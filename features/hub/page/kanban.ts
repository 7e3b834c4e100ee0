// The view of that list: a click moves a task on, the foot of each column takes new ones.

import { escapeHtml } from '#base/common/escape-html.ts';
import { translate } from '#base/page/i18n.ts';
import { createElement } from '#base/ui/markup.ts';
import { redrawMarkup } from '#base/ui/redraw.ts';
import { addKanbanCard, KANBAN_COLUMNS, readKanbanCards } from './kanban-store.ts';

const LABEL_LENGTH = 140;

export function renderKanban(root: HTMLElement): void {
  const cards = readKanbanCards();
  const tip = 'kanban.card.advanceTip';
  for (const column of KANBAN_COLUMNS) {
    const list = root.querySelector<HTMLElement>(`[data-slot="kanban-${column}"]`);
    const count = root.querySelector<HTMLElement>(`[data-slot="kanban-${column}-count"]`);
    if (!list || !count) continue;
    const own = cards.filter(({ col }) => col === column);
    count.textContent = String(own.length);
    count.hidden = own.length === 0;
    const rows = own.map(
      ({ id, label }) =>
        `<button type="button" class="vh-kanban-card" data-kb-id="${escapeHtml(id)}" title="${translate(tip)}" data-i18n-title="${tip}">${escapeHtml(label)}</button>`,
    );
    redrawMarkup(list, rows.join(''));
  }
}

/** In place of the button that asked for it. Leaving it keeps what was typed, Escape does not. */
export function openKanbanInput(root: HTMLElement, button: HTMLElement): void {
  const column = button.dataset.kanbanAdd!;
  const label = translate('kanban.addPlaceholder');
  const input = createElement<HTMLInputElement>(
    `<input class="vh-kanban-input ctl-field" maxlength="${LABEL_LENGTH}" placeholder="${label}" aria-label="${label}">`,
  );
  let isOver = false;
  const end = (keeps: boolean) => {
    if (isOver) return; // taking the input away makes it lose the focus
    isOver = true;
    const wasFocused = document.activeElement === input;
    input.replaceWith(button);
    if (wasFocused) button.focus();
    const text = input.value.trim();
    if (!keeps || text === '') return;
    addKanbanCard(column, text);
    renderKanban(root);
  };
  input.addEventListener('keydown', (event) => {
    if (event.isComposing || (event.key !== 'Enter' && event.key !== 'Escape')) return;
    event.preventDefault();
    event.stopPropagation();
    end(event.key === 'Enter');
  });
  input.addEventListener('blur', () => end(true));
  button.replaceWith(input);
  input.focus();
}
