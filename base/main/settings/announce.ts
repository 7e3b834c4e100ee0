// Tells every window what changed in the settings, whoever changed it.

import type { Settings } from '#contract/channels/settings.ts';
import { publicSettings } from '../../common/storage/secrets.ts';
import { pushToAll } from '../ipc/main-window.ts';

/** Gives what pages may see of them. */
export function announceSettings(settings: Settings, changed = Object.keys(settings)): Settings {
  const view = publicSettings(settings);
  pushToAll('settings:changed', { settings: view, changed });
  return view;
}
