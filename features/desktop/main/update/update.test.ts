/*
 * Checks the updater, from the reading of versions, feeds and installer output up to whole runs
 * against a stubbed client. The first tests call functions with small tables of input. The later
 * ones go through startUpdater(), which loads fresh modules, sets the updater up over a temporary
 * folder and returns the handles: `tell` plays an event of the client, `install` asks as the page
 * would, and `pushed` records what the page is sent. The download it returns is complete and
 * signed, so a test delivers it as it is or spoils one part first.
 */
import { createHash, generateKeyPairSync, sign } from 'node:crypto';
import { mkdtemp, rm, writeFile } from 'node:fs/promises';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { beforeEach, expect, onTestFinished, test, vi } from 'vitest';
import type { openTestPage } from '#base/main/ipc/test-page.ts';
import type { Shell } from '#shell/types.ts';
import type { DownloadedUpdate, UpdateClient, UpdateEvents } from './client.ts';
import { gitHubRepository, publishedVersion, webAddress, withoutSecrets } from './feed-text.ts';
import { parseShipItJob } from './installer-job.ts';
import type { InstallingSystem } from './mac-installer.ts';
import { isNewerVersion } from './versions.ts';

beforeEach(() => {
  for (const level of ['info', 'warn', 'error'] as const) {
    vi.spyOn(console, level).mockReturnValue();
  }
});

// The parts are compared as numbers: 1.10.0 beats 1.9.3 because 10 > 9, where a comparison of text
// would say no. A suffix is ignored, so 1.2.0-beta.3 equals 1.2.0 and is not newer. Two numbers on
// either side make no version, and the answer is false.
test.each([
  ['1.9.3', '1.10.0', true],
  ['1.2.0', '1.2.0-beta.3', false],
  ['1.2.0', 'v1.2.1', true],
  ['2.0.0', '1.9.9', false],
  ['1.2', '1.3.0', false],
  ['1.2.0', '1.3', false],
])('from %s, is %s newer? %s', (current, latest, newer) => {
  expect(isNewerVersion(current, latest)).toBe(newer);
});

// The version has to be whole and stand under its own key: `minVersion` must not match as
// `version`, and 1.4 or a version with markup behind it gives undefined rather than a part of it.
test.each([
  ['a channel file', 'https://a.test/latest.yml?x=1#y', "version: 'v1.4.2'\r\npath: a", '1.4.2'],
  ['a manifest', 'https://a.test/package.json', '{"version":"1.4.2-beta.1"}', '1.4.2-beta.1'],
  ['half a version', 'https://a.test/latest.yml', 'version: 1.4', undefined],
  ['markup', 'https://a.test/a', '{"version":"1.4.2<img onerror=x>"}', undefined],
  ['a version of something else', 'https://a.test/latest.yml', 'minVersion: 1.4.2', undefined],
])('the published version in %s', (_case, feed, text, version) => {
  expect(publishedVersion(new URL(feed), text)).toBe(version);
});

test('an address is one of the web, and keeps its secrets out of the log', () => {
  expect(webAddress('file:///etc/passwd')).toBeUndefined();
  expect(webAddress('  ')).toBeUndefined();
  // User, password, query and fragment go; the port stays, since it is needed to tell which server
  // was meant.
  expect(withoutSecrets(webAddress('https://u:p@a.test:81/b.yml?token=t#f')!)).toBe(
    'https://a.test:81/b.yml',
  );
  expect(gitHubRepository({ url: 'git+https://github.com/a/b.git' })).toBe('a/b');
  expect(gitHubRepository('git@github.com:a/b.git')).toBeUndefined();
  // The host must match as a whole, not merely begin with github.com.
  expect(gitHubRepository('https://github.com.evil.test/a/b')).toBeUndefined();
});

// The depth of the tabs matters. In the third case `runs = 9` stands two tabs deep, so it is not
// the job's own counter and the job counts as never started. In the last one the nested `state =
// running` is passed over, while the job's own nine runs make it exited.
test.each([
  ['running', '\tstate = running\n\truns = 0', 'running'],
  ['never started', '\tstate = waiting\n\truns = 0', 'pended'],
  ['no counter', '\tjob state = exited\n\t\truns = 9', 'pended'],
  ['an earlier one', '\t\tstate = running\n\truns = 9 ', 'exited'],
])('the installer of macOS: %s', (_case, text, state) => {
  expect(parseShipItJob(text).state).toBe(state);
});

/** A packaged application with a client that does what the test says. */
async function startUpdater(system?: Partial<InstallingSystem>) {
  // The updater, the main window and the data folder are state of modules. Without the reset a
  // test would get those of the test before; the modules are therefore imported below, after it.
  vi.resetModules();
  const folder = await mkdtemp(join(tmpdir(), 'orvane-update-'));
  onTestFinished(() => rm(folder, { recursive: true }));
  (await import('#base/main/user-data.ts')).setUserDataFolder(folder);
  const { setMainWindow } = await import('#base/main/ipc/main-window.ts');
  const { openTestPage: openPage } = await import('#base/main/ipc/test-page.ts');
  const pushed = vi.fn();
  const page: ReturnType<typeof openTestPage> = openPage(pushed);
  setMainWindow(page.window);

  // Holds one listener for an event: a second `on` for the same event would replace the first.
  const listeners = new Map<string, (payload: never) => unknown>();
  const client = {
    checkForUpdates: vi.fn(async () => {}),
    prepare: vi.fn(async () => {}),
    quitAndInstall: vi.fn((quit: () => Promise<void>) => quit()),
    // The real client's events are replaced by this map, which `tell` reads.
    on: (event: string, listener: (payload: never) => unknown) => listeners.set(event, listener),
  } as unknown as UpdateClient;
  const quit = vi.fn(async () => {});
  // A new pair for each call: the updater gets the public half as its release key, and the private
  // half signs the announcement below.
  const { publicKey, privateKey } = generateKeyPairSync('ed25519');
  const { setupAutoUpdater } = await import('./install.ts');
  await setupAutoUpdater({
    shell: { quit } as unknown as Shell,
    client,
    releaseKey: publicKey.export({ type: 'spki', format: 'pem' }).toString(),
    isOnline: () => true,
    system: { platform: 'linux', execPath: '/opt/orvane', launchctl: async () => '', ...system },
  });

  const path = join(folder, 'Orvane.AppImage');
  // These 7 bytes are what `size: 7` and the hash in the announcement stand for; change one and
  // the others must follow.
  await writeFile(path, 'package');
  const sha512 = createHash('sha512').update('package').digest('base64');
  const channelText = `version: 99.0.0\nfiles:\n  - url: Orvane.AppImage\n    size: 7\n    sha512: ${sha512}\n`;
  // Ed25519 takes no separate digest, hence null for the algorithm.
  const signature = sign(null, Buffer.from(channelText), privateKey).toString('base64');
  return {
    client,
    quit,
    pushed,
    update: { version: '99.0.0', path, channelText, signature } satisfies DownloadedUpdate,
    // Returns what the listener returns, so that a test can await the checks on a download before
    // it looks at their outcome.
    tell: <Event extends keyof UpdateEvents>(event: Event, payload: UpdateEvents[Event]) =>
      listeners.get(event)?.(payload as never),
    install: () => page.ask('update:install'),
  };
}

test('a version that its maker signed is announced, and installed by quitting', async () => {
  const { client, quit, pushed, update, tell, install } = await startUpdater();
  expect(client.checkForUpdates).toHaveBeenCalledOnce();
  // The stub has no such property, so false here shows that the updater itself switched it off
  // during setup, before any download was checked.
  expect(client.installOnQuit).toBe(false);
  await tell('downloaded', update);
  expect(pushed).toHaveBeenCalledWith('update:ready', { version: '99.0.0' });
  expect(client.installOnQuit).toBe(true);
  // The answer comes before quitting begins, which is why `quit` is still uncalled on the next
  // line.
  expect(await install()).toEqual({ ok: true }); // nobody waits for the end of it
  expect(quit).not.toHaveBeenCalled();
  // A window refused to close: the application is still there, and says so.
  await expect
    .poll(() => pushed.mock.calls.at(-1), { timeout: 10_000 })
    .toEqual(['update:failed', { error: 'no-effect' }]);
  expect(quit).toHaveBeenCalledOnce();
});

test('who never restarts hears of a new version, too', async () => {
  // Only the clock and the intervals are faked, and before the updater starts, so that its
  // interval is a fake one. Other timers stay real.
  vi.useFakeTimers({ toFake: ['Date', 'setInterval'] });
  onTestFinished(() => void vi.useRealTimers());
  const { client, tell, update } = await startUpdater();
  const looks = async (hours: number) => {
    vi.mocked(client.checkForUpdates).mockClear();
    // Steps by the hour and lets promises settle in between, so a look that one tick begins can
    // end before the next tick.
    for (let hour = 0; hour < hours; hour++) await vi.advanceTimersByTimeAsync(3_600_000);
    return vi.mocked(client.checkForUpdates).mock.calls.length;
  };
  // The look at the start was cleared from the count. 23 hours bring none, and the 24 after them
  // bring the one that falls due a day after the start.
  expect(await looks(23)).toBe(0);
  expect(await looks(24)).toBe(1);
  // Moves the clock without firing the intervals that would have run meanwhile, as sleep does.
  vi.setSystemTime(Date.now() + 20 * 3_600_000); // it slept, and wakes without a network
  vi.mocked(client.checkForUpdates).mockRejectedValueOnce(new Error('unreachable'));
  // The failed look and one more: a failure does not use up the day's look, or there would be 1
  // here.
  expect(await looks(12)).toBe(2);
  await tell('downloaded', update);
  // With a version downloaded there is nothing left to look for.
  expect(await looks(48)).toBe(0);
});

// Each case spoils one part and leaves the others valid. 'PACKAGE' has the same 7 bytes in length,
// so only the hash can tell; the added '#' breaks the signature; 0.0.1 is not the version that was
// signed.
test.each<[string, (update: DownloadedUpdate) => unknown]>([
  ['other bytes', ({ path }) => writeFile(path, 'PACKAGE')],
  ['a longer file', ({ path }) => writeFile(path, 'package and more')],
  ['a changed announcement', (update) => (update.channelText += '#')],
  ['another name', (update) => (update.path = join(update.path, '../../other'))],
  ['an old version', (update) => (update.version = '0.0.1')],
])('%s: nothing is announced or installed', async (_case, spoil) => {
  const { client, pushed, update, tell, install } = await startUpdater();
  await spoil(update);
  await tell('downloaded', update);
  expect(pushed).not.toHaveBeenCalled();
  expect(client.installOnQuit).toBe(false);
  // The page may ask although nothing was announced; that must not reach the client either.
  await install();
  expect(client.quitAndInstall).not.toHaveBeenCalled();
});

test('on macOS an application outside its folder says why it stays as it is', async () => {
  const system = { platform: 'darwin', execPath: '/Volumes/Orvane/Orvane' } as const;
  const { pushed, install } = await startUpdater(system);
  const reason = 'not-in-applications';
  // Sent during setup already, with no download told.
  expect(pushed).toHaveBeenCalledWith('update:blocked', { reason });
  expect(await install()).toEqual({ ok: false, blocked: reason, error: null });
});

test('an installer that never starts is woken once, then the user hears of it', async () => {
  const calls: string[] = [];
  const { install, update, tell } = await startUpdater({
    platform: 'darwin',
    execPath: '/Applications/Orvane.app/Contents/MacOS/Orvane',
    async launchctl(command) {
      calls.push(command!);
      // The job is known but has run zero times, before and after the kick.
      return '\truns = 0';
    },
  });
  await tell('downloaded', update);
  expect(await install()).toEqual({ ok: false, blocked: 'shipit-not-spawned', error: null });
  // Look, wake, look again. A second 'kickstart' would mean that it goes on trying instead of
  // telling the user.
  expect(calls).toEqual(['print', 'kickstart', 'print']);
});
