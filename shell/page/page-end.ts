// The page's end of the request channel, and the few window functions that the shell answers.

import type { PageEnd } from '../types.ts';
import type { createCodec, Part } from './codec.ts';
import type { Content, FromPage, StillReply, ToPage } from './messages.ts';

export interface PageEndOptions {
  platform: string;
  /** Names of the application's own schemes. */
  schemes: string[];
  large: number;
  dialogPath: string;
}

/** Runs from its source text in the main frame, before the page's first script. */
export function installPageEnd(
  { pack, unpack }: ReturnType<typeof createCodec>,
  { platform, schemes, large, dialogPath }: PageEndOptions,
  preload: (shell: PageEnd) => void,
): void {
  const PIECE = 1_000_000;
  const waiting = new Map<number, { channel: string; settle: (answer: ToPage) => void }>();
  const listeners = new Map<string, Set<(payload: unknown) => void>>();
  let lastId = 0;
  let leaving = false;
  /** Events behind a large one wait for it. */
  let reading: Promise<void> | undefined;

  const { port1: port } = new MessageChannel();
  const dispatch = port.dispatchEvent.bind(port);
  dispatchEvent(new MessageEvent('shell-hello', { ports: [port] }));
  port.addEventListener('receive', (event) => {
    const message = JSON.parse((event as CustomEvent<string>).detail);
    if (message.kind === 'event' && reading) reading = reading.then(() => receive(message, []));
    else receive(message, []);
  });
  port.addEventListener('file', (event) => {
    const { text, file } = (event as MessageEvent<{ text: string; file: File }>).data;
    const message = JSON.parse(text);
    const read = readFile(message, file).catch((error) => {
      tell({ kind: 'read', file: message.file ?? 0 });
      if (message.kind === 'event') console.error(error);
      else receive({ kind: 'refusal', id: message.id, error: String(error) }, []);
    });
    if (message.kind === 'event') reading = read;
  });

  // A page that leaves has no time to be asked for a file: its last words go out at once.
  addEventListener('beforeunload', () => {
    leaving = true;
    setTimeout(() => (leaving = false));
  });
  let isHeardOut = false;
  addEventListener('pagehide', (event) => {
    if (isHeardOut) event.stopImmediatePropagation(); // nobody says farewell twice
    leaving = true;
    isHeardOut = !event.isTrusted; // the shell asks before it ends the page
  });
  addEventListener('pageshow', () => (leaving = false));

  function tell(message: FromPage): void {
    dispatch(new CustomEvent('send', { detail: JSON.stringify(message) }));
  }

  function invoke(channel: string, args: unknown[]): Promise<unknown> {
    return new Promise((resolve, reject) => {
      const id = ++lastId;
      send(id, channel, args);
      waiting.set(id, {
        channel,
        settle(answer) {
          if (answer.kind !== 'refusal') resolve((answer as Content).tree);
          else reject(new Error(`Error invoking remote method '${channel}': ${answer.error}`));
        },
      });
    });
  }

  function pathOf(file: File): Promise<string> {
    return new Promise((resolve) => {
      const id = ++lastId;
      waiting.set(id, {
        channel: '',
        settle: (answer) => resolve(String((answer as Content).tree ?? '')),
      });
      dispatch(new MessageEvent('keep', { data: { id, blob: file } }));
      tell({ kind: 'path', id });
    });
  }

  function send(id: number, channel: string, args: unknown[]): void {
    const { tree, parts, marked, size } = pack(args);
    const message = { kind: 'call', id, channel, marked } as const;
    const bytes = parts.filter((part) => part instanceof Uint8Array);
    if (bytes.length === parts.length && (size < large || leaving)) {
      const text = JSON.stringify({ ...message, tree, parts: bytes.map(toBase64) });
      if (text.length <= PIECE) dispatch(new CustomEvent('send', { detail: text }));
      else sendInPieces(id, text);
      return;
    }
    const text = new Blob([JSON.stringify(tree)]);
    const blob = new Blob([text, ...(parts as BlobPart[])]);
    dispatch(new MessageEvent('keep', { data: { id, blob } }));
    tell({
      ...message,
      sizes: [text.size, ...parts.map((part) => ('size' in part ? part.size : part.length))],
    });
  }

  function sendInPieces(id: number, text: string): void {
    for (let at = 0; at < text.length; at += PIECE) {
      const last = at + PIECE >= text.length;
      tell({ kind: 'piece', id, text: text.slice(at, at + PIECE), last });
    }
  }

  async function readFile(message: ToPage & Content, file: File): Promise<void> {
    const [length = 0, ...sizes] = message.sizes ?? [];
    const text = file.slice(0, length).text(); // comes while the parts are read
    let at = length;
    const parts: Part[] = [];
    for (const [place, size] of sizes.entries()) {
      const part = file.slice(at, at + size);
      if (message.lists) parts.push(JSON.parse(await part.text()));
      else if (message.texts?.includes(place)) parts.push(await readText(part));
      else parts.push(new Uint8Array(await part.arrayBuffer()));
      at += size;
    }
    const tree = JSON.parse(await text);
    tell({ kind: 'read', file: message.file ?? 0 });
    receive({ ...message, tree }, parts);
  }

  /** Piece by piece: a text of many megabytes would hold up the page. */
  async function readText(part: Blob): Promise<string> {
    const decoder = new TextDecoder('utf-8', { ignoreBOM: true });
    const piece = (at: number) => part.slice(at, at + PIECE).arrayBuffer();
    // Read ahead: in a busy page each answer of the disk waits for its turn.
    const ahead = Array.from({ length: 4 }, (_, i) => piece(i * PIECE));
    let text = '';
    for (let at = 0; at < part.size; at += PIECE) {
      ahead.push(piece(at + 4 * PIECE));
      text += decoder.decode(await ahead.shift(), { stream: true });
      await new Promise((resolve) => setTimeout(resolve));
    }
    return text + decoder.decode();
  }

  function receive(message: ToPage & Content, large: Part[]): void {
    const parts = message.parts ? message.parts.map(fromBase64) : large;
    if (message.marked) message.tree = unpack(message.tree, parts);
    if (message.kind !== 'event') {
      waiting.get(message.id)?.settle(message);
      waiting.delete(message.id);
      return;
    }
    for (const listener of [...(listeners.get(message.name) ?? [])]) {
      try {
        listener(message.tree);
      } catch (error) {
        reportError(error);
      }
    }
  }

  function toBase64(bytes: Uint8Array & { toBase64?(): string }): string {
    if (bytes.toBase64) return bytes.toBase64(); // not in every browser yet
    let text = '';
    for (let at = 0; at < bytes.length; at += 0x8000) {
      text += String.fromCharCode(...bytes.subarray(at, at + 0x8000));
    }
    return btoa(text);
  }

  function fromBase64(text: string): Uint8Array {
    return Uint8Array.from(atob(text), (character) => character.charCodeAt(0));
  }

  const openWindow = window.open.bind(window);

  /** The page stands still until the user has answered, as the language of pages has it. */
  function ask(kind: string, message: unknown, value?: unknown): unknown {
    if (location.origin === 'null') return null;
    try {
      const accent = document.documentElement.style.getPropertyValue('--accent');
      const look = [document.body?.dataset.theme, accent];
      const mayOpen = navigator.userActivation.isActive;
      let reply = wait({ kind, message: String(message ?? ''), value, look, mayOpen });
      if (reply.open) {
        openWindow(...reply.open);
        reply = wait({});
      }
      return reply.answer ?? null;
    } catch {
      return null;
    }
  }

  function wait(question: object): StillReply {
    const request = new XMLHttpRequest();
    request.open('POST', dialogPath, false);
    request.send(JSON.stringify(question));
    return JSON.parse(request.responseText);
  }

  // The engine fetches web addresses only: each scheme has one that stands for it.
  const fetchWeb = window.fetch;
  const toWeb = (address: string) => {
    const [, scheme = '', rest = ''] = /^([a-z][a-z0-9+-]*):\/\/(.*)/s.exec(address) ?? [];
    return schemes.includes(scheme) ? `https://${scheme}.invalid/${rest}` : address;
  };

  Object.assign(window, {
    fetch: (target: RequestInfo | URL, init?: RequestInit) =>
      fetchWeb(target instanceof Request ? target : toWeb(String(target)), init),
    alert: (message?: unknown) => void ask('alert', message),
    confirm: (message?: unknown) => ask('confirm', message) === true,
    prompt: (message?: unknown, value?: unknown) => ask('prompt', message, String(value ?? '')),
    close: () => tell({ kind: 'close' }),
    open(url?: string | URL) {
      const target = URL.parse(String(url ?? ''), location.href);
      if (target) dispatch(new CustomEvent('link', { detail: target.href }));
      return null;
    },
  });

  function subscribe(event: string, listener: (payload: unknown) => void): () => void {
    const known = listeners.get(event) ?? new Set();
    listeners.set(event, known.add(listener));
    return () => void known.delete(listener);
  }

  try {
    preload({
      platform,
      invoke,
      subscribe,
      pathOf,
      setZoomFactor: (factor) => tell({ kind: 'zoom', factor }),
    });
  } catch (error) {
    tell({ kind: 'failed', detail: String(error) });
  }
}
