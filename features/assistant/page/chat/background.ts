// The animated background of the conversation. What draws it loads when one is there to be seen.

import { onBackgroundRefChange, readBackgroundRef } from '../themes/choice.ts';
import type { ChatBackground } from '../themes/mount.ts';

export function createChatBackground(host: HTMLElement) {
  let isActive = false;
  let isLoading = false;
  let isDestroyed = false;
  let background: ChatBackground | undefined;

  async function load(): Promise<void> {
    if (isLoading || !isActive || !readBackgroundRef()) return;
    isLoading = true;
    const { mountChatBackground } = await import('../themes/mount.ts');
    if (isDestroyed) return;
    background = mountChatBackground(host);
    background.setActive(isActive);
  }
  const unsubscribe = onBackgroundRefChange(() => void load());

  return {
    /** Whether the conversation is in view. */
    setActive(next: boolean): void {
      if (next === isActive) return;
      isActive = next;
      background?.setActive(next);
      void load();
    },
    destroy(): void {
      isDestroyed = true;
      unsubscribe();
      background?.destroy();
    },
  };
}
