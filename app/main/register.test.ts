import { mkdir, mkdtemp, rm } from 'node:fs/promises';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { expect, onTestFinished, test, vi } from 'vitest';
import { registeredChannels } from '#base/main/ipc/guard.ts';
import { openTestPage } from '#base/main/ipc/test-page.ts';
import { setUserDataFolder } from '#base/main/user-data.ts';
import { BRIDGE } from '#contract/bridge.ts';
import { listMembers } from '#contract/build-bridge.ts';
import { createBackgroundMode } from '#features/desktop/main/background-mode.ts';
import type { Shell } from '#shell/types.ts';
import { registerChannels } from './register.ts';
import type { AppWindows } from './windows/windows.ts';

/** Never called by the application's own pages: it refuses whoever else finds it. */
const WITHOUT_MEMBER = ['shell:exec'];

test('every channel is one that pages know, and what nobody answers yet says so', async () => {
  for (const level of ['info', 'log', 'warn'] as const) vi.spyOn(console, level).mockReturnValue();
  const folder = await mkdtemp(join(tmpdir(), 'orvane-register-'));
  onTestFinished(() => rm(folder, { recursive: true, force: true, maxRetries: 3 }));
  const [vaultRoot, data] = [join(folder, 'vault'), join(folder, 'data')];
  await mkdir(vaultRoot);
  await mkdir(data);
  setUserDataFolder(data);

  const shell = { onTextMenu() {}, onBeforeQuit() {} } as unknown as Shell;
  registerChannels({
    shell,
    vaultRoot,
    isPathIgnored: () => false,
    session: { channel: 'prod', folder: data },
    windows: {} as AppWindows,
    background: createBackgroundMode(shell, () => {}),
  });

  const known = listMembers(BRIDGE).flatMap((member) =>
    'channel' in member ? member.channel : [],
  );
  const answered = registeredChannels();
  expect(answered.filter((channel) => !known.includes(channel))).toEqual(WITHOUT_MEMBER);
  const { ask } = openTestPage();
  for (const channel of known.filter((channel) => !answered.includes(channel))) {
    await expect(ask(channel)).rejects.toThrow(`NOT_BUILT: ${channel}`);
  }
});
