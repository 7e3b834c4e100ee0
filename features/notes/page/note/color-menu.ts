// Colours the selected text of an editor, or takes its colour away.

import type { EditorView } from '@codemirror/view';
import { createElement } from '#base/ui/markup.ts';
import { TEXT_COLORS } from '#features/rendering/common/text-colors.ts';
import { createPopover } from './menu.ts';
import { services } from './services.ts';

const NO_COLOR = { id: '', token: '', labelKey: 'editor.color.none' };

export function createColorMenu(getView: () => EditorView | null) {
  const el = createElement(`<span class="ns-fmt-color">
    <button type="button" class="ns-fmt-btn btn-ghost ns-fmt-btn-color" aria-haspopup="menu"
      data-i18n-title="editor.color.tip" data-i18n-aria-label="editor.color.tip">A</button>
    <div class="ns-color-menu ctl-menu ctl-pop" role="menu" data-i18n-aria-label="editor.color.title">
      <div class="ns-color-grid">${[...TEXT_COLORS, NO_COLOR].map(swatch).join('')}</div>
    </div>
  </span>`);
  const menu = createPopover({
    button: el.querySelector<HTMLElement>('.ns-fmt-btn-color')!,
    popover: el.querySelector<HTMLElement>('.ns-color-menu')!,
    items: '.ns-color-swatch',
    keepsFocus: true,
  });
  el.addEventListener('click', (event) => {
    const chosen = (event.target as Element).closest<HTMLElement>('.ns-color-swatch');
    if (!chosen) return;
    menu.close();
    const view = getView();
    const color = chosen.dataset.colorId;
    if (view && color) services.editor.wrapColor(view, color);
    else if (view) services.editor.stripColor(view);
  });
  return {
    el,
    close: () => menu.close(),
    destroy(): void {
      menu.close();
      el.remove();
    },
  };
}

function swatch({ id, token, labelKey }: typeof NO_COLOR): string {
  const look = id
    ? `class="ns-color-swatch" style="--swatch: var(${token})"`
    : 'class="ns-color-swatch ns-color-swatch-none"';
  return `<button type="button" ${look} role="menuitem" data-color-id="${id}" data-i18n-title="${labelKey}" data-i18n-aria-label="${labelKey}"></button>`;
}
