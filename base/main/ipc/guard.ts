// The one gate in front of every channel: only our own documents, in our own windows, are answered.

import type { ChannelCall } from '#contract/channels/index.ts';
import type { Unchecked } from '#contract/members.ts';
import type { InvokeEvent, ShellWindow } from '#shell/types.ts';
import { NOTE_FRAME_URL } from '../../common/note-frame.ts';
import { matchesAppDocument } from './app-documents.ts';
import { notBuilt } from './not-built.ts';

/** Gets what the page sent, unchecked, and gives what the channel's contract promises. */
export type Handler<Channel extends string> = (
  event: InvokeEvent,
  ...args: Unchecked<Parameters<ChannelCall<Channel>>>
) => Answer<Channel> | Promise<Answer<Channel>>;

type Answer<Channel extends string> = ReturnType<ChannelCall<Channel>>;

const handlers = new Map<string, (event: InvokeEvent, ...args: unknown[]) => unknown>();
const trusted = new Map<number, ShellWindow>();
let documents: readonly string[] | undefined; // unknown at first: every call is refused

/** Registers the handler of a channel. Its errors reach the page unchanged: see `handleTyped`. */
export function handleTrusted<const Channel extends string>(
  channel: Channel,
  handler: NoInfer<Handler<Channel>>,
): void {
  if (handlers.has(channel)) throw new Error(`Two handlers for ${channel}`);
  handlers.set(channel, handler as (event: InvokeEvent, ...args: unknown[]) => unknown);
}

export function registeredChannels(): readonly string[] {
  return [...handlers.keys()];
}

/** What the desktop layer calls for each request of a page. */
export function answerInvoke(event: InvokeEvent, channel: string, args: unknown[]): unknown {
  if (!isTrustedSender(event)) throw new Error('Untrusted IPC sender');
  const handler = handlers.get(channel);
  if (!handler) throw notBuilt(channel);
  return handler(event, ...args);
}

function isTrustedSender({ window, frame }: InvokeEvent): boolean {
  return (
    documents !== undefined &&
    trusted.has(window.id) &&
    frame.isMain &&
    matchesAppDocument(frame.url, documents)
  );
}

/** Opens the gate to `appDocuments`. Returns what every window passes through before it loads. */
export function installIpcBoundary(appDocuments: readonly string[]) {
  documents = [...appDocuments];
  const known = documents;
  return function secureWindow(window: ShellWindow): void {
    trusted.set(window.id, window);
    window.onClosed(() => trusted.delete(window.id));
    window.onNavigate((url, isMain) =>
      isMain ? matchesAppDocument(url, known) : url === NOTE_FRAME_URL,
    );
  };
}

/** The application's own windows that still exist. */
export function trustedWindows(): readonly ShellWindow[] {
  return [...trusted.values()];
}
