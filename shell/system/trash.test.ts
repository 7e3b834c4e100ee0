import { mkdir, mkdtemp, readdir, readFile, writeFile } from 'node:fs/promises';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { expect, test, vi } from 'vitest';
import { moveToTrash } from './trash.ts';

test.runIf(process.platform === 'linux')(
  'deleted notes lie in the trash, each with the place it came from',
  async () => {
    const folder = await mkdtemp(join(tmpdir(), 'trash-'));
    vi.stubEnv('XDG_DATA_HOME', join(folder, 'data'));
    for (const parent of ['Été', 'Hiver']) {
      await mkdir(join(folder, parent));
      await writeFile(join(folder, parent, 'a b.md'), parent);
      await moveToTrash(join(folder, parent, 'a b.md'));
      expect(await readdir(join(folder, parent))).toEqual([]);
    }
    const trash = join(folder, 'data/Trash');
    expect(await readFile(join(trash, 'files/a b.md'), 'utf8')).toBe('Été');
    expect(await readFile(join(trash, 'files/a b.2.md'), 'utf8')).toBe('Hiver');
    expect(await readFile(join(trash, 'info/a b.md.trashinfo'), 'utf8')).toMatch(
      /^\[Trash Info\]\nPath=\/.*\/%C3%89t%C3%A9\/a%20b\.md\nDeletionDate=\d{4}-\d\d-\d\dT[\d:]{8}\n$/,
    );
  },
);

test.runIf(process.platform === 'linux')('the longest name goes to the trash too', async () => {
  const folder = await mkdtemp(join(tmpdir(), 'trash-'));
  vi.stubEnv('XDG_DATA_HOME', join(folder, 'data'));
  const note = join(folder, `${'é'.repeat(126)}.md`);
  for (const text of ['one', 'two']) {
    await writeFile(note, text);
    await moveToTrash(note);
  }
  expect(await readdir(join(folder, 'data/Trash/files'))).toHaveLength(2);
});

test('a missing file is reported as missing', async () => {
  await expect(moveToTrash('/no/such/file')).rejects.toMatchObject({ code: 'ENOENT' });
});
