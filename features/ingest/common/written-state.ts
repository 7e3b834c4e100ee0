// What becomes of the state of a run while its notes are written: a function for each thing that can
// happen to them.

import type { CheckpointNote, IngestCheckpoint, Receipt } from './checkpoint.ts';
import { linkedText } from './planned-links.ts';

/** Told anew by each run. */
const TRANSIENT_NOTICES = [
  ...['checkpoint-failed', 'index-failed', 'links-conflict', 'stopped'],
  ...['proposals-failed', 'proposals-review', 'existing-unavailable', 'additions-failed'],
];

export function withoutOldNotices(state: IngestCheckpoint): IngestCheckpoint {
  const notices = state.notices.filter((notice) => !TRANSIENT_NOTICES.includes(notice));
  return { ...state, notices };
}

export function withNotice(state: IngestCheckpoint, notice: string): IngestCheckpoint {
  if (state.notices.includes(notice)) return state;
  return { ...state, notices: [...state.notices, notice] };
}

/**
 * `places` says where each note lies that was written, null for one that is gone. A receipt counts as
 * long as its note is somewhere; `again` forgets the others, so that they are written once more.
 */
export function withPlaces(
  state: IngestCheckpoint,
  places: ReadonlyMap<Receipt, string | null>,
  again: boolean,
): IngestCheckpoint {
  const notes = state.notes.map((note): CheckpointNote => {
    const place = note.receipt && places.get(note.receipt);
    if (place === undefined) return note;
    const { now: _now, ...known } = note;
    if (place === note.receipt!.path) return known;
    if (place !== null || !again) return { ...known, now: place };
    const { receipt: _receipt, issue: _issue, addition: _addition, ...planned } = known;
    return { ...planned, state: 'pending' };
  });
  return { ...state, notes };
}

/** Somebody made something of the bare ideas in a note: no model has to write it any more. */
export function leftToSomebody(state: IngestCheckpoint, id: string): IngestCheckpoint {
  return { ...state, unwritten: state.unwritten?.filter((other) => other !== id) ?? [] };
}

/** Whether the vault still has the note that it had on a concept. */
export function withExisting(
  state: IngestCheckpoint,
  id: string,
  available: boolean,
): IngestCheckpoint {
  const changed = withNote(state, id, (note) => ({
    ...note,
    existing: { ...note.existing!, available },
  }));
  return available ? changed : withNotice(changed, 'existing-unavailable');
}

export function withProposal(
  state: IngestCheckpoint,
  id: string,
  proposalPublished: boolean,
): IngestCheckpoint {
  const changed = withNote(state, id, (note) => ({ ...note, proposalPublished }));
  return proposalPublished ? changed : withNotice(changed, 'proposals-review');
}

export function withWritten(
  state: IngestCheckpoint,
  id: string,
  receipt: Receipt,
): IngestCheckpoint {
  return withNote(state, id, ({ issue: _issue, ...note }) => ({
    ...note,
    receipt,
    state: 'created',
  }));
}

export function withFailed(state: IngestCheckpoint, id: string): IngestCheckpoint {
  return withNote(state, id, (note) => ({ ...note, state: 'failed', issue: 'write-failed' }));
}

/** Its ideas are in the note, which somebody may have changed: the receipt keeps what was planned. */
export function withAddition(state: IngestCheckpoint, id: string): IngestCheckpoint {
  return withNote(state, id, ({ addition: _addition, ...note }) => asPlanned(note, state));
}

/** The note leads to the others, or is somebody's by now and is left alone. */
export function withJoined(
  state: IngestCheckpoint,
  id: string,
  isWritten: boolean,
): IngestCheckpoint {
  const isConflict =
    !isWritten && !state.notes.find(({ conceptId }) => conceptId === id)?.isRenewed;
  const changed = withNote(state, id, ({ isRenewed: _isRenewed, ...note }) => ({
    ...asPlanned(note, state),
    ...(isConflict && { issue: 'links-conflict' }),
  }));
  return isConflict ? withNotice(changed, 'links-conflict') : changed;
}

export function withIndex(state: IngestCheckpoint, indexReceipt: Receipt): IngestCheckpoint {
  return { ...state, indexReceipt, indexPath: indexReceipt.path };
}

/** The user deleted it. */
export function withoutIndex({
  indexReceipt: _receipt,
  ...state
}: IngestCheckpoint): IngestCheckpoint {
  return state;
}

function asPlanned(note: CheckpointNote, { notes }: IngestCheckpoint): CheckpointNote {
  const content = linkedText(note.planned.content, notes);
  return { ...note, receipt: { ...note.receipt!, content } };
}

function withNote(
  state: IngestCheckpoint,
  id: string,
  change: (note: CheckpointNote) => CheckpointNote,
): IngestCheckpoint {
  const notes = state.notes.map((note) => (note.conceptId === id ? change(note) : note));
  return { ...state, notes };
}
