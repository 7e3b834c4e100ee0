// What the figures say of a vault: the main process's analytics, and how its notes hang together.

import { getOrvane } from '#base/page/orvane-bridge.ts';

export interface VaultAnalyticsSnapshot {
  /** As the main process gives them. */
  analytics: unknown;
  topology: VaultTopology;
  /** Milliseconds since the epoch. */
  fetchedAt: number;
  /** Null for the open vault. */
  vaultPath: string | null;
  fromCache: boolean;
}

export interface VaultTopology {
  /** The notes with the most links, most first. */
  hubs: { id: string; label: string; degree: number }[];
  nodeCount: number;
  edgeCount: number;
  reciprocity: null;
  /** Links per note. */
  citationDensity: number;
  mostCited: { id: string; label: string; count: number }[];
  scatterPoints: { x: number; y: number; label: string }[];
}

interface LinkScan {
  nodes: readonly { id: string; label?: string }[];
  edges: readonly { source: string; target: string; weight: number }[];
}

const ANALYTICS_CACHE_TTL_MS = 300_000;
const HUBS = 10;
const SCATTERED_NOTES = 800;

const cache = new Map<string, { snapshot: VaultAnalyticsSnapshot; until: number }>();

/** At most five minutes old, or new with `force`. */
export async function loadVaultAnalytics(
  vaultPath: string | null = null,
  force = false,
): Promise<VaultAnalyticsSnapshot> {
  const key = analyticsCacheKey(vaultPath);
  const cached = cache.get(key);
  if (!force && cached && Date.now() < cached.until) {
    return { ...cached.snapshot, fromCache: true };
  }
  const vault = getOrvane()?.vault;
  if (!vault?.fullAnalytics || !vault.scanWikilinkEdges) {
    throw new Error('Bridge indisponible : la page est ouverte hors de l’application.');
  }
  const args = vaultPath === null ? [] : ([{ vaultPath }] as const);
  const [analytics, links] = await Promise.all([
    vault.fullAnalytics(...args),
    vault.scanWikilinkEdges(...args),
  ]);
  const snapshot: VaultAnalyticsSnapshot = {
    analytics,
    topology: topologyOf(links as LinkScan),
    fetchedAt: Date.now(),
    vaultPath,
    fromCache: false,
  };
  cache.set(key, { snapshot, until: snapshot.fetchedAt + ANALYTICS_CACHE_TTL_MS });
  return snapshot;
}

/** Stands for the open vault. */
export const PRIMARY_VAULT_KEY = '__primary__';

export function analyticsCacheKey(vaultPath: string | null): string {
  return vaultPath ?? PRIMARY_VAULT_KEY;
}

function topologyOf({ nodes, edges }: LinkScan): VaultTopology {
  const degrees = new Map<string, number>();
  let weights = 0;
  for (const { source, target, weight } of edges) {
    weights += weight;
    for (const id of [source, target]) degrees.set(id, (degrees.get(id) ?? 0) + weight);
  }
  const labels = new Map(nodes.map(({ id, label }) => [id, label || id]));
  const hubs = [...degrees]
    .sort(([, a], [, b]) => b - a)
    .slice(0, HUBS)
    .map(([id, degree]) => ({ id, label: labels.get(id) ?? id, degree }));
  return {
    hubs,
    nodeCount: nodes.length,
    edgeCount: edges.length,
    reciprocity: null,
    citationDensity: nodes.length > 0 ? weights / nodes.length : 0,
    mostCited: hubs.map(({ id, label, degree }) => ({ id, label, count: degree })),
    scatterPoints: nodes.slice(0, SCATTERED_NOTES).flatMap(({ id }) => {
      const degree = degrees.get(id) ?? 0;
      return degree > 0 ? [{ x: degree, y: degree, label: labels.get(id) ?? id }] : [];
    }),
  };
}
