// The outside assistants that are here, and what the user decides about them. Records are replaced,
// never changed.

import type { BusTopics } from '#base/page/bus-topics.ts';
import { eventBus } from '#base/page/event-bus.ts';
import type { McpAuto } from '#features/review/page/proposals/risk.ts';
import { autoLevelOf, changeGrants, readGrants, withAutoLevel } from './grants.ts';
import {
  grantMcpSession,
  MCP_GRANT_MAX_MS,
  type McpSession,
  type McpSessionState,
  mcpSessionState,
  normalizeAutoMode,
  normalizeMcpScopes,
  PROPOSE_SCOPES,
  pruneMcpSessions,
  READ_SCOPES,
  revokeMcpSession,
} from './sessions.ts';

/** A session as the panel hears of it. */
export interface McpSessionSummary
  extends Pick<McpSession, 'id' | 'client' | 'scopes' | 'expiresAt' | 'calls'> {
  state: McpSessionState;
  /** It has a key by which it is known again. */
  hasKey: boolean;
  /** The user's yes outlives this session. */
  remembered: boolean;
  /**
   * 'off' for a revoked session, whatever is stored for its client.
   */
  auto: McpAuto;
}

export interface SessionListOptions {
  /**
   * In milliseconds, as publish hands a difference of two such times to setTimeout.
   */
  now(): number;
  /** The user wants nothing more to do with these. */
  onRevoked(isMeant: (session: McpSession) => boolean): void;
}

/**
 * Keeps the sessions in this closure, while the user's lasting decisions lie in the grants, stored
 * by client key. Each handler first changes the grants where needed, then replaces the sessions,
 * then publishes, because the summaries are made from both.
 */
export function createSessionList({ now, onRevoked }: SessionListOptions) {
  let sessions: readonly McpSession[] = [];
  /** Tells when the next permission ends. */
  let next: ReturnType<typeof setTimeout> | undefined;
  const subscriptions = [
    eventBus.on('mcp:grant', grant),
    eventBus.on('mcp:revoke', revoke),
    eventBus.on('mcp:trust', trust),
    eventBus.on('mcp:auto', setAutoLevel),
    eventBus.on('mcp:forget', ({ clientKey }) => forget(clientKey)),
  ];

  return {
    find,
    keep,
    restore,
    levelOf,
    /** Answers it with what the user allowed its client earlier. */
    add(session: McpSession): McpSession {
      // Restored before it is put in the list, so that the list, the summaries and the caller get
      // the same record.
      const added = restored(session);
      sessions = pruneMcpSessions([...sessions, added], now());
      publish();
      return added;
    },
    // The timer has to go as well, or publish would run once more after the end.
    destroy(): void {
      clearTimeout(next);
      for (const unsubscribe of subscriptions) unsubscribe();
    },
  };

  // Allows the scopes for the named session and the other sessions of its client. ttlMs limits the
  // sessions only: the stored grant has no end, and restored uses it later. An unknown id changes
  // nothing.
  function grant({ id, scopes, ttlMs }: BusTopics['mcp:grant']): void {
    const session = find(id);
    if (!session) return;
    const { client, clientKey } = session;
    const allowed = normalizeMcpScopes(scopes);
    if (clientKey) {
      changeGrants((grants) =>
        grants.set(clientKey, { client, scopes: allowed, grantedAt: now() }),
      );
    }
    // A yes brings the named session back even if it was revoked; other revoked sessions of the
    // same client stay revoked. Without a client key only the named one is touched.
    sessions = sessions.map((each) =>
      each === session || (isSameClient(each, session) && each.revokedAt === undefined)
        ? grantMcpSession(each, allowed, ttlMs, now())
        : each,
    );
    publish();
  }

  // With a client key the whole client is forgotten, with all its sessions. Without one there is
  // no grant to delete, and only this session ends.
  function revoke({ id }: BusTopics['mcp:revoke']): void {
    const session = find(id);
    if (session?.clientKey) forget(session.clientKey);
    else if (session) end((other) => other.id === id);
  }

  function forget(clientKey: string): void {
    if (!clientKey) return;
    // Deleted before the sessions end, since end publishes and the summaries would otherwise still
    // say that the client is remembered.
    changeGrants((grants) => grants.delete(clientKey));
    end((session) => session.clientKey === clientKey);
  }

  // The same test picks the sessions here and is handed to onRevoked, so the receiver can drop
  // what belongs to them. By then the list already holds them as revoked.
  function end(isMeant: (session: McpSession) => boolean): void {
    sessions = sessions.map((session) =>
      isMeant(session) ? revokeMcpSession(session, now()) : session,
    );
    onRevoked(isMeant);
    publish();
  }

  function trust({ clientKey, client }: BusTopics['mcp:trust']): void {
    if (!clientKey) return;
    // A client that is known keeps its grant, which may hold more than reading. Only a new one
    // starts with READ_SCOPES.
    if (!readGrants().has(clientKey)) {
      const grant = { client, scopes: READ_SCOPES, grantedAt: now() };
      changeGrants((grants) => grants.set(clientKey, grant));
    }
    sessions = sessions.map((session) =>
      session.clientKey === clientKey ? restored(session) : session,
    );
    publish();
  }

  // Sets how much of a client's work is accepted unasked. The level 'all' needs an explicit
  // confirmation in the same message and is dropped without it.
  function setAutoLevel(wish: BusTopics['mcp:auto']): void {
    const level = normalizeAutoMode(wish.level);
    if (level === 'all' && wish.confirmed !== true) return;
    const session = find(wish.id);
    // A session that is found decides alone: if it has no key, the wish ends here, even if it
    // names a clientKey. That one counts only when no session is found.
    const key = session ? session.clientKey : wish.clientKey;
    if (!key) return;
    const known = readGrants().get(key) ?? {
      client: session?.client ?? wish.client ?? 'client MCP',
      scopes: READ_SCOPES,
      grantedAt: now(),
    };
    // Any level but 'off' needs the right to propose. Going back to 'off' leaves the scopes as
    // they are, so it takes away the level, not the permission.
    const scopes = level === 'off' ? known.scopes : PROPOSE_SCOPES;
    changeGrants((grants) => grants.set(key, withAutoLevel({ ...known, scopes }, level)));
    sessions = sessions.map((each) =>
      each.clientKey === key && each.revokedAt === undefined
        ? grantMcpSession(each, scopes, MCP_GRANT_MAX_MS, now())
        : each,
    );
    publish();
  }

  function find(id: unknown): McpSession | undefined {
    return sessions.find((session) => session.id === id);
  }

  function keep(changed: McpSession): void {
    sessions = sessions.map((session) => (session.id === changed.id ? changed : session));
    publish();
  }

  /** The session with what the user allowed its client earlier. */
  function restored(session: McpSession): McpSession {
    const grant = session.clientKey ? readGrants().get(session.clientKey) : undefined;
    // An active session needs nothing, and a revoked one must not come back through an old grant,
    // so neither is in this list.
    const isOver = ['pending', 'expired', 'exhausted'].includes(mcpSessionState(session, now()));
    if (!grant || !isOver) return session;
    return grantMcpSession(session, grant.scopes, MCP_GRANT_MAX_MS, now());
  }

  // restored gives back the very same object when nothing changes, so comparing identity is enough
  // to avoid a needless publish.
  function restore(session: McpSession): McpSession {
    const current = restored(session);
    if (current !== session) keep(current);
    return current;
  }

  function levelOf({ clientKey, revokedAt }: McpSession): McpAuto {
    return revokedAt === undefined ? autoLevelOf(clientKey) : 'off';
  }

  // Sends the summaries and sets the timer for the next change that comes by time alone. The list
  // itself keeps the older sessions of a client; they are left out of the summaries only.
  function publish(): void {
    const grants = readGrants();
    // A client that starts again has a new session while its old one lasts: the user sees one client.
    const newest = sessions.filter(
      (session, place) => !sessions.slice(place + 1).some((later) => isSameClient(later, session)),
    );
    const summaries = newest.map((session): McpSessionSummary => {
      const { id, client, clientKey = '', scopes, expiresAt, calls } = session;
      return {
        id,
        client,
        scopes,
        expiresAt,
        calls,
        state: mcpSessionState(session, now()),
        hasKey: clientKey !== '',
        remembered: grants.has(clientKey),
        auto: levelOf(session),
      };
    });
    eventBus.emit('mcp:sessions', { sessions: summaries });
    clearTimeout(next);
    const ends = summaries.flatMap(({ state, expiresAt }) => (state === 'active' ? expiresAt : []));
    // With ends at 5000 and 9000 and the time at 2000 it waits 3000, then publish runs again and
    // waits for the other. Without the length check, Math.min of nothing would give Infinity.
    if (ends.length > 0) next = setTimeout(publish, Math.min(...ends) - now());
  }
}

/**
 * Two sessions with an undefined key are never the same client, though undefined equals undefined.
 */
function isSameClient(one: McpSession, other: McpSession): boolean {
  return one.clientKey !== undefined && one.clientKey === other.clientKey;
}
