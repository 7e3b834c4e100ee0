/*
 * Saves preferences and reads them back through real local storage, watching the event bus and a
 * fake settings bridge for what else a save sets off. Language and storage outlive a test, so both
 * are reset before each one.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { eventBus } from '#base/page/event-bus.ts';
import { currentLanguage, setLanguage } from '#base/page/i18n.ts';
import { setActiveUniverseId } from '#base/page/storage/index.ts';
import { readProfilePreferences, saveProfilePreferences } from './profile.ts';

beforeEach(() => {
  localStorage.clear();
  setActiveUniverseId('u_test');
  // An output language that was never told falls back to this one, hence the French default below.
  setLanguage('fr');
});
afterEach(() => {
  vi.restoreAllMocks();
  globalThis.orvane = undefined;
});

test('nothing told is French, deep, ordered and mixed', () => {
  expect(readProfilePreferences()).toEqual({
    outputLanguage: 'fr',
    noteArchetype: 'deep',
    organizationSystem: 'order',
    workType: 'mixed',
  });
});

test('a way of organising is kept as what it comes down to, and announced when it changes', () => {
  const heard = vi.fn();
  const unsubscribe = eventBus.on('profile:organization-changed', heard);
  saveProfilePreferences({ organizationSystem: 'zettelkasten' });
  saveProfilePreferences({ organizationSystem: 'flow' });
  // Not a known kind of work, so it is stored as `mixed`.
  saveProfilePreferences({ workType: 'teaching' });
  unsubscribe();
  // `zettelkasten` already comes down to `flow`: the second save changes nothing and stays silent.
  expect(heard).toHaveBeenCalledExactlyOnceWith({ organizationSystem: 'flow' });
  expect(readProfilePreferences()).toMatchObject({ organizationSystem: 'flow', workType: 'mixed' });
});

test('the interface speaks the language of generated texts, also after a failed save', async () => {
  vi.spyOn(console, 'error').mockImplementation(() => {});
  const write = vi.fn().mockRejectedValue(new Error('disk full'));
  globalThis.orvane = { settings: { write } } as never;
  // Listens before the save, so that the error cannot be missed.
  const toast = new Promise((resolve) => eventBus.on('toast:error', resolve));
  saveProfilePreferences({ outputLanguage: 'es' });
  expect(write).toHaveBeenCalledWith({ general: { uiLanguage: 'es' } });
  await toast;
  expect(currentLanguage()).toBe('es');
  saveProfilePreferences({ outputLanguage: 'de' });
  // `de` is not among the languages, so the current one, `es`, is kept.
  expect(readProfilePreferences().outputLanguage).toBe('es');
});
