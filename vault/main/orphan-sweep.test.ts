import { access, mkdir, mkdtemp, rm, utimes, writeFile } from 'node:fs/promises';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { expect, onTestFinished, test } from 'vitest';
import { sweepOrphanTempFiles } from './orphan-sweep.ts';

test('only old leftovers go', async () => {
  const root = await mkdtemp(join(tmpdir(), 'orvane-sweep-'));
  onTestFinished(() => rm(root, { recursive: true }));
  const leftover = (name: string) => `.${name}.3f2c1a8e-1b2c-4d3e-8f90-a1b2c3d4e5f6.tmp`;
  const minutesOld = {
    [leftover('old.md')]: 11,
    [`A/B/${leftover('deep.md')}`]: 11,
    [leftover('new.md')]: 9,
    'note.md': 99,
    '.note.md.tmp': 99,
    [`.git/${leftover('x')}`]: 99,
    [`ignored/${leftover('x')}`]: 99,
  };
  const now = Date.now();
  for (const [path, minutes] of Object.entries(minutesOld)) {
    await mkdir(join(root, path, '..'), { recursive: true });
    await writeFile(join(root, path), '');
    await utimes(join(root, path), now / 1000, now / 1000 - minutes * 60);
  }
  await mkdir(join(root, leftover('Folder'), 'in'), { recursive: true });
  await utimes(join(root, leftover('Folder')), 1, 1);
  const isIgnoredDir = (name: string) => name === 'ignored';

  const shallow = await sweepOrphanTempFiles(root, { now, isIgnoredDir, maxDepth: 0 });
  expect(shallow).toMatchObject({ removed: 2, failed: 0, truncated: false });
  expect(await sweepOrphanTempFiles(root, { now, isIgnoredDir })).toMatchObject({ removed: 1 });
  expect(await sweepOrphanTempFiles(root, { maxEntries: 2 })).toMatchObject({ truncated: true });
  for (const path of Object.keys(minutesOld).slice(2)) await access(join(root, path));
});
