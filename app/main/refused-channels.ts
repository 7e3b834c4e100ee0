// Two channels that were promised to pages and always refuse.

import { handleTyped } from '#base/main/ipc/handle-typed.ts';

export function registerAgentHandlers(): void {
  for (const channel of ['agent:query', 'agent:ingest']) {
    handleTyped(channel, () => {
      throw new Error(`${channel} not implemented (Phase 4)`);
    });
  }
}
