// The tiles of the gallery: one for each background, one for none and one that makes a new one.

import { escapeHtml } from '#base/common/escape-html.ts';
import { iconHtml } from '#base/common/icons.ts';
import { translate } from '#base/page/i18n.ts';
import { createElement } from '#base/ui/markup.ts';
import type { BackgroundRef } from './types.ts';

export type TileAction = 'edit' | 'export' | 'remove';

const ACTIONS = { edit: 'edit', export: 'export', remove: 'trash' } as const;

/** Names the tile of a background, or that of none. */
export function tileKey(ref: BackgroundRef | null): string {
  return ref ? `${ref.kind}:${ref.id}` : 'none';
}

export function createTile(ref: BackgroundRef | null, name: string): HTMLElement {
  return createElement(`
    <div class="kbg-tile">
      <button type="button" class="kbg-pick" data-key="${tileKey(ref)}" aria-pressed="false"${ref ? '' : ' data-i18n-title="kivoBg.noneHint"'}>
        <span class="kbg-thumb${ref ? '' : ' is-none'}"></span>
        <span class="kbg-label">${escapeHtml(name)}</span>
        <span class="kbg-badge" data-i18n="kivoBg.active"></span>
      </button>
    </div>`);
}

export function createTileActions(name: string, onAction: (action: TileAction) => void) {
  const label = escapeHtml(translate('kivoBg.actions', { name }));
  const buttons = Object.entries(ACTIONS).map(
    ([action, icon]) =>
      `<button type="button" class="kbg-mini btn-icon btn-sm" data-action="${action}" data-i18n-title="kivoBg.${action}">${iconHtml(icon)}<span class="ui-unseen" data-i18n="kivoBg.${action}"></span></button>`,
  );
  const dom = createElement(
    `<div class="kbg-tile-actions" role="group" aria-label="${label}">${buttons.join('')}</div>`,
  );
  dom.addEventListener('click', ({ target }) => {
    const button = (target as Element).closest('button');
    if (button) onAction(button.dataset.action as TileAction);
  });
  return dom;
}

export function createNewTile(onClick: () => void): HTMLElement {
  const dom = createElement(`
    <button type="button" class="kbg-pick kbg-create">
      <span class="kbg-thumb is-create" aria-hidden="true">+</span>
      <span class="kbg-label" data-i18n="kivoBg.create"></span>
    </button>`);
  dom.addEventListener('click', onClick);
  return dom;
}
