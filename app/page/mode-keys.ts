// Escape leads from the hub into the universe, and there lets go of what was chosen.

import { isInField } from '#base/page/typing.ts';
import { hasOpenManagedWindow } from '#base/ui/windows/manager.ts';
import type { ModeSwitcher } from './mode-switcher.ts';

/** Where Escape leads from the hub: `ignore` leaves it to an open window. */
export function escapeKeyTarget({
  wmTopOpen,
  mode,
  viewIsHub,
}: {
  wmTopOpen: boolean;
  mode: string;
  viewIsHub: boolean;
}): 'ignore' | 'to-3d' | 'noop' {
  if (wmTopOpen) return 'ignore';
  return viewIsHub || mode === 'hub' ? 'to-3d' : 'noop';
}

/** `letGo` answers Escape in the universe. */
export function bindEscape(modes: ModeSwitcher, letGo: () => void): void {
  let wmTopOpen = false;
  // Before any window hears of the key and closes.
  window.addEventListener(
    'keydown',
    ({ key }) => {
      if (key === 'Escape') wmTopOpen = hasOpenManagedWindow();
    },
    true,
  );
  window.addEventListener('keydown', (event) => {
    if (event.key !== 'Escape' || event.defaultPrevented || isInField()) return;
    const viewIsHub = document.body.classList.contains('tx-view-hub');
    const target = escapeKeyTarget({ wmTopOpen, mode: modes.getMode(), viewIsHub });
    if (target === 'noop') letGo();
    if (target !== 'to-3d') return;
    event.preventDefault();
    modes.setMode('explore');
  });
}
