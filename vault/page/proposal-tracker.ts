// Tells the journal of proposals what the user is shown and what becomes of it, without a word of any
// text. Whoever shows a proposal holds its handle; nothing here ever throws.

import { getOrvane } from '#base/page/orvane-bridge.ts';
import {
  isJournalRoute,
  isProposalKind,
  isTargetRole,
  isTerminalEvent,
  JOURNAL_BATCH_MAX,
  JOURNAL_LATENCY_UNKNOWN,
  JOURNAL_MAX_TARGETS,
  JOURNAL_TARGET_VALUE_MAX,
  type JournalEventName,
  type JournalRoute,
  journalToken,
  type ProposalJournalEvent,
  type ProposalKind,
  type TargetRole,
} from '../common/registry/proposal-events.ts';
import { buildWriteContext, isProposalId } from '../common/registry/write-context.ts';
import { JOURNAL_DIR } from '../common/registry/write-event.ts';

export interface ProposalTarget {
  role: TargetRole;
  value: string;
}

export interface ProposalFeatures {
  kind: ProposalKind;
  /** What made it, such as `propose_note`. */
  tool: string;
  route: JournalRoute;
  lang: string;
  model: string;
  /** The automated decision that led to it. */
  decideId?: string;
  targets: readonly ProposalTarget[];
}

type ProposalState = 'open' | 'accepted' | 'rejected' | 'ignored' | 'undone';

/** A proposal written down, so that taking it back can be told after a new start. */
export interface ProposalTicket {
  v: 1;
  id: string;
  features: ProposalFeatures;
  state: ProposalState;
  /** Milliseconds since the epoch. */
  acceptedAt?: number;
}

export type ProposalHandle = ReturnType<ReturnType<typeof createProposalJournal>['shown']>;

export interface ProposalJournalOptions {
  append(events: ProposalJournalEvent[]): unknown;
  now?(): number;
  /** Milliseconds of a clock that nobody sets. */
  monotonic?(): number;
  newId?(): string;
}

interface Tracked {
  id: string;
  features: ProposalFeatures;
  state: ProposalState;
  shownAt?: number;
  acceptedAt?: number;
  /** Of the clock that nobody sets. */
  acceptedTick?: number;
  scope?: string;
  key?: string | object;
}

export function createProposalJournal({
  append,
  now = Date.now,
  monotonic = () => performance.now(),
  newId = newProposalId,
}: ProposalJournalOptions) {
  let queue: ProposalJournalEvent[] = [];
  let isScheduled = false;
  let emitted = 0;
  let dropped = 0;
  const pending = new Set<Promise<unknown>>();
  const open = new Map<Tracked, ReturnType<typeof handleOf>>();
  const byText = new Map<string, ReturnType<typeof handleOf>>();
  const byObject = new WeakMap<object, ReturnType<typeof handleOf>>();

  function emit(
    { id, features }: Tracked,
    event: JournalEventName,
    more: Partial<Pick<ProposalJournalEvent, 'targets' | 'editDistance' | 'latencyMs'>> = {},
  ): void {
    const { kind, tool, route, decideId, lang, model, targets } = features;
    const { editDistance, latencyMs = JOURNAL_LATENCY_UNKNOWN } = more;
    queue.push({
      ts: now(),
      event,
      proposalId: id,
      kind,
      tool,
      route,
      ...(decideId !== undefined && { decideId }),
      lang,
      targets: more.targets ?? [...targets],
      ...(editDistance !== undefined && { editDistance }),
      latencyMs,
      model,
    });
    emitted++;
    if (isScheduled) return;
    isScheduled = true;
    queueMicrotask(flushNow);
  }

  function flushNow(): void {
    isScheduled = false;
    const events = queue;
    queue = [];
    for (let at = 0; at < events.length; at += JOURNAL_BATCH_MAX) {
      const batch = events.slice(at, at + JOURNAL_BATCH_MAX);
      const sent = (async () => append(batch))().then(
        (answer) => {
          if ((answer as { ok?: unknown } | undefined)?.ok === false) dropped += batch.length;
        },
        () => {
          dropped += batch.length;
        },
      );
      pending.add(sent);
      void sent.then(() => pending.delete(sent));
    }
  }

  function end(tracked: Tracked, state: 'accepted' | 'rejected' | 'ignored'): boolean {
    if (tracked.state !== 'open') return false;
    tracked.state = state;
    open.delete(tracked);
    const { shownAt, key } = tracked;
    if (state === 'accepted') {
      tracked.acceptedAt = now();
      tracked.acceptedTick = monotonic();
    } else if (typeof key === 'string' && byText.get(key)?.id === tracked.id) byText.delete(key);
    emit(tracked, state, { latencyMs: elapsed(monotonic(), shownAt) });
    return true;
  }

  function handleOf(tracked: Tracked) {
    return {
      id: tracked.id,
      state: () => tracked.state,
      /** Shown once more. */
      shownNow: (latencyMs?: number) => emit(tracked, 'shown', { latencyMs: latency(latencyMs) }),
      /** False for a proposal that is settled. */
      modified(change: { editDistance: number; targets?: readonly ProposalTarget[] }): boolean {
        const { editDistance, targets } = change;
        if (tracked.state !== 'open' || !Number.isFinite(editDistance) || editDistance < 0) {
          return false;
        }
        const own = targets && { targets: soundTargets(targets) };
        emit(tracked, 'modified', { editDistance: Math.round(editDistance), ...own });
        return true;
      },
      accepted: () => end(tracked, 'accepted'),
      rejected: () => end(tracked, 'rejected'),
      ignored: () => end(tracked, 'ignored'),
      /** Only what was accepted can be taken back. */
      undone(): boolean {
        if (tracked.state !== 'accepted') return false;
        tracked.state = 'undone';
        const { key, acceptedAt, acceptedTick } = tracked;
        if (typeof key === 'string') byText.delete(key);
        const since =
          acceptedTick === undefined
            ? elapsed(now(), acceptedAt)
            : elapsed(monotonic(), acceptedTick);
        emit(tracked, 'undone', { latencyMs: since });
        return true;
      },
      ticket(): ProposalTicket {
        const { id, features, state, acceptedAt } = tracked;
        const copy = { ...features, targets: features.targets.map((target) => ({ ...target })) };
        return { v: 1, id, features: copy, state, ...(acceptedAt !== undefined && { acceptedAt }) };
      },
    };
  }

  function ignoreOpen(isMeant: (tracked: Tracked) => boolean): number {
    const meant = [...open].filter(([tracked]) => isMeant(tracked));
    for (const [, handle] of meant) handle.ignored();
    return meant.length;
  }

  return {
    /** `key` finds the proposal again; those of a `scope` are ended together. */
    shown(
      features: ProposalFeatures,
      options: { scope?: string; key?: string | object; latencyMs?: number } = {},
    ) {
      const { scope, key, latencyMs } = options;
      const tracked: Tracked = {
        id: newId(),
        features: soundFeatures(features),
        state: 'open',
        shownAt: monotonic(),
        ...(scope !== undefined && { scope }),
        ...(key !== undefined && { key }),
      };
      const handle = handleOf(tracked);
      open.set(tracked, handle);
      if (typeof key === 'string') byText.set(key, handle);
      else if (key) byObject.set(key, handle);
      handle.shownNow(latencyMs);
      return handle;
    },
    of: (key: string | object) => (typeof key === 'string' ? byText.get(key) : byObject.get(key)),
    /** Answers how many were still open, and are ignored now. */
    closeScope: (scope: string) => ignoreOpen((tracked) => tracked.scope === scope),
    closeAll: () => ignoreOpen(() => true),
    resume(ticket: unknown) {
      const { v, id, features, state, acceptedAt } = (ticket ?? {}) as Partial<ProposalTicket>;
      const isKnown = state === 'open' || state === 'undone' || isTerminalEvent(state);
      if (v !== 1 || !isProposalId(id) || !isKnown) return undefined;
      if (!isProposalKind(features?.kind) || !isJournalRoute(features.route)) return undefined;
      return handleOf({
        id,
        state,
        features: soundFeatures(features),
        ...(typeof acceptedAt === 'number' && { acceptedAt }),
      });
    },
    async flush(): Promise<void> {
      await Promise.resolve();
      flushNow();
      await Promise.all(pending);
    },
    flushNow,
    stats: () => ({ emitted, dropped, open: open.size }),
  };
}

/** The one of the page. */
export const proposalTracker = createProposalJournal({
  append(events) {
    const context = buildWriteContext('system', 'feedback', [JOURNAL_DIR]);
    return getOrvane()?.proposalJournal?.append?.({ events }, context) ?? { ok: false };
  },
});

/** Once for each page: what is open when it goes was ignored. */
export function endProposalsWithPage(): void {
  window.addEventListener('pagehide', () => {
    proposalTracker.closeAll();
    proposalTracker.flushNow();
  });
}

function soundFeatures(features: ProposalFeatures): ProposalFeatures {
  const { kind, tool, route, lang, model, decideId, targets } = features;
  const code = String(lang).trim().toLowerCase().slice(0, 2);
  return {
    kind,
    tool: journalToken(tool),
    route,
    model: journalToken(model),
    lang: /^[a-z]{2}$/.test(code) ? code : 'xx',
    ...(decideId !== undefined && { decideId }),
    targets: soundTargets(targets),
  };
}

function soundTargets(targets: readonly ProposalTarget[]): ProposalTarget[] {
  return targets
    .map(({ role, value }) => ({ role, value: String(value ?? '').trim() }))
    .filter(
      ({ role, value }) =>
        isTargetRole(role) && value !== '' && value.length <= JOURNAL_TARGET_VALUE_MAX,
    )
    .slice(0, JOURNAL_MAX_TARGETS);
}

function latency(ms: number | undefined): number {
  return ms !== undefined && Number.isFinite(ms)
    ? Math.max(0, Math.round(ms))
    : JOURNAL_LATENCY_UNKNOWN;
}

function elapsed(now: number, since: number | undefined): number {
  return latency(since === undefined ? undefined : now - since);
}

function newProposalId(): string {
  const bytes = crypto.getRandomValues(new Uint8Array(8));
  return `p_${Array.from(bytes, (byte) => byte.toString(16).padStart(2, '0')).join('')}`;
}
