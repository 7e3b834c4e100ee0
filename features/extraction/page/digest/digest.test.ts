import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { localDateIso } from '#base/common/local-date.ts';
import { writeStoredJson } from '#base/page/storage/index.ts';
import { defaultDigestConfig } from '../../common/digest-config.ts';
import { buildMorningDigest } from './build.ts';
import type { ResurfaceCard } from './select.ts';

const HOUR_MS = 3_600_000;

beforeEach(() => {
  vi.spyOn(console, 'warn').mockReturnValue();
});
afterEach(() => {
  globalThis.orvane = undefined;
  writeStoredJson('CONTRADICTIONS_FOUND', []);
});

/** The page, with each of its sections as lines of text. */
async function build(bridge: object, cards: readonly ResurfaceCard[] = []) {
  globalThis.orvane = bridge as typeof globalThis.orvane;
  const digest = await buildMorningDigest({ pickCards: () => cards });
  if (!digest.ok) throw new Error(digest.error);
  const page = new DOMParser().parseFromString(digest.html, 'text/html');
  const sections = [...page.querySelectorAll('section')].map((section) =>
    [...section.querySelectorAll('h3, li, p')].map(({ textContent }) => textContent),
  );
  return { ...digest, page, sections };
}

test('what cannot be read leaves its place empty', async () => {
  const refuse = () => Promise.reject(new Error('no'));
  const { html, slug, page, sections } = await build({
    digest: { readConfig: refuse },
    vault: { recentMtimes: refuse, domainActivity: refuse },
  });
  const today = localDateIso(new Date());
  expect(slug).toBe(`digest-${today}`);
  expect(page.documentElement.lang).toBe('fr');
  expect(page.querySelector('.date')!.textContent).toBe(today);
  expect(sections).toEqual(Array(6).fill(['—']));
  expect(html).not.toMatch(/<script|http/);
});

test('the page tells of today, and keeps to a few things of each kind', async () => {
  const tension = (at: number, resolved = false) => ({ a: `a${at}`, b: 'b', reason: '', resolved });
  writeStoredJson('CONTRADICTIONS_FOUND', [
    { ...tension(0), reason: 'durées' },
    tension(1, true),
    ...[2, 3, 4, 5, 6, 7].map((at) => tension(at)),
  ]);
  const now = Date.now();
  const routine = (card: string, steps: string[]) => ({
    card,
    title: card,
    trigger: 'lundi',
    steps,
  });
  const cards: ResurfaceCard[] = [
    { kind: 'past-self', empty: false, notePath: 'a/L’été.md', noteTitle: "L'<b>été</b>" },
    { kind: 'blindspot', empty: true },
    { kind: 'srs-due', empty: false, nodeId: 'flashcard:a', question: 'carte', daysOverdue: 2 },
  ];
  const { html, sections } = await build(
    {
      vault: {
        recentMtimes: async () => [
          { path: 'x/Réunion.md', mtime: now - 23 * HOUR_MS },
          { path: 'Chats/que-sais-tu.md', mtime: now - HOUR_MS },
          { path: 'Orvane — Guide/6 Relire.md', mtime: now - HOUR_MS },
          { path: 'Avant.md', mtime: now - 25 * HOUR_MS },
        ],
      },
      card: { read: async () => ({ cards: [routine('vide', []), routine('bilan', ['a'])] }) },
    },
    cards,
  );
  expect(sections).toEqual([
    ["L'<b>été</b> · a/L’été.md", 'carte · 2 j de retard'],
    ['a0 ↔ b — durées', 'a2 ↔ b', 'a3 ↔ b', 'a4 ↔ b', 'a5 ↔ b'],
    ...[['carte'], ['—'], ['Réunion'], ['bilan · lundi']],
  ]);
  expect(html).toContain("L'&lt;b&gt;été");
});

test('a briefing comes from the named searches only, and may be missing', async () => {
  const search = { query: 'https://a.test/', limit: 3 };
  const config = { ...defaultDigestConfig(), mode: 'both', searches: [search], sources: ['s'] };
  const found = [
    { query: search.query, results: [{ title: 'Un', url: 'u', snippet: 'début' }] },
    { query: 's', results: [] },
  ];
  const complete = vi.fn(async () => ({ ok: true, text: 'Bonjour <i>\n\nUn.\nDeux.' }));
  const digest = { readConfig: async () => config, search: vi.fn(async () => found) };
  const { page, sections } = await build({ digest, llm: { complete } });
  expect(digest.search).toHaveBeenCalledWith([search, { query: 's', limit: 5 }]);
  expect(JSON.stringify(complete.mock.calls)).toContain(
    '## Recherche : https://a.test/\\n[1] Un\\nu\\ndébut\\n\\n## Recherche : s',
  );
  expect(sections[6]).toEqual(['Bonjour <i>', 'Un.Deux.', 'a.test/', 'Un — u', 's']);
  expect(page.querySelectorAll('br')).toHaveLength(1);

  complete.mockRejectedValueOnce(new Error('offline'));
  expect((await build({ digest, llm: { complete } })).sections).toHaveLength(6);
});
