// The rows of the command bar: which of them a text means, and how they are grouped without one.

import { foldLetters } from '#base/common/prose/letters.ts';

export interface CommandItem {
  /** Unique among all providers. */
  id: string;
  title: string;
  /** Shown beside the list, for the active row. */
  subtitle?: string;
  /** Name of the group; see `commandCategoryKey`. */
  category?: string;
  /** Where it is, such as the folder of a note. */
  place?: string;
  /** Running it changes notes: no list without a text begins with it. */
  writes?: boolean;
  /** Markup. */
  icon?: string;
  /** Words that find the row too. */
  keywords?: string;
  run(): unknown;
}

const COMMAND_BAR_MAX_RESULTS = 30;
/** Where the row was never used. */
const OTHER_GROUP = 'Autres';
const RECENT_GROUP = 'Récents';

const CATEGORY_KEYS: Readonly<Record<string, string>> = {
  Contexte: 'cmdk.cat.context',
  Fréquents: 'cmdk.cat.frequents',
  Cognition: 'cmdk.cat.cognition',
  Capture: 'cmdk.cat.capture',
  Vue: 'cmdk.cat.view',
  Système: 'cmdk.cat.system',
  Note: 'cmdk.cat.note',
  Intent: 'cmdk.cat.intent',
  Réglages: 'cmdk.settings.title',
  [OTHER_GROUP]: 'cmdk.cat.other',
  [RECENT_GROUP]: 'cmdbar.section.recents',
  Resources: 'cmdk.cat.resources',
  Technical: 'cmdk.cat.technical',
  Concepts: 'cmdk.cat.concepts',
  Ideas: 'cmdk.cat.ideas',
};
const FIRST_GROUPS = ['Contexte', 'Fréquents', 'Cognition', 'Capture', 'Vue', 'Système', 'Note'];

/** The text that names a group; a group of somebody's own has none and names itself. */
export function commandCategoryKey(group: string): string | undefined {
  return Object.hasOwn(CATEGORY_KEYS, group) ? CATEGORY_KEYS[group] : undefined;
}

export interface CommandGroup {
  name: string;
  rows: CommandItem[];
}

/** `recents` are ids, the last one used first. What writes is never the first that Enter would run. */
export function groupCommands(
  rows: readonly CommandItem[],
  recents: readonly string[],
): CommandGroup[] {
  const used = recents.flatMap((id) => rows.find((row) => row.id === id && !row.writes) ?? []);
  const groups = new Map<string, CommandItem[]>();
  for (const row of rows) {
    if (used.includes(row)) continue;
    const name = row.category ?? OTHER_GROUP;
    groups.set(name, [...(groups.get(name) ?? []), row]);
  }
  const rank = (name: string) => (FIRST_GROUPS.indexOf(name) + 1 || FIRST_GROUPS.length + 1) - 1;
  const sorted = [...groups]
    .sort(([a], [b]) => rank(a) - rank(b) || a.localeCompare(b))
    .map(([name, rows]) => ({ name, rows: writersLast(rows) }));
  if (used.length > 0) return [{ name: RECENT_GROUP, rows: used }, ...sorted];
  const first = sorted.find(({ rows }) => !rows[0]?.writes);
  return first ? [first, ...sorted.filter((group) => group !== first)] : sorted;
}

function writersLast(rows: readonly CommandItem[]): CommandItem[] {
  return [...rows.filter(({ writes }) => !writes), ...rows.filter(({ writes }) => writes)];
}

/** Where a word may stand: the title counts more than what only helps to find the row. */
const PLACES = [
  { place: 'title', distance: 0 },
  { place: 'keywords', distance: 0.15 },
  { place: 'category', distance: 0.18 },
] as const;
/** Rows above it are no results. */
const WORST = 0.4;
const NEAR = 0.2;
/** Something in it is near any word. */
const LONG_TEXT = 250;

/** They lead up to what is meant, and need not stand anywhere. */
const SMALL_WORDS = new Set(
  `add ajouter anadir note notes nota notas a d l s n my me the an of in to is how do i on off turn open show set change go
  le la les un une des de du mon ma mes en dans au aux et est comment je ouvrir montrer changer mettre aller
  el los las una mi mis del al y como abrir mostrar cambiar poner ir mode modo`.split(/\s+/),
);
const SMALL_WORD_MISSING = 0.1;

/** The best first, with the best one's score: 0 is what was typed, 1 is nothing at all. */
export function rankCommands(
  rows: readonly CommandItem[],
  query: string,
): { rows: CommandItem[]; best: number } {
  const asked = readQuery(query);
  foldRows(rows);
  const exact = scoreAll(rows, asked, findWord);
  // Slips of the hand are looked for only when there is nothing else to show.
  const found = exact.length > 0 ? exact : scoreAll(rows, asked, findNearWord);
  found.sort((a, b) => a.score - b.score || a.at - b.at);
  return {
    rows: withCommands(found.map(({ at, score }) => ({ row: rows[at]!, score }))),
    best: found[0]?.score ?? 1,
  };
}

interface Query {
  text: string;
  /** Every one has to stand somewhere. */
  words: readonly string[];
  small: readonly string[];
}

function readQuery(typed: string): Query {
  const text = fold(typed).trim();
  const all = text.split(/[\s']+/).filter((word) => word !== '');
  const small = all.filter((word) => SMALL_WORDS.has(word));
  return small.length === all.length
    ? { text, words: all, small: [] }
    : { text, words: all.filter((word) => !small.includes(word)), small };
}

/** Where the best commands stand at the latest: a word may be in the titles of a hundred notes. */
const COMMANDS_AFTER = 4;
const COMMANDS_KEPT = 4;

function withCommands(found: readonly { row: CommandItem; score: number }[]): CommandItem[] {
  const all = found.map(({ row }) => row);
  const commands = found.filter(({ row, score }) => !isNoteRow(row) && score <= NEAR);
  const kept = commands.slice(0, COMMANDS_KEPT).map(({ row }) => row);
  const mixed = new Set([...all.slice(0, COMMANDS_AFTER), ...kept, ...all]);
  return [...mixed].slice(0, COMMAND_BAR_MAX_RESULTS);
}

/** What does something comes before a setting that is called alike. */
const AFTER_OTHERS = 0.04;

function isSetting({ id }: CommandItem): boolean {
  return id.startsWith('set:');
}

function isNoteRow({ id }: CommandItem): boolean {
  return id.startsWith('n:');
}

type Find = (text: string, word: string) => number;

function scoreAll(rows: readonly CommandItem[], query: Query, find: Find) {
  const found: { at: number; score: number }[] = [];
  for (const [at, row] of rows.entries()) {
    const score = scoreOf(foldedRows.get(row)!, query, find) + (isSetting(row) ? AFTER_OTHERS : 0);
    if (score <= WORST) found.push({ at, score });
  }
  return found;
}

function scoreOf(row: FoldedRow, { text, words, small }: Query, find: Find): number {
  let sum = 0;
  for (const word of words) {
    const score = scoreWord(row, word, find);
    if (score > WORST) return 1;
    sum += score;
  }
  for (const word of small) sum += Math.min(scoreWord(row, word, findWord), SMALL_WORD_MISSING);
  const { title } = row;
  const mean = sum / (words.length + small.length);
  if (!title.includes(text)) return mean;
  const rest = 1 - text.length / title.length;
  return mean * (title.startsWith(text) ? 0.5 : 0.9) + 0.05 * rest;
}

function scoreWord(row: FoldedRow, word: string, find: Find): number {
  let best = 1;
  for (const { place, distance } of PLACES) {
    if (best > distance) best = Math.min(best, distance + find(row[place], word));
  }
  return best;
}

/** 0 for a whole word, more for its beginning and for a part of it. */
function findWord(text: string, word: string): number {
  let best = 1;
  for (let at = text.indexOf(word); at >= 0; at = text.indexOf(word, at + 1)) {
    const begins = !isLetterAt(text, at - 1);
    if (begins && !isLetterAt(text, at + word.length)) return 0;
    if (begins) best = Math.min(best, 0.05);
    else if (!isShort(word)) best = Math.min(best, 0.2);
  }
  return best;
}

/** One or two letters are inside of most texts, but may be a word in other scripts. */
function isShort(word: string): boolean {
  return word.length < 3 && word.charCodeAt(0) < 128;
}

/** Also finds a word with a letter wrong, missing or too many, or two in the wrong order. */
function findNearWord(text: string, word: string): number {
  const found = findWord(text, word);
  if (found < 1 || word.length < 4 || text.length > LONG_TEXT) return found;
  const [first = ''] = word; // people begin a word as they mean it
  for (let at = text.indexOf(first); at >= 0; at = text.indexOf(first, at + 1)) {
    if (!isLetterAt(text, at - 1) && isNear(word, text, at)) return NEAR;
  }
  return 1;
}

function isNear(typed: string, text: string, at: number): boolean {
  let same = 1;
  while (same < typed.length && typed[same] === text[at + same]) same++;
  const [rest, meant] = [typed.slice(same), at + same];
  const after = rest.slice(1);
  const isSwapped = rest[0] === text[meant + 1] && rest[1] === text[meant];
  return (
    text.startsWith(after, meant) ||
    text.startsWith(rest, meant + 1) ||
    text.startsWith(after, meant + 1) ||
    (isSwapped && text.startsWith(rest.slice(2), meant + 2))
  );
}

type FoldedRow = Record<(typeof PLACES)[number]['place'], string>;

/** Providers give the same rows again and again, up to one for each note. */
const foldedRows = new WeakMap<CommandItem, FoldedRow>();

const ROWS_AT_ONCE = 500;

/** The very first search takes twice as long. */
let isRehearsed = false;

/** The first letter typed does not wait for the texts of all notes. */
export function prepareRowsWhenIdle(listRows: () => readonly CommandItem[]): void {
  let rows: readonly CommandItem[] | undefined;
  const prepare = (deadline: IdleDeadline) => {
    rows ??= listRows().filter((row) => !foldedRows.has(row));
    do {
      foldRows(rows.slice(0, ROWS_AT_ONCE));
      rows = rows.slice(ROWS_AT_ONCE);
    } while (rows.length > 0 && deadline.timeRemaining() > 5);
    if (rows.length > 0) requestIdleCallback(prepare);
    else if (!isRehearsed) requestIdleCallback(rehearse);
  };
  const rehearse = () => {
    isRehearsed = true;
    rankCommands(listRows(), 'a');
  };
  requestIdleCallback(prepare);
}

/** All texts in one go: ten thousand short ones take many times longer. */
function foldRows(rows: readonly CommandItem[]): void {
  const fresh = rows.filter((row) => !foldedRows.has(row));
  const texts = fresh.flatMap(({ title, keywords, category }) => [title, keywords, category]);
  const folded = fold(texts.map((text) => text?.replaceAll('\0', '') ?? '').join('\0')).split('\0');
  for (const [at, row] of fresh.entries()) {
    const [title = '', keywords = '', category = ''] = folded.slice(3 * at, 3 * at + 3);
    foldedRows.set(row, { title, keywords, category });
  }
}

function fold(text: string): string {
  return foldLetters(text).replaceAll('’', "'");
}

/** In a folded text. */
function isLetterAt(text: string, at: number): boolean {
  const code = text.charCodeAt(at); // NaN beyond the ends
  return (code >= 97 && code <= 122) || (code >= 48 && code <= 57) || code > 127;
}
