// Which dictionary the browser checks spelling with. It fetches none: people put theirs into the
// folder `Dictionaries` of its profile, and without one nothing is underlined.

import { readdirSync } from 'node:fs';
import { join } from 'node:path';
import { changePreferences } from './preferences.ts';

interface SpellingOptions {
  dataFolder: string;
  language?: string;
}

/** For each language what the browser calls its variants, and how their files begin; best first. */
const VARIANTS: Readonly<Record<string, readonly (readonly [name: string, file: string])[]>> = {
  fr: [['fr', 'fr-FR']],
  en: [
    ['en-US', 'en-US'],
    ['en-GB', 'en-GB'],
  ],
  es: [
    ['es', 'es-ES'],
    ['es-419', 'es-419'],
    ['es-MX', 'es-MX'],
  ],
};

/** The browser must not be running: it writes its preferences when it ends. */
export function chooseDictionary(profile: string, language: string): void {
  const name = findDictionary(language, filesOf(join(profile, 'Dictionaries')));
  if (name === undefined) return;
  changePreferences(profile, (preferences) => {
    preferences.spellcheck = { ...preferences.spellcheck, dictionaries: [name] };
  });
}

/** Whether misspelled words are underlined. Other systems than Linux have a dictionary of their own. */
export function checksSpelling({ dataFolder, language }: SpellingOptions): boolean {
  if (process.platform !== 'linux') return true;
  const files = filesOf(join(dataFolder, 'browser/Dictionaries'));
  return language !== undefined && findDictionary(language, files) !== undefined;
}

/** The best variant of the language for which there is a file, such as "en-US-10-2.bdic". */
export function findDictionary(language: string, files: readonly string[]): string | undefined {
  const variants = VARIANTS[language] ?? [[language, language]];
  const isThere = (start: string) =>
    files.some((file) => file.startsWith(`${start}-`) && file.endsWith('.bdic'));
  return variants.find(([, start]) => isThere(start))?.[0];
}

function filesOf(folder: string): string[] {
  try {
    return readdirSync(folder);
  } catch {
    return [];
  }
}
