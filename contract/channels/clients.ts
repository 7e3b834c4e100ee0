// The channels over other programs: assistants that ask for the notes, and servers whose tools are
// used here.

import type { IpcErrorResult } from '../error-codes.ts';
import type { McpServer } from './settings.ts';

/** What an outside client asks of the page, which decides about it. */
export interface ClientRequest {
  rid: string;
  kind: 'hello' | 'tools' | 'call';
  /** As the client sent it. */
  payload: Record<string, unknown>;
}

export type BridgeStart =
  { ok: true; port: number } | { ok: false; error: 'bridge_disabled' } | IpcErrorResult;

export type AssistantClientId = 'claude-desktop' | 'claude-code' | 'cursor';

/** An assistant that Orvane can be entered in. */
export interface AssistantClient {
  id: AssistantClientId;
  name: string;
  detected: boolean;
  installed: boolean;
  clientKey: string | null;
}

interface Refusal {
  ok: false;
  error: string;
}

export type ClientInstall =
  { ok: true; clientKey: string; changed: boolean; via: 'json' | 'cli' } | Refusal;
export type ClientRemoval = { ok: true; clientKey: string | null; changed: boolean } | Refusal;

type Outcome<Answer = unknown> = ({ ok: true } & Answer) | { ok: false; reason: string };

export interface ServerTool {
  name: string;
  description?: string;
  /** What it takes, as a JSON schema. */
  inputSchema: object;
}

export interface ClientChannels {
  /** False when nobody waits for the answer any more. */
  'kivoMcp:reply': (answer: { rid: string; result: unknown }) => { ok: boolean };
  'kivoMcp:start': () => BridgeStart;
  'kivoMcp:stop': () => { ok: true };
  'kivoMcp:status': () => { running: boolean; port: number | null };
  'kivoMcp:clients': () =>
    | { ok: true; clients: AssistantClient[] }
    | { ok: false; clients: []; error: string };
  'kivoMcp:connect': (id: AssistantClientId) => ClientInstall;
  'kivoMcp:disconnect': (id: AssistantClientId) => ClientRemoval;

  'mcp:list': () => { servers: { id: string; name: string; connected: boolean }[] };
  'mcp:status': (id: string) => { id: string; connected: boolean; reason?: string };
  'mcp:connect': (id: string) => Outcome<{ tools: number }>;
  'mcp:disconnect': (id: string) => { ok: true };
  'mcp:add': (server: Omit<McpServer, 'id'>) => Outcome<{ config: McpServer }>;
  'mcp:remove': (id: string) => Outcome;
  'mcp:tools': (id: string) => Outcome<{ tools: ServerTool[] }>;
  'mcp:call': (call: { id: string; tool: string; args?: Record<string, unknown> }) => Outcome<{
    result: unknown;
  }>;
}

export interface ClientEvents {
  'kivoMcp:request': ClientRequest;
}
