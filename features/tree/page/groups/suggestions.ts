// Proposes groups for the whole vault; the user picks among them.

import { escapeHtml } from '#base/common/escape-html.ts';
import { iconHtml } from '#base/common/icons.ts';
import { messageOf } from '#base/common/message-of.ts';
import { eventBus } from '#base/page/event-bus.ts';
import { translate, translatePlural } from '#base/page/i18n.ts';
import { createElement } from '#base/ui/markup.ts';
import {
  type ColorGroup,
  listColorGroups,
  newColorGroupId,
  saveColorGroups,
} from '#vault/page/color-groups.ts';
import { getVaultConventions } from '#vault/page/conventions.ts';
import { GROUP_ROLES, type GroupProposal, proposeColorGroups, scanMocPaths } from './proposal.ts';

export interface SuggestionsOptions {
  notes(): readonly { id: string; connections?: number }[];
  onApplied(): void;
}

export function createSuggestions({ notes, onApplied }: SuggestionsOptions) {
  const dom = createElement(`
    <div class="cgp-ai-preview" data-slot="ai-preview" hidden>
      <div class="cgp-ai-modal tx-modal" role="dialog" data-i18n-aria-label="groups.aiTitle">
        <div class="tx-head"><h2 class="tx-title" data-i18n="groups.aiTitle"></h2>
          <button type="button" class="ctl-close" data-action="ai-cancel" data-i18n-aria-label="groups.aiCancel">${iconHtml('close')}</button></div>
        <div class="tx-body">
          <p class="cgp-ai-intro" data-slot="ai-intro" data-i18n="groups.aiAnalyzing"></p>
          <div data-slot="ai-list"></div>
        </div>
        <div class="tx-foot cgp-ai-foot">
          <label><input type="radio" name="ai-mode" value="replace" checked> <span data-i18n="groups.aiReplace"></span></label>
          <label><input type="radio" name="ai-mode" value="append"> <span data-i18n="groups.aiAppend"></span></label>
          <button type="button" class="btn-ghost" data-action="ai-cancel" data-i18n="groups.aiCancel"></button>
          <button type="button" class="btn-primary" data-action="ai-accept" data-i18n="groups.aiApply"></button>
        </div>
      </div>
    </div>`);
  const intro = dom.querySelector<HTMLElement>('[data-slot="ai-intro"]')!;
  const list = dom.querySelector<HTMLElement>('[data-slot="ai-list"]')!;
  let candidates: readonly { group: ColorGroup; proposal: GroupProposal }[] = [];
  let runs = 0;
  let opener: Element | null = null;

  dom.addEventListener('click', ({ target }) => {
    const action = (target as Element).closest<HTMLElement>('[data-action]')?.dataset.action;
    if (target === dom || action === 'ai-cancel') dismiss();
    else if (action === 'ai-accept') accept();
    else if (action === 'ai-retry') void run();
  });

  return { dom, run, dismiss, isOpen: () => !dom.hidden };

  async function run(): Promise<void> {
    const turn = ++runs;
    candidates = [];
    if (dom.hidden) opener = document.activeElement;
    dom.hidden = false;
    say(intro, 'groups.aiAnalyzingUniverse');
    list.innerHTML = `<p class="cgp-ai-loading">${iconHtml('hourglass')} ${escapeHtml(translate('groups.aiDetecting'))}</p>`;
    dom.querySelector<HTMLElement>('.ctl-close')!.focus();
    try {
      const [conventions, mocPaths] = await Promise.all([
        getVaultConventions().catch(() => null),
        scanMocPaths(),
      ]);
      if (turn !== runs) return;
      const proposals = proposeColorGroups({
        notes: notes(),
        projectFolder: conventions?.corpusFolders.project ?? null,
        inboxFolder: conventions?.inboxFolder ?? null,
        areasFolder: conventions?.areasFolder ?? null,
        mocPaths,
      });
      candidates = proposals.map((proposal) => {
        const { name, color, members } = proposal;
        return { group: { id: newColorGroupId(), name, color, members: [...members] }, proposal };
      });
      showCandidates();
    } catch (error) {
      if (turn === runs) showFailure(error);
    }
  }

  function dismiss(): void {
    runs++;
    candidates = [];
    const hadFocus = dom.contains(document.activeElement);
    dom.hidden = true;
    if (hadFocus) (opener as HTMLElement | null)?.focus();
  }

  function showCandidates(): void {
    const total = candidates.reduce((sum, { proposal }) => sum + proposal.count, 0);
    say(intro, 'groups.aiProposed', { count: candidates.length, total });
    list.innerHTML =
      candidates.length === 0
        ? `<p class="cgp-ai-error">${escapeHtml(translate('groups.aiNoneDetected'))}</p>`
        : GROUP_ROLES.map(sectionMarkup).join('');
  }

  function sectionMarkup(role: (typeof GROUP_ROLES)[number]): string {
    const cards = candidates.filter(({ proposal }) => proposal.role === role);
    if (cards.length === 0) return '';
    const head = escapeHtml(translate(`groups.role.${role}`));
    return `<section class="cgp-ai-section"><h3 class="cgp-ai-section-head">${head}</h3>${cards.map(cardMarkup).join('')}</section>`;
  }

  function cardMarkup({ group, proposal }: (typeof candidates)[number]): string {
    const name = group.name.replace(/^[^·]*·\s*/, '');
    const members = group.members.join(' · ') || translate('groups.aiNoMembers');
    const count = translatePlural('groups.cardNotes', proposal.count);
    return `<label class="cgp-ai-card"><input type="checkbox" class="cgp-ai-check" data-id="${escapeHtml(group.id)}" checked><span class="cgp-dot" style="--cgp-color: ${escapeHtml(group.color)}"></span><span class="cgp-ai-name">${escapeHtml(name)}</span><span class="cgp-ai-members" title="${escapeHtml(members.slice(0, 400))}">${escapeHtml(members.slice(0, 400))}</span><span class="cgp-ai-count">${escapeHtml(count)}</span></label>`;
  }

  function showFailure(error: unknown): void {
    console.warn('[color-groups] classify failed', error);
    intro.textContent = '';
    const msg = messageOf(error);
    list.innerHTML = `<p class="cgp-ai-error">${iconHtml('warn')} ${escapeHtml(translate('groups.aiError', { msg }))}</p><button type="button" class="btn-secondary" data-action="ai-retry">${escapeHtml(translate('groups.aiRetry'))}</button>`;
  }

  function accept(): void {
    const checked = new Set(
      [...dom.querySelectorAll<HTMLInputElement>('.cgp-ai-check:checked')].map(
        ({ dataset }) => dataset.id,
      ),
    );
    const chosen = candidates.flatMap(({ group }) => (checked.has(group.id) ? group : []));
    if (chosen.length === 0) {
      eventBus.emit('toast:warn', { message: translate('groups.toastNoneSelected') });
      return;
    }
    const appends = dom.querySelector<HTMLInputElement>('[value="append"]')!.checked;
    saveColorGroups(appends ? [...listColorGroups(), ...chosen] : chosen);
    dismiss();
    onApplied();
    const message = translatePlural('groups.toastAiApplied', chosen.length);
    eventBus.emit('toast:success', { message });
  }
}

/** A text with values in it does not follow the language by itself. */
function say(element: HTMLElement, key: string, values = {}): void {
  element.removeAttribute('data-i18n');
  element.textContent = translate(key, values);
}
