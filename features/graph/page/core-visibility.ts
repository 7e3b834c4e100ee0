// The core object in the middle of the universe can be hidden, with the particles around it.

import { setTryskVisibilityHandler } from '#base/page/handles.ts';
import { readStoredString, writeStoredString } from '#base/page/storage/index.ts';
import type { PanelHandles } from './assemble.ts';

/** Applies what the user chose last, and follows the choice. */
export function initTryskVisibility({
  trysk,
  _dataFlow,
}: Pick<PanelHandles, 'trysk' | '_dataFlow'>): void {
  const show = (visible: boolean) => {
    trysk.setVisible(visible);
    _dataFlow.setVisible(visible);
  };
  show((readStoredString('TRYSK_VISIBLE') ?? 'true') === 'true');
  setTryskVisibilityHandler((visible) => {
    writeStoredString('TRYSK_VISIBLE', String(visible));
    show(visible);
  });
}
