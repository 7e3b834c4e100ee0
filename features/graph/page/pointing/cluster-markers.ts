// A card over the best linked note of a folder while the pointer is on one of its notes: what the
// folder is called, and what lies in it.

import { eventBus } from '#base/page/event-bus.ts';
import { translate, translatePlural } from '#base/page/i18n.ts';
import { clusterTitle, markerScale, summarizeCluster } from './cluster-marker-rules.ts';
import './cluster-markers.css';
import { Vector3 } from 'three';
import { SCENE_CONSTANTS } from '../constants.ts';
import type { GraphScene } from '../graph-scene.ts';
import type { NodeRoleIndex } from '../node-roles.ts';
import type { SceneSetup } from '../setup.ts';
import type { GraphViewState } from '../view-state.ts';

export type AnchorOverlay = ReturnType<typeof createAnchorOverlay>;

export interface AnchorOverlayOptions {
  setup: SceneSetup;
  graph: GraphScene;
  state: GraphViewState;
  layer: HTMLElement;
  roles(): NodeRoleIndex;
  selectNode(id: string): void;
}

/** Milliseconds for which the card waits for a pointer on its way to it. */
const PATIENCE = 400;

const ROLE_TEXTS: Record<string, string> = {
  navigation: 'groups.role.navigation',
  media: 'groups.role.media',
  projects: 'anchorBadge.role.projects',
  knowledge: 'anchorBadge.role.knowledge',
};

/**
 * Builds the card once and moves it afterwards. Nothing here schedules `update`: the caller has to
 * run it again whenever the camera, the hover state or the notes may have changed.
 */
export function createAnchorOverlay(options: AnchorOverlayOptions) {
  const { setup, graph, state, layer, roles, selectNode } = options;
  const { camera, controls } = setup;
  const { clusters, meshes } = graph;
  const marker = document.createElement('div');
  marker.className = 'cluster-marker';
  marker.style.opacity = '0';
  const title = part('cluster-marker-title');
  const meta = part('cluster-marker-meta');
  layer.append(marker);
  const spot = new Vector3();
  let isFocusMode = false;
  // The folder whose texts are in the card now. Null makes the next successful `place` write them
  // anew, even for the same folder.
  let shownKey: string | null = null;
  /** The note under the pointer, or the one that was there a moment ago. */
  let heldId: string | null = null;
  let heldUntil = 0;
  // The note that a click on the card chooses; `write` sets it together with the texts.
  let core = '';

  // The texts may be older than the graph, so the note is looked up again before it is chosen.
  const choose = (event: Event) => {
    event.stopPropagation();
    if (meshes.has(core)) selectNode(core);
  };
  marker.addEventListener('click', choose);
  marker.addEventListener('dblclick', choose);
  // Counts, roles and words are read only in `write`, so each event that can change them has to
  // come through here.
  const forget = () => {
    shownKey = null;
  };
  const ends = [
    eventBus.on('graph:visibility-changed', forget),
    eventBus.on('graph:changed', forget),
    eventBus.on('language-changed', forget),
  ];

  return {
    update,
    /** While it lasts, no card shows. */
    setFocusMode(on: boolean): void {
      isFocusMode = on;
    },
    destroy(): void {
      for (const end of ends) end();
      marker.remove();
    },
  };

  function part(className: string): HTMLElement {
    const element = document.createElement('div');
    element.className = className;
    marker.append(element);
    return element;
  }

  function update(): void {
    const distance = camera.position.distanceTo(controls.target);
    const isNear = !isFocusMode && distance <= SCENE_CONSTANTS.ZOOM_FAR;
    hold();
    const key = heldId === null || !isNear ? null : graph.clusterKeyOf(heldId);
    const isShown = key !== null && place(key, markerScale(distance));
    const opacity = isShown ? '1' : '0';
    // The inline opacity doubles as the record of what is shown, so the class changes only when
    // the state does. It starts at '0' for this comparison.
    if (marker.style.opacity === opacity) return;
    marker.style.opacity = opacity;
    marker.classList.toggle('on', isShown);
  }

  // A hover last seen at 1000 ms holds until 1400 ms. After that the note is kept only while the
  // pointer is on the card itself.
  function hold(): void {
    const now = performance.now();
    if (state.hoverId !== null) {
      heldId = state.hoverId;
      heldUntil = now + PATIENCE;
    } else if (heldId !== null && now > heldUntil && !marker.matches(':hover')) heldId = null;
  }

  /** False when the folder has no note to stand over, or that note is out of sight. */
  function place(key: string, scale: number): boolean {
    const cluster = clusters.get(key);
    if (!cluster || cluster.isCoalesced) return false;
    // A folder without a core note gets its card over the first of its notes.
    const note = meshes.get(cluster.core ?? cluster.ids[0] ?? '');
    if (!note?.visible) return false;
    spot.copy(note.position).project(camera);
    // Beyond 1 in depth the note is not in front of the camera's far plane. Sideways, 1 is the
    // window's edge, and the card may follow its note slightly past it.
    if (spot.z > 1 || Math.abs(spot.x) > 1.15 || Math.abs(spot.y) > 1.15) return false;
    if (key !== shownKey) write(key, cluster.ids, note.userData.id);
    // Projected places run from -1 to 1: 0.5 in a window 1000 wide gives 750. For y the sign
    // turns, as the page counts downwards.
    const x = Math.trunc(((spot.x + 1) / 2) * innerWidth);
    const y = Math.trunc(((1 - spot.y) / 2) * innerHeight);
    marker.style.transform = `translate(${x}px, ${y}px) translate(-50%, -140%) scale(${scale.toFixed(3)})`;
    return true;
  }

  function write(key: string, ids: readonly string[], coreId: string): void {
    shownKey = key;
    core = coreId;
    marker.dataset.core = coreId;
    const index = roles();
    const { count, role } = summarizeCluster(
      ids,
      (id) => meshes.get(id)?.visible === true,
      (id) => index.get(id)?.role,
    );
    title.textContent = clusterTitle(key);
    const roleText = translate(ROLE_TEXTS[role] ?? 'anchorBadge.role.knowledge');
    meta.textContent = translatePlural('anchorBadge.clusterMeta', count, {
      role: roleText,
    });
  }
}
