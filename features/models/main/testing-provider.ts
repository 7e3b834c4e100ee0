// For tests: a server on this machine that speaks the providers' protocols, and remembers.

import { once } from 'node:events';
import { createServer, type IncomingHttpHeaders, type ServerResponse } from 'node:http';
import type { AddressInfo } from 'node:net';

export interface ReceivedRequest {
  method: string;
  path: string;
  headers: IncomingHttpHeaders;
  // biome-ignore lint/suspicious/noExplicitAny: tests look into whatever was sent
  body: any;
}

type AnswerRequest = (request: ReceivedRequest, response: ServerResponse) => unknown;

export async function startStandInProvider(answer: AnswerRequest) {
  const requests: ReceivedRequest[] = [];
  const server = createServer(async (request, response) => {
    const chunks = await request.toArray();
    const text = Buffer.concat(chunks).toString();
    const { method = '', url: path = '', headers } = request;
    const received = { method, path, headers, body: text ? JSON.parse(text) : undefined };
    requests.push(received);
    await answer(received, response);
  });
  server.listen(0, '127.0.0.1');
  await once(server, 'listening');
  return {
    url: `http://127.0.0.1:${(server.address() as AddressInfo).port}`,
    requests,
    async close(): Promise<void> {
      server.closeAllConnections();
      server.close();
      await once(server, 'close');
    },
  };
}

export function sendJson(response: ServerResponse, body: unknown, status = 200): void {
  response.writeHead(status, { 'Content-Type': 'application/json' }).end(JSON.stringify(body));
}

/** Begins an event stream and sends one event for each payload; the stream stays open. */
export function sendEvents(response: ServerResponse, ...payloads: unknown[]): void {
  if (!response.headersSent) response.writeHead(200, { 'Content-Type': 'text/event-stream' });
  for (const payload of payloads) {
    response.write(
      `data: ${typeof payload === 'string' ? payload : JSON.stringify(payload)}\r\n\r\n`,
    );
  }
}

/** A whole answer, as the OpenAI-compatible protocol has it. */
export function openAIAnswer(content: string | null, usage: object = {}, finish = 'stop') {
  return { choices: [{ message: { content }, finish_reason: finish }], usage };
}

/** One piece of a streamed answer in that protocol. */
export function openAIDelta(content: string) {
  return { choices: [{ delta: { content } }] };
}
