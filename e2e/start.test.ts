import { expect, onTestFinished, test } from 'vitest';
import { environmentOf, type LaunchOptions, launchOrvane, startOrvane } from './launch.ts';

async function launch(options?: LaunchOptions) {
  const app = await launchOrvane(options);
  onTestFinished(app.close);
  return app;
}

test('pages get the bridge object, and cannot change it', async () => {
  const { page, ask, folders } = await launch();
  const found = await page.evaluate(() => {
    const bridge = (window as unknown as { orvane: Record<string, Record<string, unknown>> })
      .orvane;
    try {
      bridge.extra = {};
    } catch {}
    try {
      bridge.vault!.readNote = null;
    } catch {}
    const names = Object.keys(bridge);
    return { names, version: bridge.app!.version, read: typeof bridge.vault!.readNote };
  });
  expect(found.names).toHaveLength(40);
  expect([found.names[0], found.names.at(-1)]).toEqual(['publish', 'hot']);
  expect(found).toMatchObject({ version: '0.1.0', read: 'function' });
  expect(await ask((orvane) => orvane.app.info())).toMatchObject({ vaultRoot: folders.vault });
});

test('a second start on the same data shows the first one and ends', async () => {
  const { folders } = await launch();
  const second = startOrvane([`--user-data-dir=${folders.data}`], environmentOf(folders));
  onTestFinished(async () => void (await second.end()));
  expect(await second.exited).toBe(0);
  expect(second.output()).toBe('');
  await launch(); // other data: it runs beside the first
});
