// How requests leave for a model: as patient as a model is slow, and never led on to another host.

import type { RequestInit as UndiciRequest } from 'undici';
import { LlmCallError } from './provider-errors.ts';

export type SendRequest = (url: string, request: RequestInit) => Promise<Response>;

/** After half an hour without a word nobody is there any more. */
const LONGEST_SILENCE_MS = 30 * 60_000;

/** A redirect is a failure: it would carry the key and the text to somebody else. */
export function createSender(): SendRequest {
  let opening: ReturnType<typeof openConnections> | undefined;
  return async (url, request) => {
    opening ??= openConnections();
    const { fetch, dispatcher } = await opening;
    const options = {
      ...(request as object as UndiciRequest),
      redirect: 'error',
      dispatcher,
    } as const;
    return received(fetch(url, options)) as Promise<unknown> as Promise<Response>;
  };
}

/** The library comes with the first request: it would hold up every start. */
async function openConnections() {
  const { Agent, fetch } = await import('undici');
  const dispatcher = new Agent({
    headersTimeout: LONGEST_SILENCE_MS,
    bodyTimeout: LONGEST_SILENCE_MS,
  });
  return { fetch, dispatcher };
}

/** Marks a failure of the connection as one, apart from errors of our own. */
export async function received<Part>(part: Promise<Part>): Promise<Part> {
  try {
    return await part;
  } catch (error) {
    if (error instanceof LlmCallError) throw error;
    const { message, cause } = error as Error;
    const reason = (cause as { code?: unknown } | undefined)?.code;
    throw new LlmCallError(typeof reason === 'string' ? `${message} (${reason})` : message, {
      code: 'network_error',
    });
  }
}

/** Hands over each `data:` line of an event stream as it comes, until `onData` answers true. */
export async function readSse(
  body: ReadableStream<Uint8Array>,
  onData: (payload: string) => boolean,
): Promise<void> {
  const reader = body.getReader();
  const decoder = new TextDecoder();
  let rest = '';
  try {
    for (;;) {
      const { done, value } = await received(reader.read());
      const lines = (rest + decoder.decode(value, { stream: !done })).split('\n');
      rest = done ? '' : (lines.pop() ?? ''); // the last line may have no end
      for (const line of lines.map((text) => text.trim())) {
        if (line.startsWith('data:') && onData(line.slice(5).trim())) return;
      }
      if (done) return;
    }
  } finally {
    void reader.cancel().catch(() => {}); // ends the connection when the answer ended before it
  }
}
