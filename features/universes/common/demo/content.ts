// The demo universe as it comes with Orvane: which notes it has, and the history they pretend to. All
// its dates are numbers of days before the day on which it is installed.

import { recordOf } from '#base/common/records.ts';
import type { DemoLanguage, ResolvedDemoSeed } from '#contract/channels/universe.ts';
import { exactRecord, integerOf, refuse, textOf } from './checks.ts';

/**
 * The manifest is shared by both languages, whereas a seed belongs to one language and is checked
 * against this manifest.
 */
export const DEMO_MANIFEST_FILE = 'manifest.json';
/**
 * The parsers also use this list as the exact set of keys for records held in each language. A
 * language added here therefore becomes mandatory in folderName and in each entry of files.
 */
export const DEMO_LANGUAGES = ['fr', 'en'] as const;
/** Drawings for notes: they bear no dates. */
export const DEMO_VISUALS_DIR = '_orvane-visuals/';
/** Ten years: no date of the demo lies further away. */
export const MAX_DAYS = 3650;

const MAX_FILES = 400;
/**
 * Counted in UTF-16 units over the whole path, folders and extension included.
 */
const MAX_PATH = 240;
/**
 * One to 64 characters, the first being a letter or digit. The colon must stay excluded, because
 * review keys have the form flashcard:deck:0 and are split at colons when they are read back.
 */
const DECK_ID = /^[a-z0-9][a-z0-9-]{0,63}$/;

export type InEachLanguage = Record<DemoLanguage, string>;

/**
 * What parseDemoManifest returns. Code that receives one may rely on its limits, its unique paths
 * and the equal treatment of drawings in both languages.
 */
export interface DemoManifest {
  version: 1;
  /** Grows with each new edition of the content. */
  contentVersion: number;
  languages: typeof DEMO_LANGUAGES;
  folderName: InEachLanguage;
  universe: {
    presetId: string;
    modules: string[];
    wallpaperId: string;
    /**
     * Also the upper limit for the age of each note: the seed is refused if a note was created
     * before its universe.
     */
    createdDaysAgo: number;
  };
  /** The same notes in each language. */
  files: InEachLanguage[];
}

export interface DemoSeed {
  version: 1;
  language: DemoLanguage;
  /** By path. */
  dates: Record<string, { createdDaysAgo: number; updatedDaysAgo: number }>;
  /**
   * The path a sorts before b, so a pair of notes has just one spelling and cannot be listed twice
   * the other way round.
   */
  tensions: { a: string; b: string; reason: string; detectedDaysAgo: number }[];
  deck: ResolvedDemoSeed['deck'];
  /**
   * cardIndex points into deck.cards. A negative nextReviewDaysAgo lies in the future: -3 means
   * due three days after the installation.
   */
  sr: { cardIndex: number; nextReviewDaysAgo: number; intervalDays: number; reps: number }[];
}

/** Spanish readers get the English notes; undefined for a language that Orvane does not speak. */
export function demoContentLanguage(language: unknown): DemoLanguage | undefined {
  if (language === 'es') return 'en';
  return DEMO_LANGUAGES.find((known) => known === language);
}

/**
 * Keeps the order of the manifest. planDemoCopy takes the index as a rank for the file times, so
 * reordering files in the manifest shifts those times.
 */
export function demoPaths(manifest: DemoManifest, language: DemoLanguage): string[] {
  return manifest.files.map((file) => file[language]);
}

/** The form of a note's path that every common disk can hold. */
export function isSafeDemoPath(path: unknown): path is string {
  // Requiring NFC gives an accented name one spelling. Splitting at slashes yields an empty name
  // for "/a.md" and "a//b.md", and the check on leading dots refuses ".." together with hidden
  // folders.
  return (
    typeof path === 'string' &&
    path.length <= MAX_PATH &&
    path === path.normalize('NFC') &&
    path.endsWith('.md') &&
    !/[\\:*?"<>|]/.test(path) &&
    !hasControlCharacter(path) &&
    path.split('/').every((name) => name !== '' && !name.startsWith('.') && name === name.trim())
  );
}

/** Where a note is kept inside the application: signed files must not depend on how accents are written. */
export function demoBundlePath(path: string): string {
  // NFD takes an accented letter apart into its base letter and a mark, which the next step drops.
  // Dashes and curly quotes have no such parts and are replaced by hand: "Été – l’île.md" becomes
  // "Ete - l'ile.md".
  const plain = path
    .normalize('NFD')
    .replace(/\p{M}/gu, '')
    .replace(/[–—]/g, '-')
    .replace(/[‘’]/g, "'");
  // Letters that do not come apart into ASCII, such as 日, end here instead of being dropped, since
  // a silent loss could give two notes one name.
  return /^[ -~]*$/.test(plain) ? plain : refuse(`bundle path not ASCII: ${JSON.stringify(path)}`);
}

/** `raw` is a JSON text, or what it holds. Throws a `DemoContentError`. */
export function parseDemoManifest(raw: unknown): DemoManifest {
  const manifest = exactRecord(parsed(raw), 'manifest', [
    ...['version', 'contentVersion', 'languages', 'folderName', 'universe', 'files'],
  ]);
  // The version is judged before the other values, so content of another format is refused for
  // that reason first.
  const { version, languages, files } = manifest;
  if (version !== 1) refuse('manifest.version: 1');
  const contentVersion = integerOf(
    manifest.contentVersion,
    'manifest.contentVersion',
    1,
    1_000_000,
  );
  // Equal length together with the presence of each known language rules out repeats: ["en", "fr"]
  // passes, ["fr", "fr"] does not.
  const isBoth = Array.isArray(languages) && languages.length === DEMO_LANGUAGES.length;
  if (!isBoth || !DEMO_LANGUAGES.every((language) => languages.includes(language))) {
    refuse('manifest.languages: exactly fr, en');
  }
  const folderName = exactRecord(manifest.folderName, 'manifest.folderName', DEMO_LANGUAGES);
  for (const language of DEMO_LANGUAGES) {
    if (!isSafeFolderName(folderName[language])) {
      refuse(`manifest.folderName.${language}: not a safe folder name`);
    }
  }
  // An upper limit applies here as well, and it is checked before the single entries are looked
  // at.
  if (!Array.isArray(files) || files.length === 0 || files.length > MAX_FILES) {
    refuse('manifest.files: non-empty array');
  }
  return {
    version,
    contentVersion,
    languages: DEMO_LANGUAGES,
    folderName: folderName as InEachLanguage,
    universe: parseUniverse(manifest.universe),
    files: parseFiles(files),
  };
}

/** Throws a `DemoContentError`. */
export function parseDemoSeed(
  raw: unknown,
  manifest: DemoManifest,
  language: DemoLanguage,
): DemoSeed {
  const keys = ['version', 'language', 'dates', 'tensions', 'deck', 'sr'];
  const seed = exactRecord(parsed(raw), 'seed', keys);
  if (seed.version !== 1) refuse('seed.version: 1');
  if (seed.language !== language) refuse(`seed.language: ${language}`);
  // Dates, tensions and cards name notes by their path in this language, so the same seed would
  // not fit the other one.
  const paths = demoPaths(manifest, language);
  // Typed as a set of unknown so that values not yet checked can be looked up without a cast.
  const known = new Set<unknown>(paths);
  // Parsed ahead of the rest because the number of cards limits the cardIndex of the reviews.
  const deck = parseDeck(seed.deck, known);
  return {
    version: 1,
    language,
    dates: parseDates(seed.dates, paths, manifest.universe.createdDaysAgo),
    tensions: parseTensions(seed.tensions, known),
    deck,
    sr: parseReviews(seed.sr, deck.cards.length),
  };
}

function parseUniverse(value: unknown): DemoManifest['universe'] {
  const where = 'manifest.universe';
  const keys = ['presetId', 'modules', 'wallpaperId', 'createdDaysAgo'];
  const { presetId, modules, wallpaperId, createdDaysAgo } = exactRecord(value, where, keys);
  if (!Array.isArray(modules) || !modules.every((id) => typeof id === 'string')) {
    refuse(`${where}.modules: string[]`);
  }
  return {
    presetId: textOf(presetId, `${where}.presetId`, 40),
    modules,
    wallpaperId: textOf(wallpaperId, `${where}.wallpaperId`, 40),
    createdDaysAgo: integerOf(createdDaysAgo, `${where}.createdDaysAgo`, 1, MAX_DAYS),
  };
}

/**
 * Refuses names that would collide, either in the installed folder or in the application. Keys
 * start with the language, so A/b.md may serve both fr and en.
 */
function parseFiles(files: unknown[]): InEachLanguage[] {
  const taken = new Set<string>();
  const bundled = new Set<string>();
  return files.map((value, at) => {
    const where = `manifest.files[${at}]`;
    const file = exactRecord(value, where, DEMO_LANGUAGES);
    for (const language of DEMO_LANGUAGES) {
      const path = file[language];
      if (!isSafeDemoPath(path))
        refuse(`${where}.${language}: unsafe path ${JSON.stringify(path)}`);
      // Compared without regard to case: "idée.md" is refused after "Idée.md".
      const isFree = addOnce(taken, `${language}/${path}`);
      if (!isFree) refuse(`${where}.${language}: duplicate ${path}`);
      // A second, stricter comparison on the plain name. "Idee.md" and "Idée.md" can stand side by
      // side in a folder, but both would be kept as "Idee.md" in the application.
      const isFreeInBundle = addOnce(bundled, `${language}/${demoBundlePath(path)}`);
      if (!isFreeInBundle) refuse(`${where}.${language}: bundle name clash ${path}`);
    }
    const { fr, en } = file as InEachLanguage;
    // Drawings skip the header dates at installation, so an entry has to be a drawing in both
    // languages or in neither.
    if (fr.startsWith(DEMO_VISUALS_DIR) !== en.startsWith(DEMO_VISUALS_DIR)) {
      refuse(`${where}: visual in one language only`);
    }
    return { fr, en };
  });
}

function parseDates(
  value: unknown,
  paths: readonly string[],
  universeAge: number,
): DemoSeed['dates'] {
  const dates = recordOf(value);
  // A value that is no record does not come back from recordOf as itself, and this comparison
  // turns that into a refusal.
  if (dates !== value) refuse('seed.dates: object');
  // This search and the next one together demand exactly the paths of the manifest. Each names the
  // first offending path, which helps more than a comparison of two long key lists.
  const unknown = Object.keys(dates).find((path) => !paths.includes(path));
  if (unknown !== undefined) refuse(`seed.dates: unknown path ${unknown}`);
  const missing = paths.find((path) => !Object.hasOwn(dates, path));
  if (missing !== undefined) refuse(`seed.dates: missing ${missing}`);
  // Rebuilt from the paths, so the result follows the order of the manifest and not that of the
  // seed.
  return Object.fromEntries(
    paths.map((path) => {
      const where = `seed.dates[${path}]`;
      const entry = exactRecord(dates[path], where, ['createdDaysAgo', 'updatedDaysAgo']);
      const [createdDaysAgo, updatedDaysAgo] = (['createdDaysAgo', 'updatedDaysAgo'] as const).map(
        (key) => integerOf(entry[key], `${where}.${key}`, 1, MAX_DAYS),
      ) as [number, number];
      // Larger numbers are earlier days. Created 60 and updated 1 is fine; equal numbers are too,
      // for a note finished on its first day.
      if (updatedDaysAgo > createdDaysAgo) refuse(`${where}: updated before created`);
      // The limit itself is allowed: in a universe of 90 days a note may be 90 days old, but not
      // 91.
      if (createdDaysAgo > universeAge) refuse(`${where}: older than the universe`);
      return [path, { createdDaysAgo, updatedDaysAgo }];
    }),
  );
}

function parseTensions(value: unknown, known: ReadonlySet<unknown>): DemoSeed['tensions'] {
  const pairs = new Set<string>();
  return listOf(value, 'seed.tensions').map((entry, at) => {
    const where = `seed.tensions[${at}]`;
    const keys = ['a', 'b', 'reason', 'detectedDaysAgo'];
    const { a, b, reason, detectedDaysAgo } = exactRecord(entry, where, keys);
    // The known paths are all strings, so passing this check is what justifies the casts on the
    // next line.
    if (!known.has(a) || !known.has(b)) refuse(`${where}: unknown path`);
    const [first, second] = [a as string, b as string];
    // Equality is refused as well, which excludes a tension between a note and itself. isTension
    // demands the same order when the installed seed is read back.
    if (first >= second) refuse(`${where}: a must sort before b`);
    // A path cannot contain a line break, since control characters are refused, so the joined key
    // stands for one pair only.
    if (!addOnce(pairs, `${first}\n${second}`)) refuse(`${where}: duplicate pair`);
    return {
      a: first,
      b: second,
      reason: textOf(reason, `${where}.reason`, 400),
      detectedDaysAgo: integerOf(detectedDaysAgo, `${where}.detectedDaysAgo`, 0, MAX_DAYS),
    };
  });
}

function parseDeck(value: unknown, known: ReadonlySet<unknown>): DemoSeed['deck'] {
  const { id, title, cards } = exactRecord(value, 'seed.deck', ['id', 'title', 'cards']);
  if (!isDeckId(id)) refuse('seed.deck.id: [a-z0-9-]');
  // At least one card is needed, or the range of cardIndex in parseReviews would be empty.
  if (!Array.isArray(cards) || cards.length === 0) refuse('seed.deck.cards: array');
  return {
    id,
    title: textOf(title, 'seed.deck.title', 120),
    cards: cards.map((entry, at) => {
      const where = `seed.deck.cards[${at}]`;
      const card = exactRecord(entry, where, ['front', 'back', 'source', 'tag']);
      if (!known.has(card.source)) refuse(`${where}.source: unknown path`);
      return {
        front: textOf(card.front, `${where}.front`, 400),
        back: textOf(card.back, `${where}.back`, 600),
        source: card.source as string,
        tag: textOf(card.tag, `${where}.tag`, 40),
      };
    }),
  };
}

function parseReviews(value: unknown, cards: number): DemoSeed['sr'] {
  const reviewed = new Set<number>();
  return listOf(value, 'seed.sr').map((entry, at) => {
    const where = `seed.sr[${at}]`;
    const keys = ['cardIndex', 'nextReviewDaysAgo', 'intervalDays', 'reps'];
    const review = exactRecord(entry, where, keys);
    const number = (key: string, min: number, max: number) =>
      integerOf(review[key], `${where}.${key}`, min, max);
    // With a single card the range is [0, 0].
    const cardIndex = number('cardIndex', 0, cards - 1);
    if (reviewed.has(cardIndex)) refuse(`${where}: duplicate cardIndex`);
    reviewed.add(cardIndex);
    return {
      cardIndex,
      nextReviewDaysAgo: number('nextReviewDaysAgo', -MAX_DAYS, MAX_DAYS),
      intervalDays: number('intervalDays', 1, MAX_DAYS),
      reps: number('reps', 1, 1000),
    };
  });
}

/**
 * Shared with the reader of the installed seed, so both sides agree on what may stand inside a
 * review key.
 */
export function isDeckId(value: unknown): value is string {
  return typeof value === 'string' && DECK_ID.test(value);
}

/**
 * Stricter than a note path in one respect: a slash is refused, so the name is always a single
 * folder.
 */
function isSafeFolderName(name: unknown): boolean {
  return (
    typeof name === 'string' &&
    name !== '' &&
    name.length <= 80 &&
    name === name.trim() &&
    !/^\.|[/\\:*?"<>|]/.test(name)
  );
}

function hasControlCharacter(text: string): boolean {
  // Everything below the space counts, including tab and line break.
  return [...text].some((character) => character < ' ');
}

function parsed(raw: unknown): unknown {
  // A string is always taken for JSON text. Other values pass unchanged, so callers can hand over
  // an object directly.
  return typeof raw === 'string' ? JSON.parse(raw) : raw;
}

function listOf(value: unknown, where: string): unknown[] {
  return Array.isArray(value) ? value : refuse(`${where}: array`);
}

/** False when the usual disks of macOS and Windows would take it for one that is there. */
function addOnce(names: Set<string>, name: string): boolean {
  // Set.add returns the set, so Boolean turns a successful addition into true.
  const key = name.toLowerCase();
  return !names.has(key) && Boolean(names.add(key));
}
