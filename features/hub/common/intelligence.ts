// Five scores, from 0 to 1, of how people work with their vault, for the whole of it and for each domain.

import { localDateIso } from '#base/common/local-date.ts';
import type { VaultAnalytics } from '#contract/channels/vault-scans.ts';
import { DUST_KEY } from '#features/graph/common/cells.ts';
import type { DomainRecord } from '#features/graph/common/domains.ts';
import {
  type DomainEvidence,
  type EvidenceNote,
  predictDomain,
} from '#features/graph/common/evidence.ts';
import { INTEL_AXES, type IntelAxisKey } from './archetype.ts';

export interface IntelFacts {
  analytics: VaultAnalytics;
  domains: readonly Pick<DomainRecord, 'key' | 'label' | 'source' | 'ids'>[];
  /** Null before the universe was laid out. */
  evidence: DomainEvidence | null;
  notes: readonly (EvidenceNote & { changedAt: number })[];
  /** Each pair of linked notes once. */
  links: Iterable<{ source: string; target: string }>;
  /** The state of each card and note that is reviewed. */
  reviews: readonly { path: string; state: string }[];
  /** What the user noted themselves in the last 30 days. */
  captures: readonly { done: boolean }[];
  routines: number;
  now: number;
}

export interface SubScore {
  /** The stem of its texts. */
  key: string;
  value: number;
  /** The counts behind it. */
  detail?: { n: number; of: number };
}

export interface IntelAxis {
  key: IntelAxisKey;
  value: number;
  subScores: SubScore[];
}

export interface IntelRadar {
  axes: IntelAxis[];
  /** Axes without a reading for the domain are absent. */
  domains: { key: string; label: string; values: Partial<Record<IntelAxisKey, number>> }[];
  /** As the universe calls the largest domain; empty without any. */
  topDomain: string;
}

type Axes = Partial<Record<IntelAxisKey, SubScore[]>>;

const DAY_MS = 86_400_000;
const WINDOW_DAYS = 30;
const REVISIT_DAYS = 90;
const ROUTINES = 12;
const PENDING = new Set(['unseen', 'due', 'overdue']);
const LEAST_CONFIDENCE = 0.1;
const NOTES_AT_ONCE = 200;

function clamp(value: number): number {
  return value > 0 ? Math.min(1, value) : 0;
}

function share(key: string, n: number, of: number): SubScore {
  return { key, value: of > 0 ? clamp(n / of) : 0, detail: { n, of } };
}

function mean(scores: readonly SubScore[]): number {
  return scores.length > 0
    ? clamp(scores.reduce((sum, { value }) => sum + value, 0) / scores.length)
    : 0;
}

/** In steps: a large vault has many links to sort. */
export function* computeIntelAxes(facts: IntelFacts): Generator<void, IntelRadar> {
  const { analytics, reviews, captures, now } = facts;
  const { contentStats, contentAge, writingPatterns, healthReport, meta } = analytics;
  const links = yield* classifyLinks(facts);

  const ages = { d7: 0, d30: 0, d90: 0, d365: 0, older: 0 };
  for (const { buckets } of contentAge.folders) {
    for (const age of Object.keys(ages) as (keyof typeof ages)[]) ages[age] += buckets[age];
  }
  const recent = ages.d7 + ages.d30;
  const since = localDateIso(new Date(now - WINDOW_DAYS * DAY_MS));
  const today = localDateIso(new Date(now));
  const activeDays = writingPatterns.githubHeatmap.filter(
    ({ date, count }) => count > 0 && date > since && date <= today,
  ).length;
  const { orphans, broken, mocCoverageRatio } = healthReport;
  const notes = meta.fileCount;
  const pending = reviews.filter(({ state }) => PENDING.has(state)).length;
  const total = contentAge.total;
  const pairs = Math.max(1, (facts.domains.length * (facts.domains.length - 1)) / 2);

  const scores: Required<Axes> = {
    acquisition: [
      share('rhythm', activeDays, WINDOW_DAYS),
      share('inboxFlow', recent, recent + contentStats.noteTypes.scratch),
    ],
    structuration: [
      share('orphanFree', notes - orphans, notes),
      { key: 'mocCoverage', value: clamp(mocCoverageRatio) },
      share('linkIntegrity', links.count, broken + links.count),
    ],
    application: [
      share('capturesHandled', captures.filter(({ done }) => done).length, captures.length),
      share('processActive', facts.routines, ROUTINES),
    ],
    connexion: [
      share('interDomain', links.inter, links.inter + links.intra),
      share('bridges', links.bridges.size, pairs),
    ],
    consolidation: [
      share('srUpToDate', reviews.length - pending, reviews.length),
      share('revisited', total - ages.d365 - ages.older, total),
    ],
  };
  yield;
  const [top] = facts.domains.toSorted(
    (a, b) => b.ids.length - a.ids.length || (a.key < b.key ? -1 : 1),
  );
  return {
    axes: INTEL_AXES.map((key) => ({ key, value: mean(scores[key]), subScores: scores[key] })),
    domains: domainScores(facts, links),
    topDomain: top?.label ?? '',
  };
}

interface LinkCounts {
  count: number;
  inter: number;
  intra: number;
  /** Pairs of domains that some link joins. */
  bridges: Set<string>;
  byDomain: Map<string, { inter: number; intra: number; partners: Set<string> }>;
  linked: Set<string>;
}

function* classifyLinks({
  domains,
  evidence,
  notes,
  links,
}: IntelFacts): Generator<void, LinkCounts> {
  const domainOf = new Map<string, string | undefined>(
    domains.flatMap(({ key, ids }) => (key === DUST_KEY ? [] : ids.map((id) => [id, key]))),
  );
  for (const [i, note] of notes.entries()) {
    if (i % NOTES_AT_ONCE === 0) yield;
    if (!evidence || domainOf.has(note.path)) continue;
    const found = predictDomain(note, evidence);
    const isSure = found && found.confidence >= LEAST_CONFIDENCE && found.domainKey !== DUST_KEY;
    if (isSure) domainOf.set(note.path, found.domainKey);
  }
  const counts: LinkCounts = {
    count: 0,
    inter: 0,
    intra: 0,
    bridges: new Set(),
    byDomain: new Map(),
    linked: new Set(),
  };
  const countsOf = (domain: string) => {
    let own = counts.byDomain.get(domain);
    if (!own) counts.byDomain.set(domain, (own = { inter: 0, intra: 0, partners: new Set() }));
    return own;
  };
  for (const { source, target } of links) {
    counts.count++;
    if (counts.count % NOTES_AT_ONCE === 0) yield;
    if (source === target) continue;
    counts.linked.add(source).add(target);
    const [a, b] = [domainOf.get(source), domainOf.get(target)];
    if (a === undefined || b === undefined) continue;
    if (a === b) {
      counts.intra++;
      countsOf(a).intra++;
      continue;
    }
    counts.inter++;
    counts.bridges.add(a < b ? `${a}|${b}` : `${b}|${a}`);
    for (const [domain, partner] of [
      [a, b],
      [b, a],
    ] as const) {
      const own = countsOf(domain);
      own.inter++;
      own.partners.add(partner);
    }
  }
  return counts;
}

/** Whoever applies what they know does so across domains: that axis has no reading here. */
function domainScores(
  { domains, notes, reviews, now }: IntelFacts,
  links: LinkCounts,
): IntelRadar['domains'] {
  const changedAt = new Map(notes.map((note) => [note.path, note.changedAt]));
  const stateOf = new Map(reviews.map(({ path, state }) => [path, state]));
  const since = (days: number) => now - days * DAY_MS;
  const known = domains.filter(({ key, ids }) => key !== DUST_KEY && ids.length > 0);
  return known
    .toSorted((a, b) => (a.key < b.key ? -1 : 1))
    .map(({ key, label, source, ids }) => {
      const times = ids.flatMap((id) => changedAt.get(id) || []);
      const recent = times.filter((time) => time >= since(WINDOW_DAYS));
      const days = new Set(recent.map((time) => localDateIso(new Date(time))));
      const states = ids.flatMap((id) => stateOf.get(id) ?? []);
      const upToDate = states.filter((state) => !PENDING.has(state)).length;
      const own = links.byDomain.get(key) ?? { inter: 0, intra: 0, partners: new Set() };
      const revisited = times.filter((time) => time >= since(REVISIT_DAYS)).length;
      const linked = ids.filter((id) => links.linked.has(id)).length;
      const axes: Axes = {
        ...(changedAt.size > 0 && {
          acquisition: [
            share('rhythm', days.size, WINDOW_DAYS),
            share('touchedRecently', recent.length, ids.length),
          ],
        }),
        structuration: [
          share('orphanFree', linked, ids.length),
          { key: 'mocCoverage', value: source === 'moc' ? 1 : 0 },
        ],
        connexion: [
          share('interDomain', own.inter, own.inter + own.intra),
          share('bridges', own.partners.size, Math.max(1, domains.length - 1)),
        ],
        consolidation: [
          share('srUpToDate', upToDate, states.length),
          ...(changedAt.size > 0 ? [share('revisited', revisited, ids.length)] : []),
        ],
      };
      const values = Object.entries(axes).map(([axis, scores]) => [axis, mean(scores)] as const);
      return { key, label, values: Object.fromEntries(values) };
    });
}
