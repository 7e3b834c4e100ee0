// Connecting and disconnecting the assistants of this computer, as the panel does it.

import { eventBus } from '#base/page/event-bus.ts';
import { ipcErrorMessage } from '#base/page/ipc-errors.ts';
import { getOrvane } from '#base/page/orvane-bridge.ts';
import type { AssistantClient, AssistantClientId } from '#contract/channels/clients.ts';

type Outcome = { ok: true } | { ok: false; error: string };

export interface McpClientsPort {
  list(): Promise<AssistantClient[]>;
  /** What the user agrees to in the box that opens holds for the assistant's next sessions too. */
  connect(id: AssistantClientId): Promise<Outcome>;
  disconnect(id: AssistantClientId): Promise<Outcome>;
}

/** Undefined where nothing can be connected. */
export function mcpClientsPort(): McpClientsPort | undefined {
  const { clients, connect, disconnect } = getOrvane()?.kivoMcp ?? {};
  if (!clients || !connect || !disconnect) return undefined;

  async function list(): Promise<AssistantClient[]> {
    const answer = await clients!();
    return answer.ok ? answer.clients : [];
  }

  return {
    list,
    connect: (id) =>
      outcomeOf(async () => {
        const answer = await connect(id);
        if (!answer.ok) return answer;
        const client = (await list()).find((known) => known.id === id)?.name ?? id;
        eventBus.emit('mcp:trust', { clientKey: answer.clientKey, client });
        return { ok: true };
      }),
    disconnect: (id) =>
      outcomeOf(async () => {
        const answer = await disconnect(id);
        if (!answer.ok) return answer;
        if (answer.clientKey) eventBus.emit('mcp:forget', { clientKey: answer.clientKey });
        return { ok: true };
      }),
  };
}

async function outcomeOf(work: () => Promise<Outcome>): Promise<Outcome> {
  try {
    return await work();
  } catch (error) {
    return { ok: false, error: ipcErrorMessage(error) };
  }
}
