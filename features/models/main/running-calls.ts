// The calls that are under way, each with the page that waits for it. They end when that page says
// so, and when it is gone: nobody would read the rest, but the user would pay for it.

import type { ShellWindow } from '#shell/types.ts';

type AskingWindow = Pick<ShellWindow, 'onPageGone'>;

export function createRunningCalls() {
  const running = new Set<{ window: AskingWindow; id: unknown; stop(): void }>();

  return {
    /** Hands `ask` the signal by which the call ends early. */
    async run<Answer>(
      window: AskingWindow,
      id: unknown,
      ask: (signal: AbortSignal) => Promise<Answer>,
    ): Promise<Answer> {
      const controller = new AbortController();
      const call = { window, id, stop: () => controller.abort() };
      running.add(call);
      const unsubscribe = window.onPageGone(call.stop);
      try {
        return await ask(controller.signal);
      } finally {
        unsubscribe();
        running.delete(call);
      }
    },
    /** False when the window has no such call any more. */
    cancel(window: AskingWindow, id: unknown): boolean {
      const calls = [...running].filter((call) => call.window === window && call.id === id);
      for (const call of calls) call.stop();
      return calls.length > 0;
    },
  };
}
