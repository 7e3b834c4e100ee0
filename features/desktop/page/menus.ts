// What the system shows of Orvane outside its windows, in the interface language: menus and tray.

import { offerEditMenu } from '#base/page/edit-menu.ts';
import { translate } from '#base/page/i18n.ts';
import { getOrvane } from '#base/page/orvane-bridge.ts';
import { registerRelocalizer } from '#base/page/relocalize.ts';

export function installNativeMenus(): void {
  offerEditMenu();
  const button = document.getElementById('app-menu');
  button?.addEventListener('click', () => {
    const { left, bottom } = button.getBoundingClientRect();
    void getOrvane()?.app?.openMenu?.({ x: left, y: bottom });
  });
  for (const send of [sendMenuLabels, sendBackgroundMode]) {
    // Without menus everything can still be reached from the page.
    const push = () => void send().catch(() => {});
    push();
    registerRelocalizer(push);
  }
  // What was read before a change may have arrived after it: the last word is the newest setting.
  getOrvane()?.settings?.onChanged?.(({ changed }) => {
    if (changed.includes('general')) void sendBackgroundMode().catch(() => {});
  });
}

/** What a menu entry leads to joins this list when it exists. */
async function sendMenuLabels(): Promise<void> {
  await getOrvane()?.app?.setMenuLabels?.({
    kivo: 'Kivo',
    ...labels({
      askKivo: 'menu.askKivo',
      newNote: 'dashgrid.quick.newNote',
      addDocument: 'menu.addDocument',
      resurface: 'cmdk.resurface.title',
      settings: 'rail.settings.label',
    }),
  });
}

async function sendBackgroundMode(): Promise<void> {
  const settings = await getOrvane()?.settings?.read?.();
  await getOrvane()?.app?.setBackgroundMode?.({
    enabled: settings?.general?.backgroundEnabled === true,
    labels: labels({ open: 'tray.open', quit: 'tray.quit', status: 'tray.status' }),
  });
}

function labels<Name extends string>(keys: Record<Name, string>): Record<Name, string> {
  const entries = Object.entries<string>(keys).map(([name, key]) => [name, translate(key)]);
  return Object.fromEntries(entries) as Record<Name, string>;
}
