// What notes show and what they keep from happening, as a reader meets them.

import { afterAll, beforeAll, expect, test } from 'vitest';
import { type LaunchedOrvane, launchOrvane, openNote } from './launch.ts';

const READER = '#note-reader.on';
const fence = (info: string, ...lines: string[]) =>
  [`\`\`\`${info}`, ...lines, '```', ''].join('\n');
let app: LaunchedOrvane;

beforeAll(async () => {
  app = await launchOrvane({
    settings: {
      general: { uiLanguage: 'en' },
    },
    files: {
      'Sci.md': [
        fence('html preview height=5000', '<p>hi</p><script>parent.document.title="x"</script>'),
        fence('mermaid', 'graph TD; A-->B'),
        fence('smiles', 'CCO ethanol', '# note', 'C1CC'),
        fence('smiles', ...Array.from({ length: 65 }, () => 'C')),
      ].join('\n'),
      'A/Note.md': '# In A\n',
      'B/Note.md': '# In B\n',
      'B/x.md': '[[Note]] and [[Nope#Part|x]]\n',
    },
  });
  await app.page.waitForSelector('#note-reader', { state: 'attached' });
});
afterAll(() => app.close());

const open = (id: string) => openNote(app.page, id);

test('previews and drawings run nothing, and what cannot be drawn says why', async () => {
  const { page } = app;
  await open('Sci.md');
  const note = page.locator(`${READER} .zr-content`);
  const stage = note.locator('.zr-preview-stage');
  expect(await stage.evaluate((element) => element.clientHeight)).toBeGreaterThan(890);
  const frame = stage.locator('iframe');
  expect(await frame.getAttribute('sandbox')).toBe('');
  expect(await frame.getAttribute('srcdoc')).toMatch(
    /<head><meta http-equiv="Content-Security-Policy" content="default-src 'none'; style-src 'unsafe-inline'; img-src data: orvane-vault:;">/,
  );
  await page.frameLocator(`${READER} iframe`).getByText('hi').waitFor();
  expect(await page.title()).not.toBe('x');

  const diagram = note.locator('[data-sci="mermaid"].zr-sci--ready');
  await diagram.locator('svg').first().waitFor();
  await diagram.locator('.zr-sci-toggle').click();
  expect(await diagram.locator('pre').textContent()).toBe('graph TD; A-->B');
  const [grid, tooMany] = [note.locator('.zr-sci-grid'), note.locator('.zr-sci--error')];
  await grid.waitFor();
  expect(await grid.getAttribute('data-count')).toBe('2');
  expect(await grid.locator('figcaption').first().textContent()).toBe('ethanol');
  expect(await tooMany.locator('.zr-sci-error').textContent()).toBe(
    'Unreadable molecule — Block too large: 64 structures at most',
  );
  expect(await tooMany.locator('pre').isVisible()).toBe(true);
});

test('resting on a link shows its note, and Escape closes only that', async () => {
  const { page } = app;
  await open('B/x.md');
  const card = page.locator('.ui-link-preview');
  await page.hover(`${READER} .zr-content a >> nth=0`);
  await page.waitForTimeout(250);
  expect(await card.count()).toBe(0);
  await card.getByText('In B').waitFor();
  expect(await card.getAttribute('aria-label')).toBe('Preview of Note');
  await page.keyboard.press('Escape');
  await card.waitFor({ state: 'detached' });
  expect(await page.isVisible(READER)).toBe(true);
  await page.hover(`${READER} .zr-content a >> nth=1`);
  await card.getByText('Note not found: Nope').waitFor();

  // The pointer rests where the link comes to stand again: nobody points at it.
  await open('A/Note.md');
  await open('B/x.md');
  await page.waitForTimeout(700);
  expect(await card.count()).toBe(0);
});

test('keys reach the note below the preview of a link, unless one copies from it', async () => {
  const { page } = app;
  const card = page.locator('.ui-link-preview');
  const rest = async () => {
    await page.mouse.move(5, 5);
    await page.hover(`${READER} .zr-content a >> nth=0`);
    await card.getByText('In B').waitFor();
  };
  await open('A/Note.md');
  await open('B/x.md');
  await rest();
  await card.getByText('In B').dblclick();
  await page.keyboard.press('Control+c');
  expect(await card.isVisible()).toBe(true);
  await page.keyboard.press('Control+e');
  await page.locator(`${READER} [data-surface-mode="edit"]`).waitFor();
  expect(await card.count()).toBe(0);

  await open('A/Note.md');
  await open('B/x.md');
  await rest();
  await page.keyboard.press('Control+f');
  await page.locator(`${READER} .cm-find`).waitFor();
});
