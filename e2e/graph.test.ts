import { createHash } from 'node:crypto';
import { readdir, readFile, writeFile } from 'node:fs/promises';
import { join } from 'node:path';
import { expect, onTestFinished, test } from 'vitest';
import { launchOrvane } from './launch.ts';

test('the graph of a vault is built, told and kept outside the vault', async () => {
  const notes = Array.from({ length: 32 }, (_, i) => [`n${i + 1}.md`, `[[n${i}]]`]);
  const files = { ...Object.fromEntries(notes), '_INDEX.md': 'mine' };
  const app = await launchOrvane({ files });
  onTestFinished(app.close);
  // The page builds it for itself first.
  await app.page.waitForFunction(() => globalThis.__orvaneForceLayoutStats?.().settledAt);
  const built = await app.ask(async ({ graph }) => {
    const progress: unknown[] = [];
    graph.onBuildProgress((step) => progress.push(step));
    const { nodes, edges } = (await graph.buildLive()) as { nodes: unknown[]; edges: unknown[] };
    await new Promise((resolve) => setTimeout(resolve, 100));
    return { progress, nodes: nodes.length, edges: edges.length };
  });
  expect(built).toEqual({
    progress: [
      { done: 32, total: 33 },
      { done: 33, total: 33 },
    ],
    nodes: 33,
    edges: 31,
  });

  const { vaultRoot, userData } = await app.ask(({ app }) => app.info());
  const key = createHash('sha1').update(vaultRoot).digest('hex').slice(0, 16);
  const cache = join(userData, `graph-cache-v3-${key}.json`);
  expect(JSON.parse(await readFile(cache, 'utf8')).nodes).toHaveLength(33);
  expect((await readdir(app.folders.vault)).filter((name) => /graph-cache/.test(name))).toEqual([]);

  const readWith = async (text: string) => {
    await writeFile(cache, text);
    return app.ask(({ graph }) => graph.readCache());
  };
  expect(await readWith('{"nodes":[{"id":"A\\\\b.md"}],"edges":[]}')).toMatchObject({
    nodes: [{ id: 'A/b.md', outgoing_links: [] }],
  });
  expect(await readWith('{"nodes":{},"edges":[]}')).toBeNull();
  expect(await readWith('nope')).toBeNull();
});
