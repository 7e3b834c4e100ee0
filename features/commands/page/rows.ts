// The rows of the command bar, and how they are grouped as long as nothing is typed.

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
  /** Every word that was typed stands in it, if not in its title. */
  isExact?: true;
  /** Markup. */
  icon?: string;
  /** Words that find the row too. */
  keywords?: string;
  run(): unknown;
  /** The bar keeps here in what it looks for words, as long as the row is listed. */
  folded?: FoldedRow;
}

/** Texts in plain letters. */
export interface FoldedRow {
  title: string;
  keywords: string;
  category: string;
  /** What it does, in a sentence. */
  about: string;
  /** Every text of the row. */
  all: string;
  /** It is a note or a file, not something to do. */
  isOfVault: boolean;
  isConversation: boolean;
}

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
  Fichier: 'cmdk.cat.file',
  Intent: 'cmdk.cat.intent',
  Réglages: 'cmdk.settings.title',
  'Décision · Outils': 'decision.cmdk.cat.tools',
  'Firmware · Modèles': 'firmware.cmdk.cat.models',
  'Firmware · Personnels': 'firmware.cmdk.cat.custom',
  'Partenaire · IA': 'partner.cmdk.cat',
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
