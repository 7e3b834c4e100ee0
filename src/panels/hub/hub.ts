// The hub: the page one comes home to, and the rail that leads everywhere else.

import { markBootPhase } from '../../boot/timeline.ts';
import { registerRelocalizer } from '../../core/relocalize.ts';
import { closeAllWindows } from '../../core/windows/manager.ts';
import { createHome, type HomeOptions } from './home.ts';
import { createRail } from './rail.ts';

/**
 * Adds to what the home page needs the actions behind the rail's places.
 */
export interface HubOptions extends HomeOptions {
  enterHubMode(): void;
  toggleFolderTree(): void;
  openSettings(): void;
}

export type VaultHub = ReturnType<typeof createVaultHub>;

/**
 * Puts the page and the rail into the body once. `show` and `hide` then only swap body classes and
 * the lit place; neither element is removed before `destroy`.
 */
export function createVaultHub(options: HubOptions) {
  const dom = document.createElement('section');
  dom.id = 'vault-hub';
  dom.className = 'vault-hub';
  const home = createHome(options);
  const rail = createRail((place) =>
    ({
      today: options.enterHubMode,
      notes: options.toggleFolderTree,
      map: options.open3D,
      settings: options.openSettings,
    })[place](),
  );
  dom.append(home.dom);
  document.body.append(dom);
  document.body.prepend(rail.dom); // the first that Tab reaches, as it is the first one sees
  const forgetLanguage = registerRelocalizer(() => home.update());
  let isPainted = false;

  return {
    async show(): Promise<void> {
      home.update();
      rail.show('today');
      document.body.classList.add('tx-view-hub');
      document.body.classList.remove('tx-view-scene');
      // Marked for the first showing alone. The flag is set at once, not in the frame, so a second
      // call before that frame adds no second mark.
      if (!isPainted) requestAnimationFrame(() => markBootPhase('hub-paint'));
      isPainted = true;
    },
    hide(): void {
      closeAllWindows();
      rail.show('map');
      document.body.classList.remove('tx-view-hub');
      document.body.classList.add('tx-view-scene');
    },
    refresh: () => home.update(),
    destroy(): void {
      // Otherwise a change of language would still update the removed page.
      forgetLanguage();
      dom.remove();
      rail.dom.remove();
    },
  };
}
