// For tests: the connectors as the application registers them, over a settings file and services of their own.

import { mkdtemp, readFile, rm } from 'node:fs/promises';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { onTestFinished, vi } from 'vitest';
import type { Connectors, SettingsPatch } from '#contract/channels/settings.ts';
import type { MetricPoint } from '../../common/metrics/ids.ts';
import { openTestServices } from './testing-services.ts';

type Patch = NonNullable<SettingsPatch['connectors']>;

/** A new run of the application at `time`. */
export async function openTestCockpit(
  connectors: Patch = {},
  { time = Date.UTC(2026, 7, 15, 12), answers = {} as Parameters<typeof openTestServices>[0] } = {},
) {
  const folder = await mkdtemp(join(tmpdir(), 'orvane-connectors-'));
  onTestFinished(() => rm(folder, { recursive: true, force: true }));
  for (const level of ['info', 'warn'] as const) vi.spyOn(console, level).mockReturnValue();
  const service = await openTestServices(answers);

  vi.resetModules();
  (await import('#base/main/user-data.ts')).setUserDataFolder(folder);
  const settings = await import('#base/main/settings/settings.ts');
  settings.installKeychain(async () => ({
    encrypt: (text) => Buffer.from(text).map((byte) => byte ^ 1),
    decrypt: (bytes) => Buffer.from(bytes.map((byte) => byte ^ 1)).toString(),
  }));
  const { mergeSettings } = await import('#base/main/settings/merge.ts');
  const change = (patch: Patch) =>
    settings.updateSettings((current) => mergeSettings(current, { connectors: patch }));
  await change(connectors);

  const push = vi.fn();
  const { ask } = (await import('#base/main/ipc/test-page.ts')).openTestPage(push);
  const points: MetricPoint[] = [];
  const clock = { time };
  const upsert = vi.fn(async (sent: readonly MetricPoint[]) => {
    points.push(...sent);
    const written = { applied: sent.length, unchanged: 0, rejected: [] };
    return { ok: true as const, ...written, snapshot: { written: [], failed: [] } };
  });
  const { registerConnectorHandlers } = await import('./register.ts');
  const refreshAtStart = registerConnectorHandlers(upsert, {
    services: service.services,
    now: () => clock.time,
  });
  return {
    ...service,
    ask: (member: string, ...args: unknown[]) =>
      ask(member.includes(':') ? member : `connectors:${member}`, ...args),
    change,
    push,
    points,
    upsert,
    clock,
    refreshAtStart,
    stored: async (): Promise<Connectors> => (await settings.loadSettings()).connectors,
    settingsFile: () => readFile(join(folder, 'settings.json'), 'utf8'),
  };
}
