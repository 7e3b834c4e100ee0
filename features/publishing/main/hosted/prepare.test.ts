import { mkdir, mkdtemp, realpath, rm, writeFile } from 'node:fs/promises';
import { tmpdir } from 'node:os';
import { dirname, join } from 'node:path';
import { afterAll, beforeAll, expect, test } from 'vitest';
import { readPublicTitle } from './note-title.ts';
import { siteTitle } from './prepare.ts';

let vault = '';
beforeAll(async () => {
  vault = await realpath(await mkdtemp(join(tmpdir(), 'orvane-title-')));
  for (const [path, text] of Object.entries({
    'Journal/Paul.md': 'Er geht.',
    'Ideen/Abschied.md': '---\npublish: false\nmade_from: "Paul"\n---\nEiner geht.',
    'Küche/tee.md': '---\ntitle: Grüner Tee\n---\nDrei Minuten.',
  })) {
    await mkdir(dirname(join(vault, path)), { recursive: true });
    await writeFile(join(vault, path), text);
  }
});
afterAll(() => rm(vault, { recursive: true }));

test.each([
  ['its first public note', ['Journal/Paul.md', 'Ideen/Abschied.md', 'Küche/tee.md'], 'Grüner Tee'],
  ['no private note', ['Journal/Paul.md', 'Ideen/Abschied.md'], ''],
  ['the folder of all its notes', ['Küche/tee.md', 'Küche/Salz.md'], 'Küche'],
])('a site is called after %s', (_case, paths, title) => {
  const target = { kind: 'selection', paths } as const;
  expect(siteTitle(target, (path) => readPublicTitle(vault, path))).toBe(title);
});
