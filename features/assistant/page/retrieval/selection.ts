// The notes that go into a context. Where the ranking alone cannot tell, a model chooses those that
// matter most.

import { cutText } from '#base/common/prose/cuts.ts';
import { canonicalVaultPath } from '#vault/common/paths/index-infra.ts';
import { parseModelJson } from '../tools/model-json.ts';
import type { FolderMap } from './folder-map.ts';
import {
  type FusionOptions,
  type FusionResult,
  fuseRetrievalSources,
  isRetrievableNotePath,
  notesByPath,
  orderPivotsByNeeds,
  type RankedNote,
  type RetrievalSources,
} from './fusion.ts';
import type { Need, RequestProfile } from './needs.ts';

export interface PivotRequest {
  query: string;
  kind: RequestProfile['kind'];
  needs: readonly Pick<Need, 'key' | 'weight'>[];
  /** The notes by folder. */
  mapBlock: string;
  shortlist: readonly PivotCandidate[];
  /** Keys. */
  unmetNeeds: readonly string[];
}

export interface PivotCandidate {
  path: string;
  title: string;
  summary?: string;
  needs: readonly string[];
}

export interface SelectionDeps extends RetrievalSources {
  /** A model's reply, or null. */
  quickSelect?(request: PivotRequest): Promise<string | null>;
}

export interface SelectionResult {
  /** The pivots first. */
  selected: readonly RankedNote[];
  /** Paths. */
  pivots: readonly string[];
  unmetNeeds: readonly Need[];
  /** What became of the model's choice. */
  choice: { used: boolean; reason: string };
  degraded: boolean;
  sourcesUsed: FusionResult['sourcesUsed'];
}

const FLAT_FRONTIER_GAP = 0.08;
const CHOICE_TIMEOUT_MS = 4000;
const WHY_CHARS = 400;

export async function selectContextNotes(
  query: string,
  profile: RequestProfile,
  map: FolderMap,
  deps: SelectionDeps,
  { mapBlock = '', topN = 10 }: FusionOptions & { mapBlock?: string } = {},
): Promise<SelectionResult> {
  const fusion = await fuseRetrievalSources(query, profile, map, deps, { topN });
  const { ranked, unmetNeeds, degraded, sourcesUsed } = fusion;
  const { isAmbiguous, reason } = ambiguityOf(fusion);
  const asRanked = (why: string, isDegraded = degraded): SelectionResult => ({
    selected: ranked,
    unmetNeeds,
    sourcesUsed,
    degraded: isDegraded,
    pivots: orderPivotsByNeeds(ranked, profile.needs),
    choice: { used: false, reason: why },
  });
  if (!deps.quickSelect) return asRanked('no-dep');
  if (!isAmbiguous) return asRanked(reason);

  const notes = notesByPath(map);
  const shortlist = ranked.map(({ path, needs }): PivotCandidate => {
    const { title = path, summary } = notes.get(path) ?? {};
    return { path, title, needs, ...(summary !== undefined && { summary }) };
  });
  const asked = deps.quickSelect({
    query,
    kind: profile.kind,
    needs: profile.needs,
    mapBlock,
    shortlist,
    unmetNeeds: unmetNeeds.map(({ key }) => key),
  });
  const reply = await withinTime(asked, CHOICE_TIMEOUT_MS);
  if (!reply) return asRanked(`${reason}|no-answer`, true);
  const answer = parsePivotAnswer(reply);
  if (!answer) return asRanked(`${reason}|unparsed`, true);
  const pivots = [...new Set(answer.pivots.map(canonicalVaultPath))].filter((path) =>
    isRetrievableNotePath(path, notes),
  );
  if (pivots.length === 0) return asRanked(`${reason}|no-known-path`, true);

  const chosen = pivots.map((path): RankedNote => {
    const known = ranked.find((note) => note.path === path);
    const fromMap = { path, snippet: '', score: 0, sources: ['map'] as const };
    return { ...(known ?? { ...fromMap, needs: [], titledNeeds: [] }), pivot: true };
  });
  const others = ranked.filter(({ path }) => !pivots.includes(path));
  return {
    selected: [...chosen, ...others].slice(0, Math.max(topN, pivots.length)),
    pivots,
    unmetNeeds,
    degraded,
    sourcesUsed,
    choice: { used: true, reason },
  };
}

/** Null when the reply names no list of notes. */
function parsePivotAnswer(reply: string): { pivots: string[]; why: string } | null {
  const parsed = parseModelJson(reply);
  if ('error' in parsed) return null;
  const { pivots, why } = (parsed.value ?? {}) as Record<string, unknown>;
  if (!Array.isArray(pivots)) return null;
  const paths = pivots.filter((path) => typeof path === 'string').map((path) => path.trim());
  return {
    pivots: [...new Set(paths.filter(Boolean))],
    why: typeof why === 'string' ? cutText(why.trim(), WHY_CHARS) : '',
  };
}

function ambiguityOf({ unmetNeeds, frontierGap }: FusionResult) {
  if (unmetNeeds.length > 0) {
    const keys = unmetNeeds.map(({ key }) => key).join(',');
    return { isAmbiguous: true, reason: `unmet-need:${keys}` };
  }
  if (frontierGap === null) return { isAmbiguous: false, reason: 'no-frontier' };
  const isAmbiguous = frontierGap < FLAT_FRONTIER_GAP;
  const reason = `${isAmbiguous ? 'flat' : 'clear'}-frontier:${frontierGap.toFixed(3)}`;
  return { isAmbiguous, reason };
}

/** Null when there is no answer in time. */
async function withinTime<Answer>(
  asked: Promise<Answer>,
  milliseconds: number,
): Promise<Answer | null> {
  const late = Promise.withResolvers<null>();
  const timer = setTimeout(late.resolve, milliseconds, null);
  try {
    return await Promise.race([asked.catch(() => null), late.promise]);
  } finally {
    clearTimeout(timer);
  }
}
