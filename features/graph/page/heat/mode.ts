// The heat terrain as a way to look at the vault: how one enters and leaves it, and moves in it.

import { Spherical, Vector3 } from 'three';
import { eventBus } from '#base/page/event-bus.ts';
import type { GraphScene } from '../graph-scene.ts';
import { hasUniverseKeyboard } from '../keyboard.ts';
import type { SelectionSystem } from '../pointing/selection.ts';
import type { SceneSetup } from '../setup.ts';
import type { GraphViewMutable, GraphViewState } from '../view-state.ts';
import type { Beacons } from './beacons.ts';
import type { HeatModel } from './model.ts';
import { createHeatPanels } from './panels.ts';
import { heatColor } from './ramp.ts';
import type { HeatTerrain } from './terrain.ts';

export type HeatAction = 'global' | 'zoom' | 'rotate' | 'pan' | 'focus';

export interface HeatModeOptions {
  setup: SceneSetup;
  graph: GraphScene;
  state: GraphViewState;
  mutable: GraphViewMutable;
  selection: SelectionSystem;
  model: HeatModel;
  terrain: HeatTerrain;
  beacons: Beacons;
  colorForNote(id: string): number;
}

/** Where the terrain is seen from as a whole. */
const TARGET = new Vector3(0, 80, 0);
const DISTANCE = 900;
const POLAR = Math.PI / 4;
/**
 * In radians from straight above: about 20 to 70 degrees, so the view neither looks straight down
 * nor sinks to the ground.
 */
const POLAR_LIMITS = [0.35, 1.22] as const;
const KEYS: Record<string, HeatAction> = {
  g: 'global',
  z: 'zoom',
  r: 'rotate',
  p: 'pan',
  f: 'focus',
};
/** Colours for notes by their warmth: as many as the eye tells apart. */
const SHADES = 40;

/**
 * The listeners added here stay for good; outside the mode they do nothing, as each checks
 * state.heatmapMode first.
 */
export function createHeatMode(options: HeatModeOptions) {
  const { setup, graph, state, mutable, selection, model, terrain, beacons } = options;
  const { camera, controls } = setup;
  const { meshes } = graph;
  const writePanels = createHeatPanels({
    graph,
    model,
    state,
    colorForNote: options.colorForNote,
    selectNode: selection.selectNode,
    onRange(days): void {
      // The choice is kept even outside the mode; the next refresh then reckons with it.
      state.timeFilterDays = days;
      if (state.heatmapMode) refresh();
    },
  });
  const follow = () => {
    if (state.heatmapMode) refresh();
  };
  graph.onChange(follow);
  eventBus.on('graph:notes-changed', follow);
  // Read before enter can narrow the limits, so that leave can put these back.
  const usual = { minPolar: controls.minPolarAngle, maxPolar: controls.maxPolarAngle };

  window.addEventListener('keydown', (event) => {
    const { key, ctrlKey, metaKey, altKey } = event;
    const action = KEYS[key.toLowerCase()];
    // All checks come before preventDefault, so a key that is not acted on keeps its usual effect.
    if (!action || ctrlKey || metaKey || altKey || !hasUniverseKeyboard()) return;
    if (!state.heatmapMode || mutable.isInteractionLocked) return;
    event.preventDefault();
    act(action);
  });

  return {
    enter(): void {
      // Must be set before refresh, since beacons.update raises no pillars while it is false.
      state.heatmapMode = true;
      mutable.terrTarget = 1;
      flyToOverview();
      if (!mutable.isInteractionLocked) {
        [controls.minPolarAngle, controls.maxPolarAngle] = POLAR_LIMITS;
      }
      refresh();
      // A selected id may have no mesh; it then counts as nothing chosen.
      const chosen = state.selectedId === null ? undefined : meshes.get(state.selectedId);
      if (chosen) terrain.select(chosen);
      document.body.classList.add('heatmap-on');
      document.body.classList.toggle('hm-selected', chosen !== undefined);
    },
    leave(): void {
      if (!state.heatmapMode) return;
      state.heatmapMode = false;
      mutable.terrTarget = 0;
      beacons.hideLabels();
      terrain.select(null);
      terrain.hover(null);
      document.body.classList.remove('heatmap-on', 'hm-selected');
      controls.minPolarAngle = usual.minPolar;
      controls.maxPolarAngle = usual.maxPolar;
      // Undoes the warmth colours that refresh has painted on the notes.
      for (const { material, userData } of meshes.values()) material.color = userData.baseColor;
      selection.restoreAmbient();
    },
    flyToOverview,
    act,
  };

  /** Warmth, relief, pillars and panels for the time that is chosen. */
  function refresh(): void {
    // Comes first: pillars, note colours and panels all read the heat computed here.
    model.computeValues();
    void terrain.show();
    beacons.update();
    for (const { material, userData } of meshes.values()) {
      // Rounds to steps of 1/40: heat 0.63 becomes 25/40 = 0.625.
      const shade = Math.round(model.heatOf(userData.id) * SHADES) / SHADES;
      const [r, g, b] = heatColor(shade);
      // Packs the channels into one number: 255, 128, 0 becomes 0xff8000.
      material.color = (r << 16) | (g << 8) | b;
    }
    selection.restoreAmbient();
    writePanels();
  }

  function flyToOverview(): void {
    if (mutable.isInteractionLocked) return;
    // Half a right angle at 900 units gives about 636 up and 636 back; with TARGET added the eye
    // is at (0, 716, 636).
    const eye = new Vector3(0, DISTANCE * Math.cos(POLAR), DISTANCE * Math.sin(POLAR));
    selection.fly(eye.add(TARGET), TARGET);
  }

  function act(action: HeatAction): void {
    // From the target to the camera. Zoom and rotate change this offset; pan keeps it and moves
    // the target, so the camera follows by the same amount.
    const offset = new Vector3().subVectors(camera.position, controls.target);
    if (action === 'global') selection.resetView();
    else if (action === 'focus') {
      // The chosen note wins over the hovered one; with neither, nothing happens.
      const id = state.selectedId ?? state.hoverId;
      if (id !== null) selection.selectNode(id);
    } else {
      // Each press leaves 72% of the distance: 900 becomes 648.
      if (action === 'zoom') offset.multiplyScalar(0.72);
      else if (action === 'rotate') {
        const place = new Spherical().setFromVector3(offset);
        // Thirty degrees about the vertical, with distance and tilt kept; twelve presses make a
        // full circle.
        place.theta += Math.PI / 6;
        offset.setFromSpherical(place);
      } else {
        const side = new Vector3().crossVectors(offset, camera.up).normalize();
        // The cross product points to the viewer's left, so the minus sign moves the target right,
        // by 18% of the distance: 162 units at 900.
        controls.target.addScaledVector(side, -0.18 * offset.length());
      }
      camera.position.copy(controls.target).add(offset);
      // The controls must take in the place set by hand, and apply their angle limits to it.
      controls.update();
    }
  }
}
