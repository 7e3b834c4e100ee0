// The outer belt turns slowly around its axis, and the notes on it turn with it.

import { Quaternion, Vector3 } from 'three';
import { SCENE_CONSTANTS } from '../constants.ts';
import type { Vec3 } from '../layout/geometry.ts';
import type { NoteNode } from '../nodes/note-node.ts';

export type BeltSpin = ReturnType<typeof createBeltSpin>;

interface Member {
  note: NoteNode;
  /** Its home before any turn, and after the last one. */
  base: Vector3;
  spun: Vector3;
}

export function createBeltSpin() {
  const axis = new Vector3(0, 1, 0);
  let members: Member[] = [];
  let angle = 0;
  let applied = 0;
  const whole = new Quaternion();
  const step = new Quaternion();

  return {
    setBelt(notes: readonly NoteNode[], normal: Vec3): void {
      axis.set(...normal).normalize();
      const known = new Map(members.map((member) => [member.note, member]));
      const nowhere = Number.NaN;
      members = notes.map(
        (note) =>
          known.get(note) ?? {
            note,
            base: new Vector3(),
            spun: new Vector3(nowhere, nowhere, nowhere),
          },
      );
    },
    /** `factor`: how much of the turn is shown, 0 to 1. Answers whether anything moved. */
    step(dt: number, isPaused: boolean, factor: number): boolean {
      if (members.length === 0) return false;
      if (!isPaused) angle += SCENE_CONSTANTS.BELT_SPIN_RATE * dt;
      const next = angle * factor;
      const turn = next - applied;
      applied = next;
      whole.setFromAxisAngle(axis, next);
      step.setFromAxisAngle(axis, turn);
      for (const { note, base, spun } of members) {
        const { position, userData } = note;
        const { home } = userData;
        if (!home.equals(spun))
          base.copy(home); // a layout wrote another home
        else if (turn === 0) continue;
        const isAtHome = position.equals(home);
        home.copy(base).applyQuaternion(whole);
        spun.copy(home);
        if (turn === 0) continue;
        if (isAtHome) position.copy(home);
        else position.applyQuaternion(step);
      }
      return turn !== 0;
    },
  };
}
