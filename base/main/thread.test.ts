import { mkdtemp, rm, writeFile } from 'node:fs/promises';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { pathToFileURL } from 'node:url';
import { expect, onTestFinished, test } from 'vitest';
import { createThread, type ThreadModule } from './thread.ts';
import { setUserDataFolder } from './user-data.ts';

test('whoever asks while a thread ends is answered by the next one', async () => {
  const folder = await mkdtemp(join(tmpdir(), 'orvane-thread-'));
  onTestFinished(() => rm(folder, { recursive: true }));
  setUserDataFolder(folder);
  const path = join(folder, 'sums.mjs');
  await writeFile(path, 'export const add = (a, b) => a + b;');
  const sums: ThreadModule<{ add(a: number, b: number): number }> = pathToFileURL(path);
  const thread = createThread({ patience: 50 });
  const ask = () => thread.ask(sums, 'add', [1, 2]);

  expect(await ask()).toBe(3);
  void thread.stop();
  expect(await ask()).toBe(3);
  await expect.poll(() => thread.isRunning).toBe(false); // nobody asks any more
  expect(await ask()).toBe(3);
  const answers = Promise.all([ask(), ask()]);
  thread.renew();
  expect(await answers).toEqual([3, 3]);
  expect(thread.isRunning).toBe(false);
  expect(await ask()).toBe(3);
  thread.renew();
  expect(thread.isRunning).toBe(false);
  const gone: typeof sums = pathToFileURL(join(folder, 'gone.mjs'));
  await expect(thread.ask(gone, 'add', [1, 2])).rejects.toThrow('Cannot find module');

  const last = ask();
  void thread.stop();
  await expect(last).rejects.toThrow('the thread ended');
});

test('a thread may ask back, and hears of a failure', async () => {
  const folder = await mkdtemp(join(tmpdir(), 'orvane-thread-'));
  onTestFinished(() => rm(folder, { recursive: true }));
  setUserDataFolder(folder);
  const path = join(folder, 'asking.mjs');
  const owner = new URL('./thread-owner.ts', import.meta.url).href;
  const code = `import { askOwner } from '${owner}';\nexport const pass = (x) => askOwner('half', [x]);`;
  await writeFile(path, code);
  const asking: ThreadModule<{ pass(x: number): number }> = pathToFileURL(path);
  const half = (x: number) => {
    if (x % 2 === 1) throw new Error('odd');
    return x / 2;
  };
  const thread = createThread({ services: { half } });
  onTestFinished(() => thread.stop());
  expect(await Promise.all([2, 4].map((x) => thread.ask(asking, 'pass', [x])))).toEqual([1, 2]);
  await expect(thread.ask(asking, 'pass', [3])).rejects.toThrow('odd');
});
