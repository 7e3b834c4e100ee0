import { afterEach, expect, test } from 'vitest';
import { invalidateVaultConventions } from './conventions.ts';
import { listCorpora } from './corpora.ts';

afterEach(() => {
  globalThis.orvane = undefined;
});

test('each book of an author is a source of its own', async () => {
  const files = [
    ...['Livres/Zola/Nana/_source.md', 'Livres/Zola/Germinal/_source.md', 'Livres/Zola/MOC.md'],
    ...['Livres/Seul/_source.md', 'Livres/Seul/Notes/a.md', 'Livres/Ancien/Notes/a.md'],
  ];
  invalidateVaultConventions();
  globalThis.orvane = {
    vault: {
      readSafe: async () => '{"corpusFolders":{"book":"Livres"}}',
      async listNotes(folder: string) {
        const below = files.filter((path) => path.startsWith(`${folder}/`));
        const names = new Set(below.map((path) => path.slice(folder.length + 1).split('/')[0]!));
        return Array.from(names, (name) => {
          const path = `${folder}/${name}`;
          return { name, path, isDir: !files.includes(path) };
        });
      },
    },
  } as unknown as typeof globalThis.orvane;
  expect((await listCorpora('book')).map(({ folder }) => folder)).toEqual([
    ...['Livres/Ancien', 'Livres/Zola/Germinal', 'Livres/Zola/Nana', 'Livres/Seul'],
  ]);
});
