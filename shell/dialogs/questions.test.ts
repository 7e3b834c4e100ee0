import { mkdtemp, readFile, rm, writeFile } from 'node:fs/promises';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { afterAll, beforeAll, expect, test, vi } from 'vitest';
import { startTestShell, type TestShell } from '../testing.ts';
import { detailMarkup } from './message-box.ts';

let desk: TestShell;
let folder: string;
beforeAll(async () => {
  folder = await mkdtemp(join(tmpdir(), 'answers-'));
  vi.stubEnv('ORVANE_E2E', '1');
  vi.stubEnv('ORVANE_E2E_ANSWERS', join(folder, 'answers.json'));
  desk = await startTestShell();
});
afterAll(async () => {
  await desk.end();
  await rm(folder, { recursive: true });
});

const buttons = ['Delete', 'Keep'];
const box = { kind: 'question', title: 'Tea', message: 'Delete?', buttons } as const;

test('a test answers boxes, pickers, menus and pages, each with its next answer', async () => {
  const answers = join(folder, 'answers.json');
  await writeFile(answers, JSON.stringify([true, false, ['/a.pdf', '/b.pdf'], 'open', true]));
  const { shell } = desk;
  const window = await desk.open();
  expect(await shell.showMessageBox(box)).toBe(0);
  expect(await shell.showMessageBox(box)).toBe(1);
  expect(await shell.pickPaths({ kind: 'files', title: 'Add' })).toEqual(['/a.pdf', '/b.pdf']);
  expect(await shell.popUpMenu([{ id: 'open' }], window)).toBe('open');
  expect(await window.evaluate('confirm("Sure?")')).toBe(true);
  expect(await shell.showMessageBox(box)).toBe(1); // no answer is left
  expect(await shell.showMessageBox({ ...box, cancel: 0 })).toBe(0);
  await writeFile(answers, JSON.stringify([true, 1]));
  expect(await shell.showMessageBox(box)).toBe(0); // written anew
  expect(await shell.showMessageBox({ ...box, cancel: 0 })).toBe(1);
  const [first = '', ...more] = (await readFile(`${answers}.log`, 'utf8')).trimEnd().split('\n');
  expect(more).toHaveLength(8);
  const { title, message } = box;
  const shown = { kind: 'message', title, message, detail: '', buttons, answer: true };
  expect(JSON.parse(first)).toEqual(shown);
});

test('values stand in boxes of their own, so that long ones never hide a sentence', () => {
  const detail = 'It will run:\n\nnpx <a>\n\nVariables :\n  KEY=1\n\nDeny if unsure.';
  expect(detailMarkup(detail)).toBe(
    '<p>It will run:</p><pre>npx &#60;a&#62;</pre><p>Variables :</p><pre>  KEY=1</pre><p>Deny if unsure.</p>',
  );
});
