// Which models answer each kind of call, and in which order they are tried.

import { escapeHtml } from '#base/common/escape-html.ts';
import { utcDateIso } from '#base/common/local-date.ts';
import { currentLocale, nameAndValue, translate } from '#base/page/i18n.ts';
import { askToConfirm } from '#base/ui/confirm-dialog.ts';
import { createElement, textElement } from '#base/ui/markup.ts';
import type { Settings } from '#contract/channels/settings.ts';
import type { TextValues } from '#contract/texts/lookup.ts';
import {
  isProviderConfigured,
  providerDisplayName,
  providersWithKeys,
} from '#features/models/common/configured.ts';
import {
  modelLabel,
  modelOptionLabel,
  modelPriceShortText,
  modelPriceText,
  modelRetirement,
} from '#features/models/common/labels.ts';
import { routingForModel } from '#features/models/common/routing.ts';
import type { LlmTier } from '#features/models/common/types.ts';
import { ROUTING_TIERS, routingCandidates } from '../../common/model-routes.ts';
import { intro } from '../rows.ts';
import type { SettingsTab, SettingsTabContext } from '../tab.ts';

const text = (key: string, values?: Record<string, string>) =>
  translate(`settings.routing.${key}`, values);

const MOVES = {
  up: { sign: '▲', title: 'moveUp', by: -1 },
  down: { sign: '▼', title: 'moveDown', by: 1 },
  remove: { sign: '✕', title: 'remove', by: 0 },
} as const;
type Move = keyof typeof MOVES;

export const routingTab: SettingsTab = {
  id: 'routing',
  labelKey: 'settings.tab.routing',
  words: 'modèle modèles model models modelo modelos llm ia ai',
  render,
  /** Another key or server changes which models can be chosen. */
  follows: ['apiKeys', 'qwenLocal', 'models'],
};

function render({ pane, getSettings, save, scrollToTab }: SettingsTabContext): void {
  const settings = getSettings();
  const today = utcDateIso();
  const chains = { ...settings.routing };
  const rows = new Map(ROUTING_TIERS.map((tier) => [tier, tierRow(tier)]));
  pane.replaceChildren(intro('settings.routing.intro'), presets(), ...rows.values());
  draw(ROUTING_TIERS);

  /** Shows at once; what the settings refuse is taken back. */
  async function change(next: Settings['routing']): Promise<void> {
    const tiers = ROUTING_TIERS.filter((tier) => next[tier]);
    const before = { ...chains };
    Object.assign(chains, next);
    draw(tiers);
    if (await save({ routing: next })) return;
    // A later change of the same chain stays.
    for (const tier of tiers) if (chains[tier] === next[tier]) chains[tier] = before[tier] ?? [];
    draw(tiers);
  }

  function presets(): HTMLElement {
    const dom = createElement(`<div class="set-presets">
      <span>${escapeHtml(text('providersLabel'))}</span>
      <div class="set-buttons"></div>
      <button type="button" class="btn-ghost btn-sm" data-action="reset">${escapeHtml(text('resetAll'))}</button>
    </div>`);
    const reset = dom.querySelector('button')!;
    reset.title = text('resetTip');
    reset.addEventListener('click', async () => {
      if (await confirmClear()) void change(Object.fromEntries(ROUTING_TIERS.map((t) => [t, []])));
    });
    const providers = providersWithKeys(settings);
    const choices = dom.querySelector('.set-buttons')!;
    for (const id of providers) {
      const provider = providerDisplayName(id);
      const button = document.createElement('button');
      Object.assign(button, {
        type: 'button',
        className: 'btn-secondary btn-sm',
        textContent: provider,
      });
      button.title = text('providerHint', { provider });
      button.addEventListener('click', () => {
        void change(routingForModel(settings.models, id, {}));
      });
      choices.append(button);
    }
    if (providers.length > 0) return dom;
    const configure = document.createElement('button');
    Object.assign(configure, { type: 'button', className: 'btn-secondary btn-sm' });
    configure.textContent = text('configureKeys');
    configure.addEventListener('click', () => scrollToTab('keys'));
    choices.replaceWith(text('noProvider'), configure);
    return dom;
  }

  function tierRow(tier: LlmTier): HTMLElement {
    const label = text(`tier.${tier}.label`);
    const dom = createElement(`<div class="set-route-row" data-tier="${tier}">
      <div><b>${escapeHtml(label)}</b><p class="ui-hint">${escapeHtml(text(`tier.${tier}.hint`))}</p></div>
      <select class="ctl-field ctl-sm"></select>
      <ol class="set-chain"></ol>
    </div>`);
    const add = dom.querySelector('select')!;
    const candidates = routingCandidates(settings, tier);
    add.ariaLabel = nameAndValue(label, text('addOption'));
    add.disabled = candidates.length === 0;
    add.append(new Option(text('addOption'), ''));
    for (const id of candidates) {
      add.append(new Option(modelOptionLabel(settings, id, today, translateNumbers), id));
    }
    // Closed, the list would take the first model at the first press of an arrow.
    add.addEventListener('keydown', (event) => {
      if (event.altKey || !['ArrowDown', 'ArrowUp'].includes(event.key)) return;
      event.preventDefault();
      add.showPicker();
    });
    add.addEventListener('change', () => {
      const id = add.value;
      add.value = '';
      const chain = chains[tier] ?? [];
      if (id && !chain.includes(id)) void change({ [tier]: [...chain, id] });
    });
    dom.querySelector('ol')!.addEventListener('click', ({ target }) => {
      const button = (target as Element).closest<HTMLButtonElement>('button');
      if (button) moveChip(tier, Number(button.value), button.dataset.move as Move);
    });
    return dom;
  }

  function moveChip(tier: LlmTier, at: number, move: Move): void {
    const chain = [...(chains[tier] ?? [])];
    const [id] = chain.splice(at, 1);
    const to = at + MOVES[move].by;
    if (move !== 'remove') chain.splice(to, 0, id!);
    void change({ [tier]: chain });
    focusChip(tier, Math.min(to, chain.length - 1), move);
  }

  /** Whoever uses the keyboard goes on where they were. */
  function focusChip(tier: LlmTier, at: number, move: Move): void {
    const row = rows.get(tier)!;
    const buttons = [...row.querySelectorAll<HTMLButtonElement>(`li:nth-child(${at + 1}) button`)];
    const same = buttons.find((button) => button.dataset.move === move && !button.disabled);
    (same ?? buttons.find(({ disabled }) => !disabled) ?? row.querySelector('select'))?.focus();
  }

  function draw(tiers: readonly LlmTier[]): void {
    for (const tier of tiers) {
      const chain = chains[tier] ?? [];
      const chips = chain.map((id, at) => chip(id, at, at === chain.length - 1));
      rows
        .get(tier)!
        .querySelector('ol')!
        .replaceChildren(...chips);
    }
  }

  function chip(id: string, at: number, isLast: boolean): HTMLElement {
    const dom = document.createElement('li');
    const entry = Object.hasOwn(settings.models, id) ? settings.models[id] : undefined;
    const isAvailable = entry !== undefined && isProviderConfigured(settings, entry.provider);
    const retirement = modelRetirement(settings, id, today);
    const name = [modelLabel(settings, id), modelPriceShortText(settings, id, translateNumbers)];
    const facts = [
      id,
      modelPriceText(settings, id, translateNumbers),
      retirement && text('retires', { date: retirement.date }),
    ];
    dom.className = 'ctl-chip set-chip';
    dom.classList.toggle('is-unavailable', !isAvailable);
    dom.title = isAvailable ? facts.filter(Boolean).join(' · ') : text('unavailable');
    const buttons = (Object.keys(MOVES) as Move[]).map((move) => {
      const button = document.createElement('button');
      const title = text(MOVES[move].title);
      Object.assign(button, { type: 'button', value: at, title, ariaLabel: title });
      button.textContent = MOVES[move].sign;
      button.dataset.move = move;
      button.disabled = (move === 'up' && at === 0) || (move === 'down' && isLast);
      return button;
    });
    const shown = `${retirement ? '⚠ ' : ''}${name.filter(Boolean).join(' · ')}`;
    dom.append(
      textElement('span', 'set-chip-rank', String(at + 1)),
      textElement('span', 'set-chip-name', shown),
      ...buttons,
    );
    return dom;
  }
}

/** Prices are written as the language writes numbers. */
function translateNumbers(key: string, values: TextValues = {}): string {
  const written = Object.entries(values).map(([name, value]) => [
    name,
    typeof value === 'number' ? value.toLocaleString(currentLocale()) : value,
  ]);
  return translate(key, Object.fromEntries(written));
}

function confirmClear(): Promise<boolean> {
  const title = text('resetTip');
  return askToConfirm({ title, body: text('confirmClear'), okLabel: title });
}
