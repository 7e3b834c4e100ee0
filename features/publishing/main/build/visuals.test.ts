import { mkdir, mkdtemp, rm, symlink, writeFile } from 'node:fs/promises';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { afterEach, beforeEach, expect, test } from 'vitest';
import { collectVisualImages, type SnapshotTools, type VisualSearch } from './visuals.ts';

const name = 'climate-loop-3fa09c';
const note = `_orvane-visuals/${name}.md`;
const png = Buffer.from('89504e470d0a1a0a00', 'hex');
const svg = (width: number, height: number) => `<svg width="${width}" height="${height}"></svg>`;
const tools: SnapshotTools = {
  sanitize: (svg) =>
    svg.includes('script') ? { ok: false, reason: 'element' } : { ok: true, svg },
  rasterize: async () => png,
};

let root = '';
beforeEach(async () => {
  root = await mkdtemp(join(tmpdir(), 'orvane-visuals-'));
  await mkdir(join(root, '_orvane-visuals'));
});
afterEach(() => rm(root, { recursive: true }));

const snapshot = () => join(root, '_orvane-visuals', `${name}.svg`);

/** A published note that shows a drawing made from it. */
function collect(
  changes: Partial<VisualSearch> = {},
  header = 'type: visual\nsource: "[[Work/a|A]]"',
) {
  return collectVisualImages({
    ...{ root, images: new Map(), published: new Set(['Work/a.md']), tools },
    notes: [
      { path: 'Work/a.md', source: `![[${name}]] ![[${name}]] ![[Climate-3fa09c]]` },
      { path: 'B/a.md', source: '' },
      { path: note, source: `---\n${header}\n---\n` },
    ],
    ...changes,
  });
}

test('a drawing is shown when the note that it was made from is published', async () => {
  await writeFile(snapshot(), svg(3000, 1000));
  const path = `orvane-visual-snapshots/${name}.png`;
  expect(await collect()).toEqual({
    ...{ assets: [{ path, bytes: png }], visualImages: new Map([[note, path]]), skipped: [] },
  });
});

test.each<[string, string, Partial<VisualSearch>, string?]>([
  ['not-a-visual', svg(1, 1), {}, 'type: note'],
  ['source-missing', svg(1, 1), {}, 'type: visual'],
  ['source-ambiguous', svg(1, 1), {}, 'type: visual\nsource: a'],
  ['source-private', svg(1, 1), {}, 'type: visual\nsource: B/a'],
  ['too-large', ' '.repeat(524_289), {}],
  ['sanitize:element', '<script>', {}],
  ['sanitize:unavailable', svg(1, 1), { tools: undefined }],
  ['bad-dimensions', svg(3000, 1001), {}],
  ['bad-dimensions', svg(6001, 1), {}],
  ['path-collision', svg(1, 1), { images: new Map([[`orvane-visual-snapshots/${name}.png`, '']]) }],
  [
    'raster-failed',
    svg(1, 1),
    { tools: { ...tools, rasterize: () => Promise.reject(new Error()) } },
  ],
  ['png-invalid', svg(1, 1), { tools: { ...tools, rasterize: async () => Buffer.from('JPEG') } }],
])('otherwise it is left out: %s', async (reason, text, changes, header) => {
  await writeFile(snapshot(), text);
  const { assets, skipped } = await collect(changes, header);
  expect([assets, skipped]).toEqual([[], [{ note, reason }]]);
});

test('a snapshot that is not there, or a link, is not read', async () => {
  expect((await collect()).skipped).toEqual([{ note, reason: 'no-snapshot' }]);
  await writeFile(join(root, 'other.svg'), svg(1, 1));
  await symlink(join(root, 'other.svg'), snapshot());
  expect((await collect()).skipped).toEqual([{ note, reason: 'unreadable' }]);
});
