// Moves and draws the universe, frame by frame: the only place that does. Others say where things
// should go, and are called here in their turn.

import { prefersStillness } from '#base/page/motion.ts';
import { createArrowKeys } from './camera/arrow-keys.ts';
import { createFlight } from './camera/flight.ts';
import { createLens } from './camera/lens.ts';
import { cameraHomePosition } from './camera/universe-scale.ts';
import type { EdgeSystem } from './edges/system.ts';
import type { BeltSpin } from './effects/belt-spin.ts';
import { blendHomes, moveNotes } from './frame/homes.ts';
import { easeLooks, pulseChosen } from './frame/looks.ts';
import { createFrameLoop } from './frame/loop.ts';
import type { GraphScene } from './graph-scene.ts';
import type { Beacons } from './heat/beacons.ts';
import type { HeatTerrain } from './heat/terrain.ts';
import type { PerfHud } from './perf-hud.ts';
import type { SelectionSystem } from './pointing/selection.ts';
import type { SceneSetup } from './setup.ts';
import type { GraphViewMutable, GraphViewState } from './view-state.ts';

/** A layer that is animated with the universe. */
export interface SceneLayer {
  /** `t` and `dt` in seconds. `isStill`: nothing may move by itself. */
  update(frame: { t: number; dt: number; isStill: boolean }): void;
}

export interface SceneControllerOptions {
  setup: SceneSetup;
  graph: GraphScene;
  state: GraphViewState;
  mutable: GraphViewMutable;
  edges: EdgeSystem;
  selection: SelectionSystem;
  beltSpin: BeltSpin;
  terrain: HeatTerrain;
  beacons: Beacons;
  perfHud: PerfHud;
  layers: readonly SceneLayer[];
  suspendOnBlur?: boolean;
}

/** Frames for which the looks of the notes go on easing after the last change. */
const EASING_FRAMES = 45;

export function createSceneController({
  setup,
  graph,
  state,
  mutable,
  edges,
  selection,
  beltSpin,
  terrain,
  beacons,
  perfHud,
  layers,
  suspendOnBlur,
}: SceneControllerOptions) {
  const { camera, controls, renderer, shading, trysk } = setup;
  const { uniforms } = shading;
  const { meshes, notes } = graph;
  const flight = createFlight(setup, state);
  const lens = createLens(setup, graph, state);
  const arrowKeys = createArrowKeys(setup);
  const loop = createFrameLoop({ canvas: renderer.domElement, drawFrame, suspendOnBlur });
  let easing = EASING_FRAMES;
  let frames = 0;
  renderer.info.autoReset = false;
  window.addEventListener('resize', () => {
    setup.resize();
    if (document.body.classList.contains('tx-frozen')) setup.draw();
  });

  return {
    /** The universe is there, seen from its best side: the start-up screen goes. */
    start(): void {
      setup.resize(); // the window may have changed while the universe was made
      cameraHomePosition(camera.position);
      controls.update();
      document.getElementById('loader')?.classList.add('gone');
      loop.start();
    },
    /** How many were drawn so far. */
    frames: () => frames,
  };

  function drawFrame(dt: number, t: number): void {
    const begin = performance.now();
    frames++;
    const isFrozen = document.body.classList.contains('tx-frozen');
    const isStill = isFrozen || prefersStillness(); // nothing moves by itself
    perfHud.section('home-lerp');
    lens.step();
    const isFlying = fly(dt);
    const isBlending = blendLayouts(dt);
    const isPaused =
      isStill || state.selectedId !== null || state.hoverId !== null || state.showAllLinks;
    beltSpin.step(dt, isPaused, state.layoutT * (1 - mutable.terrT));

    perfHud.section('orbit-pos');
    if (isBlending || state.selectedId !== null || state._pendingHomeReturn) {
      const isHome = moveNotes(notes, dt, isStill);
      if (isHome && !isBlending && state.selectedId === null) state._pendingHomeReturn = false;
    }

    perfHud.section('edges');
    edges.step(isStill ? null : t, dt);

    perfHud.section('state-lerp');
    const isAimed = state.selectedId !== null || state.synthSelected.size > 0;
    if (isAimed || state._lerpDirty || isBlending) easing = EASING_FRAMES;
    state._lerpDirty = false;
    if (easing > 0) {
      easing--;
      easeLooks(notes, isFrozen ? 1 : 1 - 0.0015 ** dt);
    }
    if (!isStill && isAimed) pulseChosen(meshes, state.selectedId, state.synthSelected, t);
    recede(dt, isFrozen);

    perfHud.section('heat-terr');
    stepTerrain(t, dt, isStill);

    perfHud.section('zoom-zone');
    selection.updateZoomZone();

    perfHud.section('controls');
    const isMoving = !isFlying && steer(dt, isStill);
    trysk.setMode(document.body.classList.contains('heatmap-on') ? 'terrain' : 'force');
    trysk.setRoom(state.layoutT);
    if (!isFrozen) trysk.update(t);
    for (const layer of layers) layer.update({ t, dt, isStill });

    perfHud.section('labels');
    camera.updateMatrixWorld();
    state.labelFactor = state.layoutT * (1 - mutable.terrT);
    graph.names.render({
      factor: state.labelFactor,
      selectedId: state.selectedId,
    });

    perfHud.section('batch-sync');
    uniforms.uRound.value = state.labelFactor;
    uniforms.uSky.value = 1 - mutable.terrT;
    graph.instances.setChosen(rowOf(state.selectedId));
    graph.instances.sync(camera);
    graph.threads.look(camera);

    perfHud.section('render');
    setup.draw();
    perfHud.endFrame(performance.now() - begin);
    renderer.info.reset();
    if (isMoving || isFlying || isBlending) loop.markActivity();
  }

  function fly(dt: number): boolean {
    const isFlying = state.focusing && !mutable.isInteractionLocked;
    if (isFlying) flight.step(dt, prefersStillness());
    document.body.classList.toggle('transitioning', state.focusing);
    return isFlying;
  }

  /** Runs the changes between layouts; answers whether one is under way. */
  function blendLayouts(dt: number): boolean {
    const layoutGoal = state.layoutMode === 'force' ? 0 : 1;
    const isBlending =
      Math.abs(state.layoutT - layoutGoal) > 1e-4 ||
      Math.abs(mutable.terrT - mutable.terrTarget) > 1e-4;
    if (!isBlending && mutable.terrT <= 0.001) return false;
    state.layoutT = approach(state.layoutT, layoutGoal, 1 - 0.06 ** dt);
    mutable.terrT = approach(mutable.terrT, mutable.terrTarget, 1 - 0.04 ** dt);
    blendHomes(notes, state.layoutT, mutable.terrT);
    state._pendingHomeReturn = true; // notes lag behind their homes when the blend is over
    return true;
  }

  function stepTerrain(t: number, dt: number, isStill: boolean): void {
    const { terrT, terrTarget } = mutable;
    state.heatPulse = Math.max(0, state.heatPulse - 0.85 * dt);
    if (terrT > 0.001 || state.heatmapMode) {
      terrain.update(terrT, isStill ? null : t);
      beacons.render(terrT);
    } else if (terrTarget === 0 && terrain.group.visible) {
      terrain.hide();
      beacons.render(0);
    }
    graph.instances.setDepthTest(terrT > 0.5);
  }

  /** What was not chosen steps back, and comes forward again. */
  function recede(dt: number, isFrozen: boolean): void {
    const goal = state.selectedId === null ? 0 : 1;
    const way = goal - uniforms.uRecede.value;
    const step = isFrozen || prefersStillness() ? 1 : dt / 0.6;
    uniforms.uRecede.value += Math.sign(way) * Math.min(Math.abs(way), step);
  }

  /** The user's own movements of the camera; answers whether it moved. */
  function steer(dt: number, isStill: boolean): boolean {
    const { autoRotate } = controls;
    if (isStill) controls.autoRotate = false;
    arrowKeys.step(dt);
    const hasMoved = controls.update(dt);
    controls.autoRotate = autoRotate;
    return hasMoved;
  }

  function rowOf(id: string | null): number {
    return id === null ? -1 : (graph.rows.get(id) ?? -1);
  }
}

/** `share` of the way; the last bit at once. */
function approach(value: number, goal: number, share: number): number {
  const next = value + (goal - value) * share;
  return Math.abs(next - goal) < 0.005 ? goal : next;
}
