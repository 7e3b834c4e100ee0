// Connects the assistants of this computer to Orvane, each after one question in a native box.

import { askNativeConsent } from '#base/main/consent/ask.ts';
import { toIpcThrowable } from '#base/main/ipc/errors.ts';
import { handleTrusted } from '#base/main/ipc/guard.ts';
import type { AssistantClientId, BridgeStart, ClientInstall } from '#contract/channels/clients.ts';
import {
  ASSISTANT_CLIENTS,
  clientName,
  clientStatus,
  configPathFor,
  type InstallIO,
  installClient,
  isClientId,
  serverLaunch,
  systemInstallIO,
  uninstallClient,
} from './install.ts';

/** The door that they come through. */
export interface BridgeSwitch {
  isEnabled(): Promise<boolean>;
  /** Turns its setting on, and opens it. */
  enable(): Promise<BridgeStart>;
  start(): Promise<BridgeStart>;
}

export function registerKivoMcpClientHandlers(
  bridge: BridgeSwitch,
  io: InstallIO = systemInstallIO(),
): void {
  handleTrusted('kivoMcp:clients', async () => {
    try {
      const clients = await Promise.all(ASSISTANT_CLIENTS.map((id) => clientStatus(io, id)));
      return { ok: true, clients };
    } catch (error) {
      return { ...failure(error), clients: [] };
    }
  });
  handleTrusted('kivoMcp:connect', async (_event, id) => {
    if (!isClientId(id)) return { ok: false, error: 'unknown_client' };
    return connect(id, bridge, io).catch(failure);
  });
  handleTrusted('kivoMcp:disconnect', async (_event, id) => {
    if (!isClientId(id)) return { ok: false, error: 'unknown_client' };
    return uninstallClient(io, id).catch(failure);
  });
}

async function connect(
  id: AssistantClientId,
  bridge: BridgeSwitch,
  io: InstallIO,
): Promise<ClientInstall> {
  const opensBridge = !(await bridge.isEnabled());
  const confirm = () =>
    askNativeConsent({
      kind: 'mcp-client',
      client: clientName(id),
      configPath: configPathFor(id, io.paths),
      opensBridge,
    });
  if (opensBridge && !(await confirm())) return { ok: false, error: 'declined' };
  const started = await (opensBridge ? bridge.enable() : bridge.start());
  if (!started.ok) return { ok: false, error: started.error || 'bridge_failed' };
  return installClient(io, id, serverLaunch(), opensBridge ? undefined : confirm);
}

function failure(error: unknown): { ok: false; error: string } {
  return { ok: false, error: toIpcThrowable(error, 'kivo-mcp').message };
}
