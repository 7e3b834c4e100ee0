// What a console or a probe finds on the window: the universe, ways to the settings and recordings, and
// what learning adds up to.

import type { PanelHandles } from '#features/graph/page/assemble.ts';
import type { StreakStore } from '#features/learning/page/streak.ts';
import type { XpStore } from '#features/learning/page/xp.ts';
import type { AudioOptions } from '#features/library/page/audio/player.ts';

/** Radius of the sphere on which the notes lie. */
const SPHERE_RADIUS = 620;

declare global {
  var __orvane: ReturnType<typeof pageHandle> | undefined;
}

interface PageWays {
  showSettings(): void;
  playAudio(path: string, options?: AudioOptions): unknown;
  xp: XpStore;
  streak: StreakStore;
}

export function publishPageHandle(universe: PanelHandles, ways: PageWays): void {
  globalThis.__orvane = pageHandle(universe, ways);
}

function pageHandle(universe: PanelHandles, { showSettings, playAudio, xp, streak }: PageWays) {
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
    state,
    camera,
    controls,
    scene,
    meshes,
    clusters,
    anchorTethers,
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
    awardXp: (reason: string, amount?: number, note?: string) => xp.award(reason, { amount, note }),
    getXp: xp.get,
    onXpChange: xp.onChange,
    recordActivity: streak.record,
    getStreak: streak.get,
    onStreakChange: streak.onChange,
  };
}
