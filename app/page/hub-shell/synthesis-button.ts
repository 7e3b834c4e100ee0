// Appears when several notes of the graph are picked, and sets them against each other.

import './synthesis-button.css';
import { iconHtml } from '#base/common/icons.ts';
import { createElement } from '#base/ui/markup.ts';
import { noteTitle, type Shell } from './shell.ts';

export function createSynthesisButton(shell: Shell): HTMLButtonElement {
  const { state } = shell.input;
  const dom = createElement<HTMLButtonElement>(`
    <button type="button" id="synth-fab" class="btn-primary" hidden>
      ${iconHtml('spark')}<span data-i18n="synth.fab.label"></span><span class="synth-fab-count"></span>
    </button>`);
  const count = dom.querySelector('.synth-fab-count') as HTMLElement;
  document.body.append(dom);
  dom.addEventListener('click', () => {
    const ids = [...state.synthSelected];
    if (ids.length < 2) return;
    shell.synthesis.open(ids, new Map(ids.map((id) => [id, noteTitle(shell, id)])));
  });
  state.onSynthSelChange = () => {
    dom.hidden = state.synthSelected.size < 2;
    count.textContent = String(state.synthSelected.size);
  };
  return dom;
}
