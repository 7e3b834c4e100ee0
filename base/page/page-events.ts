// The events of the page's window by which its parts ask and tell each other: each with what it
// carries.

export interface PageEvents {
  'orvane:color-groups-changed': undefined;
  'orvane:color-groups-open': undefined;
  /** The proposals for the notes of the inbox. */
  'orvane:inbox-open': undefined;
  /** Two notes that may be one. `route` is where they were found. */
  'orvane:merge-open': { a: string; b: string; route?: string };
  /** The window shows another of its modes, such as the hub. */
  'orvane:mode-change': { mode: string };
  'orvane:new-note': undefined;
  'orvane:note-created': { path: string };
  /** Without a kind, it is a note. */
  'orvane:note-deleted': { path: string; kind?: 'note' | 'folder' };
  'orvane:note-open': { path: string };
  /** Without a kind, it is a note. A folder takes all its notes with it. */
  'orvane:note-renamed': { oldPath: string; newPath: string; kind?: 'note' | 'folder' };
  'orvane:open-note': { id: string };
  /** Learnt or set: whoever shows something of it reads it again. */
  'orvane:ritual-profile-changed': undefined;
  /** With an anchor, the settings open at that place. */
  'orvane:settings-open': { anchor?: string } | undefined;
  /** Without a deck, the reviews open on their home view. */
  'orvane:sr-open': { deckId?: string; mode?: 'review' | 'quiz' } | undefined;
  /** The page's store was lost, or is that of an earlier start. */
  'orvane:storage-integrity': { store: 'missing' | 'stale' };
  /** The value under this key has no second copy. */
  'orvane:storage-mirror-failed': { key: string };
}

export type PageEvent = keyof PageEvents;

type Detail<Name extends PageEvent> = undefined extends PageEvents[Name]
  ? [detail?: PageEvents[Name]]
  : [detail: PageEvents[Name]];

/** Every listener has run when this returns. */
export function tellPage<Name extends PageEvent>(name: Name, ...[detail]: Detail<Name>): void {
  window.dispatchEvent(new CustomEvent<unknown>(name, { detail }));
}

/** Answers what unsubscribes. */
export function onPageEvent<Name extends PageEvent>(
  name: Name,
  listener: (detail: PageEvents[Name]) => void,
): () => void {
  const hear = (event: Event) => listener((event as CustomEvent).detail ?? undefined);
  window.addEventListener(name, hear);
  return () => window.removeEventListener(name, hear);
}

/** What is asked while nobody can answer yet is asked again once the answered function is called. */
export function holdPageEvents(...names: readonly PageEvent[]): () => void {
  const held: Event[] = [];
  const hold = (event: Event) => void held.push(event);
  for (const name of names) window.addEventListener(name, hold);
  return () => {
    for (const name of names) window.removeEventListener(name, hold);
    for (const event of held) window.dispatchEvent(event);
  };
}
