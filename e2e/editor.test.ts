// Writing in the editor of the running application, with real keys and the real mouse.

import { readFile } from 'node:fs/promises';
import { join } from 'node:path';
import { afterAll, beforeAll, expect, test } from 'vitest';
import { type LaunchedOrvane, launchOrvane, openNote } from './launch.ts';

const settings = {
  general: { uiLanguage: 'en' },
};
let app: LaunchedOrvane;

beforeAll(async () => {
  app = await launchOrvane({
    settings,
    files: {
      'Note.md': 'x\n',
      'L.md': '# Title\n\n- [ ] buy\n\n[[Missing|shown]] and [[Note|ok]]\n',
      'Plan.md': '---\ntitle: Plan\n---\n',
      'Marks.md': 'One\n\nTwo **bold** [[Note]]\n\n$$\nx\n$$\n\nEnd\n',
    },
  });
  await app.page.waitForSelector('#note-reader', { state: 'attached' });
});
afterAll(() => app.close());

const disk = (path: string) => readFile(join(app.folders.vault, path), 'utf8');

async function edit(id: string): Promise<void> {
  await openNote(app.page, id);
  await toggleEdit();
}

async function toggleEdit(): Promise<void> {
  await app.page.click('#note-reader .zr-edit');
}

test('one writes in the text as it reads, or in plain Markdown', async () => {
  const { page } = app;
  await edit('L.md');
  const shown = page.locator('#note-reader .cm-editor.cm-live');
  expect(await shown.locator('.cm-lp-wiki-broken[data-wiki="Missing"]').textContent()).toBe(
    'shown',
  );
  const link = shown.locator('[data-wiki="Note"]:not(.cm-lp-wiki-broken)');
  expect(await link.textContent()).toBe('ok');
  await shown.locator('.cm-lp-task').click();
  await expect.poll(() => disk('L.md')).toContain('- [x] buy');

  await page.evaluate(`localStorage['orvane.editor.livePreview.v1'] = '0'`);
  await toggleEdit();
  await toggleEdit();
  await page.keyboard.press('Control+Home'); // where the cursor is, the source shows
  expect(await page.locator('#note-reader .cm-md-task').textContent()).toBe('☑');
  expect(await shown.count()).toBe(0);
  await page.evaluate(`delete localStorage['orvane.editor.livePreview.v1']`);
  await toggleEdit();
});

test('a whole note comes from the keyboard', async () => {
  const { page } = app;
  await edit('Plan.md');
  const { keyboard } = page;
  await keyboard.press('Control+End');
  await keyboard.type('# Plan\n\nThree rooms, one question.\n\n- sun\natom\n\n/head');
  await page.waitForSelector('.cm-tooltip-autocomplete [aria-selected]');
  await page.waitForTimeout(100); // the list takes no key at first
  await keyboard.press('ArrowDown');
  await keyboard.press('Enter');
  await keyboard.type('Room one');
  await keyboard.press('Control+b');
  await keyboard.press('Control+s');
  const body = '# Plan\n\nThree rooms, one question.\n\n- sun\n- atom\n\n## Room **one**';
  await expect.poll(() => disk('Plan.md')).toContain(body);
});

test('what replaces several lines, or brings some, leaves all others as they are', async () => {
  const { page } = app;
  await edit('Marks.md');
  const { keyboard } = page;
  await keyboard.press('Control+Home');
  await keyboard.press('End');
  await keyboard.press('Shift+ArrowRight');
  await keyboard.press('Shift+ArrowRight');
  await keyboard.type(', ');
  await expect.poll(() => disk('Marks.md')).toContain('One, Two **bold** [[Note]]\n\n$$');
  await keyboard.insertText('a\nb '); // as a dictation does
  await expect
    .poll(() => disk('Marks.md'))
    .toContain('One, a\nb Two **bold** [[Note]]\n\n$$\nx\n$$\n\nEnd');
});

test('who looks at the mental models while writing is back in the text after Escape', async () => {
  const { page } = app;
  await edit('Note.md');
  await page.keyboard.press('Control+j');
  await page.locator('#firmware-panel input:focus').waitFor();
  await page.keyboard.press('Escape');
  await page.keyboard.type('on ');
  await expect.poll(() => disk('Note.md')).toContain('on ');
  await toggleEdit();
});
