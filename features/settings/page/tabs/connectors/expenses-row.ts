// What the user pays each month, typed once.

import { escapeHtml } from '#base/common/escape-html.ts';
import { isNumber, isRecord, listOf } from '#base/common/records.ts';
import { currentLocale, translate } from '#base/page/i18n.ts';
import { redrawInPlace } from '#base/ui/redraw.ts';
import { actionButton } from '../../rows.ts';
import type { SettingsTabContext } from '../../tab.ts';
import { bodyNote } from './fields.ts';
import { type ConnectorRow, createRowFrame, sourceText } from './row.ts';
import { refreshFiguresSoon } from './sources.ts';

interface Expense {
  label: string;
  /** In the user's own currency. */
  amount: number;
}

const text = (name: string, values?: Record<string, string>) =>
  sourceText('fixedExpenses', name, values);

export function createExpensesRow({ getSettings, save }: SettingsTabContext): ConnectorRow {
  const stored = () => getSettings().connectors.fixedMonthlyExpenses;
  let known = stored();
  /** A new line is stored with the next change of any. */
  let expenses = readExpenses(known);
  const list = document.createElement('div');
  list.className = 'conn-expenses';
  list.dataset.connExpensesList = '';
  const add = actionButton(text('add'), () => {
    expenses.push({ label: '', amount: 0 });
    draw();
    list.querySelector<HTMLElement>('.conn-expense:last-child input')?.focus();
  });
  add.className = 'btn-ghost btn-sm conn-add';
  add.dataset.connExpensesAdd = '';
  const frame = createRowFrame('fixedExpenses', [bodyNote(text('intro')), list, add]);

  list.addEventListener('change', ({ target }) => {
    const input = target as HTMLInputElement;
    const expense = expenses[placeOf(input)];
    if (!expense) return;
    if ('expenseLabel' in input.dataset) expense.label = input.value;
    else {
      expense.amount = readAmount(input.value);
      input.value = writtenAmount(expense.amount);
    }
    void keep();
  });
  list.addEventListener('click', ({ target }) => {
    const button = (target as Element).closest<HTMLElement>('[data-expense-remove]');
    if (!button) return;
    expenses.splice(placeOf(button), 1);
    redrawInPlace(list, draw);
    if (expenses.length === 0) add.focus();
    void keep();
  });
  draw();
  return {
    dom: frame.dom,
    update(): void {
      if (JSON.stringify(stored()) === JSON.stringify(known)) return;
      known = stored();
      if (JSON.stringify(known) === JSON.stringify(expenses)) return;
      expenses = readExpenses(known);
      redrawInPlace(list, draw);
    },
  };

  async function keep(): Promise<void> {
    showTotal();
    const sent = structuredClone(expenses);
    if (await save({ connectors: { fixedMonthlyExpenses: sent } })) return refreshFiguresSoon();
    expenses = readExpenses(stored());
    redrawInPlace(list, draw);
  }

  function draw(): void {
    list.innerHTML = expenses.map(expenseHtml).join('');
    showTotal();
  }

  function showTotal(): void {
    const total = expenses.reduce((sum, { amount }) => sum + amount, 0);
    const digits = { minimumFractionDigits: 2, maximumFractionDigits: 2 };
    const shown = total.toLocaleString(currentLocale(), digits);
    frame.say(text('total', { total: shown }), translate('settings.connectors.manage'));
  }
}

function placeOf(part: HTMLElement): number {
  return Number(part.closest<HTMLElement>('[data-expense-row]')?.dataset.expenseRow);
}

/** The file may have been edited by hand. */
function readExpenses(stored: unknown): Expense[] {
  return listOf(stored)
    .filter(isRecord)
    .map(({ label, amount }) => ({
      label: typeof label === 'string' ? label : '',
      amount: isNumber(amount) ? amount : 0,
    }));
}

/** With a comma or a point, whatever the browser's language: a number field would drop the other one. */
function readAmount(typed: string): number {
  const text = typed.replace(/[^\d.,-]/g, '');
  const cents = /[.,](\d{1,2})$/.exec(text);
  const whole = text.slice(0, cents?.index).replace(/[.,]/g, '');
  return Number(`${whole}.${cents?.[1] ?? 0}`) || 0;
}

function writtenAmount(amount: number): string {
  return amount.toLocaleString(currentLocale(), { useGrouping: false, maximumFractionDigits: 2 });
}

function expenseHtml({ label, amount }: Expense, place: number): string {
  const say = (name: string) => escapeHtml(text(name));
  return `
    <div class="conn-expense" data-expense-row="${place}">
      <input class="ctl-field" data-expense-label value="${escapeHtml(label)}" placeholder="${say('labelPlaceholder')}" aria-label="${say('labelPlaceholder')}">
      <input class="ctl-field" inputmode="decimal" data-expense-amount value="${writtenAmount(amount)}" aria-label="${say('amount')}">
      <button type="button" class="btn-icon btn-sm" data-expense-remove aria-label="${say('remove')}" title="${say('remove')}">×</button>
    </div>`;
}
