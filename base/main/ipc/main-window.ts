// The main window, for whoever has something to tell it, and pushes to the pages.

import type { EventPayload } from '#contract/channels/index.ts';
import type { ShellWindow } from '#shell/types.ts';
import { trustedWindows } from './guard.ts';

let mainWindow: ShellWindow | undefined;

/** Only the main window's own maker calls this, when it opens and when it is closed. */
export function setMainWindow(window: ShellWindow | undefined): void {
  mainWindow = window;
}

/** Ask at the moment you need it: the window can close and come back. Never the first-run window. */
export function getMainWindow(): ShellWindow | undefined {
  return mainWindow?.closed ? undefined : mainWindow;
}

/** Brings the main window before all others, if there is one. */
export async function revealMainWindow(): Promise<void> {
  const window = getMainWindow();
  if (window) await revealWindow(window);
}

export async function revealWindow(window: ShellWindow): Promise<void> {
  if (window.minimised) await window.restore();
  await window.show();
  await window.focus();
}

/** Lost when there is no main window. */
export function pushToMain<const Event extends string>(
  event: Event,
  ...payload: PayloadArgs<Event>
): void {
  getMainWindow()?.push(event, ...payload);
}

/** To every window of the application, the first-run window included. */
export function pushToAll<const Event extends string>(
  event: Event,
  ...payload: PayloadArgs<Event>
): void {
  for (const window of trustedWindows()) window.push(event, ...payload);
}

type PayloadArgs<Event extends string> =
  undefined extends EventPayload<Event>
    ? [payload?: EventPayload<Event>]
    : [payload: EventPayload<Event>];
