/*
 * Keeps pictures in a vault made of a map and checks the names they get. The bridge is a global,
 * so it is taken away after each test.
 */
import { afterEach, expect, test } from 'vitest';
import { writeDashboardAsset } from './images.ts';

afterEach(() => {
  globalThis.orvane = undefined;
});

test('pictures do not replace each other, and the same one is kept once', async () => {
  const files = new Map<string, ArrayBuffer>();
  globalThis.orvane = {
    vault: {
      async readBinary(path) {
        const bytes = files.get(path);
        return (bytes ? { ok: true, bytes } : { ok: false, reason: 'missing' }) as never;
      },
      writeBinary: async (path, bytes) => void files.set(path, bytes as ArrayBuffer) as never,
    },
  };
  const keep = async (name: string, content: string) => {
    const kept = await writeDashboardAsset(new File([content], name));
    return kept.ok && kept.path.slice('assets/dashboard/'.length);
  };
  // The order matters, as each name depends on the files before it: the last picture finds other
  // bytes in 1.png and 1-2.png and becomes 1-3.png.
  expect([
    await keep('日本.png', 'a'),
    await keep('中国.png', 'b'),
    await keep('写真1.png', 'a'),
    await keep('画像1.png', 'b'),
    await keep('my sea.png', 'a'),
    await keep('my sea.png', 'a'),
    await keep('1.png', 'c'),
  ]).toEqual(['fond.png', 'fond-2.png', '1.png', '1-2.png', 'my-sea.png', 'my-sea.png', '1-3.png']);
});
