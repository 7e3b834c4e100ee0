// Turns the table of members into the object that a page sees.

import type { BridgeMember, BridgeOf, BridgeSystem, BridgeTable } from './members.ts';

/** The page's end of the channel to the main process. */
export interface BridgeTransport {
  invoke(channel: string, args: unknown[]): Promise<unknown>;
  /** Returns what detaches the listener. */
  subscribe(event: string, listener: (payload: unknown) => void): () => void;
}

export function buildBridge<Table extends BridgeTable>(
  table: Table,
  transport: BridgeTransport,
  system: BridgeSystem,
): BridgeOf<Table> {
  const listed: Record<string, unknown> = {};
  const inherited: Record<string, unknown> = {};
  for (const [name, entry] of Object.entries(table)) {
    const holder = 'unlisted' in entry ? inherited : listed;
    holder[name] = isMember(entry)
      ? Object.freeze(buildMember(entry, transport, system))
      : buildBridge(entry, transport, system);
  }
  return Object.freeze(Object.setPrototypeOf(listed, Object.freeze(inherited)));
}

/** Every member of the table, at whatever depth. */
export function listMembers(table: BridgeTable): BridgeMember[] {
  return Object.values(table).flatMap((entry) => (isMember(entry) ? [entry] : listMembers(entry)));
}

function isMember(entry: BridgeMember | BridgeTable): entry is BridgeMember {
  const { channel, event, local } = entry as Record<string, unknown>;
  return typeof (channel ?? event) === 'string' || typeof local === 'function';
}

function buildMember(
  member: BridgeMember,
  transport: BridgeTransport,
  system: BridgeSystem,
): unknown {
  if ('local' in member) return member.local(system);
  if ('channel' in member) {
    const reshape = member.reshape as ((...args: unknown[]) => unknown[]) | undefined;
    return (...args: unknown[]) =>
      transport.invoke(member.channel, reshape ? reshape(...args) : args);
  }
  if (member.buffered) return bufferedSubscription(member.event, transport);
  return (callback: (payload?: unknown) => void) =>
    transport.subscribe(member.event, (payload) => {
      if (member.describe) console.info(member.describe(payload));
      if (member.bare) callback();
      else callback(payload);
    });
}

/** Some events are sent once, before a page has had time to subscribe: the last one is kept. */
function bufferedSubscription(event: string, transport: BridgeTransport) {
  const callbacks = new Set<(payload: unknown) => void>();
  let pending: { payload: unknown } | undefined;
  transport.subscribe(event, (payload) => {
    pending = { payload };
    for (const callback of callbacks) callback(payload);
  });
  return (callback: (payload: unknown) => void) => {
    callbacks.add(callback);
    if (pending) callback(pending.payload);
    return () => void callbacks.delete(callback);
  };
}
