import { mkdir, readFile, rename, rm, stat, writeFile } from 'node:fs/promises';
import { join } from 'node:path';
import { beforeEach, expect, test, vi } from 'vitest';
import { openTestVault } from '#vault/main/registry/testing.ts';
import type { MetricPoint } from '../common/metrics/ids.ts';
import { createMetrics } from './metrics.ts';
import { dailyCosts } from './metrics-channels.ts';

const AUGUST = Date.UTC(2026, 7, 2, 12);
const point = (value: number, date = '2026-08-02'): MetricPoint => ({
  metricId: 'cash',
  date,
  value,
  source: 'stripe',
});

beforeEach(() => void vi.spyOn(console, 'warn').mockReturnValue());

async function open(files: Record<string, string> = {}) {
  const vault = await openTestVault();
  const path = join(vault.userData, 'metrics.json');
  for (const [name, text] of Object.entries(files)) {
    await writeFile(join(vault.userData, name), text);
  }
  const onApplied = vi.fn();
  let time = AUGUST;
  const start = () => createMetrics({ vaultRoot: vault.root, now: () => time, onApplied });
  return {
    vault,
    path,
    onApplied,
    start,
    ...start(),
    passDay: () => void (time += 86_400_000),
    stored: async () => JSON.parse(await readFile(path, 'utf8')),
  };
}

test('figures that come at once all stay, and the same ones cost nothing', async () => {
  const { upsert, path, stored, start, onApplied } = await open();
  await Promise.all([1, 2, 3].map((value) => upsert([point(value, `2026-08-0${value}`)])));
  expect((await stored()).series.cash).toHaveLength(3);
  const before = await stat(path);
  const again = await start().upsert([point(2)]);
  expect(again).toMatchObject({ ok: true, applied: 0, unchanged: 1 });
  expect((await stat(path)).ino).toBe(before.ino);
  expect(onApplied.mock.calls).toEqual([[1], [1], [1]]);
});

test('the notes of the months follow once a day, and wait for a vault that is away', async () => {
  const { upsert, vault, stored, passDay } = await open();
  await rename(vault.root, `${vault.root}-away`);
  const away = await upsert([point(1, '2026-07-01')]);
  expect(away).toMatchObject({
    ok: true,
    snapshot: { written: [], failed: [{ month: '2026-07' }, { month: '2026-08' }] },
  });
  expect(JSON.stringify(away)).not.toContain(vault.root);
  await rename(`${vault.root}-away`, vault.root);
  expect(await upsert([point(2)])).toMatchObject({ snapshot: { written: [] } });
  passDay();
  expect(await upsert([point(3)])).toMatchObject({
    snapshot: { written: ['tasks/metrics/2026-07.md', 'tasks/metrics/2026-08.md'], failed: [] },
  });
  expect(await vault.read('tasks/metrics/2026-08.md')).toContain('| 2026-08-02 | 3 | stripe |');
  expect(await stored()).toMatchObject({ lastSnapshotDate: '2026-08-03', pendingMonths: [] });
});

test('a note of the user’s own at the place of a month stays', async () => {
  const { upsert, vault } = await open();
  await mkdir(join(vault.root, 'tasks/metrics'), { recursive: true });
  await writeFile(join(vault.root, 'tasks/metrics/2026-08.md'), '# Août\n\nUn mot de Marta.\n');
  expect(await upsert([point(1)])).toMatchObject({ ok: true, snapshot: { failed: [] } });
  expect(await vault.read('tasks/metrics/2026-08.md')).toBe('# Août\n\nUn mot de Marta.\n');
});

test('a damaged file is kept beside the new one', async () => {
  const damaged = '{"series": {"cash": [';
  const { upsert, vault, stored } = await open({ 'metrics.json': damaged });
  expect(await upsert([point(1)])).toMatchObject({ applied: 1 });
  expect(await readFile(join(vault.userData, 'metrics.json.bad'), 'utf8')).toBe(damaged);
  expect((await stored()).series.cash).toHaveLength(1);
});

test('a file that cannot be read now is never replaced', async () => {
  const { upsert, path, stored } = await open();
  await mkdir(path); // in place of the file: reading it fails for every user
  expect(await upsert([point(1)])).toMatchObject({ ok: false });
  await rm(path, { recursive: true });
  await writeFile(path, JSON.stringify({ series: { cash: [point(7, '2020-01-01')] } }));
  expect(await upsert([point(1)])).toMatchObject({ ok: true });
  expect((await stored()).series.cash).toHaveLength(2);
});

test('the meter of models goes on from what the day had', async () => {
  const metrics = (await open()).start();
  const costs = dailyCosts(metrics);
  expect(await costs.read('2026-08-02')).toBe(0);
  await costs.write('2026-08-02', 12);
  await costs.write('2026-08-02', 15);
  expect(await costs.read('2026-08-02')).toBe(15);
});
