// Eases light, size and opacity of the notes toward what others want of them.

import type { NoteNode } from '../nodes/note-node.ts';

/** `share` of the way, 1 for all of it. */
export function easeLooks(notes: readonly NoteNode[], share: number): void {
  for (const note of notes) {
    const { material, userData } = note;
    material.opacity += (userData.targetOpacity - material.opacity) * share;
    material.emissiveIntensity += (userData.targetEmissive - material.emissiveIntensity) * share;
    note.scale += (userData.targetScale - note.scale) * share;
  }
}

/** The chosen note breathes, and those picked together pulse. */
export function pulseChosen(
  notes: ReadonlyMap<string, NoteNode>,
  selectedId: string | null,
  picked: Iterable<string>,
  t: number,
): void {
  const chosen = selectedId === null ? undefined : notes.get(selectedId);
  if (chosen) chosen.material.emissiveIntensity = 0.85 + Math.sin(2.6 * t) * 0.15;
  for (const id of picked) {
    const note = notes.get(id);
    if (!note) continue;
    const { material, userData } = note;
    material.emissiveIntensity = Math.max(
      material.emissiveIntensity,
      0.55 + Math.sin(4.2 * t) * 0.18,
    );
    note.scale = userData.baseSize * 1.25;
  }
}
