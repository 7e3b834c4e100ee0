// What an installation of the demo writes: its notes, dated back from the day of the installation.

import { localDateIso } from '#base/common/local-date.ts';
import type { DemoLanguage, ResolvedDemoSeed } from '#contract/channels/universe.ts';
import { frontmatterSpan, frontmatterYaml } from '#vault/common/header/frontmatter.ts';
import { refuse } from './checks.ts';
import {
  DEMO_VISUALS_DIR,
  type DemoManifest,
  type DemoSeed,
  demoPaths,
  MAX_DAYS,
} from './content.ts';
import type { DemoMarker } from './installed.ts';

/**
 * For distances between instants. Calendar days go through daysBefore instead, because a day on
 * which the clocks change does not last 24 hours.
 */
const DAY_MS = 86_400_000;
const MINUTE_MS = 60_000;
const FIRST_HOUR = 9;
/** Notes of one day are some minutes apart, or they would look like one import. */
const STEP_MINUTES = 11;
/**
 * Starting at 09:00, the offsets stay below 480 minutes, so the latest time is 16:59.
 */
const SPREAD_MINUTES = 8 * 60;
/**
 * The seed carries no ease, so each review gets the same one.
 */
const USUAL_EASE = 2.5;

export interface DemoCopyItem {
  path: string;
  content: string;
  /** Milliseconds since the epoch. */
  mtime: number;
}

/** Everything is worked out before anything is written. Throws a `DemoContentError`. */
export function planDemoCopy({
  manifest,
  seed,
  files,
  installDate,
}: {
  manifest: DemoManifest;
  seed: DemoSeed;
  /** Texts by path. */
  files: ReadonlyMap<string, string>;
  installDate: Date;
}): DemoCopyItem[] {
  // The rank is the position in the manifest and spreads the file times of notes updated on the
  // same day.
  return demoPaths(manifest, seed.language).map((path, rank) => {
    const text = files.get(path);
    if (text === undefined) refuse(`${seed.language}/${path}: missing file`);
    // parseDemoSeed has ensured an entry for each path, provided that the seed was parsed against
    // this same manifest.
    const { createdDaysAgo, updatedDaysAgo } = seed.dates[path]!;
    const mtime = demoMtime(installDate, updatedDaysAgo, rank);
    const dated = resolveDemoDates(text, installDate);
    // Drawings have their date tokens resolved but get no created and updated lines. They leave
    // before withNativeDates, which would refuse a text without frontmatter.
    if (path.startsWith(DEMO_VISUALS_DIR)) return { path, content: dated, mtime };
    const created = localDateIso(daysBefore(installDate, createdDaysAgo));
    // Taken from mtime, so the header and the file time name the same day.
    const updated = localDateIso(new Date(mtime));
    return { path, content: withNativeDates(path, dated, created, updated), mtime };
  });
}

/** In the header, `{{days:-30}}` becomes the day thirty days before the installation. */
export function resolveDemoDates(text: string, installDate: Date): string {
  const span = frontmatterSpan(text);
  const hasHeader = span.kind === 'ok';
  // Without a header the search starts at 0, so braces anywhere in the text are refused.
  if (text.slice(hasHeader ? span.end : 0).includes('{{')) {
    refuse('date token outside the frontmatter');
  }
  if (!hasHeader) return text;
  const yaml = text
    .slice(span.yamlFrom, span.yamlTo)
    .replace(/\{\{days:(-?\d{1,4})\}\}/g, (_token, digits: string) => {
      // The sign is turned round for daysBefore: -30 goes thirty days back, 5 goes five days
      // ahead.
      const days = Number(digits);
      if (Math.abs(days) > MAX_DAYS) refuse(`date token out of range: ${days}`);
      return localDateIso(daysBefore(installDate, -days));
    });
  // Whatever still has its braces did not fit the pattern, such as {{days:x}} or a number of five
  // digits.
  if (yaml.includes('{{')) refuse('malformed date token');
  return text.slice(0, span.yamlFrom) + yaml + text.slice(span.yamlTo);
}

/** Within the working hours of a day, and never after the installation. */
export function demoMtime(installDate: Date, updatedDaysAgo: number, rank: number): number {
  const day = daysBefore(installDate, updatedDaysAgo);
  day.setHours(FIRST_HOUR, 0, 0, 0);
  // Rank 1 gives 11 minutes, rank 43 gives 473, and rank 44 wraps from 484 to 4.
  const minutes = (rank * STEP_MINUTES) % SPREAD_MINUTES;
  // With 0 days and an installation at 08:00, the cap gives 08:00 instead of 09:00.
  return Math.min(day.getTime() + minutes * MINUTE_MS, installDate.getTime());
}

export function demoUniverseCreatedAt({ universe }: DemoManifest, installDate: Date): Date {
  return new Date(installDate.getTime() - universe.createdDaysAgo * DAY_MS);
}

export function demoMarker(
  { contentVersion }: DemoManifest,
  language: DemoLanguage,
  installDate: Date,
): DemoMarker {
  return { version: 1, language, contentVersion, installedAt: installDate.toISOString() };
}

export function resolveSeed(
  { language, tensions, deck, sr }: DemoSeed,
  { contentVersion }: DemoManifest,
  installDate: Date,
): ResolvedDemoSeed {
  // A negative number gives a later instant, as for a review still to come. The last review lies
  // one interval before the next: due 1 day ago with an interval of 3 means last seen 4 days ago.
  const msBefore = (days: number) => installDate.getTime() - days * DAY_MS;
  return {
    version: 1,
    language,
    contentVersion,
    installedAt: installDate.toISOString(),
    tensions: tensions.map(({ a, b, reason, detectedDaysAgo }) => ({
      a,
      b,
      reason,
      detectedAt: msBefore(detectedDaysAgo),
      resolved: false,
    })),
    deck,
    sr: sr.map(({ cardIndex, nextReviewDaysAgo, intervalDays, reps }) => ({
      key: `flashcard:${deck.id}:${cardIndex}`,
      record: {
        ease: USUAL_EASE,
        interval: intervalDays,
        reps,
        lapses: 0,
        last_review: msBefore(nextReviewDaysAgo + intervalDays),
        next_review: msBefore(nextReviewDaysAgo),
        state: 'review',
      },
    })),
  };
}

function withNativeDates(path: string, text: string, created: string, updated: string): string {
  const span = frontmatterSpan(text);
  const yaml = span.kind === 'ok' && frontmatterYaml(text);
  // An empty header is refused like a missing one.
  if (!yaml) return refuse(`${path}: frontmatter required`);
  // The m flag lets ^ match at each line, so only keys at the very start of a line count, not
  // indented ones.
  if (/^(?:created|updated):/m.test(yaml)) refuse(`${path}: created/updated come from the seed`);
  // The end of the YAML. Each new line brings its line break in front, in the style of the note,
  // so the break before the closing marker stays in place.
  const at = span.yamlFrom + yaml.length;
  const lines = [`created: ${created}`, `updated: ${updated}`].map((line) => span.eol + line);
  return text.slice(0, at) + lines.join('') + text.slice(at);
}

/** The same time of day, whatever the clocks did in between. */
function daysBefore(date: Date, days: number): Date {
  // A copy, since setDate changes its object. It also carries over months: day 15 minus 30 lands
  // in the month before.
  const day = new Date(date);
  day.setDate(day.getDate() - days);
  return day;
}
