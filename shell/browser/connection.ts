// Speaks with the browser over a pipe: commands and their answers, events by name.

import type { Readable, Writable } from 'node:stream';
import type { ProtocolMapping } from 'devtools-protocol/types/protocol-mapping.d.ts';

type Commands = ProtocolMapping.Commands;
export type Events = ProtocolMapping.Events;
type Params<M extends keyof Commands> = Commands[M]['paramsType'];
type Result<M extends keyof Commands> = Promise<Commands[M]['returnType']>;
type Listener = (payload: never, sessionId: string | undefined) => void;

export interface Connection {
  /** Rejects when the browser refuses the command or is gone. */
  send<M extends keyof Commands>(method: M, ...params: Params<M>): Result<M>;
  /** The same, addressed to one page, frame or worker. */
  sendTo<M extends keyof Commands>(sessionId: string, method: M, ...params: Params<M>): Result<M>;
  /** Session ids tell pages apart; undefined stands for the browser itself. */
  on<E extends keyof Events>(
    event: E,
    listener: (payload: Events[E][0], sessionId: string | undefined) => void,
  ): () => void;
  /** Rejects everything that still waits for an answer. */
  close(): void;
}

/** A page that closes while it is asked something: the one failure that callers may ignore. */
export class GoneError extends Error {}

export function ignoreGone(error: unknown): void {
  if (!(error instanceof GoneError)) console.warn('[shell]', error);
}

export function openConnection(output: Writable, input: Readable): Connection {
  const waiting = new Map<number, { sessionId: string; settle: (answer: Message) => void }>();
  const listeners = new Map<string, Set<Listener>>();
  let lastId = 0;
  let closed = false;

  input.on('data', messagesOf(receive));
  input.on('error', close);
  input.on('close', close);
  output.on('error', close);

  function receive(message: Message): void {
    if (message.id !== undefined) {
      waiting.get(message.id)?.settle(message);
      waiting.delete(message.id);
      return;
    }
    for (const listener of [...(listeners.get(message.method ?? '') ?? [])]) {
      listener(message.params as never, message.sessionId);
    }
    if (message.method === 'Target.detachedFromTarget') {
      forget((message.params as { sessionId: string }).sessionId);
    }
  }

  /** The browser never answers for a page that is gone. */
  function forget(sessionId: string): void {
    for (const [id, entry] of waiting) {
      if (entry.sessionId !== sessionId) continue;
      waiting.delete(id);
      entry.settle({ error: GONE });
    }
  }

  function post(method: string, params: unknown, sessionId = ''): Promise<unknown> {
    if (closed) return Promise.reject(new GoneError(`${method}: the browser is gone`));
    const id = ++lastId;
    return new Promise((resolve, reject) => {
      waiting.set(id, {
        sessionId,
        settle: ({ error, result }) => {
          if (!error) resolve(result);
          else reject(isGone(error) ? new GoneError(error.message) : failure(method, error));
        },
      });
      const address = sessionId ? { sessionId } : {};
      output.write(`${JSON.stringify({ id, method, params, ...address })}\0`);
    });
  }

  function close(): void {
    if (closed) return;
    closed = true;
    for (const { settle } of waiting.values()) settle({ error: GONE });
    waiting.clear();
  }

  return {
    send: (method, ...params) => post(method, params[0]) as never,
    sendTo: (sessionId, method, ...params) => post(method, params[0], sessionId) as never,
    on(event, listener) {
      const known = listeners.get(event) ?? new Set();
      listeners.set(event, known.add(listener));
      return () => void known.delete(listener);
    },
    close,
  };
}

interface Message {
  id?: number;
  method?: string;
  params?: unknown;
  sessionId?: string;
  result?: unknown;
  error?: { code: number; message: string };
}

const GONE = { code: -32001, message: 'the browser is gone' };

function isGone({ code, message }: { code: number; message: string }): boolean {
  return (
    code === GONE.code ||
    /Target closed|Cannot find context|No target with given id|Inspected target navigated or closed|Session with given id/.test(
      message,
    )
  );
}

function failure(method: string, { message }: { message: string }): Error {
  return new Error(`${method}: ${message}`);
}

/** Messages end with a zero byte and may come in many pieces. */
function messagesOf(receive: (message: Message) => void): (piece: Buffer) => void {
  let pieces: Buffer[] = [];
  return (piece) => {
    let start = 0;
    for (let end = piece.indexOf(0); end >= 0; end = piece.indexOf(0, start)) {
      pieces.push(piece.subarray(start, end));
      const text = (pieces.length === 1 ? pieces[0]! : Buffer.concat(pieces)).toString();
      pieces = [];
      start = end + 1;
      receive(JSON.parse(text));
    }
    if (start < piece.length) pieces.push(piece.subarray(start));
  };
}
