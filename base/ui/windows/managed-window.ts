// What a panel says of itself to become a window of the page.

import type { WindowZone } from './rules.ts';

export interface ManagedWindowSpec {
  id: string;
  /** The window's `.tx-modal-root`. */
  rootSelector: string;
  close(): void;
  /**
   * Leaves with the view and keeps what it holds, for the answer or the next time that it opens.
   * Without it the window closes.
   */
  stepAside?(): () => void;
  defaultSnap: WindowZone;
  labelKey?: string;
  label?: string;
  /** `data-action` of the rail button that opens the window. */
  railAction?: string;
  /** Makes the window part of the back and forward history. */
  reopen?(): void;
  /** Tabs of the window's own, shown in place of one for the window. */
  tabs?(): readonly { id: string; label: string }[];
  activeTabId?(): string | null;
  onSelectTab?(tabId: string): void;
  onCloseTab?(tabId: string): void;
  /** Takes a tab out into a window of its own. */
  onDetachTab?(tabId: string, zone: WindowZone): void;
}
