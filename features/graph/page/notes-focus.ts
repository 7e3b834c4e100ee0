// Lights some notes in the graph and flies to them; after a while the graph is as before.

import { createDelay } from '#base/page/delay.ts';
import { eventBus } from '#base/page/event-bus.ts';
import { translatePlural } from '#base/page/i18n.ts';
import type { PanelHandles } from './assemble.ts';
import type { NoteNode } from './nodes/note-node.ts';

const LIT_MS = 4000;
/** Where the camera stands from the middle of the notes. */
const OFFSET = { y: 86.4, z: 480 };

export function createNotesFocus({
  meshes,
  camera,
  state,
}: Pick<PanelHandles, 'meshes' | 'camera' | 'state'>) {
  const lighting = createDelay(LIT_MS, () => {
    if (!state.selectedId) reset();
  });

  return {
    show(paths: readonly string[], label: string): void {
      const lit = new Set(paths.flatMap((path) => meshes.get(path) ?? []));
      if (lit.size === 0) return;
      for (const mesh of meshes.values()) {
        if (lit.has(mesh)) aim(mesh, 0.85, 1.25, 1);
        else aim(mesh, 0.1, 0.85, 0.25);
      }
      state._lerpDirty = true;
      flyTo([...lit]);
      lighting.start();
      const sub = translatePlural('graph.focus.sub', paths.length);
      eventBus.emit('toast:info', { message: label, sub });
    },
    /** What is lit stays lit. */
    keep: lighting.stop,
  };

  function flyTo(notes: readonly NoteNode[]): void {
    const middle = (axis: 'x' | 'y' | 'z') =>
      notes.reduce((sum, { position }) => sum + position[axis], 0) / notes.length;
    const [x, y, z] = [middle('x'), middle('y'), middle('z')];
    state.focusFrom.copy(camera.position);
    state.focusToPos.set(x, y + OFFSET.y, z + OFFSET.z);
    state.focusToTarget.set(x, y, z);
    state.focusT = 0;
    state.focusing = true;
  }

  function reset(): void {
    for (const mesh of meshes.values()) aim(mesh, mesh.userData.baseEmissive, 1, 1);
    state._lerpDirty = true;
  }
}

/** `scale` is relative to the note's own size. */
function aim({ userData }: NoteNode, emissive: number, scale: number, opacity: number): void {
  userData.targetEmissive = emissive;
  userData.targetScale = userData.baseSize * scale;
  userData.targetOpacity = opacity;
}
