// A page while it stands in a window: its document, its channel, its ways of leaving.

import type { Protocol } from 'devtools-protocol';
import { ignoreGone } from '../browser/connection.ts';
import type { Colour } from '../colour.ts';
import { openChannel } from '../page/channel.ts';
import type { FromPage, StillReply } from '../page/messages.ts';
import type { Corner, EditCommand, InvokeEvent, MenuItem, WindowTrouble } from '../types.ts';
import { listenToPage, type PageTarget, preparePage, relayFrame } from './target.ts';
import { loadWhole } from './whole.ts';

export interface PageOptions {
  url: string;
  pageScript: string;
  transferFolder: string;
  background: Colour;
}

export interface PageEvents {
  call(frame: InvokeEvent['frame'], channel: string, args: unknown[]): unknown;
  message(
    message: Exclude<FromPage, { kind: 'call' | 'piece' | 'read' | 'path' | 'failed' }>,
  ): void;
  navigated(url: string): void;
  loaded(): void;
  /** The document that stood in the main frame is gone; the next one may be on its way. */
  gone(): void;
  trouble(trouble: WindowTrouble): void;
  /** False keeps the document that stands there. */
  mayLeaveFor(url: string): boolean;
  /** Someone closes the window; it stays until the listener ends it. */
  closeAsked(): void;
}

export type Page = ReturnType<typeof openPage>;

/** A page that says nothing for so long hangs. */
const HANG = 8000;

export function openPage(target: PageTarget, options: PageOptions, events: PageEvents) {
  const { connection, sessionId, targetId } = target;
  const page = listenToPage(target);
  const loading = loadWhole(target, options.url);
  const frames = new Map<number, string>();
  /** The relay of the document that stands in the main frame. */
  let relay: number | undefined;
  let url = '';
  /** Where the page is about to go: without it, a page that unloads means a window that closes. */
  let leavingFor: string | undefined;
  let isAsking = false;
  /** The page stands still until its own question is answered. */
  let question: Promise<unknown> | undefined;
  let openFromHere: ((window: NonNullable<StillReply['open']>) => void) | undefined;

  const channel = openChannel({
    connection,
    sessionId,
    transferFolder: options.transferFolder,
    onCall: (context, name, args) => {
      const isMain = frames.get(context) === targetId;
      return events.call({ url, isMain }, name, args);
    },
    onMessage(message) {
      if (message.kind !== 'failed') events.message(message);
      else events.trouble({ kind: 'preload-failed', detail: message.detail });
    },
  });

  page.on('Runtime.bindingCalled', ({ payload, executionContextId }) =>
    channel.receive(payload, executionContextId),
  );
  page.on('Runtime.executionContextCreated', ({ context }) => {
    const frame = relayFrame(context);
    if (frame === undefined) return;
    frames.set(context.id, frame);
    if (frame === targetId) relay = context.id;
  });
  page.on('Runtime.executionContextDestroyed', ({ executionContextId }) => {
    frames.delete(executionContextId);
    if (relay === executionContextId) loseDocument();
  });
  page.on('Runtime.executionContextsCleared', () => {
    frames.clear();
    loseDocument();
  });

  page.on('Page.frameRequestedNavigation', ({ frameId, url, disposition }) => {
    if (frameId === targetId && disposition === 'currentTab') leavingFor = url;
  });
  page.on('Page.frameStartedNavigating', ({ frameId, url }) => {
    if (frameId === targetId) leavingFor = url;
  });
  for (const event of [
    'Page.frameClearedScheduledNavigation',
    'Page.frameStoppedLoading',
  ] as const) {
    page.on(event, ({ frameId }) => {
      if (frameId === targetId) leavingFor = undefined;
    });
  }
  page.on('Page.frameNavigated', ({ frame }) => {
    if (frame.id !== targetId || isBootPage(frame.url)) return;
    leavingFor = undefined;
    url = frame.url + (frame.urlFragment ?? '');
    events.navigated(url);
  });
  page.on('Page.navigatedWithinDocument', ({ frameId, url: shown }) => {
    if (frameId !== targetId) return;
    leavingFor = undefined;
    url = shown;
    events.navigated(url);
  });
  page.on('Page.loadEventFired', () => {
    if (!url) return; // what the browser came with
    void wake();
    events.loaded();
  });

  page.on('Page.javascriptDialogOpening', ({ type }) => {
    if (type !== 'beforeunload') return answerDialog(false);
    const goal = leavingFor;
    if (goal !== undefined) return answerDialog(events.mayLeaveFor(goal));
    answerDialog(false);
    events.closeAsked();
  });
  page.on('Inspector.targetCrashed', () => {
    loseDocument();
    events.trouble({ kind: 'crashed', detail: 'crashed' });
  });
  page.on('Runtime.exceptionThrown', ({ exceptionDetails: { text, exception } }) =>
    events.trouble({ kind: 'console', detail: `${text} ${exception?.description ?? ''}`.trim() }),
  );
  page.on('Runtime.consoleAPICalled', ({ type, args }) => {
    if (type === 'error')
      events.trouble({ kind: 'console', detail: args.map(shownText).join(' ') });
    // Logged objects would stay in memory for good.
    if (args.some(({ objectId }) => objectId)) {
      void tell('Runtime.releaseObjectGroup', { objectGroup: 'console' }).catch(ignoreGone);
    }
  });

  const tell: typeof connection.send = (method, ...params) =>
    connection.sendTo(sessionId, method, ...params);

  function loseDocument(): void {
    if (relay === undefined) return;
    relay = question = undefined;
    events.gone();
  }

  function answerDialog(accept: boolean): void {
    void tell('Page.handleJavaScriptDialog', { accept }).catch(() => {}); // answered elsewhere
  }

  /** Without a sign of life from the user, a page is closed without being asked. */
  async function wake(): Promise<void> {
    await tell('Runtime.evaluate', { expression: '0', userGesture: true }).catch(ignoreGone);
  }

  const heartbeat = setInterval(() => {
    if (isAsking || question) return;
    isAsking = true;
    let isLate = false;
    const patience = setTimeout(() => {
      if (question) return;
      isLate = true;
      events.trouble({ kind: 'unresponsive', detail: url });
    }, HANG);
    tell('Runtime.evaluate', { expression: '0' })
      .then(() => isLate && events.trouble({ kind: 'responsive', detail: url }))
      .catch(() => {})
      .finally(() => {
        clearTimeout(patience);
        isAsking = false;
      });
  }, HANG);
  heartbeat.unref();

  return {
    target,
    /** Settles when the page is the application's; one that waited for it runs from then on. */
    ready: preparePage(target, options.pageScript, options.background),
    tell,
    wake,
    settled: channel.settled,
    /** Before the page goes: nothing more is typed, and what it has left to say is heard and done. */
    async hearOut(): Promise<void> {
      await tell('Input.setIgnoreInputEvents', { ignore: true });
      // What it says while it goes may never arrive.
      await tell('Runtime.evaluate', { expression: "dispatchEvent(new Event('pagehide'))" });
      await channel.settled();
    },
    /** The world of scripts that the page cannot reach, when it has a document. */
    get relay() {
      return relay;
    },
    get isStill() {
      return question !== undefined;
    },
    /** Called again by a page that was sent to open a window: its question stays the same. */
    async standStill(ask: () => Promise<unknown>, mayOpen: boolean): Promise<StillReply> {
      question ??= ask();
      const errand = Promise.withResolvers<StillReply>();
      openFromHere = mayOpen ? (open) => errand.resolve({ open }) : undefined;
      const answered = question.then((answer) => ({ answer }));
      let reply: StillReply = {};
      try {
        reply = await Promise.race([answered, errand.promise]);
        return reply;
      } finally {
        if (!reply.open) question = undefined;
      }
    },
    /** Sends a page that stands still to open a window; false when it cannot. */
    sendToOpen(...window: NonNullable<StillReply['open']>): boolean {
      openFromHere?.(window);
      const isSent = openFromHere !== undefined;
      openFromHere = undefined;
      return isSent;
    },
    async load(address: string): Promise<void> {
      const { errorText } = await tell('Page.navigate', { url: address });
      if (!errorText || errorText === 'net::ERR_ABORTED') return;
      events.trouble({ kind: 'load-failed', detail: `${address} → ${errorText}` });
    },
    /** The id of the item that the user chose; null when the menu was dismissed. */
    async showMenu(items: readonly MenuItem[], corner?: Corner) {
      if (relay === undefined) return null;
      const { result } = await tell('Runtime.callFunctionOn', {
        functionDeclaration: '(items, corner) => relay.showMenu(items, corner)',
        executionContextId: relay,
        arguments: [{ value: items }, { value: corner }],
        awaitPromise: true,
      });
      return (result.value ?? null) as string | null;
    },
    async editText(command: EditCommand): Promise<void> {
      await tell('Input.dispatchKeyEvent', { type: 'keyDown', commands: [command] });
    },
    async showSpelling(zoom: number): Promise<void> {
      if (relay === undefined) return;
      const { result } = await tell('Runtime.callFunctionOn', {
        functionDeclaration: '() => relay.letBrowserMenu()',
        executionContextId: relay,
        returnByValue: true,
      });
      const { x, y } = result.value as { x: number; y: number };
      const click = { x: x * zoom, y: y * zoom, button: 'right', clickCount: 1 } as const;
      await tell('Input.dispatchMouseEvent', { type: 'mousePressed', ...click });
      await tell('Input.dispatchMouseEvent', { type: 'mouseReleased', ...click });
    },
    async copyText(text: string): Promise<void> {
      // The clipboard takes text from the window that has the focus only.
      await tell('Emulation.setFocusEmulationEnabled', { enabled: true });
      const { exceptionDetails } = await tell('Runtime.evaluate', {
        expression: `navigator.clipboard.writeText(${JSON.stringify(text)})`,
        awaitPromise: true,
        userGesture: true,
        ...(relay !== undefined && { contextId: relay }),
      });
      await tell('Emulation.setFocusEmulationEnabled', { enabled: false });
      if (exceptionDetails) throw new Error('The system’s clipboard did not take the text');
    },
    push(event: string, payload: unknown): void {
      if (relay !== undefined) channel.push(event, payload, relay);
    },
    async evaluate(expression: string): Promise<unknown> {
      const { result, exceptionDetails } = await tell('Runtime.evaluate', {
        expression,
        awaitPromise: true,
        returnByValue: true,
      });
      if (!exceptionDetails) return result.value;
      throw new Error(exceptionDetails.exception?.description ?? exceptionDetails.text);
    },
    /** The browser has let the page go. */
    async end(): Promise<void> {
      clearInterval(heartbeat);
      page.stop();
      loading.stop();
      await channel.settled();
      await channel.close();
    },
  };
}

/** Pages cannot go to such an address by themselves. */
function isBootPage(url: string): boolean {
  return url.startsWith('data:');
}

function shownText({ value, description }: Protocol.Runtime.RemoteObject): string {
  return description ?? String(value);
}
