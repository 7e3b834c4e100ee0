import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { eventBus } from './event-bus.ts';
import {
  applyLanguageSetting,
  currentLanguage,
  resolveLanguageFromNavigator,
  setLanguage,
  storedLanguagePreference,
  translate,
  translateMarkup,
  translatePluralIn,
} from './i18n.ts';
import { installRelocalization, registerRelocalizer, relocalizeMarkup } from './relocalize.ts';

const heard: string[] = [];
eventBus.on('language-changed', ({ lang }) => void heard.push(lang));

beforeEach(() => {
  localStorage.clear();
  setLanguage('fr');
  localStorage.clear();
  heard.length = 0;
});
afterEach(() => document.body.replaceChildren());

test.each([
  ['the profile before the interface', '"en"', 'es', 'en'],
  ['the interface when the profile is unreadable', 'en', 'es', 'es'],
  ['nothing that only looks like a language', '"fr-FR"', 'FR', null],
])('a stored choice: %s', (_case, profile, language, preference) => {
  localStorage.setItem('orvane.onboarding.outputLanguage.v1', profile);
  localStorage.setItem('orvane.language.v1', language);
  expect(storedLanguagePreference()).toBe(preference);
});

test.each([
  ['fr-CA', 'fr'],
  ['ES-419', 'es'],
  ['pt-BR', 'en'],
  ['', 'en'],
])('without a choice, a browser in "%s" gives %s', (tag, language) => {
  expect(resolveLanguageFromNavigator(tag)).toBe(language);
  expect({ ...localStorage }).toEqual({});
});

test('the settings decide, and only a change is announced', () => {
  expect(applyLanguageSetting('en')).toEqual({ lang: 'en', needsSettingsBackfill: false });
  applyLanguageSetting('en');
  expect(heard).toEqual(['en']);
  localStorage.clear();
  localStorage.setItem('orvane.language.v1', 'es');
  expect(applyLanguageSetting(undefined)).toEqual({ lang: 'es', needsSettingsBackfill: true });
  expect(heard).toEqual(['en']);
});

test('an unknown language changes nothing', () => {
  setLanguage('de' as 'fr');
  expect([currentLanguage(), heard.length]).toEqual(['fr', 0]);
});

test('what is on screen follows the language, one broken surface or not', () => {
  document.body.innerHTML = `
    <button data-i18n="common.close" data-i18n-title="ui.undo"></button>
    <p data-i18n="">as it was</p>`;
  const error = vi.spyOn(console, 'error').mockImplementation(() => {});
  const seen: string[] = [];
  const registered = [
    registerRelocalizer(() => {
      throw new Error('broken');
    }),
    registerRelocalizer(() => void seen.push(translate('common.open'))),
  ];
  const uninstall = installRelocalization();
  expect(installRelocalization()).toBe(uninstall);
  setLanguage('es');
  const button = document.querySelector('button');
  expect([button?.textContent, button?.title]).toEqual(['Cerrar', 'Deshacer']);
  expect(document.querySelector('p')?.textContent).toBe('as it was');
  expect([document.documentElement.lang, ...seen]).toEqual(['es', 'Abrir']);

  uninstall();
  setLanguage('en');
  expect(button?.textContent).toBe('Cerrar');
  relocalizeMarkup();
  expect(button?.textContent).toBe('Close');
  for (const unregister of registered) unregister();
  error.mockRestore();
});

test.each(['time', 'constructor'])('the unknown key "%s" shows itself', (key) => {
  expect(translate(key)).toBe(key);
});

test('a name never becomes markup', () => {
  expect(translateMarkup('common.closeNamed', { name: '<img onerror=x>' })).toBe(
    'Fermer &lt;img onerror=x&gt;',
  );
});

test('chords are written for this computer, and a caller may write them otherwise', () => {
  expect(translate('shortcuts.sub')).toBe('Ctrl+? · à tout moment');
  expect(translate('shortcuts.sub', { mod: 'X' })).toBe('X? · à tout moment');
});

test('nothing is one in French and many in English', () => {
  expect([translatePluralIn('fr', 'x', 0), translatePluralIn('en', 'x', 0)]).toEqual([
    'x.one',
    'x.many',
  ]);
});

test('a count reads as its language writes numbers', () => {
  const moved = (language: 'fr' | 'en') => translatePluralIn(language, 'hub.moved', 12_345);
  expect([moved('fr'), moved('en')]).toEqual([
    '12\u202f345 notes ont bougé depuis hier',
    '12,345 notes moved since yesterday',
  ]);
});
