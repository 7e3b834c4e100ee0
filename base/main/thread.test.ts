import { mkdtemp, rm, writeFile } from 'node:fs/promises';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { expect, onTestFinished, test } from 'vitest';
import type { HelperTasks } from '#vault/main/threads/helper.ts';
import { createThread } from './thread.ts';
import { setUserDataFolder } from './user-data.ts';

test('whoever asks while a thread ends is answered by the next one', async () => {
  const folder = await mkdtemp(join(tmpdir(), 'orvane-thread-'));
  onTestFinished(() => rm(folder, { recursive: true }));
  setUserDataFolder(folder);
  await writeFile(join(folder, 'a.md'), 'x');
  const thread = createThread<HelperTasks>(
    new URL('../../vault/main/threads/helper.ts', import.meta.url),
    50,
  );
  const ask = () => thread.ask('readFacts', [folder, ['a.md', 'gone.md']]);

  expect((await ask()).unread).toEqual([1]);
  void thread.stop();
  expect((await ask()).unread).toEqual([1]);
  await expect.poll(() => thread.isRunning).toBe(false); // nobody asks any more
  expect((await ask()).unread).toEqual([1]);

  const last = ask();
  void thread.stop();
  await expect(last).rejects.toThrow('the thread ended');
});
