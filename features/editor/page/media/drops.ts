// Files dropped on the page: what the editor and the note pane take, and what they leave to others.

import { mediaExtension } from './files.ts';

export interface StoredMedia {
  /** Vault path of the file. */
  rel: string;
  /** Its link, as the note beside it writes it. */
  snippet: string;
}

export interface DropPane {
  /** It shows a note that takes media. */
  open: boolean;
  mode: 'read' | 'edit';
}

/** What a note pane takes of a drop, and where in the note it goes. */
export function splitDroppedMedia(files: Iterable<File>, pane: DropPane) {
  const all = [...files];
  const media = pane.open ? all.filter((file) => mediaExtension(file) !== null) : [];
  const rest = all.filter((file) => !media.includes(file));
  const where = media.length === 0 ? null : pane.mode === 'edit' ? 'cursor' : 'end';
  return { media, rest, where } as const;
}

const handledFiles = new WeakMap<Event, Set<File>>();

/** Later handlers of the same drop leave these files alone. */
export function markMediaHandled(event: Event, files: Iterable<File>): void {
  handledFiles.set(event, new Set([...(handledFiles.get(event) ?? []), ...files]));
}

export function unhandledMedia(event: Event, files: Iterable<File>): File[] {
  return [...files].filter((file) => !handledFiles.get(event)?.has(file));
}

const consumedDrags = new WeakSet<Event>();

/** The note pane takes the whole drag: other drop zones stay hidden. */
export function markDropConsumed(event: Event): void {
  consumedDrags.add(event);
}

export function isDropConsumed(event: Event): boolean {
  return consumedDrags.has(event);
}

/** While a drag is under way, a file tells only its type. */
export function isMediaOnlyDrag(items: Iterable<DataTransferItem> | null | undefined): boolean {
  const all = [...(items ?? [])];
  return (
    all.length > 0 &&
    all.every(({ kind, type }) => kind === 'file' && mediaExtension({ name: '', type }) !== null)
  );
}

/** The note's text with the links at its end. */
export function appendMediaSnippets(text: string, snippets: readonly string[]): string {
  if (snippets.length === 0) return text;
  const body = text.trimEnd();
  return `${body && `${body}\n\n`}${snippets.join('\n')}\n`;
}
