// The Studio in the window, over the vault and beside the chat.

import { panelManager } from '#base/ui/windows/panels.ts';
import type { ChatPanel } from '../chat/panel.ts';
import { createKivoPagesPanel, type KivoPagesPanelOptions } from './panel.ts';
import { createStudioShelf } from './shelf.ts';

export interface StudioOptions extends Pick<KivoPagesPanelOptions, 'askText'> {
  chat: ChatPanel;
}

export function createStudio({ chat, askText }: StudioOptions) {
  const id = 'kivo-pages';
  const studio = createKivoPagesPanel({
    shelf: createStudioShelf(),
    chat: {
      isOpen: chat.isOpen,
      mode: chat.mode,
      setMode: (mode) => chat.open(null, null, { mode, resume: true }),
    },
    askText,
    onOpen: () => panelManager.bringToFront(id),
  });
  panelManager.register({ ...studio, id });
  return studio;
}
