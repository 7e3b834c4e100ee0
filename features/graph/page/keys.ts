// The keys of the universe.

import { onModKey } from '#base/page/mod-keys.ts';
import type { PanelHandles } from './assemble.ts';

export function bindUniverseKeys({
  state,
  meshes,
  toggleFocus,
}: Pick<PanelHandles, 'state' | 'meshes' | 'toggleFocus'>): void {
  onModKey({ key: 'g', shift: true }, toggleFocus);
  // Notes that were picked together are let go together.
  window.addEventListener('keydown', ({ key }) => {
    if (key !== 'Escape' || state.synthSelected.size === 0) return;
    state.synthSelected.clear();
    for (const { userData } of meshes.values()) userData._synthHighlight = false;
    state.onSynthSelChange?.();
  });
}
