// What pages tell and ask of the last ritual.

import { handleTrusted } from '#base/main/ipc/guard.ts';
import { readLastShownAt, saveLastShownAt } from './morning.ts';

export function registerResurfaceHandlers(): void {
  handleTrusted('resurface:markShown', async () => {
    const at = Date.now();
    await saveLastShownAt(at);
    return { ok: true, at };
  });
  handleTrusted('resurface:lastShownAt', readLastShownAt);
}
