// What the registry tells the journal about an action: who, what and when, and hashes of states.

import { ulid } from '#base/common/ulid.ts';
import type { WriteContext } from '../../common/registry/write-context.ts';
import {
  type WriteAction,
  type WritePhase,
  writeTrust,
} from '../../common/registry/write-event.ts';
import { type RegistryCore, warn } from './core.ts';
import { snapshotHash } from './snapshot.ts';
import type { UndoRecord } from './undo-store.ts';

/** Reason of a failure that left another program's bytes in place. */
export const DRIFT_REASON = 'external_drift';

/** An action of which only the journal tells: nothing is kept to take it back. */
export function unkeptRecord(
  core: RegistryCore,
  action: WriteAction,
  target: string,
  context: WriteContext,
): UndoRecord {
  const none = { before: [], intended: [], after: [], createdParents: [] };
  const now = core.now();
  return { v: 1, id: ulid(now), ts: now, action, target, context, ...none, state: 'prepared' };
}

export function appendEvent(
  core: RegistryCore,
  record: UndoRecord,
  phase: WritePhase,
  reason = reasonOf(record),
): Promise<void> {
  const { id, action, target, context, undoOf } = record;
  return core.journal(core.root, {
    v: 2,
    id: ulid(core.now()),
    actionId: id,
    ts: core.now(),
    actor: context.actor,
    action,
    target,
    hash_before: snapshotHash(record.before),
    hash_after: snapshotHash(record.after),
    source: context.tool,
    reason,
    phase,
    trust: writeTrust(action, context),
    ...(context.proposalId !== undefined && { proposalId: context.proposalId }),
    ...(undoOf !== undefined && { undoOf }),
  });
}

export function reasonOf({ action, context }: UndoRecord): string {
  return context.reason ?? action;
}

export function warnDrift({ id, action }: UndoRecord, untouched: number, where: string): void {
  warn(
    `action ${id} (${action}) closed failed during ${where}: external drift on ${untouched} target(s), found bytes kept, snapshots kept locally`,
  );
}
