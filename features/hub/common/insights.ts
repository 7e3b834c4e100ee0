// What the figures of a vault say, a sentence each.

import type { VaultAnalytics } from '#contract/channels/vault-scans.ts';

export interface Insight {
  kind: string;
  /** Of the text `insight.<textKey>`. */
  textKey: string;
  values: Record<string, string | number>;
}

/** How the notes hang together. */
export interface InsightTopology {
  /** The notes with the most links, most first. */
  hubs: readonly { label: string }[];
  /** Links per note. */
  citationDensity: number;
}

export function collectInsights(analytics: VaultAnalytics, topology: InsightTopology): Insight[] {
  const { contentStats, writingPatterns, healthReport, meta } = analytics;
  const insights = healthReport.flags.map(healthInsight);
  const say = (kind: string, textKey: string, values: Insight['values'] = {}) =>
    void insights.push({ kind, textKey, values });

  const { current, best } = writingPatterns.streak;
  const streak = current >= 3 ? 'active' : current >= 1 ? 'starting' : 'none';
  say('streak', `streak.${streak}`, { n: current });
  if (best >= 30 && best > 2 * current) say('streak', 'streak.record', { n: best });

  const hour = busiestHour(writingPatterns.hourDayHeatmap);
  if (hour !== undefined) {
    const part = hour < 6 ? 'night' : hour < 12 ? 'morning' : hour < 18 ? 'afternoon' : 'evening';
    say('time', `time.${part}`, { h: hour });
  }

  const [first, second, third] = contentStats.topTags;
  if (first) say('tag', 'tag.top', { ...first });
  if (second && third) {
    const count = contentStats.topTags.length;
    say('tag', 'tag.families', { count, second: second.tag, third: third.tag });
  }

  const density = topology.citationDensity;
  if (density > 0) {
    const level = density >= 4 ? 'high' : density >= 2 ? 'mid' : 'low';
    say('density', `density.${level}`, { d: density.toFixed(1) });
  }

  const { fr, en, other } = contentStats.languages;
  const texts = fr + en + other || 1;
  const percent = (ratio: number) => ({ pct: Math.round(ratio * 100) });
  if (fr / texts > 0.7) say('lang', 'lang.fr', percent(fr / texts));
  else if (en / texts > 0.7) say('lang', 'lang.en', percent(en / texts));
  else if (fr + en > 0 && Math.abs(fr - en) / texts < 0.2) say('lang', 'lang.bi');

  if (topology.hubs.length >= 3) {
    const top3 = topology.hubs.slice(0, 3).map(({ label }) => label);
    say('hub', 'hub.trio', { top3: top3.join(' · ') });
  }
  if (meta.fileCount >= 1000) say('cluster', 'notes.milestone', { n: meta.fileCount });

  const [cold] = writingPatterns.coldSpots;
  if (cold) say('stale', 'stale.cold', { folder: cold.folder, days: cold.daysSince });

  const rate = contentStats.frontmatterRate;
  if (rate > 0 && rate < 0.5) say('broken', 'fm.low', percent(rate));
  if (rate >= 0.85) say('moc', 'fm.high', percent(rate));
  return insights;
}

/** The main process words these in French: other languages say the same of its numbers. */
function healthInsight({ kind, msg }: VaultAnalytics['healthReport']['flags'][number]): Insight {
  const name = /\[\[(.*)\]\]/.exec(msg)?.[1] ?? '';
  const n = /\d+/.exec(msg.replace(`[[${name}]]`, ''))?.[0] ?? '';
  return { kind, textKey: `health.${kind}.${n === '1' ? 'one' : 'many'}`, values: { name, n } };
}

function busiestHour(days: readonly (readonly number[])[]): number | undefined {
  if (days.length !== 7) return undefined;
  const sums = Array.from({ length: 24 }, (_, hour) =>
    days.reduce((sum, hours) => sum + (hours[hour] ?? 0), 0),
  );
  const most = Math.max(...sums);
  return most > 0 ? sums.indexOf(most) : undefined;
}

/** So many of them, further on with each turn. */
export function rotatingPick<Item>(items: readonly Item[], count: number, turn: number): Item[] {
  if (items.length <= count) return [...items];
  return Array.from({ length: count }, (_, i) => items[(turn + i) % items.length]!);
}
