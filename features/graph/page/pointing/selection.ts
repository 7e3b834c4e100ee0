// Choosing notes: a chosen note and its neighbours come forward, all else steps back, and the camera
// flies there.

import { Vector3 } from 'three';
import { eventBus } from '#base/page/event-bus.ts';
import { onPageEvent } from '#base/page/page-events.ts';
import { isIndexInfra } from '#vault/common/paths/index-infra.ts';
import { summaryOfNote } from '#vault/page/note-index/slot.ts';
import { startFlight } from '../camera/flight.ts';
import { cameraHomePosition } from '../camera/universe-scale.ts';
import { SCENE_CONSTANTS } from '../constants.ts';
import { restingPlace } from '../frame/homes.ts';
import type { GraphScene } from '../graph-scene.ts';
import type { NoteNode, Orbit } from '../nodes/note-node.ts';
import type { SceneSetup } from '../setup.ts';
import type { GraphViewState, ZoomZone } from '../view-state.ts';
import { bindPointer, type PointerCallbacks } from './pointer.ts';
import { createPreviewCard } from './preview-card.ts';

export type SelectionSystem = ReturnType<typeof createSelectionSystem>;

/** What the selection asks of the links; see the edge system. */
export interface SelectionEdges {
  rebuildEdges(id: string): void;
  removeEdges(): void;
  updateHover(): void;
}

/** What the selection tells the heat terrain. */
export interface TerrainSelection {
  aim(note: NoteNode): void;
  hover(note: NoteNode | null): void;
  select(note: NoteNode | null): void;
}

export interface SelectionOptions extends Omit<PointerCallbacks, 'onHover' | 'pick'> {
  setup: SceneSetup;
  graph: GraphScene;
  edges: SelectionEdges;
  state: GraphViewState;
  terrain: TerrainSelection;
  isLocked(): boolean;
  /** The path that the graph still knows, of a note that was renamed since. */
  pathBefore(path: string): string;
  onInfoRender(id: string): void;
  /** Whether only the notes kept in focus are shown. */
  isFocusActive(): boolean;
  isFocusKeep(id: string): boolean;
}

const { ZOOM_CLOSE, ZOOM_FAR } = SCENE_CONSTANTS;
const ORIGIN = new Vector3();
const UP = new Vector3(0, 1, 0);
/** Where the free layout is seen from. */
const FORCE_HOME = new Vector3(0, 80, 780);
/** The camera looks past the core, not through it. */
const CORE_REACH = 140;

export function createSelectionSystem(options: SelectionOptions) {
  const { setup, graph, edges, state, terrain, isLocked, isFocusActive, isFocusKeep } = options;
  const { camera, controls } = setup;
  const { meshes, adjacency, nodeById } = graph;
  const preview = createPreviewCard();
  /** The camera went far away in the free layout; a change of the vault alone makes no note pale. */
  let isSpread = false;
  /** Where the last chosen note was going to rest. */
  let lookedAt = new Vector3(Number.NaN);

  const neighboursOf = (id: string): NoteNode[] =>
    [...(adjacency.get(id) ?? [])].flatMap((other) => meshes.get(other) ?? []);

  const system = {
    fly,
    selectNode,
    clearSelection,
    resetView,
    focusPlanet,
    setTargets,
    applyZoomZone,
    updateZoomZone,
    applyFocusMask,
    restoreAmbient,
    keepChoice,
    renew,
    tellChosen,
    hidePreview: preview.hide,
    pick: bindPointer(options, { selectNode, clearSelection, hover }),
  };
  onPageEvent('orvane:mode-change', () => hover(null, 0, 0)); // panels come, and the notes move aside
  return system;

  /** Takes the camera to `to`, looking at `target`. */
  function fly(to: Vector3, target: Vector3): void {
    startFlight(state, camera.position, to, target);
    hover(null, 0, 0); // what was under the pointer moves away
  }

  function selectNode(path: string): void {
    const id = meshes.has(path) ? path : options.pathBefore(path);
    const note = meshes.get(id);
    if (isLocked() || !note) return;
    state.selectedId = id;
    if (state.heatmapMode) flyOverTerrain(note);
    else flyTo(note);
    terrain.select(state.heatmapMode ? note : null);
    edges.rebuildEdges(id);
    setTargets(id);
    for (const { userData } of meshes.values()) userData.orbit = null;
    if (!state.heatmapMode) assignOrbits(note);
    options.onInfoRender(id);
    tellChosen();
  }

  function tellChosen(): void {
    const { selectedId: id } = state;
    write('stat-sel', id === null ? '' : `· ${nodeById.get(id)?.title || id}`);
    eventBus.emit('graph:chosen', { id });
  }

  /** To where the note will rest: it may still be on its way there. */
  function flyTo(note: NoteNode): void {
    const position = restingPlace(note, state).clone();
    const reach = neighboursOf(note.userData.id)
      .filter((other) => !isIndexInfra(other.userData.id)) // it is linked to everything
      .reduce((most, other) => Math.max(most, restingPlace(other, state).distanceTo(position)), 80);
    const distance = Math.max(220, Math.min(720, reach * 1.8 + 80));
    const seenFrom = (side: 1 | -1) =>
      new Vector3(0, 0.18 * distance, side * distance).add(position);
    const front = seenFrom(1);
    fly(isCoreBetween(front, position) ? seenFrom(-1) : front, position);
    lookedAt = position;
  }

  /** Whoever looks at the chosen note goes on doing so when its links have moved it. */
  function followChosen(chosen: NoteNode): void {
    const isThere = !state.focusing && controls.target.distanceTo(lookedAt) < 1;
    const isOnTheWay = state.focusing && state.focusToTarget.equals(lookedAt);
    const hasMoved = restingPlace(chosen, state).distanceTo(lookedAt) > 1;
    if (hasMoved && (isThere || isOnTheWay)) flyTo(chosen);
  }

  /** The camera keeps its angle; the note lies left of the middle, beside the panel. */
  function flyOverTerrain({ position, userData: { forceHome } }: NoteNode): void {
    state.heatPulse = 1;
    document.body.classList.add('hm-selected');
    moveOverTerrain(new Vector3(position.x + 280, 80, -forceHome.y));
  }

  function moveOverTerrain(target: Vector3): void {
    fly(new Vector3().subVectors(camera.position, controls.target).add(target), target);
  }

  function clearSelection(): void {
    if (!isLocked()) dropChosen();
  }

  function dropChosen(): void {
    const wasInTerrain = state.heatmapMode && state.selectedId !== null;
    state.selectedId = null;
    edges.removeEdges();
    setTargets(null);
    document.getElementById('info')?.classList.remove('on', 'with-sel');
    document.body.classList.remove('info-open', 'hm-selected');
    tellChosen();
    for (const { userData } of meshes.values()) userData.orbit = null;
    state._pendingHomeReturn = true;
    edges.updateHover();
    if (wasInTerrain && !isLocked()) moveOverTerrain(new Vector3(0, 80, 0));
    terrain.select(null);
  }

  /**
   * Notes got other paths or are gone, which `pathNow` tells. What was chosen stays so, and the camera
   * where it is.
   */
  function keepChoice(pathNow: (id: string) => string | undefined): void {
    const { selectedId, hoverId, synthSelected } = state;
    if (hoverId !== null && !meshes.has(hoverId)) hover(null, 0, 0);
    const picked = [...synthSelected];
    if (picked.some((id) => !meshes.has(id))) {
      synthSelected.clear();
      for (const id of picked) {
        const now = pathNow(id);
        if (now !== undefined) synthSelected.add(now);
      }
      state.onSynthSelChange?.();
    }
    if (selectedId === null || meshes.has(selectedId)) return;
    const now = pathNow(selectedId);
    if (now === undefined) {
      dropChosen();
      return;
    }
    state.selectedId = now;
    options.onInfoRender(now);
    tellChosen();
  }

  /** Notes have other links or places now. */
  function renew(): void {
    restoreAmbient();
    const chosen = state.selectedId === null ? undefined : meshes.get(state.selectedId);
    if (chosen && !state.heatmapMode) {
      followChosen(chosen);
      assignOrbits(chosen);
    }
    tellChosen();
  }

  function resetView(): void {
    clearSelection();
    if (isLocked()) return;
    if (state.layoutMode === 'structured') {
      graph.fitUniverse(true);
      fly(cameraHomePosition(new Vector3()), ORIGIN);
    } else fly(FORCE_HOME, ORIGIN);
  }

  /** Flies to a planet, seen a little from the side. */
  function focusPlanet(center: Vector3, direction: Vector3, radius: number): void {
    if (isLocked()) return;
    clearSelection();
    const out = direction.clone().normalize();
    const side = new Vector3().crossVectors(out, UP);
    if (side.lengthSq() < 1e-9) side.set(1, 0, 0);
    const view = out.multiplyScalar(0.82).addScaledVector(side.normalize(), 0.45);
    view.addScaledVector(UP, 0.36).normalize();
    const distance = Math.max(220, (radius / Math.sin((camera.fov * Math.PI) / 360)) * 1.15);
    fly(view.multiplyScalar(distance).add(center), center);
  }

  function setTargets(id: string | null): void {
    const near = id === null ? null : adjacency.get(id);
    for (const note of meshes.values()) {
      if (id === null && state.heatmapMode) terrain.aim(note);
      else if (id === null) aim(note, 1, note.userData.baseEmissive, 1);
      else if (note.userData.id === id) aim(note, 1, 0.95, 1.45);
      else if (near?.has(note.userData.id)) aim(note, 0.95, 0.55, 1.15);
      else aim(note, 0.1, 0, 0.8);
    }
    state._lerpDirty = true;
    if (id === null && isFocusActive()) applyFocusMask();
  }

  /** Neighbours circle around the chosen note, each in a plane of its own. Who does so goes on. */
  function assignOrbits({ userData: { id, home } }: NoteNode): void {
    const near = new Set(neighboursOf(id));
    for (const note of meshes.values()) if (!near.has(note)) note.userData.orbit = null;
    [...near].forEach(({ userData }, k) => {
      userData.orbit ??= orbitAround(home, userData.home, k);
      userData.orbit.center = home; // it may move
    });
  }

  function updateZoomZone(): void {
    const distance = camera.position.distanceTo(controls.target);
    const zone = distance > ZOOM_FAR ? 'FAR' : distance > ZOOM_CLOSE ? 'MID' : 'CLOSE';
    if (zone === state.zoomZone) return;
    state.zoomZone = zone;
    write('zone', zone);
    applyZoomZone(zone);
    const { classList } = document.body;
    classList.remove('zoom-far', 'zoom-mid', 'zoom-close');
    classList.add(`zoom-${zone.toLowerCase()}`);
  }

  function applyZoomZone(zone: ZoomZone): void {
    if (state.selectedId !== null || state.heatmapMode) return;
    isSpread = zone === 'FAR' && state.layoutMode === 'force';
    showZone(zone);
  }

  function showZone(zone: ZoomZone): void {
    const stressesHubs = isSpread && state.layoutMode === 'force';
    for (const note of meshes.values()) {
      const { baseEmissive, isHub } = note.userData;
      if (stressesHubs && isHub) aim(note, 1, 0.75, 1.2);
      else if (stressesHubs) aim(note, 0.35, 0.3, 0.65);
      else if (zone === 'CLOSE') aim(note, 1, 0.18, 1.1);
      else aim(note, 1, baseEmissive, 1);
    }
    state._lerpDirty = true;
    if (isFocusActive()) applyFocusMask();
  }

  function applyFocusMask(): void {
    for (const note of meshes.values()) {
      const { id } = note.userData;
      if (id !== state.selectedId && !isFocusKeep(id)) aim(note, 0.05, 0, 0.5);
    }
    state._lerpDirty = true;
  }

  function restoreAmbient(): void {
    if (state.selectedId !== null || state.heatmapMode) setTargets(state.selectedId);
    else showZone(state.zoomZone);
  }

  function hover(note: NoteNode | null, x: number, y: number): void {
    state.hoverId = note?.userData.id ?? null;
    if (note) {
      const { id, node } = note.userData;
      preview.show(node.title || id, summaryOfNote(node), x, y);
    } else preview.hide();
    setup.renderer.domElement.style.cursor = note ? 'pointer' : '';
    edges.updateHover();
    if (state.heatmapMode) terrain.hover(note);
  }
}

/** `scale` is relative to the note's own size. */
function aim({ userData }: NoteNode, opacity: number, emissive: number, scale: number): void {
  userData.targetOpacity = opacity;
  userData.targetEmissive = emissive;
  userData.targetScale = userData.baseSize * scale;
}

function orbitAround(center: Vector3, home: Vector3, k: number): Orbit {
  const normal = new Vector3(
    Math.sin(1.7 * k),
    Math.cos(2.3 * k),
    0.4 * Math.sin(0.9 * k) + 0.6,
  ).normalize();
  const way = new Vector3().subVectors(home, center);
  const radius = Math.max(55, Math.min(230, way.length()));
  const u = way.projectOnPlane(normal);
  if (u.lengthSq() < 0.0001) u.set(1, 0, 0).projectOnPlane(normal);
  u.normalize();
  const v = new Vector3().crossVectors(normal, u).normalize();
  const speed = 0.08 + (k % 5) * 0.02;
  const dir = k % 2 ? 1 : -1;
  return { center, u, v, radius, angle: 0, speed, dir, blend: 0 };
}

/** Whether the core stands in the view from `eye` to `point`. */
function isCoreBetween(eye: Vector3, point: Vector3): boolean {
  const way = new Vector3().subVectors(point, eye);
  const share = Math.max(0, Math.min(1, -eye.dot(way) / way.lengthSq()));
  const isAtCore = point.length() < CORE_REACH;
  return !isAtCore && way.multiplyScalar(share).add(eye).length() < CORE_REACH;
}

function write(id: string, text: string): void {
  const element = document.getElementById(id);
  if (element) element.textContent = text;
}
