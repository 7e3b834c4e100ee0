// Kivo in the window: the chat, and the doors that lead to it.

import { shortcutLabel } from '#base/common/shortcuts.ts';
import { eventBus } from '#base/page/event-bus.ts';
import { currentLanguage } from '#base/page/i18n.ts';
import { panelManager } from '#base/ui/windows/panels.ts';
import { bindCommandBarKeys } from './chat/command-keys.ts';
import { createKivoOrb } from './chat/orb.ts';
import { type ChatPanel, mountKivoChatPanel } from './chat/panel.ts';
import { createWebTools } from './controller/chat-tools.ts';
import type { ChatController } from './controller/types.ts';
import { createCrawlerAutoOpen } from './research/auto-open.ts';
import { instrumentWebTools } from './research/instrument.ts';
import type { ResearchKeeping } from './research/keep-row.ts';
import { mountCrawlerPanel } from './research/panel.ts';

export interface AssistantOptions {
  controller: ChatController;
  /** Closes the panel that holds the chat, which is wanted elsewhere. */
  closeChatHost(): void;
  closeCommandBar(): void;
  keeping?: ResearchKeeping;
}

export function createAssistant({
  controller,
  closeChatHost,
  closeCommandBar,
  keeping,
}: AssistantOptions) {
  const panel = mountKivoChatPanel({
    ...controller,
    openCrawler: (researchId) => research.open(researchId, { reveal: true }),
    onThreadClosed() {
      controller.onThreadClosed();
      research.close(); // it belongs to what was said
    },
  });
  const chat: ChatPanel = {
    ...panel,
    open(page, prefill, options) {
      const isHeld = panel.isOpen() && panel.mode() === 'embed';
      if (isHeld && options?.mode !== 'embed') closeChatHost();
      panel.open(page, prefill, options);
    },
  };
  const open = () => chat.open();
  panelManager.register({ ...chat, id: 'kivo-chat', open });

  const research = mountCrawlerPanel({
    keeping,
    host: chat.el.querySelector<HTMLElement>('.kchat-body')!,
    revealHost() {
      if (!chat.isOpen()) chat.open(null, null, { mode: 'dock', resume: true });
    },
    async retrySource({ researchId, question, lang = currentLanguage() }, { url }) {
      const { tools } = instrumentWebTools(createWebTools(), { researchId, question, lang });
      await tools.webFetch?.(url);
    },
  });
  panelManager.register({ ...research, id: 'crawler' });
  eventBus.on('crawler:event', createCrawlerAutoOpen(research).observe);

  function toggleDock(): void {
    if (chat.isOpen() && chat.mode() === 'dock') chat.close();
    else chat.open(null, null, { mode: 'dock', resume: true });
  }

  createKivoOrb({ toggle: toggleDock, watch: () => chat.el, shortcut: shortcutLabel('kivo') });
  bindCommandBarKeys({ closeCommandBar, toggle: toggleDock, open: toggleDock, openLegacy: open });
  return { chat, toggleDock, openBackgrounds: () => controller.openBackground?.() };
}
