// The universe grows back: its notes appear in the order in which they were last modified.

import type { PanelHandles } from '#features/graph/page/assemble.ts';
import { flushVisibilityChange, setMeshVisibility } from '#vault/page/hidden-paths.ts';
import { planReplay, revealedCount } from '../../common/wrapped.ts';

/** Until the last ones have grown and have been looked at. */
const TAIL_MS = 2500;
const SEED_SCALE = 0.001;

/** Answers what ends it: then the universe is as it was. */
export function replayUniverse(
  { meshes, data, state }: Pick<PanelHandles, 'meshes' | 'data' | 'state'>,
  onDone: () => void,
): () => void {
  const times = new Map(data.nodes.map(({ id, mtime }) => [id, mtime]));
  const timeOf = (id: string) => times.get(id) || 0;
  const notes = [...meshes]
    .map(([id, mesh]) => ({ id, mesh, wanted: mesh.userData.wantVisible !== false }))
    .sort((a, b) => timeOf(a.id) - timeOf(b.id) || (a.id < b.id ? -1 : 1));
  const plan = planReplay(notes.length);
  for (const { id, mesh } of notes) setMeshVisibility(mesh, id, false);
  flushVisibilityChange('replay');

  let shown = 0;
  let startedAt = 0;
  let request = requestAnimationFrame(step);

  function step(now: number): void {
    startedAt ||= now;
    const elapsed = now - startedAt;
    const count = revealedCount(plan, elapsed);
    for (const { id, mesh, wanted } of notes.slice(shown, count)) {
      mesh.material.opacity = 0;
      mesh.scale = SEED_SCALE;
      setMeshVisibility(mesh, id, wanted);
    }
    if (count > shown) state._lerpDirty = true; // the scene lets them grow
    shown = count;
    if (elapsed < plan.durationMs + TAIL_MS) {
      request = requestAnimationFrame(step);
      return;
    }
    stop();
    onDone();
  }

  function stop(): void {
    if (request === 0) return;
    cancelAnimationFrame(request);
    request = 0;
    for (const { id, mesh, wanted } of notes) {
      const { targetOpacity, targetScale } = mesh.userData;
      mesh.material.opacity = targetOpacity;
      mesh.scale = targetScale;
      setMeshVisibility(mesh, id, wanted);
    }
    flushVisibilityChange('replay');
  }
  return stop;
}
