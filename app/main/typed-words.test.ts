// What the main process writes into notes by itself leaves alone what somebody typed there.

import { mkdir, mkdtemp, readFile, rm, writeFile } from 'node:fs/promises';
import { tmpdir } from 'node:os';
import { dirname, join } from 'node:path';
import { afterAll, expect, test, vi } from 'vitest';
import { openTestPage } from '#base/main/ipc/test-page.ts';
import { setUserDataFolder } from '#base/main/user-data.ts';
import { registerDashboardHandlers } from '#features/cockpit/main/dashboard-channels.ts';
import { registerObjectivesHandlers } from '#features/cockpit/main/objectives-channels.ts';
import { initMemoryStore } from '#features/memory/main/memory.ts';
import { registerMemoryHandlers } from '#features/memory/main/memory-channels.ts';
import { registerVaultFileHandlers } from '#vault/main/channels/files.ts';
import { registerVaultNoteHandlers } from '#vault/main/channels/notes.ts';
import { confirmed } from '#vault/main/registry/testing.ts';

vi.spyOn(console, 'warn').mockReturnValue();
const folder = await mkdtemp(join(tmpdir(), 'orvane-typed-'));
const vaultRoot = join(folder, 'vault');
setUserDataFolder(join(folder, 'data'));
registerDashboardHandlers(vaultRoot);
registerObjectivesHandlers(vaultRoot);
registerVaultNoteHandlers(vaultRoot);
registerVaultFileHandlers(vaultRoot, () => false);
initMemoryStore(vaultRoot);
registerMemoryHandlers();
const { ask } = openTestPage();
afterAll(() => rm(folder, { recursive: true }));

const TYPED = 'Un mot de Marta.';

test.each([
  ['tasks/dashboard/2026-03-01.md', 'dashboard:write', { date: '2026-03-01', id: 'idea' }],
  ['tasks/objectives.md', 'objectives:write', { section: 'week' }],
  ['.orvane/memory/rules.md', 'memory:rulesWrite', { rules: ['du thé'], rejected: [] }],
  ['K/Sources/log.md', 'vault:appendSourcesLog', 'du thé', 'K'],
  ['a.md', 'vault:writeProperties', 'a.md', { title: 'du thé' }],
])('%s keeps what is typed there through %s', async (path, channel, payload, ...more) => {
  const change = (content: string) =>
    ask(
      channel,
      typeof payload === 'string' ? payload : { content, ...payload },
      ...more,
      confirmed('.'),
    );
  const file = join(vaultRoot, path);
  await mkdir(dirname(file), { recursive: true });
  if (path === 'a.md') await writeFile(file, '# A\n');
  await change('du café');
  await writeFile(file, `${await readFile(file, 'utf8')}\n## À moi\n\n${TYPED}\n`);
  await change('du thé');
  const text = await readFile(file, 'utf8');
  expect(text).toContain(TYPED);
  expect(text).toContain('du thé');
});
