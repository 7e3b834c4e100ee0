import { mkdirSync, mkdtempSync, renameSync, rmSync, writeFileSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { expect, test, vi } from 'vitest';
import { listVault } from './listing.ts';
import { walkFolder } from './walk.ts';

vi.mock(import('./walk.ts'), { spy: true });

test('a folder that is renamed while one looks does not seem lost', async () => {
  const root = mkdtempSync(join(tmpdir(), 'orvane-listing-'));
  mkdirSync(join(root, 'A'));
  writeFileSync(join(root, 'A/one.md'), '');
  const { walkFolder: walk } = await vi.importActual<typeof import('./walk.ts')>('./walk.ts');
  vi.mocked(walkFolder).mockImplementationOnce((from, rules) =>
    walk(from, {
      ...rules,
      enters(folder) {
        renameSync(join(root, 'A'), join(root, 'B'));
        return rules!.enters!(folder);
      },
    }),
  );
  expect(listVault(root).notes.map(({ path }) => path)).toEqual(['B/one.md']);
  rmSync(root, { recursive: true });
});
