import { afterEach, expect, test } from 'vitest';
import { invalidateVaultConventions } from '#vault/page/conventions.ts';
import { setupLibrary } from './setup.ts';

afterEach(() => {
  globalThis.orvane = undefined;
  localStorage.clear();
});

test('an author who is changed in the sheet of a book can be talked to at once', async () => {
  let sheet = '---\nauthor: Zolla\n---\n';
  let tell = (_change: { paths: string[] }) => {};
  const folders: Record<string, [name: string, isDir: boolean][]> = {
    Livres: [['Germinal', true]],
    'Livres/Germinal': [['_source.md', false]],
  };
  globalThis.orvane = {
    vault: {
      onChanged(listener: typeof tell) {
        tell = listener;
        return () => {};
      },
      readSafe: async (path: string) =>
        path.endsWith('.json') ? '{"corpusFolders":{"book":"Livres"}}' : sheet,
      listNotes: async (folder: string) =>
        (folders[folder] ?? []).map(([name, isDir]) => ({
          name,
          isDir,
          path: `${folder}/${name}`,
        })),
    },
  } as unknown as typeof globalThis.orvane;
  invalidateVaultConventions();
  const library = setupLibrary({} as never);
  expect(await library.authors()).toMatchObject([{ name: 'Zolla' }]);
  sheet = '---\nauthor: Zola\n---\n';
  tell({ paths: ['Livres/Germinal/_source.md'] });
  await expect.poll(library.authors).toMatchObject([{ name: 'Zola' }]);
});
