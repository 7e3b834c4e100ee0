// What a console or a probe finds on the window: the universe, and ways to the settings and recordings.

import type { PanelHandles } from '#features/graph/page/assemble.ts';
import type { AudioOptions } from '#features/library/page/audio/player.ts';

/** Radius of the sphere on which the notes lie. */
const SPHERE_RADIUS = 620;

declare global {
  var __orvane: ReturnType<typeof pageHandle> | undefined;
}

interface PageWays {
  showSettings(): void;
  playAudio(path: string, options?: AudioOptions): unknown;
}

export function publishPageHandle(universe: PanelHandles, ways: PageWays): void {
  globalThis.__orvane = pageHandle(universe, ways);
}

function pageHandle(universe: PanelHandles, { showSettings, playAudio }: PageWays) {
  const { state, camera, controls, scene, meshes, clusters, anchorTethers } = universe;
  return {
    select: universe.selectNode,
    clear: universe.clearSelection,
    resetView: universe.resetView,
    toggleLayout: universe.toggleLayout,
    toggleModLock: universe.toggleModLock,
    setCameraLock: universe.setCameraLock,
    get isInteractionLocked(): boolean {
      return universe.getIsInteractionLocked();
    },
    ...{ state, camera, controls, scene, meshes, clusters, anchorTethers },
    get anchors(): PanelHandles['anchors'] {
      return universe.anchors;
    },
    SPHERE_R: SPHERE_RADIUS,
    positionOf(id: string): { x: number; y: number; z: number } | null {
      const position = meshes.get(id)?.position;
      return position ? { x: position.x, y: position.y, z: position.z } : null;
    },
    showSettings,
    playAudio,
  };
}
