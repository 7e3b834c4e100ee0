// The door for assistants that run beside Orvane: a listener that only this computer reaches, and only
// whoever can read the user's own files. It carries requests to the page, which decides about them.

import { randomBytes, timingSafeEqual } from 'node:crypto';
import { mkdir, readFile, rm } from 'node:fs/promises';
import {
  createServer,
  type IncomingMessage,
  type RequestListener,
  type Server,
  type ServerResponse,
} from 'node:http';
import type { AddressInfo } from 'node:net';
import { dirname } from 'node:path';
import { recordOf } from '#base/common/records.ts';
import { toIpcError } from '#base/main/ipc/errors.ts';
import { createQueue } from '#base/main/queue.ts';
import { replaceFileSync } from '#base/main/replace-sync.ts';
import type { BridgeStart, ClientRequest } from '#contract/channels/clients.ts';

export interface BridgeOptions {
  /** Tells clients where to knock, and with which token. */
  file: string;
  /** Asked at each request: an answer may not be older than that. */
  isEnabled(): Promise<boolean>;
  /** Hands a request to the page; false when there is none. */
  push(request: ClientRequest): boolean;
  /** Milliseconds that the page has for an answer; a call may wait for the user. */
  patience?: { call: number; others: number };
}

const MAX_BODY_BYTES = 262_144;
/** More than assistants ask at once, and fewer than the files that a process may open. */
const MAX_CONNECTIONS = 1000;
const PATIENCE = { call: 180_000, others: 15_000 };

/** What each kind of request carries to the page. */
const ROUTES = new Map<string, { kind: ClientRequest['kind']; members: readonly string[] }>([
  ['/hello', { kind: 'hello', members: ['client', 'clientKey', 'privateNotes'] }],
  ['/tools', { kind: 'tools', members: ['session'] }],
  ['/call', { kind: 'call', members: ['session', 'tool', 'params'] }],
]);

type Answer = readonly [status: number, body: unknown];

export function createBridge({ file, isEnabled, push, patience = PATIENCE }: BridgeOptions) {
  const inTurn = createQueue();
  const waiting = new Map<string, (result: unknown) => void>();
  let server: Server | undefined;
  let token = '';
  let relayed = 0;

  /** Never rejects. */
  async function start(): Promise<BridgeStart> {
    if (server) return { ok: true, port: portOf(server) };
    if (!(await isEnabled())) return { ok: false, error: 'bridge_disabled' };
    token = randomBytes(32).toString('hex');
    const opened = createServer(serve);
    opened.maxConnections = MAX_CONNECTIONS;
    try {
      await listen(opened);
      const port = portOf(opened);
      await mkdir(dirname(file), { recursive: true, mode: 0o700 });
      replaceFileSync(
        file,
        JSON.stringify({ port, token, pid: process.pid, startedAt: Date.now() }),
      );
      server = opened;
      console.info(`[orvane] pont MCP ouvert sur 127.0.0.1:${port}`);
      return { ok: true, port };
    } catch (error) {
      token = '';
      opened.close();
      return toIpcError(error, 'kivo-mcp');
    }
  }

  async function stop(): Promise<{ ok: true }> {
    const [closing, ownToken] = [server, token];
    server = undefined;
    token = '';
    for (const answer of waiting.values()) answer({ ok: false, error: 'bridge_closed' });
    if (closing) {
      await new Promise((resolve) => {
        closing.close(resolve);
        closing.closeAllConnections(); // an idle one would keep it open
      });
    }
    if (ownToken) await removeOwnFile(file, ownToken);
    return { ok: true };
  }

  const serve: RequestListener = async (request, response) => {
    try {
      send(response, ...(await answer(request)));
    } catch (error) {
      console.warn('[kivo-mcp]', error);
      if (!response.headersSent) send(response, 500, refusal('internal'));
    }
  };

  async function answer(request: IncomingMessage): Promise<Answer> {
    const { method, headers, url = '' } = request;
    const port = request.socket.localPort;
    if (method !== 'POST') return [405, refusal('method_not_allowed')];
    // A page in a browser sends one; an assistant never does.
    if (headers.origin) return [403, refusal('origin_forbidden')];
    if (![`127.0.0.1:${port}`, `localhost:${port}`].includes(headers.host ?? '')) {
      return [403, refusal('bad_host')];
    }
    if (!isSameSecret(headers.authorization, token && `Bearer ${token}`)) {
      return [403, refusal('bad_token')];
    }
    if (!(await isEnabled())) return [403, refusal('bridge_disabled')];
    const body = await readBody(request);
    if (!body) return [400, refusal('bad_body')];
    const route = ROUTES.get(url.split('?')[0]!);
    if (!route) return [404, refusal('not_found')];
    const sent = Object.entries(recordOf(body)).filter(([name]) => route.members.includes(name));
    return [200, await askPage(route.kind, Object.fromEntries(sent))];
  }

  function askPage(kind: ClientRequest['kind'], payload: ClientRequest['payload']) {
    const rid = `r${++relayed}-${Date.now().toString(36)}`;
    return new Promise<unknown>((resolve) => {
      const settle = (result: unknown) => {
        clearTimeout(timer);
        waiting.delete(rid);
        resolve(result);
      };
      const isCall = kind === 'call';
      const timer = setTimeout(
        () => settle(refusal(isCall ? 'approval_timeout' : 'renderer_timeout')),
        isCall ? patience.call : patience.others,
      );
      waiting.set(rid, settle);
      if (!push({ rid, kind, payload })) settle(refusal('app_not_ready'));
    });
  }

  return {
    start: () => inTurn(start),
    stop: () => inTurn(stop),
    status: () => ({ running: server !== undefined, port: server ? portOf(server) : null }),
    /** What the page answers; false when nobody waits for it any more. */
    reply(rid: unknown, result: unknown): boolean {
      const settle = waiting.get(rid as string);
      settle?.(result);
      return settle !== undefined;
    },
  };
}

function listen(server: Server): Promise<void> {
  return new Promise((resolve, reject) => {
    server.once('error', reject);
    server.listen(0, '127.0.0.1', () => resolve());
  });
}

function portOf(server: Server): number {
  return (server.address() as AddressInfo).port;
}

function refusal(error: string) {
  return { ok: false, error };
}

function send(response: ServerResponse, status: number, body: unknown): void {
  const text = JSON.stringify(body);
  response.writeHead(status, {
    'Content-Type': 'application/json',
    'Content-Length': Buffer.byteLength(text),
    'X-Content-Type-Options': 'nosniff',
  });
  response.end(text);
}

/** Takes as long for a near miss as for a wild guess. */
function isSameSecret(shown: string | undefined, secret: string): boolean {
  if (!secret || shown === undefined) return false;
  const [a, b] = [Buffer.from(shown), Buffer.from(secret)];
  return a.length === b.length && timingSafeEqual(a, b);
}

/** Undefined for what is too long or no JSON. An empty body is an empty record. */
async function readBody(request: IncomingMessage): Promise<unknown> {
  let chunks: Buffer[] = [];
  let size = 0;
  try {
    for await (const chunk of request) {
      size += chunk.length;
      if (size <= MAX_BODY_BYTES) chunks.push(chunk);
      else chunks = []; // read to its end all the same: the client then hears why
    }
    if (size > MAX_BODY_BYTES) return undefined;
    return size === 0 ? {} : JSON.parse(Buffer.concat(chunks).toString());
  } catch {
    return undefined;
  }
}

/** Another instance may have put its own file there. */
async function removeOwnFile(file: string, token: string): Promise<void> {
  try {
    if (recordOf(JSON.parse(await readFile(file, 'utf8'))).token === token) await rm(file);
  } catch {
    // gone or unreadable: not ours to remove
  }
}
