// Writes a vault as a person might have it after ten years; the same seed gives the same vault.
// By itself: node bench/make-vault.ts FOLDER [NOTES] [SEED]

import { mkdirSync, utimesSync, writeFileSync } from 'node:fs';
import { dirname, join } from 'node:path';
import { argv } from 'node:process';
import { utcDateIso } from '#base/common/local-date.ts';
import { createRandom, type Random } from './random.ts';
import { NOTE_LANGUAGES, type NoteLanguage, PHRASES, SUBJECTS } from './words.ts';

/**
 * `seed` fixes the random draws and `now` the dates: journal names, `created` lines and file times
 * are all counted back from it. For the same vault on another day, pass both.
 */
export interface VaultSize {
  /** Defaults to 10,000. */
  notes?: number;
  /** Defaults to 1. */
  seed?: number;
  /** The time of the newest note, in milliseconds. Defaults to the clock. */
  now?: number;
}

const DAY = 86_400_000;
/**
 * The greatest age of a note. The draw is cubed, so a draw of 0.5 gives 0.125 of ten years, about
 * 456 days, and half the notes are younger than that.
 */
const YEARS = 10;

/** Fills `root`, which it creates if need be, and gives the paths of the notes. */
export function makeVault(
  root: string,
  { notes = 10_000, seed = 1, now = Date.now() }: VaultSize = {},
): string[] {
  // One generator feeds everything below, so the order of draws is part of the result: one draw
  // more or less in any helper changes every note after it.
  const random = createRandom(seed);
  const written: WrittenNote[] = [];
  const taken = new Set<string>();
  const folders = new Set<string>();
  for (let index = 0; index < notes; index++) {
    // Most notes were touched lately, some not for years.
    const modified = now - random.next() ** 3 * YEARS * 365 * DAY;
    const note = planNote(random, modified, taken);
    const path = join(root, note.path);
    // Remembering the folders saves a call to the disk for each note. `recursive` also creates
    // `root` and the levels between.
    if (!folders.has(dirname(path))) mkdirSync(dirname(path), { recursive: true });
    folders.add(dirname(path));
    writeFileSync(path, noteText(random, note, modified, written));
    // Must follow the write, which sets the file's time to the present. `utimesSync` takes
    // seconds, hence the division.
    utimesSync(path, modified / 1000, modified / 1000);
    // Added only once its text is written, so a note links to notes made before it and never to
    // itself.
    written.push(note);
  }
  // Comes last, so that its draws leave the notes as they are.
  writeOtherFiles(root, random, notes);
  return written.map(({ path }) => path);
}

interface WrittenNote {
  path: string;
  name: string;
  language: NoteLanguage;
  subject: number;
}

/**
 * Chooses language, subject and place, and reserves the path in `taken`. Of 20 kinds, 0 to 2 go to
 * the journal, 3 and 4 to the inbox, and the other 15 are spread evenly over three main folders.
 */
function planNote(random: Random, modified: number, taken: Set<string>): WrittenNote {
  const language = NOTE_LANGUAGES[random.below(3)]!;
  const subject = random.below(SUBJECTS.length);
  const words = SUBJECTS[subject]![language].split(' ');
  // French whatever the note's language, so that notes on one subject share a folder in all three
  // languages.
  const topic = capital(SUBJECTS[subject]!.fr.split(' ')[0]!);
  const kind = random.below(20);
  const day = utcDateIso(modified);
  // Kind 7, for example, leaves 1 when divided by 3, which gives `02. Projects`, then the topic,
  // then one of the first six words of the subject.
  const folder =
    kind < 3
      ? `04. Journal/${day.slice(0, 4)}`
      : kind < 5
        ? '00. Inbox'
        : `0${1 + (kind % 3)}. ${['Knowledge', 'Projects', 'Areas'][kind % 3]}/${topic}/${capital(words[random.below(6)]!)}`;
  // `pick` may give a word twice and the set drops the repeat, so a name has one to three words.
  const name = kind < 3 ? day : capital([...new Set(random.pick(words, 3))].join(' '));
  let path = `${folder}/${name}.md`;
  // Compared in lower case, because some file systems take `A.md` and `a.md` for one file and the
  // second note would overwrite the first. The second note of a day becomes `2024-05-01 2.md`, the
  // third ends in 3.
  for (let copy = 2; taken.has(path.toLowerCase()); copy++) path = `${folder}/${name} ${copy}.md`;
  taken.add(path.toLowerCase());
  // Cut out of the final path, without the slash and `.md`, so that the name includes any copy
  // number and links by name fit the file.
  return { path, name: path.slice(folder.length + 1, -3), language, subject };
}

function noteText(
  random: Random,
  { name, language, subject }: WrittenNote,
  modified: number,
  others: readonly WrittenNote[],
): string {
  const words = SUBJECTS[subject]![language].split(' ');
  // Each call draws anew; about one in six gives a proper name instead of a word of the subject.
  const word = () =>
    random.below(6) === 0 ? properName(random) : words[random.below(words.length)]!;
  const lines: string[] = [];
  if (random.below(10) < 8) {
    const tags = [...new Set(random.pick(words, 1 + random.below(4)))];
    // The quotes keep a journal note's title, which is a day, from being read as a YAML date.
    lines.push('---', `title: '${capital(name)}'`);
    // Tags come in both YAML forms, on one line or as a block, about equally often.
    if (random.below(2) === 0) lines.push(`tags: [${tags.join(', ')}]`);
    else lines.push('tags:', ...tags.map((tag) => `  - ${tag}`));
    lines.push(`created: ${utcDateIso(modified - 30 * DAY)}`);
    if (random.below(4) === 0) lines.push(`source: https://example.org/${random.below(9999)}`);
    lines.push('origin: human', 'origin_tool: editor', 'role: thought', '---', '');
  }
  lines.push(`# ${capital(name)}`, '');
  // A few lines as a rule, a small book now and then.
  const paragraphs = Math.ceil(2 / (random.next() + 0.004) ** 0.8);
  // The formula above gives from 2 to 166 paragraphs; a draw of 0.5 gives 4.
  for (let paragraph = 0; paragraph < paragraphs; paragraph++) {
    // A heading stands before the sixth paragraph, the twelfth and so on, so shorter notes have
    // none.
    if (paragraph % 6 === 5) lines.push(`## ${capital(word())}`, '');
    // Two to five sentences. The function runs for each slot, so two `*` in one phrase can get
    // different words, and what it puts in is not searched for slots again.
    const sentences = Array.from({ length: 2 + random.below(4) }, () =>
      random
        .pick(PHRASES[language], 1)[0]!
        .replace(/[*@]/g, (slot) => (slot === '*' ? word() : linkTo(random, others, word()))),
    );
    lines.push(
      random.below(8) === 0 ? sentences.map((line) => `- ${line}`).join('\n') : sentences.join(' '),
      '',
    );
  }
  // The last entry is empty, so the text ends with a line break. About one note in forty has
  // Windows line ends between its entries.
  return lines.join(random.below(40) === 0 ? '\r\n' : '\n');
}

/** People, places and brands: thousands of them, few of them often. */
function properName(random: Random): string {
  const syllables = [
    'ba',
    'co',
    'dré',
    'fi',
    'gu',
    'la',
    'mi',
    'nor',
    'pel',
    'ré',
    'sa',
    'tou',
    'vi',
  ];
  // From 1 to 19,999, evenly spread by order of magnitude: half the draws give 141 or less, so low
  // ranks return often.
  let rank = Math.floor(20_000 ** random.next());
  let name = '';
  // Writes the rank in base 13, lowest digit first, a syllable for each digit, and goes on with
  // the first syllable until there are four letters. Rank 1 gives `co`, then `ba`: `Coba`.
  for (; rank > 0 || name.length < 4; rank = Math.floor(rank / syllables.length)) {
    name += syllables[rank % syllables.length];
  }
  return capital(name);
}

/** Older notes are linked to more often, so that some become hubs; a few links lead nowhere. */
function linkTo(random: Random, notes: readonly WrittenNote[], word: string): string {
  if (random.below(3) === 0) return `« ${word} »`;
  // The fourth power favours the start of the list: with 1,000 notes a draw of 0.5 gives index 62.
  // Older means written earlier in this run, whatever the file's date. For the first note the list
  // is empty and there is no target.
  const target = notes[Math.floor(notes.length * random.next() ** 4)];
  if (!target || random.below(25) === 0) return `[[${capital(word)} ${random.below(999)}]]`;
  const form = random.below(10);
  if (form === 0) return `[[${target.name}|${word}]]`;
  if (form === 1) return `[[${target.name}#${capital(word)}]]`;
  return form === 2 ? `[[${target.path.slice(0, -3)}]]` : `[[${target.name}]]`;
}

/** What lies beside the notes: pictures, documents, another program's folder. */
function writeOtherFiles(root: string, random: Random, notes: number): void {
  const pixel = Buffer.from(
    'iVBORw0KGgoAAAANSUhEUgAAAAEAAAABCAYAAAAfFcSJAAAADUlEQVR42mP8z8BQDwAEhQGAhKmMIQAAAABJRU5ErkJggg==',
    'base64',
  );
  mkdirSync(join(root, '.obsidian'), { recursive: true });
  mkdirSync(join(root, 'assets'), { recursive: true });
  writeFileSync(join(root, '.obsidian/app.json'), '{"userIgnoreFilters":["archives/"]}');
  // One picture for twenty notes, rounded up: 10,000 notes give 500, 30 give 2. The index keeps
  // the names apart.
  for (let index = 0; index < notes / 20; index++) {
    const name = `${SUBJECTS[random.below(SUBJECTS.length)]!.fr.split(' ')[0]} ${index}`;
    writeFileSync(join(root, 'assets', `${name}.png`), pixel);
  }
}

function capital(text: string): string {
  return text.charAt(0).toUpperCase() + text.slice(1);
}

// True only when node was started on this very file, so importing `makeVault` writes nothing.
if (import.meta.main) {
  const [folder, notes, seed] = argv.slice(2);
  if (!folder) throw new Error('Which folder? node bench/make-vault.ts FOLDER [NOTES] [SEED]');
  // Spreading an argument that was not given adds no key, so the defaults of `makeVault` hold.
  const paths = makeVault(folder, {
    ...(notes && { notes: Number(notes) }),
    ...(seed && { seed: Number(seed) }),
  });
  console.log(`${paths.length} notes in ${folder}`);
}
