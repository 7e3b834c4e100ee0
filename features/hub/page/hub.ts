// The hub: the page one comes home to, and the rail that leads everywhere else.

import { eventBus } from '#base/page/event-bus.ts';
import { onModKey } from '#base/page/mod-keys.ts';
import { onPageActiveChange } from '#base/page/page-activity.ts';
import { registerRelocalizer } from '#base/page/relocalize.ts';
import { markBootPhase } from '#base/page/timeline.ts';
import { closeAllWindows } from '#base/ui/windows/manager.ts';
import { panelManager } from '#base/ui/windows/panels.ts';
import { createHome, type HomeOptions } from './home.ts';
import { createRail } from './rail.ts';

export interface HubOptions extends HomeOptions {
  enterHubMode(): void;
  toggleFolderTree(): void;
  openSettings(): void;
}

export type VaultHub = ReturnType<typeof createVaultHub>;

export function createVaultHub(options: HubOptions) {
  const dom = document.createElement('section');
  dom.id = 'vault-hub';
  dom.className = 'vault-hub';
  const home = createHome(options);
  /** To what lay on the hub when one left it. */
  let waysBack: (() => void)[] = [];
  /** Nothing that was open covers the home page. */
  const goHome = () => {
    waysBack = [];
    options.enterHubMode();
    closeAllWindows();
  };
  const rail = createRail((place) =>
    ({
      today: goHome,
      notes: options.toggleFolderTree,
      map: options.open3D,
      settings: options.openSettings,
    })[place](),
  );
  dom.append(home.dom);
  document.body.append(dom);
  document.body.prepend(rail.dom); // the first that Tab reaches, as it is the first one sees
  let isPainted = false;
  let isShown = false;
  const refresh = () => {
    if (isShown) home.refresh();
  };
  const subscriptions = [
    onPageActiveChange(refresh), // hours may have passed since
    registerRelocalizer(() => home.update()),
    eventBus.on('graph:changed', refresh),
    eventBus.on('graph:notes-changed', refresh),
    ...['d', 'h'].map((key) => onModKey({ key, shift: 'any', alt: 'any' }, goHome)),
  ];

  const hub = {
    goHome,
    async show(): Promise<void> {
      isShown = true;
      home.update();
      rail.show('today');
      document.body.classList.add('tx-view-hub');
      document.body.classList.remove('tx-view-scene');
      if (!isPainted) requestAnimationFrame(() => markBootPhase('hub-paint'));
      isPainted = true;
      for (const comeBack of waysBack.splice(0)) comeBack();
    },
    hide(): void {
      isShown = false;
      waysBack.push(closeAllWindows());
      rail.show('map');
      document.body.classList.remove('tx-view-hub');
      document.body.classList.add('tx-view-scene');
    },
    refresh: () => home.update(),
    destroy(): void {
      for (const unsubscribe of subscriptions) unsubscribe();
      dom.remove();
      rail.dom.remove();
    },
  };
  registerHubPanel(hub);
  return hub;
}

/** Open counts what was opened by name; a mode shows and hides the hub beside it. */
function registerHubPanel({ show, hide, destroy }: Pick<VaultHub, 'show' | 'hide' | 'destroy'>) {
  let isOpen = false;
  panelManager.register({
    id: 'vault-hub',
    open(): void {
      isOpen = true;
      void show();
    },
    close(): void {
      isOpen = false;
      hide();
    },
    isOpen: () => isOpen,
    destroy(): void {
      isOpen = false;
      destroy();
    },
  });
}
