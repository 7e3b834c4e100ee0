import { mkdtemp, readFile, rm, writeFile } from 'node:fs/promises';
import { createServer } from 'node:http';
import type { AddressInfo } from 'node:net';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { setTimeout as delay } from 'node:timers/promises';
import { beforeEach, expect, onTestFinished, test, vi } from 'vitest';
import { TERMS_VERSION } from '#features/first-run/common/legal-docs.ts';

vi.mock('#base/main/application.ts', async (original) => ({
  ...(await original<object>()),
  isPackaged: true,
  APP_VERSION: '1.2.3',
}));
vi.mock('./network.ts', () => ({ hasNetwork: () => true }));

let folder: string;
let answer = 200;
const received: unknown[] = [];

beforeEach(async () => {
  vi.spyOn(console, 'info').mockReturnValue();
  vi.resetModules(); // a new run of the application
  folder = await mkdtemp(join(tmpdir(), 'orvane-ping-'));
  received.length = 0;
  answer = 200;
  const server = createServer(async (request, response) => {
    received.push(JSON.parse(Buffer.concat(await request.toArray()).toString()));
    response.writeHead(answer).end();
  }).listen(0, '127.0.0.1');
  await new Promise((resolve) => server.once('listening', resolve));
  const { port } = server.address() as AddressInfo;
  vi.stubEnv('ULMAR_PING_URL', `http://127.0.0.1:${port}/api/ping`);
  onTestFinished(async () => {
    server.close();
    await rm(folder, { recursive: true });
  });
});

/** A run in which the user accepts the terms after `reading` them. */
async function start(reading = async () => {}): Promise<void> {
  vi.resetModules();
  (await import('#base/main/user-data.ts')).setUserDataFolder(folder);
  const { updateSettings } = await import('#base/main/settings/settings.ts');
  const { captureInstallPingBaseline, runInstallPing } = await import('./install-ping.ts');
  captureInstallPingBaseline();
  const ended = runInstallPing(0);
  await reading();
  const legal = { termsAcceptedVersion: TERMS_VERSION, termsAcceptedAt: 1 };
  await updateSettings((settings) => ({ ...settings, legal })).catch(() => {}); // some are unreadable
  await ended;
}

const facts = { version: '1.2.3', os: process.platform, arch: process.arch };

test('one signal for each version, after the terms, tried again until it is taken', async () => {
  answer = 500;
  await start(async () => {
    await delay(200);
    expect(received).toEqual([]);
  });
  answer = 200;
  await start();
  await start();
  expect(received).toEqual([
    { kind: 'install', ...facts },
    { kind: 'install', ...facts },
  ]);
  const state = { version: 1, lastReportedVersion: '1.2.3', firstKind: 'install' };
  const file = join(folder, 'install-ping.json');
  expect(JSON.parse(await readFile(file, 'utf8'))).toEqual(state);
  await writeFile(file, JSON.stringify({ ...state, lastReportedVersion: '1.2.4' }));
  await start();
  expect(received.at(-1)).toEqual({ kind: 'upgrade', ...facts });
});

test('somebody who had Orvane before is no new installation', async () => {
  await writeFile(join(folder, 'window-state.json'), '{}');
  await start();
  expect(received).toEqual([{ kind: 'existing', ...facts }]);
});

test.each([
  ['switched off', '{"version":2,"privacy":{"installPingEnabled":false}}'],
  ['settings that nobody can read', '{"privacy":{"installPingEnabled":fal'],
])('nothing is sent: %s', async (_case, settings) => {
  await writeFile(join(folder, 'settings.json'), settings);
  await start();
  expect(received).toEqual([]);
});
