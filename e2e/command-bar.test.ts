import { readFile } from 'node:fs/promises';
import { join } from 'node:path';
import { expect, onTestFinished, test } from 'vitest';
import { launchOrvane, until } from './launch.ts';

test('a few letters make the map of a folder, and a map written by hand stays', async () => {
  const app = await launchOrvane({
    files: {
      'K/MOC — Idées.md': 'Mine\n',
      'K/Sub/one.md': 'A sentence on coffee.\n',
      'K/Sub/two.md': 'Another one on tea.\n',
    },
  });
  onTestFinished(app.close);
  const { page, folders } = app;
  const read = (path: string) => readFile(join(folders.vault, path), 'utf8').catch(() => '');
  await until(() =>
    page.evaluate('performance.getEntriesByName("orvane:boot-complete").length > 0'),
  );
  await page.evaluate('__orvane.select("K/Sub/one.md")');
  await page.keyboard.press('Control+K');
  await page.keyboard.type('moc regenerate');
  await page.keyboard.press('Enter');
  const map = await until(() => read('K/Sub/MOC — Sub.md'));
  expect(map).toContain('<!-- orvane-autogen:moc -->');
  expect(map).toMatch(/\[\[one\]\][\s\S]*\[\[two\]\]/);
  expect(await read('K/MOC — Idées.md')).toBe('Mine\n');
});
