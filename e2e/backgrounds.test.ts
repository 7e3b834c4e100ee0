import { readdir, readFile, writeFile } from 'node:fs/promises';
import { join } from 'node:path';
import { expect, onTestFinished, test } from 'vitest';
import { answerBoxes, launchOrvane } from './launch.ts';

test('a picture becomes a background, which is kept, handed on and taken back', async () => {
  const app = await launchOrvane({ files: { 'A.md': '# A' } });
  onTestFinished(app.close);
  const { page, folders } = app;
  const saved = () => app.ask((orvane) => orvane.kivoThemes.list());
  const button = (name: string) => page.getByRole('button', { name, exact: true });

  await page.locator('#kivo-orb').click();
  await button('Actions du message').click();
  await page.getByRole('menuitem', { name: 'Fond animé' }).click();
  const gallery = page.getByRole('dialog', { name: 'Fond animé' });
  await gallery.getByRole('button', { name: 'Créer le mien' }).click();

  const picture = await page.screenshot();
  const file = { name: 'Été 2026.png', mimeType: 'image/png', buffer: picture };
  await page.locator('.kbg-file').setInputFiles(file);
  await page.getByText('Fichier chargé').waitFor();
  await page.getByRole('radio', { name: 'Blocs' }).click();
  await button('Enregistrer').click();
  // The creator has such buttons too, and takes a moment to fade.
  const galleryButton = (name: string) => gallery.getByRole('button', { name, exact: true });
  const own = gallery.getByRole('button', { name: /^Été 2026/ });
  await expect.poll(() => own.getAttribute('aria-pressed')).toBe('true');
  const [{ id, themeJson }] = (await saved()) as [{ id: string; themeJson: string }];
  expect(JSON.parse(themeJson)).toMatchObject({ name: 'Été 2026', charset: ' ░▒▓█' });
  const media = await readFile(join(folders.data, 'themes', id, 'media.png'));
  expect(media.equals(picture)).toBe(true);

  const target = join(folders.root, 'été.orvane-theme');
  await answerBoxes(folders, target);
  await galleryButton('Exporter').click();
  await gallery.getByText('Fond exporté.').waitFor();
  await galleryButton('Mettre à la corbeille').click();
  await gallery.getByText('Fond mis à la corbeille.').waitFor();
  expect(await saved()).toEqual([]);
  expect(await readdir(join(folders.data, 'themes'))).toEqual([]);

  const bytes = await readFile(target);
  const half = bytes.length >> 1;
  const damaged = join(folders.root, 'damaged.orvane-theme');
  await writeFile(damaged, bytes.with(half, 255 - bytes[half]!));
  await answerBoxes(folders, damaged, target);
  await galleryButton('Importer un fond…').click();
  await gallery.getByText('abîmé ou incomplet').waitFor();
  expect(await saved()).toEqual([]);
  await galleryButton('Importer un fond…').click();
  await gallery.getByText('Fond importé et appliqué.').waitFor();
  await expect.poll(() => own.getAttribute('aria-pressed')).toBe('true');
  expect(await saved()).toEqual([{ id: expect.not.stringContaining(id), themeJson }]);
});
