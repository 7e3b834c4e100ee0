// The program that an assistant starts to reach Orvane. It speaks the Model Context Protocol on its
// standard input and output, and passes everything on to the running application, which decides.
//
// It runs by itself: nothing of the application is loaded here, and nothing but the protocol is printed.

import { readFile } from 'node:fs/promises';
import { request } from 'node:http';
import { Server } from '@modelcontextprotocol/sdk/server/index.js';
import { StdioServerTransport } from '@modelcontextprotocol/sdk/server/stdio.js';
import {
  CallToolRequestSchema,
  ListToolsRequestSchema,
  type Tool,
} from '@modelcontextprotocol/sdk/types.js';
import { BRIDGE_FILE } from './bridge-file.ts';

interface Answer {
  ok: boolean;
  error?: string;
  suggestion?: string;
  session?: string;
  tools?: Tool[];
  result?: unknown;
  /** Paths of those that this assistant has read by now. */
  privateNotes?: string[];
}

const { ORVANE_MCP_CLIENT: client, ORVANE_MCP_CLIENT_KEY: clientKey } = process.env;

/** The application itself gives up earlier, and says so. */
const PATIENCE_MS = 200_000;
const LOOK_AGAIN_MS = 5000;
const TOO_LONG =
  'This message is too long for ORVANE, which takes 256 KB at once. Send it in parts.';
const NOT_RUNNING =
  'ORVANE is not running, or its bridge for assistants is off. Ask the user to open ORVANE and to allow assistants in its settings, then try again.';

let session: Promise<string | undefined> | undefined;
/** Orvane forgets it when it starts anew; the assistant does not. */
let privateNotes: string[] = [];

const server = new Server(
  { name: 'orvane', version: '0.1.0' },
  { capabilities: { tools: { listChanged: true } } },
);
server.oninitialized = () => void openSession();

server.setRequestHandler(ListToolsRequestSchema, async () => {
  const answer = await ask('/tools', { session: await openSession() });
  if (answer.tools) return { tools: answer.tools };
  lookAgain();
  throw new Error(textOf(answer));
});

server.setRequestHandler(CallToolRequestSchema, async ({ params }) => {
  const call = async () =>
    ask('/call', {
      session: await openSession(),
      tool: params.name,
      params: params.arguments ?? {},
    });
  let answer = await call();
  if (answer.error === 'session_unknown') {
    session = undefined; // the application has started anew
    answer = await call();
  }
  privateNotes = answer.privateNotes ?? privateNotes;
  return { content: [{ type: 'text', text: textOf(answer) }], isError: !answer.ok };
});

await server.connect(new StdioServerTransport());

/** Says hello once; a hello that nobody heard is said again. */
function openSession(): Promise<string | undefined> {
  session ??= ask('/hello', { client, clientKey, privateNotes }).then((answer) => {
    if (answer.session === undefined) session = undefined;
    return answer.session;
  });
  return session;
}

/** Assistants often start before Orvane: they are told once there are tools. */
function lookAgain(): void {
  setTimeout(async () => {
    if ((await openSession()) === undefined) lookAgain();
    else await server.sendToolListChanged();
  }, LOOK_AGAIN_MS).unref();
}

function textOf({ ok, result, error, suggestion }: Answer): string {
  if (ok) return typeof result === 'string' ? result : JSON.stringify(result ?? null);
  return [error, suggestion].filter(Boolean).join(' — ');
}

/** The port and the token change with each start of the application: they are read each time. */
async function ask(path: string, body: object): Promise<Answer> {
  try {
    const { port, token } = JSON.parse(await readFile(BRIDGE_FILE, 'utf8'));
    return await post(port, token, path, JSON.stringify(body));
  } catch {
    return { ok: false, error: NOT_RUNNING };
  }
}

function post(port: number, token: string, path: string, body: string): Promise<Answer> {
  return new Promise((resolve, reject) => {
    const sent = request({
      host: '127.0.0.1',
      port,
      path,
      method: 'POST',
      agent: false,
      timeout: PATIENCE_MS,
      headers: {
        Authorization: `Bearer ${token}`,
        'Content-Type': 'application/json',
        'Content-Length': Buffer.byteLength(body),
      },
    });
    sent.on('error', reject);
    sent.on('timeout', () => sent.destroy(new Error('timeout')));
    sent.on('response', async (response) => {
      try {
        const chunks: Buffer[] = [];
        for await (const chunk of response) chunks.push(chunk);
        const answer: Answer = JSON.parse(Buffer.concat(chunks).toString());
        const { statusCode } = response;
        if (statusCode === 403) resolve({ ok: false, error: NOT_RUNNING });
        else if (statusCode === 400) resolve({ ok: false, error: TOO_LONG });
        else resolve(answer);
      } catch (error) {
        reject(error);
      }
    });
    sent.end(body);
  });
}
