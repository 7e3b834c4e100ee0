/*
 * Exercises the demo's content from parsing to reading back. One valid manifest and one valid seed
 * serve as the base; the tables replace single parts of them and expect a refusal that names the
 * place. Later tests resolve dates, plan the notes and feed the resolved seed to the parser of
 * installed files. Dates are built and compared in local time, so the expected days do not depend
 * on the time zone.
 */
import { expect, test } from 'vitest';
import { demoBundlePath, isSafeDemoPath, parseDemoManifest, parseDemoSeed } from './content.ts';
import { demoMtime, planDemoCopy, resolveDemoDates, resolveSeed } from './install.ts';
import { parseDemoMarker, parseResolvedDemoSeed } from './installed.ts';

/**
 * Months count from zero: this is 15 March 2026, 18:00 local time.
 */
const INSTALLED = new Date(2026, 2, 15, 18);
const HEADER = '---\ntags: [a]\n---\n';

/**
 * The first file has an accent in French only and the second has one path for both languages,
 * which covers the plain bundle names and the separate key of each language.
 */
const manifest = {
  version: 1,
  contentVersion: 3,
  languages: ['fr', 'en'],
  folderName: { fr: 'Démo', en: 'Demo' },
  universe: { presetId: 'build', modules: ['graph'], wallpaperId: 'uni', createdDaysAgo: 90 },
  files: [
    { fr: 'Idée.md', en: 'Idea.md' },
    { fr: 'A/b.md', en: 'A/b.md' },
  ],
};
/**
 * Counted from the installation, these are 14 January and 14 March 2026.
 */
const day = { createdDaysAgo: 60, updatedDaysAgo: 1 };
const tension = { a: 'A/b.md', b: 'Idée.md', reason: 'r', detectedDaysAgo: 2 };
const card = { front: 'f', back: 'b', source: 'A/b.md', tag: 't' };
const review = { cardIndex: 0, nextReviewDaysAgo: 1, intervalDays: 3, reps: 2 };
const seed = {
  version: 1,
  language: 'fr',
  dates: { 'Idée.md': day, 'A/b.md': day },
  tensions: [tension],
  deck: { id: 'deck', title: 'Deck', cards: [card] },
  sr: [review],
};
/**
 * Parsed while the module loads, so a base manifest that is refused fails the whole suite and not
 * just one test.
 */
const known = parseDemoManifest(manifest);

test.each<[object, string]>([
  [{ extra: 1 }, 'manifest: keys'],
  [{ languages: ['fr', 'en', 'es'] }, 'manifest.languages: exactly fr, en'],
  [{ folderName: { fr: 'a/b', en: 'b' } }, 'manifest.folderName.fr: not a safe folder name'],
  [{ files: [{ fr: '../a.md', en: 'a.md' }] }, 'manifest.files[0].fr: unsafe path "../a.md"'],
  [
    { files: [...manifest.files, { fr: 'idée.md', en: 'c.md' }] },
    'manifest.files[2].fr: duplicate idée.md',
  ],
  [
    { files: [...manifest.files, { fr: 'Idee.md', en: 'c.md' }] },
    'manifest.files[2].fr: bundle name clash Idee.md',
  ],
  [
    { files: [{ fr: '_orvane-visuals/a.md', en: 'a.md' }] },
    'manifest.files[0]: visual in one language only',
  ],
])('a manifest with %j is refused', (part, detail) => {
  // The spread replaces whole top-level keys. toThrow with a string looks for a part of the
  // message, so "manifest: keys" is enough.
  expect(() => parseDemoManifest({ ...manifest, ...part })).toThrow(`demo-content: ${detail}`);
});

test.each<[object, string]>([
  [{ language: 'en' }, 'seed.language: fr'],
  [{ dates: { 'Idée.md': day } }, 'seed.dates: missing A/b.md'],
  [
    { dates: { ...seed.dates, 'A/b.md': { createdDaysAgo: 91, updatedDaysAgo: 1 } } },
    'seed.dates[A/b.md]: older than the universe',
  ],
  [
    { tensions: [{ ...tension, a: 'Idée.md', b: 'A/b.md' }] },
    'seed.tensions[0]: a must sort before b',
  ],
  [{ sr: [review, review] }, 'seed.sr[1]: duplicate cardIndex'],
  [{ sr: [{ ...review, cardIndex: 1 }] }, 'seed.sr[0].cardIndex: integer in [0, 0]'],
])('a seed with %j is refused', (part, detail) => {
  // Always parsed as French, which is why a seed that calls itself "en" is refused.
  const parse = () => parseDemoSeed({ ...seed, ...part }, known, 'fr');
  expect(parse).toThrow(`demo-content: ${detail}`);
});

// The second path writes its accent as a separate combining mark, so it is not NFC.
test.each(['a.MD', 'e\u0301.md', 'a\\b.md', 'a:b.md', '.a/b.md', 'a /b.md', '/a.md', 'a//b.md'])(
  '%j is no path for every disk',
  (path) => expect(isSafeDemoPath(path)).toBe(false),
);

test('files of the application have plain names', () => {
  expect(demoBundlePath('Été – l’île.md')).toBe("Ete - l'ile.md");
  expect(() => demoBundlePath('日.md')).toThrow('bundle path not ASCII');
});

test('dates count from the day of the installation, in the header only', () => {
  const dated = (days: string) => `---\ndate: {{days:${days}}}\n---\nText`;
  // From 15 March, fifteen days lead back to 28 February and fifteen more to the 13th.
  expect(resolveDemoDates(dated('-30'), INSTALLED)).toBe('---\ndate: 2026-02-13\n---\nText');
  // 4000 has the form of a token but exceeds MAX_DAYS; "x" on the next line does not match at all
  // and leaves its braces behind.
  expect(() => resolveDemoDates(dated('4000'), INSTALLED)).toThrow('out of range: 4000');
  expect(() => resolveDemoDates(dated('x'), INSTALLED)).toThrow('malformed date token');
  expect(() => resolveDemoDates(`${HEADER}{{days:1}}`, INSTALLED)).toThrow('outside');
  // Rank 45 gives 495 minutes, which wraps at 480 to 15: hence 09:15 on the day before.
  const past = new Date(demoMtime(INSTALLED, 1, 45));
  expect([past.getDate(), past.getHours(), past.getMinutes()]).toEqual([14, 9, 15]);
});

test('notes get the days of their making, after what their header says', () => {
  const plan = (text: string) =>
    planDemoCopy({
      manifest: known,
      seed: parseDemoSeed(seed, known, 'fr'),
      files: new Map([
        ['Idée.md', text],
        ['A/b.md', HEADER],
      ]),
      installDate: INSTALLED,
    });
  // Index 0 is Idée.md, the first file of the manifest.
  expect(plan(`${HEADER}Text`)[0]?.content).toBe(
    '---\ntags: [a]\ncreated: 2026-01-14\nupdated: 2026-03-14\n---\nText',
  );
  expect(() => plan('Text')).toThrow('Idée.md: frontmatter required');
  expect(() => plan('---\ncreated: x\n---\n')).toThrow('created/updated come from the seed');
});

test('what an installation writes is read back, and nothing else', () => {
  const resolved = resolveSeed(parseDemoSeed(seed, known, 'fr'), known, INSTALLED);
  expect(parseResolvedDemoSeed(JSON.stringify(resolved))).toEqual(resolved);
  const [first] = resolved.tensions;
  // Only the unresolved state that an installation writes is accepted.
  const settled = { ...resolved, tensions: [{ ...first, resolved: true }] };
  expect(parseResolvedDemoSeed(JSON.stringify(settled))).toBeNull();
  // The deck has one card, so index 1 points past its end.
  const other = { ...resolved, sr: [{ ...resolved.sr[0], key: 'flashcard:deck:1' }] };
  expect(parseResolvedDemoSeed(JSON.stringify(other))).toBeNull();

  const marker = {
    version: 1,
    language: 'fr',
    contentVersion: 3,
    installedAt: '2026-03-15T18:00Z',
  };
  expect(parseDemoMarker(JSON.stringify(marker))).toEqual(marker);
  // In turn: a surplus key, a language without content of its own, and a date without a time.
  for (const part of [{ more: 1 }, { language: 'es' }, { installedAt: '2026-03-15' }]) {
    expect(parseDemoMarker(JSON.stringify({ ...marker, ...part }))).toBeUndefined();
  }
});
