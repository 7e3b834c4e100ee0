// One page of the browser: the commands that make it the application's, and what it reports.

import type { Protocol } from 'devtools-protocol';
import { type Connection, type Events, ignoreGone } from '../browser/connection.ts';
import type { Colour } from '../colour.ts';
import { coverPage } from '../page/cover.ts';
import { RELAY_BINDING, RELAY_WORLD } from '../page/messages.ts';
import { mannersScript, relayScript } from '../page/scripts.ts';

export interface PageTarget {
  connection: Connection;
  sessionId: string;
  /** Also the id of the page's main frame. */
  targetId: string;
}

/** Listens to one page; `stop` ends all of it. */
export function listenToPage({ connection, sessionId }: PageTarget) {
  const stops: (() => void)[] = [];
  return {
    on<E extends keyof Events>(event: E, listener: (payload: Events[E][0]) => void): void {
      stops.push(
        connection.on(event, (payload, sender) => {
          if (sender === sessionId) listener(payload);
        }),
      );
    },
    stop(): void {
      for (const stop of stops.splice(0)) stop();
    },
  };
}

/**
 * Sends everything at once, then lets the page run: a page that waits for its debugger answers
 * nothing before.
 */
export async function preparePage(
  target: PageTarget,
  pageScript: string,
  background: Colour,
): Promise<void> {
  const { connection, sessionId } = target;
  const binding = { name: RELAY_BINDING, executionContextName: RELAY_WORLD };
  const relay = { source: relayScript(), worldName: RELAY_WORLD };
  const steps = [
    connection.sendTo(sessionId, 'Page.enable'),
    connection.sendTo(sessionId, 'Runtime.enable'),
    connection.sendTo(sessionId, 'Runtime.addBinding', binding),
    connection.sendTo(sessionId, 'Page.addScriptToEvaluateOnNewDocument', relay),
    connection.sendTo(sessionId, 'Page.addScriptToEvaluateOnNewDocument', { source: pageScript }),
    // Until the page has painted, and wherever it leaves a gap.
    connection.sendTo(sessionId, 'Emulation.setDefaultBackgroundColorOverride', {
      color: background,
    }),
    attachChildren(connection, sessionId),
    connection.sendTo(sessionId, 'Runtime.runIfWaitingForDebugger'),
  ];
  await Promise.all(steps);
}

/** Frames with a process of their own learn manners too; they get no way out. Workers just run. */
export function mindChild(connection: Connection, sessionId: string, isFrame: boolean): void {
  const manners = { source: mannersScript() };
  const steps = [
    ...(isFrame
      ? [
          connection.sendTo(sessionId, 'Page.enable'),
          connection.sendTo(sessionId, 'Page.addScriptToEvaluateOnNewDocument', manners),
          attachChildren(connection, sessionId),
        ]
      : []),
    connection.sendTo(sessionId, 'Runtime.runIfWaitingForDebugger'),
  ];
  void Promise.all(steps).catch(ignoreGone);
}

/** Workers too: they would wait for the debugger for good if none came. */
function attachChildren(connection: Connection, sessionId: string): Promise<void> {
  return connection.sendTo(sessionId, 'Target.setAutoAttach', {
    autoAttach: true,
    waitForDebuggerOnStart: true,
    flatten: true,
    filter: [{ type: 'iframe' }, { type: 'worker' }, { exclude: true }],
  });
}

/** Which document asks: the relay's contexts, by the frame to which they belong. */
export function relayFrame(
  context: Protocol.Runtime.ExecutionContextDescription,
): string | undefined {
  return context.name === RELAY_WORLD ? (context.auxData?.frameId as string) : undefined;
}

/**
 * A window behind an open question takes neither clicks nor keys. Its page keeps them off: where the
 * browser does, nobody hears that the window came to the front, and the question stays behind it. So
 * the browser does it only while the page cannot, as one that stands still.
 */
export async function holdInput(target: PageTarget | undefined, isHeld: boolean): Promise<void> {
  if (!target) return;
  const { connection, sessionId } = target;
  const ignoreInput = (ignore: boolean) =>
    connection.sendTo(sessionId, 'Input.setIgnoreInputEvents', { ignore });
  const expression = `(${coverPage})(${isHeld})`;
  void connection
    .sendTo(sessionId, 'Runtime.evaluate', { expression })
    .then(async ({ exceptionDetails }) => {
      if (!exceptionDetails) await ignoreInput(false);
    })
    .catch(ignoreGone);
  await ignoreInput(isHeld).catch(ignoreGone);
}
