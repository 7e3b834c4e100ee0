// For those who already work by a method: it says how the folders of the universe are laid out.

import { createFocusTrap } from '#base/ui/focus-trap.ts';
import { createElement } from '#base/ui/markup.ts';
import type { Language } from '#contract/texts/languages.ts';
import { ORGANIZATION_SYSTEMS, type OrganizationSystem } from '#vault/common/structure/systems.ts';
import { sayIn } from '../screens/parts.ts';

export interface SystemQuestion {
  /** What the question lies over, and keeps out of reach. */
  host: HTMLElement;
  language: Language;
  /** The method in use. */
  expertSystem: OrganizationSystem | null;
  /** Ends the question. */
  signal: AbortSignal;
  /** The first click is the answer. Otherwise it can be thought over, and is confirmed. */
  isQuick?: boolean;
  /** With an answer or without, before there is one. */
  onClose?(): void;
}

export function openSystemModal(
  { host, language, expertSystem, signal, isQuick = false, onClose }: SystemQuestion,
  onChoose: (system: OrganizationSystem) => void,
): void {
  const say = sayIn(language);
  const row = (id: OrganizationSystem) => `
    <li class="osf-system" data-system="${id}">
      <b>${say(`affinity.system.${id}.name`)}</b><small>${say(`affinity.system.${id}.tagline`)}</small>
      <button type="button" class="btn-secondary btn-sm" aria-describedby="osf-system-${id}" ${id === expertSystem ? 'disabled' : ''}>${say(id === expertSystem ? 'onboarding.propChosen' : 'onboarding.propChoose')}</button>
    </li>`;
  const dom = createElement(`
    <div class="tx-modal-root osf-modal-overlay on">
      <div class="tx-backdrop"></div>
      <div class="tx-modal osf-systems" role="dialog" aria-modal="true" aria-labelledby="osf-systems-title">
        <header class="tx-head">
          <h2 class="tx-title" id="osf-systems-title">${say('onboarding.propModalTitle')}</h2>
          <button type="button" class="ctl-close" data-slot="close" aria-label="${say('common.close')}"></button>
        </header>
        <div class="tx-body">
          <p class="ui-hint">${say('onboarding.propModalDesc')}</p>
          <ul>${ORGANIZATION_SYSTEMS.map(row).join('')}</ul>
        </div>
        <footer class="tx-foot"${isQuick ? ' hidden' : ''}><button type="button" class="btn-primary">${say('onboarding.propChoose')}</button></footer>
      </div>
    </div>`);
  const confirm = dom.querySelector<HTMLButtonElement>('.btn-primary')!;
  const trap = createFocusTrap(dom, { host, onEscape: close });
  let pending = expertSystem;

  dom.addEventListener('click', ({ target }) => {
    const control = (target as Element).closest('button, .tx-backdrop');
    const chosen = control?.closest<HTMLElement>('[data-system]')?.dataset.system;
    if (chosen) choose(chosen as OrganizationSystem);
    if (control === confirm || (chosen && isQuick)) finish();
    else if (control && !chosen) close();
  });
  signal.addEventListener('abort', close);
  choose(pending);
  trap.activate();

  function choose(system: OrganizationSystem | null): void {
    pending = system;
    confirm.disabled = system === null;
    for (const row of dom.querySelectorAll<HTMLElement>('[data-system]')) {
      const isChosen = row.dataset.system === system;
      row.classList.toggle('osf-sys-row-on', isChosen);
      row.querySelector('button')!.ariaPressed = String(isChosen);
    }
  }

  function finish(): void {
    close();
    if (pending) onChoose(pending);
    // The screen was drawn anew, with another button in the place of the one that led here.
    const isLost = document.activeElement === document.body;
    if (isLost) document.querySelector<HTMLElement>('[data-action="expert"]')?.focus();
  }

  function close(): void {
    signal.removeEventListener('abort', close);
    onClose?.();
    trap.deactivate();
    dom.remove();
  }
}
