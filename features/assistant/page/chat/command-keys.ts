// The keys that lead to the chat from anywhere, and the entry of the application's menu.

import { KIVO_SHORTCUT_KEY } from '#base/common/shortcuts.ts';
import { onModKey } from '#base/page/mod-keys.ts';
import { getOrvane } from '#base/page/orvane-bridge.ts';

export interface CommandBarKeys {
  /** Opens or closes the docked chat. */
  toggle(): void;
  /** Asked for from outside the window. */
  open(): void;
  /** Opens the chat over the window. */
  openLegacy(): void;
  /** It would lie over the chat. */
  closeCommandBar(): void;
}

/** Answers what unbinds them. Fields know none of these keys, so they hold there too. */
export function bindCommandBarKeys(keys: CommandBarKeys): () => void {
  const after = (run: () => void) => () => {
    keys.closeCommandBar();
    run();
  };
  const isFree = () => true;
  const subscriptions = [
    onModKey({ key: KIVO_SHORTCUT_KEY, isFree }, after(keys.toggle)),
    onModKey({ key: 'a', shift: true, isFree }, after(keys.openLegacy)),
    getOrvane()?.app?.onOpenCommandBar?.(keys.open),
  ];
  return () => {
    for (const unsubscribe of subscriptions) unsubscribe?.();
  };
}
