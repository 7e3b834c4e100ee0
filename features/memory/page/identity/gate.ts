// Whether it is time to learn from the notes again.

const HOUR_MS = 60 * 60 * 1000;
const MIN_NOTES = 12;
const MIN_GAP_MS = 72 * HOUR_MS;
const MOST_GAP_MS = 21 * 24 * HOUR_MS;

/** So many changed notes are worth a pass before its time. */
const IDENTITY_PASS_MIN_CHANGED_NOTES = 25;

export interface IdentityGate {
  /** Milliseconds since the epoch, as is the next; 0: never. */
  now: number;
  lastPassAt: number;
  changedNotesSinceLastPass: number;
  vaultNoteCount: number;
}

export interface IdentityGateVerdict {
  run: boolean;
  /** Too few notes yet to learn from. */
  coldStart: boolean;
  blockedBy?: 'floor72h' | 'activity';
}

export function shouldRunIdentityPass(gate: IdentityGate): IdentityGateVerdict {
  if (gate.vaultNoteCount < MIN_NOTES) return { run: false, coldStart: true };
  const elapsed = gate.now - gate.lastPassAt;
  if (elapsed < MIN_GAP_MS) return { run: false, coldStart: false, blockedBy: 'floor72h' };
  const isActive = gate.changedNotesSinceLastPass >= IDENTITY_PASS_MIN_CHANGED_NOTES;
  if (!isActive && elapsed < MOST_GAP_MS) {
    return { run: false, coldStart: false, blockedBy: 'activity' };
  }
  return { run: true, coldStart: false };
}
