// Programs whose tools Orvane may use. Each is started only after the user has seen, in a native box,
// exactly what will run; the agreement is kept where no page and no settings file can reach it.

import { messageOf } from '#base/common/message-of.ts';
import { isRecord, recordOf } from '#base/common/records.ts';
import { publicSettings } from '#base/common/storage/secrets.ts';
import { askNativeConsent } from '#base/main/consent/ask.ts';
import { handleTyped } from '#base/main/ipc/handle-typed.ts';
import { loadSettings, updateSettings } from '#base/main/settings/settings.ts';
import type { McpServer } from '#contract/channels/settings.ts';
import { hasApproval, recordApproval } from '#vault/main/universe/approvals.ts';
import { forbiddenMcpEnvKeys, mcpFingerprint, sortedByName, validateMcpDraft } from './approval.ts';
import { createServerPool } from './pool.ts';

const pool = createServerPool();

/** Resolves when every server has ended. */
export const cleanupMcpPool = pool.closeAll;

export interface McpServerOptions {
  /** Defaults to a native box. */
  ask?: typeof askNativeConsent;
}

export function registerMcpHandlers({ ask = askNativeConsent }: McpServerOptions = {}): void {
  handleTyped('mcp:list', async () => {
    const { mcp } = await loadSettings();
    const servers = mcp.filter(isRecord).map(({ id, name }) => ({
      id,
      name,
      connected: pool.clientOf(id) !== undefined,
    }));
    return { servers };
  });
  handleTyped('mcp:status', async (_event, id) => {
    if (!isId(id)) return { id: '', connected: false, reason: 'id required' };
    if (pool.clientOf(id)) return { id, connected: true };
    return { id, connected: false, reason: 'not connected' };
  });
  handleTyped('mcp:connect', (_event, id) => connect(id, ask));
  handleTyped('mcp:disconnect', async (_event, id) => {
    if (isId(id)) await pool.disconnect(id);
    return { ok: true };
  });
  handleTyped('mcp:add', (_event, draft) => add(draft, ask));
  handleTyped('mcp:remove', async (_event, id) => {
    if (!isId(id)) return refuse('id required');
    await pool.disconnect(id);
    if (!(await findServer(id))) return refuse('not found');
    await updateSettings((settings) => ({
      ...settings,
      mcp: settings.mcp.filter((server) => recordOf(server).id !== id),
    }));
    await pool.disconnect(id); // started while the settings were written
    return { ok: true };
  });
  handleTyped('mcp:tools', async (_event, id) => {
    const client = pool.clientOf(id as string);
    if (!client) return refuse('not connected');
    try {
      const { tools } = await client.listTools();
      return {
        ok: true,
        tools: tools.map(({ name, description, inputSchema }) => ({
          name,
          inputSchema,
          ...(description !== undefined && { description }),
        })),
      };
    } catch (error) {
      return refuse(messageOf(error));
    }
  });
  handleTyped('mcp:call', async (_event, call) => {
    const { id, tool, args } = recordOf(call);
    if (!isId(id) || !isId(tool)) return refuse('id + tool required');
    const client = pool.clientOf(id);
    if (!client) return refuse('not connected');
    try {
      return { ok: true, result: await client.callTool({ name: tool, arguments: recordOf(args) }) };
    } catch (error) {
      return refuse(messageOf(error));
    }
  });
}

type Ask = typeof askNativeConsent;

async function add(raw: unknown, ask: Ask) {
  const valid = validateMcpDraft(raw);
  if (!valid.ok) return valid;
  const server: McpServer = { id: newServerId(), transport: 'stdio', ...valid.draft };
  const fingerprint = mcpFingerprint(server);
  if (!hasApproval('mcp', fingerprint)) {
    if (!(await askForServer(server, ask))) return refuse('declined');
    recordApproval('mcp', fingerprint);
  }
  const saved = await updateSettings((settings) => ({
    ...settings,
    mcp: [...settings.mcp, server],
  }));
  const config = publicSettings(saved).mcp.find((entry) => recordOf(entry).id === server.id)!;
  return { ok: true as const, config };
}

async function connect(id: unknown, ask: Ask) {
  if (!isId(id)) return refuse('id required');
  if (pool.has(id)) return refuse('already connected');
  const server = await findServer(id);
  if (!server) return refuse(`no server with id ${id}`);
  if (server.transport !== 'stdio') return refuse(`unsupported transport: ${server.transport}`);
  if (!server.command) return refuse('command required');
  const forbidden = forbiddenMcpEnvKeys(server.env);
  if (forbidden.length > 0) return refuse(`env not allowed: ${forbidden.join(', ')}`);
  const fingerprint = mcpFingerprint(server);
  if (!hasApproval('mcp', fingerprint)) {
    if (!(await askForServer(server, ask))) return refuse('declined');
    const current = await findServer(id);
    if (!current || mcpFingerprint(current) !== fingerprint) return refuse('config changed');
    recordApproval('mcp', fingerprint);
  }
  if (pool.has(id)) return refuse('already connected');
  try {
    const client = await pool.connect(server);
    if (!(await findServer(id))) {
      await pool.disconnect(id); // removed while it started
      return refuse(`no server with id ${id}`);
    }
    const tools = await client.listTools().then(
      (answer) => answer.tools.length,
      () => 0, // a server need not have any
    );
    return { ok: true as const, tools };
  } catch (error) {
    return refuse(`connect failed: ${messageOf(error)}`);
  }
}

function askForServer({ name, command, args, env }: McpServer, ask: Ask): Promise<boolean> {
  const variables = Object.entries(env ?? {});
  return ask({
    kind: 'mcp-server',
    name,
    command,
    args: args ?? [],
    env: sortedByName(variables),
  });
}

/** The file may have been written by hand: an entry can be anything. */
async function findServer(id: string): Promise<McpServer | undefined> {
  const { mcp } = await loadSettings();
  return mcp.find((server) => isRecord(server) && server.id === id);
}

function newServerId(): string {
  const random = Math.floor(Math.random() * 1_000_000);
  return `mcp-${Date.now().toString(36)}-${random.toString(36)}`;
}

function isId(value: unknown): value is string {
  return typeof value === 'string' && value !== '';
}

function refuse(reason: string) {
  return { ok: false as const, reason };
}
