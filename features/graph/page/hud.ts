// The controls over the universe: which layout, all links or few, the camera's lock, the focus mode
// and the heat terrain. None of this outlives the page.

import { Vector3 } from 'three';
import { eventBus } from '#base/page/event-bus.ts';
import { translate, translatePlural } from '#base/page/i18n.ts';
import { registerRelocalizer } from '#base/page/relocalize.ts';
import { cameraHomePosition } from './camera/universe-scale.ts';
import { createHeatMode, type HeatModeOptions } from './heat/mode.ts';
import type { NodeRoleIndex } from './node-roles.ts';
import type { AnchorOverlay } from './pointing/cluster-markers.ts';
import type { LayoutMode } from './view-state.ts';

export type GraphHud = ReturnType<typeof createGraphHud>;

export interface GraphHudOptions extends HeatModeOptions {
  markers: AnchorOverlay;
  /**
   * Asked at each switch of the focus mode, so the number in the message comes from the index as
   * it is then.
   */
  roles(): NodeRoleIndex;
}

/**
 * Shared as the target of the flights below, so changing it in place would shift the later ones.
 */
const ORIGIN = new Vector3();
/** Where the free layout is seen from when one switches to it. */
const FORCE_VIEW = new Vector3(640, 280, 640);

/**
 * Buttons and the returned functions lead to the same closures, which change the shared `state` or
 * `mutable` and then call `write` to bring the controls in line. A control that the page lacks is
 * skipped.
 */
export function createGraphHud(options: GraphHudOptions) {
  const { setup, graph, state, mutable, selection, markers, roles } = options;
  const { controls } = setup;
  const heat = createHeatMode(options);
  const layoutLabel = document.getElementById('layout-label');
  const allLinks = document.getElementById('alllinks-toggle');
  const lock = document.getElementById('cam-lock');
  const terrainToggle = document.getElementById('heatmap-toggle');
  // Kept here alone and apart from `state.focusing`, which blocks the layout and terrain switches
  // while it is set.
  let isFocused = false;

  layoutLabel?.addEventListener('click', selection.resetView);
  lock?.addEventListener('click', toggleModLock);
  terrainToggle?.addEventListener('click', toggleHeatmap);
  allLinks?.addEventListener('click', () => {
    state.showAllLinks = !state.showAllLinks;
    write();
  });
  write();
  // The texts are set by hand, so they must be written again when the language changes.
  registerRelocalizer(write);

  return {
    toggleForce,
    toggleLayout,
    toggleFocus,
    toggleHeatmap,
    setCameraLock,
    toggleModLock,
    hmAction: heat.act,
    isInteractionLocked: () => mutable.isInteractionLocked,
    isFocusActive: () => isFocused,
  };

  /** The free layout. */
  function toggleForce(): void {
    if (state.focusing) return;
    // Pressed again in the free layout, this also lets go of the chosen note; coming from the
    // planetary layout, the choice is not cleared here.
    if (state.layoutMode === 'force' && state.selectedId !== null) selection.clearSelection();
    changeLayout('force', FORCE_VIEW);
  }

  /** The planetary layout. */
  function toggleLayout(): void {
    if (state.focusing) return;
    // Already in this layout, only the view is reset; orbits and terrain are left alone.
    if (state.layoutMode === 'structured') selection.resetView();
    else changeLayout('structured', cameraHomePosition(new Vector3()));
  }

  // The layout must be set before the ambient look is restored, since that look depends on it. A
  // locked camera stays where it is, though the layout still changes.
  function changeLayout(mode: LayoutMode, eye: Vector3): void {
    dropOrbits();
    heat.leave();
    setLayout(mode);
    selection.restoreAmbient(); // from afar, the free layout dims all but the hubs
    if (!mutable.isInteractionLocked) selection.fly(eye, ORIGIN);
  }

  function setLayout(mode: LayoutMode): void {
    state.layoutMode = mode;
    graph.decorations.group.visible = mode === 'structured';
    write();
  }

  /** Once in the terrain, it leads back to the view of the whole. */
  function toggleHeatmap(): void {
    if (state.focusing) return;
    // A second press does not leave the terrain; that happens in `changeLayout`, through
    // `heat.leave`.
    if (state.heatmapMode) {
      if (state.selectedId !== null) selection.clearSelection();
      heat.flyToOverview();
      return;
    }
    dropOrbits();
    // The terrain counts as the free layout, so the decorations of the planetary one are hidden
    // before it is entered.
    setLayout('force');
    heat.enter();
    // `setLayout` has written once already, but before `heat.enter`; this call lets the toggle
    // show `state.heatmapMode` as it stands afterwards.
    write();
  }

  function dropOrbits(): void {
    // Without a chosen note the orbits are left as they are; with one they are cleared on every
    // mesh, not just on the chosen one.
    if (state.selectedId === null) return;
    for (const { userData } of graph.meshes.values()) userData.orbit = null;
  }

  function toggleModLock(): void {
    setCameraLock(!mutable.isInteractionLocked);
  }

  function setCameraLock(isLocked: boolean): void {
    mutable.isInteractionLocked = isLocked;
    controls.enabled = !isLocked;
    // Were this left set, the layout and terrain switches would keep returning early while the
    // camera is locked.
    if (isLocked) state.focusing = false;
    write();
  }

  /** Only the notes that hold the vault together stay visible. */
  function toggleFocus(): void {
    // Flipped first, because the mask, the page's class, the markers and the message below all
    // follow the new value.
    isFocused = !isFocused;
    if (isFocused) selection.applyFocusMask();
    else selection.restoreAmbient();
    document.body.classList.toggle('focus-mode', isFocused);
    markers.setFocusMode(isFocused);
    const points = roles().anchors.length;
    eventBus.emit('toast:info', {
      message: translate(isFocused ? 'mode.focus.on' : 'mode.focus.off'),
      sub: isFocused
        ? translatePlural('mode.focus.points', points)
        : translate('mode.focus.restored'),
    });
  }

  // Reads the state afresh and sets each control whole, so it can be called at any time and any
  // number of times.
  function write(): void {
    if (layoutLabel) {
      layoutLabel.textContent = state.layoutMode === 'force' ? 'Force' : 'Planetary';
      layoutLabel.title = translate('topbar.layout.tip');
    }
    if (allLinks) {
      allLinks.textContent = translate('topbar.allLinks');
      allLinks.title = translate('topbar.allLinks.tip');
      allLinks.ariaLabel = allLinks.title;
      allLinks.ariaPressed = String(state.showAllLinks);
      allLinks.classList.toggle('on', state.showAllLinks);
    }
    if (lock) {
      const { isInteractionLocked: isLocked } = mutable;
      // The suffix picks the key: `topbar.camLock.labelLocked` when locked, `topbar.camLock.label`
      // otherwise.
      lock.textContent = translate(`topbar.camLock.label${isLocked ? 'Locked' : ''}`);
      lock.title = translate(`topbar.camLock.tip${isLocked ? 'Locked' : ''}`);
      lock.classList.toggle('on', isLocked);
      lock.classList.toggle('locked', isLocked);
    }
    terrainToggle?.classList.toggle('on', state.heatmapMode);
  }
}
