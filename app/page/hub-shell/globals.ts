// What a console, a probe or a late module finds on the window.

import type { Shell } from './shell.ts';

/** Radius of the sphere on which the notes lie. */
const SPHERE_RADIUS = 620;

declare global {
  var __orvane: ReturnType<typeof pageHandle> | undefined;
}

export function pageHandle(shell: Shell) {
  const { input, xp, streak, settings } = shell;
  const { state, camera, controls, scene, meshes, clusters } = input;
  return {
    select: input.selectNode,
    clear: input.clearSelection,
    resetView: input.resetView,
    toggleLayout: input.toggleLayout,
    toggleModLock: input.toggleModLock,
    setCameraLock: input.setCameraLock,
    get isInteractionLocked(): boolean {
      return input.getIsInteractionLocked();
    },
    ...{ state, camera, controls, scene, meshes, clusters },
    get anchors(): readonly unknown[] {
      return input.anchors ?? [];
    },
    anchorTethers: input.anchorTethers ?? null,
    SPHERE_R: SPHERE_RADIUS,
    positionOf(id: string): { x: number; y: number; z: number } | null {
      const position = meshes.get(id)?.position;
      return position ? { x: position.x, y: position.y, z: position.z } : null;
    },
    awardXp: (reason: string, amount?: number, note?: string) =>
      xp.award(reason, {
        ...(amount !== undefined && { amount }),
        ...(note !== undefined && { note }),
      }),
    getXp: () => xp.get(),
    onXpChange: xp.onChange,
    recordActivity: () => streak.record(),
    getStreak: () => streak.get(),
    onStreakChange: streak.onChange,
    showSettings: () => settings.open(),
  };
}

/** Under the names by which scripts and probes look for them. */
export function publish(things: Record<string, unknown>): void {
  Object.assign(globalThis, things);
}
