// What changes in the vault reaches the universe: new notes appear among those they are linked to and
// fly to their place, others move on or go.

import { nextTask } from '#base/page/next-task.ts';
import { applyHiddenPaths } from '#vault/page/hidden-paths.ts';
import type { GraphNode } from '../../common/types.ts';
import { followForceLayout } from '../force/follow.ts';
import type { GraphScene } from '../graph-scene.ts';
import { recomputeForGraph, subscribeLayoutRecompute } from '../layout/runs.ts';
import type { SelectionSystem } from '../pointing/selection.ts';
import type { GraphViewState } from '../view-state.ts';
import { placeAmongNeighbours, startLiveGraph } from './live.ts';
import { showCounts } from './load.ts';
import type { Renames } from './renames.ts';

export interface VaultFollower {
  graph: GraphScene;
  /** Of the graph that is shown; null when any fresh one is newer. */
  revision: string | null;
  state: GraphViewState;
  selection: Pick<SelectionSystem, 'keepChoice'>;
  renames: Renames;
  /** The free layout moved its notes. */
  onFreeMove(): void;
}

/** Returns what ends it. */
export function followVault(follower: VaultFollower): () => void {
  const { graph, revision, state, selection, renames, onFreeMove } = follower;
  const { data, meshes } = graph;
  const places = {
    data,
    meshes,
    layoutT: () => state.layoutT,
    requestHomeReturn(): void {
      state._pendingHomeReturn = true;
      onFreeMove();
    },
  };
  let stopForces = followForceLayout(places);
  const stopLayout = subscribeLayoutRecompute();
  const stopLive = startLiveGraph({
    data,
    revision,
    onBegin: renames.graphBegins,
    onNotes(next) {
      graph.setNotes(next);
      renames.settle(next.nodes.map(({ id }) => id));
    },
    async onGraph(next) {
      const known = await graph.measure(next);
      const adopt = () => {
        stopForces(); // they know the notes before
        graph.setData(known, (node) => {
          const before = meshes.get(renames.pathBefore(node.id));
          return before ? before.position.toArray() : placeNew(node, graph);
        });
        applyHiddenPaths(meshes);
        selection.keepChoice((id) => {
          const now = renames.pathNow(id);
          return meshes.has(now) ? now : undefined;
        });
        renames.settle(next.nodes.map(({ id }) => id));
      };
      await recomputeForGraph(next, adopt, renames.areAny() ? renames.pathNow : undefined);
      showCounts(graph);
      await nextTask();
      stopForces = followForceLayout(places);
    },
  });
  return () => {
    stopLive();
    stopLayout();
    stopForces();
  };
}

function placeNew(node: GraphNode, { meshes }: GraphScene) {
  return placeAmongNeighbours(node, (id) => meshes.get(id)?.position) ?? ([0, 0, 0] as const);
}
