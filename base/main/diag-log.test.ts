import { mkdtemp, readFile, rm, writeFile } from 'node:fs/promises';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { expect, onTestFinished, test } from 'vitest';
import { diagLog, ROTATE_BYTES } from './diag-log.ts';
import { setUserDataFolder } from './user-data.ts';

test('the log keeps two generations, whatever happens to its files', async () => {
  const folder = await mkdtemp(join(tmpdir(), 'orvane-log-'));
  onTestFinished(() => rm(folder, { recursive: true }));
  setUserDataFolder(folder);
  const path = join(folder, 'diagnostic.log');

  diagLog('storage', 'first');
  expect(await readFile(path, 'utf8')).toMatch(/^\d{4}-\d\d-\d\dT[\d:.]+Z \[storage\] first\n$/);

  await writeFile(path, 'x'.repeat(ROTATE_BYTES + 1));
  diagLog('storage', 'second');
  expect(await readFile(path, 'utf8')).toMatch(/second\n$/);
  expect((await readFile(`${path}.old`)).length).toBe(ROTATE_BYTES + 1);

  setUserDataFolder(join(folder, 'gone'));
  diagLog('storage', 'nowhere to write'); // and nobody is disturbed
});
