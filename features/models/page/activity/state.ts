// What the assistant is doing, as a record that each event replaces.

export interface ActivityDetail {
  /** What a busy phase is about: `reading`, `writing` and `synthesizing` have words of their own. */
  action?: string;
  /** How many notes it is about. */
  count?: number;
}

export interface ActivityState extends ActivityDetail {
  phase: 'idle' | 'listening' | 'processing' | 'thinking' | 'acting' | 'error';
  /** When the last event came, in milliseconds since the epoch. */
  changedAt: number;
  /** Busy, and nothing heard for a while. */
  stalled: boolean;
}

export type ActivityEvent =
  ({ type: keyof typeof PHASES } & ActivityDetail) | { type: 'done' | 'cancel' | 'error' | 'tick' };

const ACTIVITY_STALL_MS = 12_000;

const PHASES = {
  listen: 'listening',
  process: 'processing',
  think: 'thinking',
  act: 'acting',
} as const;

export function idleActivityState(now = 0): ActivityState {
  return { phase: 'idle', changedAt: now, stalled: false };
}

export function isBusy({ phase }: ActivityState): boolean {
  return phase === 'processing' || phase === 'thinking' || phase === 'acting';
}

/** The same object when nothing changes. */
export function reduceActivity(
  state: ActivityState,
  event: ActivityEvent,
  now: number,
): ActivityState {
  switch (event.type) {
    case 'tick': {
      const stalled = isBusy(state) && now - state.changedAt >= ACTIVITY_STALL_MS;
      return stalled === state.stalled ? state : { ...state, stalled };
    }
    case 'done':
    case 'cancel':
      return idleActivityState(now);
    case 'error':
      return { phase: 'error', changedAt: now, stalled: false };
    default: {
      const { type, ...detail } = event;
      return { phase: PHASES[type], ...detail, changedAt: now, stalled: false };
    }
  }
}
