// Who hears what the assistant is doing. Each surface has a store of its own, and the whole page shows
// the one that was claimed last.

import {
  type ActivityEvent,
  type ActivityState,
  idleActivityState,
  reduceActivity,
} from './state.ts';

export type ActivityStore = ReturnType<typeof createActivityStore>;

export function createActivityStore(now: () => number = Date.now) {
  let state = idleActivityState(now());
  const subscribers = new Set<(state: ActivityState) => void>();
  const listeners = new Set<(event: ActivityEvent) => void>();
  const cancellers = new Set<() => void>();

  function adopt(next: ActivityState): void {
    state = next;
    for (const hear of [...subscribers]) hear(state);
  }

  return {
    get: () => state,
    send(event: ActivityEvent): void {
      const next = reduceActivity(state, event, now());
      if (next === state) return;
      adopt(next);
      for (const hear of [...listeners]) hear(event);
    },
    /** Takes a state over as it is: the listeners of events hear nothing. */
    adopt,
    requestCancel(): void {
      for (const cancel of [...cancellers]) cancel();
    },
    onEvent: (hear: (event: ActivityEvent) => void) => subscribed(listeners, hear),
    onCancel: (cancel: () => void) => subscribed(cancellers, cancel),
    /** Hears the current state at once. */
    subscribe(hear: (state: ActivityState) => void): () => void {
      const unsubscribe = subscribed(subscribers, hear);
      hear(state);
      return unsubscribe;
    },
  };
}

function subscribed<Hear>(hearers: Set<Hear>, hear: Hear): () => void {
  hearers.add(hear);
  return () => void hearers.delete(hear);
}

/** What the whole page shows. */
export const appActivity = createActivityStore();

/** Those that want to be shown, the latest last: it is the one that is. */
const claims: ActivityStore[] = [];

appActivity.onCancel(() => claims.at(-1)?.requestCancel());

export type ActivityHandle = ReturnType<typeof createActivityHandle>;

/** The activity of one surface. */
export function createActivityHandle() {
  const own = createActivityStore();

  function leave(): void {
    const at = claims.indexOf(own);
    if (at >= 0) claims.splice(at, 1);
  }

  return {
    get: own.get,
    subscribe: own.subscribe,
    onCancel: own.onCancel,
    requestCancel: own.requestCancel,
    send(event: ActivityEvent): void {
      own.send(event);
      if (claims.at(-1) === own) appActivity.send(event);
    },
    /** From now on the page shows this surface. */
    claim(): void {
      leave();
      claims.push(own);
      appActivity.adopt(own.get());
    },
    /** Gives the page back to whoever claimed it before. */
    release(): void {
      const wasShown = claims.at(-1) === own;
      leave();
      if (wasShown) appActivity.adopt(claims.at(-1)?.get() ?? idleActivityState(Date.now()));
    },
  };
}
