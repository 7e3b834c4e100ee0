// Which model answers, and another choice of it.

import { iconHtml } from '#base/common/icons.ts';
import { translate } from '#base/page/i18n.ts';
import { createElement } from '#base/ui/markup.ts';
import type { ModelChooser } from '../controller/types.ts';
import { createButtonMenu, menuItem } from './menu-keys.ts';

export function createModelPicker(model: ModelChooser) {
  const root = createElement(`
    <div class="kchat-model-wrap">
      <button type="button" class="kchat-model btn-ghost btn-sm" aria-haspopup="menu" aria-expanded="false">
        <span class="kchat-model-label"></span><span class="kchat-model-chev" aria-hidden="true">${iconHtml('down')}</span>
      </button>
      <div class="kchat-model-menu ctl-menu ctl-pop" role="menu" hidden></div>
    </div>`);
  const [button, menu] = [...root.children] as [HTMLButtonElement, HTMLElement];
  let provider: string | undefined;
  let latestLabel = 0;
  let latestList = 0;

  const popup = createButtonMenu({
    root,
    button,
    menu,
    onOpen: () => void fill(),
    onClose: () => menu.replaceChildren(),
  });

  async function refresh(): Promise<void> {
    const request = ++latestLabel;
    const current = await model.current().catch(() => null);
    if (request !== latestLabel) return;
    provider = current?.provider;
    const label = current?.label ?? translate('kivoChat.model.auto');
    button.firstElementChild!.textContent = label;
    button.title = button.ariaLabel = translate('kivoChat.model.label', { model: label });
  }

  async function fill(): Promise<void> {
    const request = ++latestList;
    menu.replaceChildren();
    const providers = await model.providers().catch(() => []);
    if (request !== latestList || !popup.isOpen()) return;
    const rows = providers.map(({ id, label }) =>
      menuItem({
        id: `provider:${id}`,
        label,
        role: 'menuitemradio',
        isChecked: id === provider,
        onClick: () => void choose(id),
      }),
    );
    const settings = menuItem({
      id: 'settings',
      label: translate('kivoChat.model.settings'),
      className: 'kchat-add-new',
      onClick: () => {
        popup.close();
        model.openSettings();
      },
    });
    const none = createElement('<p class="kchat-add-note" data-i18n="kivoChat.model.none"></p>');
    menu.replaceChildren(...(rows.length > 0 ? rows : [none]), settings);
    popup.focusCurrent();
  }

  async function choose(id: string): Promise<void> {
    popup.close();
    button.focus();
    if (await model.choose(id).catch(() => false)) await refresh();
  }

  void refresh();
  return { root, button, refresh, close: popup.close, isOpen: popup.isOpen };
}
