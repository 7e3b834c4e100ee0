import { mkdtemp, readFile, rm, writeFile } from 'node:fs/promises';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { beforeEach, expect, onTestFinished, test } from 'vitest';
import { updateSettings } from '#base/main/settings/settings.ts';
import { setUserDataFolder, userDataPath } from '#base/main/user-data.ts';
import { ANALYTICS_FILE, firstValueMs, recordAnalytics } from './first-run-events.ts';

beforeEach(async () => {
  const folder = await mkdtemp(join(tmpdir(), 'orvane-events-'));
  setUserDataFolder(folder);
  onTestFinished(() => rm(folder, { recursive: true }));
});

async function allow(onboardingAnalyticsEnabled: boolean): Promise<void> {
  await updateSettings((settings) => ({
    ...settings,
    privacy: { ...settings.privacy, onboardingAnalyticsEnabled },
  }));
}

const readEvents = async () =>
  JSON.parse(await readFile(userDataPath(ANALYTICS_FILE), 'utf8')).events;

test('nothing is counted without consent', async () => {
  await allow(false);
  expect(await recordAnalytics({ event: 'onboarding_skipped' })).toEqual({ recorded: false });
  await expect(readEvents()).rejects.toThrow('ENOENT');
});

test('only known facts reach the file, and a duration is worked out here', async () => {
  await allow(true);
  await writeFile(userDataPath(ANALYTICS_FILE), 'damaged');
  const sent = [
    { event: 'onboarding_step_viewed', props: { step: 13, title: 'secret' } },
    { event: 'universe_created', props: { presetId: 'build', importType: 'none', path: '/home' } },
    { event: 'first_value', props: { path: 'demo', ms: 5_000_000 } },
    { event: 'first_value', props: { path: 'demo' } },
    { event: 'anything' },
  ];
  const recorded = await Promise.all(sent.map(recordAnalytics));
  expect(recorded.map((answer) => answer.recorded)).toEqual([true, true, true, false, false]);
  const events = (await readEvents()) as { props: Record<string, unknown> }[];
  expect(events.map(({ props }) => props)).toEqual([
    {},
    { presetId: 'build', importType: 'none' },
    { path: 'demo', ms: expect.any(Number) },
  ]);
  expect(events[2]?.props.ms).toBeLessThan(60_000);
});

test.each([
  ['within a day', 23, 82_800_000],
  ['later', 25, null],
])('the first card of use counts %s', (_case, hours, ms) => {
  const viewed = { event: 'onboarding_step_viewed', at: new Date(0).toISOString() };
  expect(firstValueMs([null, viewed], hours * 3_600_000)).toBe(ms);
  expect(firstValueMs([], 0)).toBeNull();
});
