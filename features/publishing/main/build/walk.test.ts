import { mkdirSync, mkdtempSync, renameSync, rmSync, writeFileSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { expect, onTestFinished, test, vi } from 'vitest';
import { readPublishVault } from './walk.ts';

const meanwhile = vi.hoisted(() => ({ run: (_file: string) => {} }));
vi.mock('node:fs', async (original) => {
  const fs = await original<typeof import('node:fs')>();
  return {
    ...fs,
    lstatSync(file: string) {
      meanwhile.run(file);
      return fs.lstatSync(file);
    },
  };
});

test('a note that moves while the vault is read is still seen, at its new place', () => {
  const root = mkdtempSync(join(tmpdir(), 'orvane-walk-'));
  onTestFinished(() => rmSync(root, { recursive: true }));
  const folders = [join(root, 'A'), join(root, 'B')] as const;
  for (const folder of folders) mkdirSync(folder);
  for (const folder of folders) writeFileSync(join(folder, 'note.md'), 'Secret.');
  let moves = 1;
  meanwhile.run = (file) => {
    if (moves-- <= 0) return;
    renameSync(file, join(root, 'moved.md'));
  };
  const paths = readPublishVault(root).notes.map(({ path }) => path);
  expect(paths).toContain('moved.md');
  expect(paths).toHaveLength(2);
  expect(() => readPublishVault(join(root, 'gone'))).toThrow('ENOENT');
});
