// A vault's disk may be away for a moment, as after a sleep.

import { extractIpcErrorCode } from '#base/page/ipc-errors.ts';

/** Between two looks for it. */
const AWAY_MS = 1000;

/** Asks again while the vault's disk is away: it comes back, or the window goes. */
export async function onceBack<Answer>(ask: () => Promise<Answer>): Promise<Answer> {
  for (;;) {
    try {
      return await ask();
    } catch (error) {
      if (extractIpcErrorCode(error) !== 'VAULT_ROOT_MISSING') throw error;
      await new Promise((resolve) => setTimeout(resolve, AWAY_MS));
    }
  }
}
