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

/** Enough to tell what a refusal says. */
const READ_BODY = 64 * 1024;

/** The first part of a body, which may be endless; empty when it cannot be read. */
export async function readStart({ body }: Response): Promise<string> {
  let text = '';
  try {
    for await (const part of textOf(body)) {
      text += part;
      if (text.length >= READ_BODY) break;
    }
  } catch {
    // cut off: what came tells enough
  }
  return text;
}

/** Whatever comes in one piece, unpacked: no answer is as long, but one that never ends. */
const LONGEST_PIECE = 8 * 1024 * 1024;

/** The text of an answer in one piece; what goes beyond all measure is left, and the connection closed. */
export async function readWhole(
  body: ReadableStream<Uint8Array> | null,
): Promise<{ text: string; isWhole: boolean }> {
  let text = '';
  for await (const part of textOf(body)) {
    text += part;
    if (text.length > LONGEST_PIECE) return { text, isWhole: false };
  }
  return { text, isWhole: true };
}

/**
 * Hands over each `data:` line of an event stream as it comes, until `onData` answers true. False
 * when the stream was left for a line or a length beyond all measure.
 */
export async function readSse(
  body: ReadableStream<Uint8Array>,
  longest: number,
  onData: (payload: string) => boolean,
): Promise<boolean> {
  let rest = '';
  let length = 0;
  for await (const part of textOf(body)) {
    length += part.length;
    const lines = (rest + part).split('\n');
    rest = lines.pop() ?? '';
    if (lines.some((line) => readLine(line, onData))) return true;
    if (length > longest || rest.length > LONGEST_PIECE) return false;
  }
  readLine(rest, onData); // the last line may have no end
  return true;
}

function readLine(line: string, onData: (payload: string) => boolean): boolean {
  const text = line.trim();
  return text.startsWith('data:') && onData(text.slice(5).trim());
}

async function* textOf(body: ReadableStream<Uint8Array> | null): AsyncGenerator<string> {
  if (!body) return;
  const reader = body.getReader();
  const decoder = new TextDecoder();
  try {
    for (;;) {
      const { done, value } = await received(reader.read());
      yield decoder.decode(value, { stream: !done });
      if (done) return;
    }
  } finally {
    void reader.cancel().catch(() => {}); // ends the connection when nobody reads on
  }
}
