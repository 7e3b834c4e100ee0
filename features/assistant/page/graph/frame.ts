// The panel over the universe: how far Kivo is, and what it said.

import './panel.css';
import { iconHtml } from '#base/common/icons.ts';
import { translate } from '#base/page/i18n.ts';
import { createElement } from '#base/ui/markup.ts';
import { type GraphAction, NODE_ACTIONS } from './actions.ts';

export function createGraphPanelFrame({ onClose }: { onClose(): void }) {
  const fullActions = NODE_ACTIONS.map(({ id, label, fullLabel = label }) =>
    actionButton({ id, label: fullLabel }),
  );
  const dom = createElement(`
    <aside id="kivo-panel" class="tx-sheet" tabindex="-1" aria-label="Kivo">
      <header class="tx-head">
        <span class="tx-title">Kivo</span>
        <span class="kivo-kbd tx-tag"><kbd>/</kbd> <span data-i18n="kivo.kbd.ask"></span></span>
        <button type="button" id="kivo-close" class="btn-icon btn-sm" data-i18n-title="common.close" data-i18n-aria-label="common.close">${iconHtml('close')}</button>
      </header>
      <div id="kivo-actions">${fullActions.join('')}</div>
      <p id="kivo-status" class="tx-status" role="status"></p>
      <div id="kivo-results" class="tx-body"></div>
    </aside>`);
  const part = (name: string) => dom.querySelector<HTMLElement>(`#kivo-${name}`)!;
  const [title, status, results] = [
    dom.querySelector('.tx-title')!,
    part('status'),
    part('results'),
  ];
  part('close').addEventListener('click', leave);
  dom.addEventListener('keydown', (event) => {
    if (event.key !== 'Escape') return;
    event.preventDefault(); // what was chosen stays so
    leave();
  });
  document.body.append(dom);

  /** The card of the chosen note comes back in the same place. */
  function leave(): void {
    onClose();
    document.getElementById('info-primary-cta')?.focus({ preventScroll: true });
  }

  function toggle(on: boolean): void {
    dom.classList.toggle('on', on);
    document.body.classList.toggle('kivo-panel-open', on);
  }

  function showStatus(text: string, look: 'busy' | 'err'): void {
    status.className = `tx-status on ${look}`;
    status.textContent = text;
  }

  function show(...content: readonly HTMLElement[]): void {
    status.className = 'tx-status';
    status.textContent = '';
    results.replaceChildren(...content);
    results.scrollTop = 0;
  }

  return {
    dom,
    actions: part('actions'),
    /** Empty, and waiting for an answer about this. */
    open(subject: string): void {
      title.textContent = ['Kivo', subject].filter(Boolean).join(' · ');
      results.replaceChildren();
      showStatus(translate('kivo.status.thinking'), 'busy');
      status.insertAdjacentHTML(
        'beforeend',
        '<span class="kivo-dots ui-dots"><i></i><i></i><i></i></span>',
      );
      toggle(true);
      const focused = document.activeElement;
      if (focused === document.body || focused?.closest('.kivo-ask')) {
        dom.focus({ preventScroll: true });
      }
    },
    show,
    complain(message: string): void {
      showStatus(`× ${message}`, 'err');
    },
    close(): void {
      show();
      toggle(false);
      // A hidden element keeps the keyboard until the next frame: too long for the bar, which wants it.
      if (dom.contains(document.activeElement)) (document.activeElement as HTMLElement).blur();
    },
    destroy(): void {
      toggle(false);
      dom.remove();
    },
  };
}

export function actionButton({ id, label }: Pick<GraphAction, 'id' | 'label'>): string {
  return `<button type="button" class="kqa-btn btn-ghost btn-sm" data-action="${id}" data-i18n="kivo.action.${label}"></button>`;
}
