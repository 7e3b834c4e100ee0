// Actions that wait for the user's yes. They live as long as the page.

import type { ActionSurface, ActionTrust } from '#features/review/page/proposals/risk.ts';
import type { ParamValues } from './params.ts';

export interface PendingConfirmation {
  token: string;
  actionId: string;
  trust: ActionTrust;
  params: ParamValues;
  surface: ActionSurface;
  /** What asked, such as a conversation; the surface when nothing more is known. */
  scope: string;
  vaultId?: string;
  createdAt: number;
  expiresAt: number;
}

export interface ActionJournal {
  shown(pending: PendingConfirmation): void;
  decided(pending: PendingConfirmation, verdict: 'accepted' | 'rejected' | 'ignored'): void;
}

export const PENDING_ACTION_TTL_MS = 600_000;
const PENDING_ACTIONS_MAX = 32;

/** The oldest first. */
export const pendingActions = new Map<string, PendingConfirmation>();

export function addPendingAction(
  asked: Omit<PendingConfirmation, 'token' | 'expiresAt'>,
  journal: ActionJournal | undefined,
): PendingConfirmation {
  const pending = Object.freeze({
    ...asked,
    params: Object.freeze({ ...asked.params }),
    token: crypto.randomUUID(),
    expiresAt: asked.createdAt + PENDING_ACTION_TTL_MS,
  });
  pendingActions.set(pending.token, pending);
  const [oldest] = pendingActions.keys();
  if (oldest !== undefined && pendingActions.size > PENDING_ACTIONS_MAX) {
    settlePendingAction(oldest, 'ignored', journal);
  }
  tell(() => journal?.shown(pending));
  return pending;
}

/** Nobody can say yes to it any more. */
export function settlePendingAction(
  token: string,
  verdict: 'accepted' | 'rejected' | 'ignored',
  journal: ActionJournal | undefined,
): void {
  const pending = pendingActions.get(token);
  if (!pending) return;
  pendingActions.delete(token);
  tell(() => journal?.decided(pending, verdict));
}

/** A journal that fails keeps nobody from acting. */
function tell(write: () => void): void {
  try {
    write();
  } catch (error) {
    console.warn('[actions]', error);
  }
}
