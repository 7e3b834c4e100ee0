// Whether the assistant may use the web: people decide, and may change their mind at any moment.

import { loadSettings } from '#base/main/settings/settings.ts';

export async function mayKivoBrowse(): Promise<boolean> {
  try {
    return (await loadSettings()).privacy.kivoWebEnabled === true;
  } catch {
    return false;
  }
}
