// How a question crosses to another thread, and its answer comes back: the same in both directions.

export type Reply = { id: number } & (
  | { result: unknown }
  /** An error loses its code on the way. */
  | { error: { message: string; code?: unknown } }
);

interface Call {
  resolve(result: unknown): void;
  reject(error: Error): void;
}

/** The questions that wait for their answers. */
export function createCalls() {
  const calls = new Map<number, Call>();
  let lastId = 0;
  return {
    get size() {
      return calls.size;
    },
    ask(send: (id: number) => void): Promise<unknown> {
      const id = ++lastId;
      send(id);
      return new Promise((resolve, reject) => calls.set(id, { resolve, reject }));
    },
    settle({ id, ...reply }: Reply): void {
      const call = calls.get(id);
      if (!calls.delete(id)) return;
      if ('result' in reply) call!.resolve(reply.result);
      else call!.reject(Object.assign(new Error(reply.error.message), reply.error));
    },
    giveUp(reason: string): void {
      for (const { reject } of calls.values()) reject(new Error(reason));
      calls.clear();
    },
  };
}

/** Sends what `work` gives, or why it failed. */
export async function answerCall(
  id: number,
  work: () => unknown,
  send: (reply: Reply) => void,
): Promise<void> {
  try {
    send({ id, result: await work() });
  } catch (error) {
    const { message, code } = error as NodeJS.ErrnoException;
    send({ id, error: { message, code } });
  }
}
