// What the user allowed to assistants that are known again by their keys. It outlives the sessions.

import { isRecord, recordOf } from '#base/common/records.ts';
import { readStoredJson, writeStoredJson } from '#base/page/storage/index.ts';
import type { McpAuto } from '#features/review/page/proposals/risk.ts';
import { type McpScope, normalizeAutoMode, normalizeMcpScopes } from './sessions.ts';

export interface RememberedGrant {
  client: string;
  scopes: readonly McpScope[];
  /** In milliseconds since the epoch. */
  grantedAt: number;
  /** Absent: every write asks. */
  auto?: Exclude<McpAuto, 'off'>;
}

/** By key. */
export type RememberedGrants = Map<string, RememberedGrant>;

/**
 * Storage is read anew on every call, so no copy can grow stale. An entry that is no record or has
 * no usable scope falls out alone; the others stay.
 */
export function readGrants(): RememberedGrants {
  const stored = recordOf(readStoredJson<unknown>('MCP_REMEMBERED_GRANTS', null));
  return new Map(
    Object.entries(stored).flatMap(([key, value]) => {
      const grant = isRecord(value) ? grantOf(value) : undefined;
      return grant ? [[key, grant]] : [];
    }),
  );
}

/**
 * `change` must alter the map in place, since its result is ignored. What `readGrants` dropped is
 * gone from storage after this write.
 */
export function changeGrants(change: (grants: RememberedGrants) => void): void {
  const grants = readGrants();
  change(grants);
  writeStoredJson('MCP_REMEMBERED_GRANTS', Object.fromEntries(grants));
}

export function autoLevelOf(key: string | null | undefined): McpAuto {
  return (key && readGrants().get(key)?.auto) || 'off';
}

/**
 * 'off' is kept as a missing field: the old `auto` is taken out first, so going from 'all' to
 * 'off' leaves none behind.
 */
export function withAutoLevel({ auto: _old, ...grant }: RememberedGrant, level: McpAuto) {
  return level === 'off' ? grant : { ...grant, auto: level };
}

/**
 * No scopes, no grant; a missing name or time is filled in instead, the time with 0.
 */
function grantOf(value: Record<string, unknown>): RememberedGrant | undefined {
  const { client, grantedAt } = value;
  const scopes = normalizeMcpScopes(value.scopes);
  if (scopes.length === 0) return undefined;
  const grant = {
    client: typeof client === 'string' ? client : 'client MCP',
    scopes,
    grantedAt: typeof grantedAt === 'number' && Number.isFinite(grantedAt) ? grantedAt : 0,
  };
  return withAutoLevel(grant, normalizeAutoMode(value.auto));
}
