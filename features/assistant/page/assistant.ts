// Kivo in the window: the chat, and the doors that lead to it.

import { shortcutLabel } from '#base/common/shortcuts.ts';
import { panelManager } from '#base/ui/windows/panels.ts';
import { bindCommandBarKeys } from './chat/command-keys.ts';
import { createKivoOrb } from './chat/orb.ts';
import { mountKivoChatPanel } from './chat/panel.ts';
import type { ChatController } from './controller/types.ts';

export interface AssistantOptions {
  controller: ChatController;
  closeCommandBar(): void;
}

export function createAssistant({ controller, closeCommandBar }: AssistantOptions) {
  const chat = mountKivoChatPanel(controller);
  const open = () => chat.open();
  panelManager.register({ ...chat, id: 'kivo-chat', open });

  function toggleDock(): void {
    if (chat.isOpen() && chat.mode() === 'dock') chat.close();
    else chat.open(null, null, { mode: 'dock', resume: true });
  }

  createKivoOrb({ toggle: toggleDock, watch: () => chat.el, shortcut: shortcutLabel('kivo') });
  bindCommandBarKeys({ closeCommandBar, toggle: toggleDock, open: toggleDock, openLegacy: open });
  return { chat, toggleDock };
}
