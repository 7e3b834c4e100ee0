import { mkdir, readFile, rename, writeFile } from 'node:fs/promises';
import { dirname, join } from 'node:path';
import { expect, onTestFinished, test } from 'vitest';
import type { OrvaneBridge } from '#contract/bridge.ts';
import { type LaunchedOrvane, type LaunchOptions, launchOrvane, until } from './launch.ts';

async function launch(options: LaunchOptions) {
  const app = await launchOrvane(options);
  onTestFinished(app.close);
  return app;
}

/** Notes what `vault.on…` tells the page; each call answers what is new since the last one. */
async function listen(app: LaunchedOrvane, member: 'onChanged' | 'onDocumentsChanged') {
  await app.page.evaluate((member) => {
    const heard: unknown[] = [];
    Object.assign(window, { [member]: heard });
    const { vault } = (window as unknown as { orvane: OrvaneBridge }).orvane;
    vault[member]((payload: unknown) => heard.push(payload));
  }, member);
  return () =>
    until(async () => {
      const heard = await app.page.evaluate(
        (member) => (window as unknown as Record<string, unknown[]>)[member]!.splice(0),
        member,
      );
      return heard.length > 0 ? (heard as Record<string, unknown>[]) : undefined;
    });
}

test('a deleted note comes back', async () => {
  const { ask, folders } = await launch({ files: { 'A.md': 'un', 'B.md': 'deux' } });
  await ask(async ({ vault }) => {
    const context = { actor: 'user', tool: 'editor', approvedPaths: ['.'] };
    const isRefused = await vault.deleteNote('A.md', context).catch((error) => String(error));
    if (!String(isRefused).includes('WRITE_CONFIRMATION_REQUIRED')) throw new Error('not refused');
    await vault.deleteNote('A.md', { ...context, confirmed: true });
    if (await vault.exists('A.md')) throw new Error('not deleted');
    const history = await vault.writeHistory();
    const { id } = history.find(({ action }) => action === 'note_deleted')!;
    await vault.undoWrite(id, { ...context, confirmed: true });
  });
  expect(await readFile(join(folders.vault, 'A.md'), 'utf8')).toBe('un');
});

test('what other programs change is announced within seconds', async () => {
  const ignored = '{"userIgnoreFilters":["tasks/"]}';
  const app = await launch({ files: { '.obsidian/app.json': ignored, 'A.md': '' } });
  const { vault } = app.folders;
  const write = async (path: string, text = '') => {
    await mkdir(dirname(join(vault, path)), { recursive: true });
    await writeFile(join(vault, path), text);
  };
  await until(() => app.ask(async (orvane) => (await orvane.vault.documents()).ready));
  const changes = await listen(app, 'onChanged');
  const documents = await listen(app, 'onDocumentsChanged');
  // The page writes files of its own: only what we name counts.
  const heardOf = (path: string) =>
    until(async () => (await changes()).find(({ paths }) => (paths as string[]).includes(path)));

  await write('tasks/other.md');
  await write('tasks/todo.md');
  expect((await heardOf('tasks/todo.md')).paths).not.toContain('tasks/other.md');

  await write('Inbox/paper.pdf');
  expect((await documents()).at(-1)).toMatchObject({ docs: ['Inbox/paper.pdf'] });
  await write('Sources/X/_source.md', '---\nsource_ref: "Inbox/paper.pdf"\n---\n');
  expect((await documents()).at(-1)).toMatchObject({ docs: [] });

  for (let index = 0; index < 65; index++) await write(`../ready/${index}.md`);
  await rename(join(vault, '../ready'), join(vault, 'ready'));
  const bulk = await heardOf('ready/0.md');
  expect(bulk.paths).toHaveLength(65);
  expect(bulk.titles).toEqual({});

  await rename(join(vault, 'ready/0.md'), join(vault, 'ready/zero.md'));
  const renamed = await heardOf('ready/zero.md');
  expect(renamed).toMatchObject({ titles: { 'ready/zero.md': 'zero' } });
  expect(renamed.paths).toEqual(['ready/zero.md', 'ready/0.md']);
});
