// The interface language, and every text of the interface in it.

import { isLanguage, type Language } from '#contract/texts/languages.ts';
import { fillPlaces, type TextValues } from '#contract/texts/lookup.ts';
import { escapeHtml } from '../common/escape-html.ts';
import { altKeyLabel, isMacPlatform, modKeyLabel, shiftKeyLabel } from '../common/shortcuts.ts';
import { eventBus } from './event-bus.ts';
import { getOrvane } from './orvane-bridge.ts';
import {
  readStoredJson,
  readStoredString,
  writeStoredJson,
  writeStoredString,
} from './storage/index.ts';
import { findText } from './texts.ts';

const LOCALES: Readonly<Record<Language, string>> = { fr: 'fr-FR', en: 'en-US', es: 'es-ES' };

let current: Language | undefined;

export function currentLanguage(): Language {
  return (current ??= storedLanguagePreference() ?? 'fr');
}

/** For dates, numbers and sorting. */
export function currentLocale(): string {
  return localeForLanguage(currentLanguage());
}

export function localeForLanguage(language: Language): string {
  return LOCALES[language];
}

/** The text behind `key` in the interface language; the key itself when there is none. */
export function translate(key: string, values?: TextValues): string {
  return translateIn(currentLanguage(), key, values);
}

export function translateIn(language: Language, key: string, values?: TextValues): string {
  const text = findText(isLanguage(language) ? language : 'fr', key);
  return text === undefined ? key : interpolate(text, values);
}

/** For the few texts that hold markup: what their places take is escaped. */
export function translateMarkup(key: string, values: TextValues = {}): string {
  const escaped = Object.entries(values).map(([name, value]) => [name, escapeHtml(String(value))]);
  return translate(key, Object.fromEntries(escaped));
}

/** In the language of the interface. */
export function translatePlural(key: string, count: number, values?: TextValues): string {
  return translatePluralIn(currentLanguage(), key, count, values);
}

/** Nothing counts as one in French and as many elsewhere. */
export function isSingular(count: number, language: Language = currentLanguage()): boolean {
  return count === 1 || (language === 'fr' && count <= 0);
}

/** `key.one` or `key.many`. */
export function translatePluralIn(
  language: Language,
  key: string,
  count: number,
  values?: TextValues,
): string {
  const n = count.toLocaleString(localeForLanguage(language));
  return translateIn(language, `${key}.${isSingular(count, language) ? 'one' : 'many'}`, {
    ...values,
    n,
  });
}

/** A name and what it stands for, with the space that French sets before a colon. */
export function nameAndValue(name: string, value: string | number): string {
  return `${name}${currentLanguage() === 'fr' ? '\u00a0' : ''}: ${value}`;
}

export function interpolate(text: string, values?: TextValues): string {
  return fillPlaces(text, { ...modifierPlaceholders(), ...values });
}

/** Texts write a chord as `{{mod}}K`: the sign alone on a Mac, "Ctrl+" elsewhere. */
export function modifierPlaceholders(): Record<'mod' | 'alt' | 'shift', string> {
  const joint = isMacPlatform() ? '' : '+';
  return {
    mod: modKeyLabel() + joint,
    alt: altKeyLabel() + joint,
    shift: shiftKeyLabel() + joint,
  };
}

/** What the user chose earlier, in the profile or in the settings. */
export function storedLanguagePreference(): Language | null {
  const preferences = [
    readStoredJson<unknown>('OUTPUT_LANGUAGE', null),
    readStoredString('LANGUAGE'),
  ];
  return preferences.find(isLanguage) ?? null;
}

function hasStoredLanguagePreference(): boolean {
  return storedLanguagePreference() !== null;
}

/**
 * Takes over the language of the settings. When they name none and the page has a preference,
 * `needsSettingsBackfill` asks the caller to save it there.
 */
export function applyLanguageSetting(setting: unknown): {
  lang: Language;
  needsSettingsBackfill: boolean;
} {
  if (isLanguage(setting)) {
    const changes = setting !== currentLanguage();
    current = setting;
    writeStoredJson('OUTPUT_LANGUAGE', setting);
    writeStoredString('LANGUAGE', setting);
    if (changes) eventBus.emit('language-changed', { lang: setting });
    return { lang: setting, needsSettingsBackfill: false };
  }
  const preference = storedLanguagePreference();
  if (preference) current = preference;
  return { lang: currentLanguage(), needsSettingsBackfill: preference !== null };
}

/** Follows the browser's language as long as the user has chosen none. */
export function resolveLanguageFromNavigator(tag: string = navigator.language): Language {
  if (!hasStoredLanguagePreference()) {
    const wanted = (tag ?? '').toLowerCase();
    current = wanted.startsWith('fr') ? 'fr' : wanted.startsWith('es') ? 'es' : 'en';
  }
  return currentLanguage();
}

/** Every listener of `language-changed` has run when this returns. */
export function setLanguage(language: Language): void {
  if (!isLanguage(language) || language === currentLanguage()) return;
  current = language;
  writeStoredString('LANGUAGE', language);
  eventBus.emit('language-changed', { lang: language });
}

/** Saves the language in the settings without waiting; the user hears of a failure. */
export function persistUiLanguageSetting(language: Language): void {
  const write = getOrvane()?.settings?.write;
  if (!write) return;
  const save = async () => {
    try {
      await write({ general: { uiLanguage: language } });
    } catch (error) {
      console.error('[i18n] langue non persistée dans settings.json:', error);
      eventBus.emit('toast:error', { message: translate('settings.general.langNotSaved') });
    }
  };
  void save();
}
