// Puts the universe together once its notes are loaded: links, choosing, motion. The main window and
// published sites use the same; what differs are the options.

import { eventBus } from '../core/event-bus.ts';
import { createBeltSpin } from './belt-spin.ts';
import { createSceneController } from './controller.ts';
import { createEdgeSystem } from './edges/system.ts';
import { setFogScale } from './fog.ts';
import { followVault } from './follow-vault.ts';
import type { GraphScene } from './graph-scene.ts';
import { createPerfHud } from './perf-hud.ts';
import { createSelectionSystem, type SelectionOptions } from './selection.ts';
import type { SceneSetup } from './setup.ts';
import { cameraLimits, onUniverseScale } from './universe-scale.ts';
import { createGraphViewMutable, type GraphViewState } from './view-state.ts';

export interface GraphViewOptions
  extends Pick<
    SelectionOptions,
    | 'onInfoRender'
    | 'onClickNode'
    | 'onDblClickNode'
    | 'onContextMenuNode'
    | 'onClickBackground'
    | 'isFocusKeep'
  > {
  setup: SceneSetup;
  graph: GraphScene;
  /** Of the graph that is shown; undefined for a site that never changes. */
  revision?: string | null;
  state: GraphViewState;
  /** Links may rise into space. */
  spatial: boolean;
  suspendOnBlur?: boolean;
}

export function assembleGraphView(options: GraphViewOptions) {
  const { setup, graph, state, spatial, suspendOnBlur = true } = options;
  const mutable = createGraphViewMutable();
  followUniverseScale(setup);
  const edges = createEdgeSystem({ setup, graph, state, spatial });
  edges.rebuildTensionEdges();
  eventBus.on('contradiction:detected', edges.rebuildTensionEdges);

  const selection = createSelectionSystem({
    ...options,
    edges,
    terrain: { hover() {}, select() {} },
    isLocked: () => mutable.isInteractionLocked,
    isFocusActive: () => false,
  });
  const beltSpin = createBeltSpin();
  const followBelt = () => {
    const belt = graph.layout?.belt;
    const notes = belt?.ids.flatMap((id) => graph.meshes.get(id) ?? []) ?? [];
    beltSpin.setBelt(notes, belt?.normal ?? [0, 1, 0]);
  };
  followBelt();
  graph.onChange(followBelt);

  const perfHud = createPerfHud(setup, graph, state, mutable);
  const controller = createSceneController({
    ...{ setup, graph, state, mutable, edges, selection, beltSpin, perfHud, suspendOnBlur },
    layers: [],
  });
  const { revision } = options;
  if (revision !== undefined) {
    followVault({ graph, revision, state, clearSelection: selection.clearSelection });
  }
  return { mutable, edges, selection, controller };
}

/** Large universes are seen from further away, through thinner air. */
function followUniverseScale({ scene, camera, controls }: SceneSetup): void {
  onUniverseScale((size) => {
    const { maxDistance, far } = cameraLimits(size);
    setFogScale(scene, 1 / size.scale);
    controls.maxDistance = maxDistance;
    camera.far = far;
    camera.updateProjectionMatrix();
  });
}
