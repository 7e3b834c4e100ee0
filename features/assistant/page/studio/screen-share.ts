// The Studio and the conversation side by side: the chat moves to the window's edge, and goes back to
// where it was when the Studio closes.

import type { ChatMode } from '../chat/frame.ts';

/** The conversation that may share the screen. */
export interface StudioChat {
  isOpen(): boolean;
  mode(): ChatMode;
  /** Opens it there, or moves it. */
  setMode(mode: ChatMode): void;
}

export function createScreenShare(chat: StudioChat) {
  let isShared = false;
  /** Where the chat was; null when it was not there. */
  let before: ChatMode | null = null;

  function leave(): void {
    isShared = false;
    before = null;
    document.body.classList.remove('studio-split');
  }

  return {
    isShared: () => isShared,
    share(): void {
      before = chat.isOpen() && chat.mode() !== 'embed' ? chat.mode() : null;
      isShared = true;
      if (before !== 'dock') chat.setMode('dock');
      document.body.classList.add('studio-split');
    },
    /** The Studio has the screen for itself; the chat stays as it is. */
    leave,
    end(): void {
      const mode = before;
      leave();
      if (mode !== null && chat.isOpen() && chat.mode() !== mode) chat.setMode(mode);
    },
  };
}
