// Outside assistants in the window: who answers them, and where the user decides.

import { panelManager } from '#base/ui/windows/panels.ts';
import { followSettings } from '#features/assistant/page/controller/settings.ts';
import type { ToolSet } from '#features/assistant/page/tools/tool-set.ts';
import { runCardPass, startCardRunner } from '#features/memory/page/identity/card-runner.ts';
import { createMcpCaptureSource } from '#features/review/page/proposals/captures.ts';
import { startMcpBroker } from './broker.ts';
import { mountAssistantsPanel } from './panel.ts';
import { mcpClientsPort } from './port.ts';
import { followServerTools } from './server-tools.ts';

/**
 * `tools` is what they may use once they are allowed to; `openCaptures` shows what they would like to
 * record.
 */
export function createClients(tools: ToolSet, openCaptures: () => void) {
  const { webAllowed, clientsAllowed } = followSettings();
  const id = 'process';
  const captures = createMcpCaptureSource();
  const panel = mountAssistantsPanel({
    clients: mcpClientsPort(),
    captures,
    openCaptures,
    webAllowed,
    clientsAllowed,
    onOpen: () => panelManager.bringToFront(id),
  });
  panelManager.register({ ...panel, id });
  requestIdleCallback(() => void runCardPass()); // the start comes first
  startCardRunner();
  followServerTools();
  startMcpBroker({
    tools,
    webAllowed,
    async applyCapture(id) {
      const { items } = await captures.load();
      const item = items.find((item) => item.id === id);
      return item !== undefined && (await captures.accept([item])).done.includes(id);
    },
  });
  return panel;
}
