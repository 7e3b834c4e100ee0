// How the first run goes, for those who agreed to have it counted. The counts stay on this computer
// and hold no text, no path and nothing of any note.

import { recordOf, type UnknownRecord } from '#base/common/records.ts';
import { loadSettings } from '#base/main/settings/settings.ts';
import { createStateFile } from '#base/main/state-file.ts';
import { isPresetId, isWallpaperId } from '#vault/common/universe-manifest.ts';

export const ANALYTICS_FILE = 'onboarding-analytics.json';
const ANALYTICS_MAX_EVENTS = 200;
const FIRST_VALUE_WINDOW_MS = 24 * 60 * 60_000;

const EVENTS = [
  ...['onboarding_step_viewed', 'onboarding_step_completed', 'onboarding_skipped'],
  ...['universe_created', 'first_value'],
];
const MAX_STEP = 12;

/** What is kept of an event's properties; the rest never reaches the file. */
const PROPS: Record<string, (value: unknown) => boolean> = {
  step: (step) => Number.isInteger(step) && Number(step) >= 1 && Number(step) <= MAX_STEP,
  presetId: isPresetId,
  wallpaperId: isWallpaperId,
  importType: (type) => ['obsidian', 'notion', 'markdown', 'none'].includes(type as string),
};
const FIRST_VALUE_PATHS: readonly unknown[] = ['demo', 'dump', 'ritual'];

interface OnboardingEvent {
  event: string;
  /** ISO 8601. */
  at: string;
  props: UnknownRecord;
}

const file = createStateFile(ANALYTICS_FILE, (stored) => {
  const { events } = recordOf(stored);
  return Array.isArray(events) ? (events as unknown[]) : undefined;
});

/** Never fails: whoever tells of an event does not wait for the answer. */
export async function recordAnalytics(input: unknown): Promise<{ recorded: boolean }> {
  const event = sanitizeAnalyticsEvent(input, new Date());
  try {
    const isAgreed = (await loadSettings()).privacy.onboardingAnalyticsEnabled === true;
    return { recorded: event !== null && isAgreed && record(event) };
  } catch {
    return { recorded: false };
  }
}

/** Reads and writes in one go, so that no two events cross. */
function record(event: OnboardingEvent): boolean {
  const events = file.read() ?? [];
  if (event.event === 'first_value') {
    const ms = firstValueMs(events, Date.parse(event.at));
    if (ms === null) return false;
    event.props.ms = ms;
  }
  file.write({ version: 1, events: [...events, event].slice(-ANALYTICS_MAX_EVENTS) }, 0);
  return true;
}

function sanitizeAnalyticsEvent(input: unknown, now: Date): OnboardingEvent | null {
  const { event, props: sent } = recordOf(input);
  if (typeof event !== 'string' || !EVENTS.includes(event)) return null;
  const props = recordOf(sent);
  const at = now.toISOString();
  if (event === 'first_value') {
    const { path } = props;
    return FIRST_VALUE_PATHS.includes(path) ? { event, at, props: { path } } : null;
  }
  const kept = Object.entries(PROPS).filter(([name, isValid]) => isValid(props[name]));
  return { event, at, props: Object.fromEntries(kept.map(([name]) => [name, props[name]])) };
}

/** From the first screen to the first card of use, once in a lifetime and within a day; else null. */
export function firstValueMs(events: readonly unknown[], now: number): number | null {
  const known = events.map(recordOf);
  if (known.some(({ event }) => event === 'first_value')) return null;
  const views = known
    .filter(({ event }) => event === 'onboarding_step_viewed')
    .map(({ at }) => Date.parse(String(at)))
    .filter((time) => !Number.isNaN(time));
  if (views.length === 0) return null;
  const ms = Math.max(0, now - Math.min(...views));
  return ms <= FIRST_VALUE_WINDOW_MS ? ms : null;
}
