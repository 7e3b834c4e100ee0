import { rm, writeFile } from 'node:fs/promises';
import { join } from 'node:path';
import { expect, test } from 'vitest';
import type { WriteContext } from '../../common/registry/write-context.ts';
import type { WriteRegistry } from './index.ts';
import { byUser, openTestVault } from './testing.ts';

const byKivo: WriteContext = { actor: 'kivo', tool: 'moc', origin: 'ai', approvedPaths: ['.'] };
const bySystem: WriteContext = { actor: 'system', tool: 'linker', approvedPaths: ['.'] };
const proposed: WriteContext = { ...byKivo, tool: 'kivo', reason: 'overwrite', confirmed: true };

type Step = (registry: WriteRegistry, root: string) => Promise<unknown>;
const write =
  (text: string, context: WriteContext): Step =>
  (registry) =>
    registry.write('Map.md', text, context);

test.each<[string, boolean, Step[]]>([
  ['what Orvane made and changed', true, [write('a', byKivo), write('b', bySystem)]],
  ['a note of the user’s', false, [write('a', byUser('.')), write('b', byKivo)]],
  ['what the user changed', false, [write('a', byKivo), write('b', byUser('.'))]],
  [
    'what went on from there',
    false,
    [write('a', byKivo), write('b', byUser('.')), write('c', byKivo)],
  ],
  ['what the user had Kivo write into it', false, [write('a', byKivo), write('b', proposed)]],
  [
    'what another program changed',
    false,
    [write('a', byKivo), (_, root) => writeFile(join(root, 'Map.md'), 'theirs')],
  ],
  ['no file', false, [write('a', byKivo), (_, root) => rm(join(root, 'Map.md'))]],
])('%s is Orvane’s own work: %s', async (_case, isOwn, steps) => {
  const vault = await openTestVault({ 'Other.md': 'x' });
  for (const step of steps) await step(vault.start(), vault.root);
  await rm(vault.userData, { recursive: true }); // the history forgets: after a week, on another computer
  expect(await vault.start().isOwnWork('Map.md')).toBe(isOwn);
});
