import { readFile, writeFile } from 'node:fs/promises';
import { join } from 'node:path';
import { expect, onTestFinished, test } from 'vitest';
import { localDateIso } from '#base/common/local-date.ts';
import { launchOrvane } from './launch.ts';

test('the settings make a morning page, which the Studio shows and keeps', async () => {
  const app = await launchOrvane({
    files: { 'A & B.md': 'Un début.\n' },
    settings: {
      general: { uiLanguage: 'en' },
    },
  });
  onTestFinished(app.close);
  const { page, folders } = app;
  const path = join(folders.vault, `.orvane/pages/digest-${localDateIso(new Date())}.html`);
  const generate = async () => {
    await page.locator('#settings-toggle, [data-action="settings"]').first().click();
    await page.getByRole('button', { name: 'Digest', exact: true }).click();
    await page.getByRole('button', { name: 'Generate digest' }).click();
  };

  await generate();
  await page.locator('#kivo-pages-panel .np-saved').waitFor();
  const html = await readFile(path, 'utf8');
  expect(html).toContain('<html lang="en">');
  expect(html).toContain('<h1>Morning digest</h1>');
  expect(html.match(/<section>/g)).toHaveLength(6);
  expect(html).toContain('A &amp; B');
  expect(html).not.toMatch(/<script|http/);
  const shown = page.frameLocator('.np-frame');
  expect(await shown.locator('h1').textContent()).toBe('Morning digest');

  // A later page of the same day takes the place of the earlier one.
  await writeFile(join(folders.vault, 'Plus tard.md'), 'Une suite.\n');
  await generate();
  await expect.poll(() => readFile(path, 'utf8')).toContain('Plus tard');
});
