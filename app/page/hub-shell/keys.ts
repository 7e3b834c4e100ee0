// The keys that work anywhere in the main window.

import { isTypingTarget } from '#base/page/typing.ts';
import { hasOpenManagedWindow } from '#base/ui/windows/manager.ts';
import type { Opener } from './open.ts';
import type { Shell } from './shell.ts';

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

/** Folder tree, colour groups and the graph's focus. */
export function bindViewKeys({ folderTree, colorGroups, input }: Shell): void {
  onModKey((event, key) => {
    if (event.altKey || isInField()) return undefined;
    if (key === 'b' && !event.shiftKey) return () => folderTree.toggle();
    if (key !== 'g') return undefined;
    if (event.shiftKey) return input.toggleFocus;
    return () => (colorGroups.isOpen() ? colorGroups.close() : colorGroups.open());
  });
}

/** Escape leaves the hub for the scene, and there the chosen note; Mod+D and Mod+H lead to the hub. */
export function bindHubKeys(shell: Shell): void {
  const { state, clearSelection } = shell.input;
  let wmTopOpen = false;
  // Before any window hears of the key and closes.
  window.addEventListener(
    'keydown',
    ({ key }) => {
      if (key === 'Escape') wmTopOpen = hasOpenManagedWindow();
    },
    true,
  );
  onModKey((_event, key) =>
    (key === 'd' || key === 'h') && !isInField() ? () => void shell.hub.show() : undefined,
  );
  window.addEventListener('keydown', (event) => {
    if (event.key !== 'Escape' || event.defaultPrevented || isInField()) return;
    const viewIsHub = document.body.classList.contains('tx-view-hub');
    const target = escapeKeyTarget({ wmTopOpen, mode: shell.modes.getMode(), viewIsHub });
    if (target === 'noop' && state.synthSelected.size === 0) clearSelection();
    if (target !== 'to-3d') return;
    event.preventDefault();
    shell.modes.setMode('explore');
  });
}

export function bindSettingsKey({ settings }: Shell): void {
  onModKey((_event, key) => (key === ',' ? () => settings.toggle() : undefined));
}

/** For the notes that are picked to be synthesised. */
export function bindSynthesisKeys(shell: Shell, synthesize: HTMLButtonElement): void {
  const { state, meshes } = shell.input;
  onModKey((event, key) => {
    if (key !== 's' || !event.shiftKey) return undefined;
    return () => {
      if (state.synthSelected.size >= 2) synthesize.click();
    };
  });
  window.addEventListener('keydown', ({ key }) => {
    if (key !== 'Escape' || state.synthSelected.size === 0) return;
    if (shell.synthesis.isOpen() || shell.settings.isOpen()) return;
    state.synthSelected.clear();
    for (const { userData } of meshes.values()) userData._synthHighlight = false;
    state.onSynthSelChange?.();
  });
}

export function bindNewNoteKey(opener: Opener): void {
  onModKey((event, key) => {
    if (key !== 'n' || event.shiftKey || event.altKey || isTypingTarget()) return undefined;
    if (document.activeElement?.closest('#folder-tree')) return undefined;
    return () => void opener.newNote();
  });
}

/**
 * Asks `choose` for each key pressed with Command or Control, and runs what it answers. An editor
 * that used the key for itself comes first.
 */
function onModKey(choose: (event: KeyboardEvent, key: string) => (() => void) | undefined): void {
  window.addEventListener('keydown', (event) => {
    if (event.defaultPrevented || !(event.metaKey || event.ctrlKey)) return;
    const run = choose(event, event.key.toLowerCase());
    if (!run) return;
    event.preventDefault();
    run();
  });
}

function isInField(): boolean {
  return document.activeElement?.matches('input, textarea') ?? false;
}
