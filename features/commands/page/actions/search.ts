// Which actions a request in a user's own words means, in any of the three languages.

import { foldLetters } from '#base/common/prose/letters.ts';
import { translateIn } from '#base/page/i18n.ts';
import { LANGUAGES, type Language } from '#contract/texts/languages.ts';
import type { ActionSurface } from '#features/review/page/proposals/risk.ts';
import type { AppAction } from './action.ts';
import { offeredActions } from './offered.ts';
import { SETTINGS_TAB_ALIASES, SETTINGS_TAB_IDS } from './settings-tabs.ts';
import { ACTION_STOP_WORDS } from './stop-words.ts';

export interface ActionSearchHit {
  action: AppAction;
  score: number;
  /** The tab of the settings that the request names. */
  section?: string;
}

export interface ActionSearchOptions {
  surface?: ActionSurface;
  /** Of the request. Without it, names in all languages count. */
  lang?: Language;
  /** Defaults to `ACTION_MIN_SCORE`. */
  minScore?: number;
  /** Defaults to 8. */
  limit?: number;
}

const ACTION_MIN_SCORE = 2.5;

const STEM_LETTERS = 5;
const HITS = 8;
/** "Supprime la note" is understood where the interface speaks Spanish. */
const SAME_WORDS: Readonly<Record<string, string>> = { nota: 'note', notas: 'notes' };
/** Half the requests speak of notes: on its own the word tells nothing. */
const NOTE_STEMS = new Set(stemsOf('note notes'));
const ADD_VERB_STEMS = new Set(stemsOf('ajouter ajoute add anadir anade agregar agrega'));

interface IndexedAction {
  titles: Record<Language, ReadonlySet<string>>;
  descriptions: Record<Language, ReadonlySet<string>>;
  keywords: ReadonlySet<string>;
}

const indexed = new WeakMap<AppAction, IndexedAction>();
let tabsByStem: ReadonlyMap<string, string> | undefined;

/** The best first; actions that fit alike keep the order of the catalogue. */
export function searchActions(text: string, options: ActionSearchOptions = {}): ActionSearchHit[] {
  const { surface, lang, minScore = ACTION_MIN_SCORE, limit = HITS } = options;
  const stems = stemsOf(text);
  if (stems.length === 0) return [];
  const languages = lang ? [lang] : LANGUAGES;
  return offeredActions()
    .filter(({ surfaces }) => surface === undefined || surfaces[surface])
    .flatMap((action) => scoreAction(action, stems, languages) ?? [])
    .filter(({ score }) => score >= minScore)
    .sort((a, b) => b.score - a.score)
    .slice(0, limit);
}

function scoreAction(
  action: AppAction,
  stems: readonly string[],
  languages: readonly Language[],
): ActionSearchHit | undefined {
  const words = indexOf(action);
  let score = 0;
  let isMeant = false;
  let section: string | undefined;
  for (const stem of stems) {
    const weight = weightOf(stem, words, languages);
    score += NOTE_STEMS.has(stem) ? Math.min(weight, 0.5) : weight;
    if (weight > 0 && !NOTE_STEMS.has(stem) && !ADD_VERB_STEMS.has(stem)) isMeant = true;
    const tab = action.id === 'settings.open' ? settingsTabs().get(stem) : undefined;
    if (tab === undefined) continue;
    score += 2;
    isMeant = true;
    section = tab;
  }
  return isMeant ? { action, score, ...(section !== undefined && { section }) } : undefined;
}

function weightOf(stem: string, words: IndexedAction, languages: readonly Language[]): number {
  if (languages.some((language) => words.titles[language].has(stem))) return 3;
  if (words.keywords.has(stem)) return 2;
  return languages.some((language) => words.descriptions[language].has(stem)) ? 1 : 0;
}

function indexOf(action: AppAction): IndexedAction {
  const known = indexed.get(action);
  if (known) return known;
  const { titleKey, descKey, keywords, kivoKeywords = '' } = action;
  const inEach = (key: string) => {
    const stems = LANGUAGES.map((language) => [
      language,
      new Set(stemsOf(translateIn(language, key))),
    ]);
    return Object.fromEntries(stems) as Record<Language, ReadonlySet<string>>;
  };
  const words = {
    titles: inEach(titleKey),
    descriptions: inEach(descKey),
    keywords: new Set(stemsOf(`${keywords} ${kivoKeywords}`)),
  };
  indexed.set(action, words);
  return words;
}

/** A stem that two tabs claim belongs to the later one. */
function settingsTabs(): ReadonlyMap<string, string> {
  tabsByStem ??= new Map(
    SETTINGS_TAB_IDS.flatMap((id) => {
      const names = LANGUAGES.map((language) => translateIn(language, `settings.tab.${id}`));
      const words = [...names, id, SETTINGS_TAB_ALIASES[id] ?? ''].join(' ');
      return stemsOf(words).map((stem): [string, string] => [stem, id]);
    }),
  );
  return tabsByStem;
}

/** Each once, in their order. */
function stemsOf(text: string): string[] {
  const folded = foldLetters(text);
  const words = folded.match(/[a-z0-9]{3,}/g) ?? [];
  const meaningful = words.filter((word) => !ACTION_STOP_WORDS.has(word));
  return [...new Set(meaningful.map((word) => (SAME_WORDS[word] ?? word).slice(0, STEM_LETTERS)))];
}
