// What leads to the settings: a button, a key, the application's menu, and links to one of their parts.

import { onModKey } from '#base/page/mod-keys.ts';
import { getOrvane } from '#base/page/orvane-bridge.ts';
import { onPageEvent } from '#base/page/page-events.ts';

export function bindSettingsOpeners(settings: { open(anchor?: string): void; toggle(): void }) {
  document.getElementById('settings-toggle')?.addEventListener('click', settings.toggle);
  getOrvane()?.settings?.onOpen?.(settings.toggle);
  onPageEvent('orvane:settings-open', (request) => settings.open(request?.anchor));
  onModKey({ key: ',', shift: 'any', alt: 'any', isFree: () => true }, settings.toggle);
}
