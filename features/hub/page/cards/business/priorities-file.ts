// The file of the user's priorities, and what they typed until it stands there.

import { ipcErrorText } from '#base/page/ipc-errors.ts';
import { getOrvane } from '#base/page/orvane-bridge.ts';
import { buildWriteContext } from '#vault/common/registry/write-context.ts';
import { answerOf } from './figures.ts';

export const PRIORITIES_CONTEXT = buildWriteContext('user', 'ceo-objectives', ['tasks'], {
  confirmed: true,
});

export type PrioritiesFile = NonNullable<Awaited<ReturnType<typeof readPriorities>>>;

/** Null where it cannot be read. */
export async function readPriorities() {
  return answerOf(getOrvane()?.objectives?.read?.()).catch(() => null);
}

/** From the first letter on: a killed application loses no more typing than this. */
const TYPING_MS = 1000;

interface Unsaved {
  content: string;
  /** As long as it waits. */
  timer?: ReturnType<typeof setTimeout>;
  isUnderWay?: true;
  /** Hears why it failed. */
  onDone(reason?: string): void;
}

/** By section; what could not be saved stays too. */
const unsaved = new Map<string, Unsaved>();
/** By section, the text from which the user goes on typing: the file may say more by then. */
const seen = new Map<string, string>();

/** What to show of a section that the file has as `written`. */
export function shownPriorities(section: string, written: string): string {
  const typed = unsaved.get(section)?.content;
  if (typed === undefined) seen.set(section, written);
  return typed ?? written;
}

export function savePriorities(section: string, content: string, onDone: Unsaved['onDone']): void {
  const waiting = unsaved.get(section);
  if (waiting?.timer !== undefined) {
    Object.assign(waiting, { content, onDone });
    return;
  }
  const entry: Unsaved = { content, onDone };
  entry.timer = setTimeout(() => void write(section, entry), TYPING_MS);
  unsaved.set(section, entry);
}

export function hasUnsavedPriorities(): boolean {
  return unsaved.size > 0;
}

/** At once: the card or the page goes. */
export function flushPriorities(): void {
  for (const [section, entry] of unsaved) {
    if (!entry.isUnderWay) void write(section, entry);
  }
}

async function write(section: string, entry: Unsaved): Promise<void> {
  clearTimeout(entry.timer);
  delete entry.timer;
  entry.isUnderWay = true;
  const reason = await reasonOf(section, entry.content);
  delete entry.isUnderWay;
  if (reason === undefined && unsaved.get(section) === entry) unsaved.delete(section);
  entry.onDone(reason);
}

/** Why it was not written. */
async function reasonOf(section: string, content: string): Promise<string | undefined> {
  const write = getOrvane()?.objectives?.write;
  if (!write) return 'bridge unavailable';
  const before = seen.get(section) ?? '';
  seen.set(section, content); // for what is typed while this one is on its way
  const reason = await write({ section, content, before }, PRIORITIES_CONTEXT).then(
    (answer) => (answer.ok ? undefined : answer.reason),
    ipcErrorText,
  );
  if (reason !== undefined && seen.get(section) === content) seen.set(section, before);
  return reason;
}
