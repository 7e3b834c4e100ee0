// The settings of this run, for every service.
//
// Change them with `updateSettings`: a copy held across a wait would undo what others saved.

import type { Settings } from '#contract/channels/settings.ts';
import { userDataPath } from '../user-data.ts';
import { createSettingsStore, type SettingsStore, type SettingsStoreOptions } from './store.ts';

type OpenKeychain = SettingsStoreOptions['openKeychain'];

let store: SettingsStore | undefined;
let openKeychain: OpenKeychain = async () => undefined;
let shippedModels = (): Settings['models'] => ({});

/** Called once at start. Without a keychain, secrets can neither be read nor saved. */
export function installKeychain(open: OpenKeychain): void {
  openKeychain = open;
}

/** Called once at start: the models that are there before anybody adds one. */
export function installModels(models: typeof shippedModels): void {
  shippedModels = models;
}

/** Opened on first use: the folder is known only once the application has started. */
export function settingsStore(): SettingsStore {
  if (store) return store;
  const path = userDataPath('settings.json');
  console.info('[orvane] SETTINGS_PATH =', path);
  store = createSettingsStore({
    path,
    openKeychain: () => openKeychain(),
    shippedModels: () => shippedModels(),
  });
  return store;
}

export const loadSettings: SettingsStore['load'] = () => settingsStore().load();
export const updateSettings: SettingsStore['update'] = (change) => settingsStore().update(change);
export const onSettingsSaved: SettingsStore['onSaved'] = (hook) => settingsStore().onSaved(hook);
export const onSettingsReset: SettingsStore['onReset'] = (hook) => settingsStore().onReset(hook);
