// A window beside the universe, with a tab for each thing that it holds open.

import type { ManagedWindowSpec } from './managed-window.ts';
import { registerManagedWindow } from './manager.ts';

export interface TabbedPanel {
  close(): void;
  getTabs(): { id: string; label: string }[];
  activeTabId(): string | null;
  selectTab(id: string): void;
  closeTab(id: string): void;
}

type Place = Pick<ManagedWindowSpec, 'id' | 'rootSelector' | 'labelKey'>;

export function registerSideWindow(
  place: Place & Pick<ManagedWindowSpec, 'onDetachTab' | 'stepAside'>,
  panel: TabbedPanel,
): void {
  registerManagedWindow({
    ...place,
    defaultSnap: 'right',
    close: panel.close,
    tabs: panel.getTabs,
    activeTabId: panel.activeTabId,
    onSelectTab: panel.selectTab,
    onCloseTab: panel.closeTab,
  });
}
