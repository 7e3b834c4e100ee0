import { afterEach, expect, test, vi } from 'vitest';
import { writeDashboardAsset } from './images.ts';

afterEach(() => {
  globalThis.orvane = undefined;
});

test('pictures with names in other letters do not replace each other', async () => {
  const names: string[] = [];
  globalThis.orvane = {
    vault: {
      listNotes: async (folder) =>
        names.map((name) => ({ name, path: `${folder}/${name}`, isDir: false })),
      writeBinary: vi.fn(async (path) => {
        names.push(path.slice('assets/dashboard/'.length));
        return undefined as never;
      }),
    },
  };
  for (const name of ['日本.png', '中国.png', 'my sea.png', 'my sea.png']) {
    expect(await writeDashboardAsset(new File(['x'], name))).toMatchObject({ ok: true });
  }
  expect(names).toEqual(['fond.png', 'fond-2.png', 'my-sea.png', 'my-sea.png']);
});
