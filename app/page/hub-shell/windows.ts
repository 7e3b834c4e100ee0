// The large panels that the window manager looks after, in the order of their registration.

import { type ManagedWindowSpec, registerManagedWindow } from '#base/ui/windows/manager.ts';
import type { PanelHandle } from './factories.ts';
import type { Opener } from './open.ts';
import type { Shell } from './shell.ts';

interface Tabs {
  getTabs(): { id: string; label: string }[];
  activeTabId(): string | null;
  selectTab(id: string): void;
  closeTab(id: string): void;
}

export function registerMainWindows(shell: Shell, opener: Opener): void {
  const register = (
    id: string,
    [root, modal, backdrop]: readonly [root: string, modal: string, backdrop: string],
    panel: PanelHandle,
    more: Partial<ManagedWindowSpec>,
  ) =>
    registerManagedWindow({
      id,
      rootSelector: `#${root}`,
      modalSelector: `.${modal}`,
      backdropSelector: `.${backdrop}`,
      close: () => panel.close(),
      defaultSnap: 'full',
      ...more,
    });

  register(
    'bibliotheque',
    ['bibliotheque', 'biblio-modal', 'biblio-backdrop'],
    shell.library.bibliothequePanel,
    {
      labelKey: 'rail.library.label',
      reopen: opener.library,
    },
  );
  register('review', ['review', 'tx-modal', 'tx-backdrop'], shell.review, {
    labelKey: 'rail.revue.label',
    railAction: 'open-review',
    reopen: () => opener.review(),
  });
  register(
    'flashcards-reviewer',
    ['flashcards-reviewer', 'tx-modal', 'tx-backdrop'],
    shell.flashcards,
    {
      labelKey: 'rail.flashcards.label',
      railAction: 'open-sr',
      reopen: () => opener.flashcards(),
    },
  );
  register('firmware', ['firmware-panel', 'fp-modal', 'fp-backdrop'], shell.firmwarePanel, {
    labelKey: 'rail.firmware.label',
    railAction: 'open-firmware',
    reopen: opener.firmware,
  });
  register(
    'tensions',
    ['tensions-panel', 'tn-modal', 'tn-backdrop'],
    shell.tensions.tensionsPanel,
    {
      labelKey: 'rail.tensions.label',
      railAction: 'open-tensions',
      reopen: () => opener.tensions(),
    },
  );
  registerManagedWindow({
    ...sideWindow('note', 'note-reader', 'zr-modal', 'wm.note.label', shell.reader),
    onDetachTab: (id, zone) => shell.split.splitNoteToSecondPane(id, zone),
  });
}

export function registerSideWindows({ preview, split }: Shell): void {
  const { _notePane: pane } = split;
  registerManagedWindow(
    sideWindow('file-preview', 'file-preview', 'fpv-modal', 'wm.filePreview.label', preview),
  );
  registerManagedWindow(sideWindow('note-2', 'note-pane-2', 'np-modal', 'wm.note.label', pane));
}

function sideWindow(
  id: string,
  root: string,
  modal: string,
  labelKey: string,
  panel: Pick<PanelHandle, 'close'> & Tabs,
): ManagedWindowSpec {
  return {
    id,
    rootSelector: `#${root}`,
    modalSelector: `.${modal}`,
    labelKey,
    defaultSnap: 'right',
    close: () => panel.close(),
    tabs: () => panel.getTabs(),
    activeTabId: () => panel.activeTabId(),
    onSelectTab: (tabId) => panel.selectTab(tabId),
    onCloseTab: (tabId) => panel.closeTab(tabId),
  };
}
