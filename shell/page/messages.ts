// What crosses between a page and the shell, as JSON text or, when large, as a file beside it.

/** A value as `pack` made it. Parts stand in `parts` as base64, or behind the text in the file. */
export interface Content {
  tree?: unknown;
  marked?: boolean;
  parts?: string[];
  /** Of a large value: the length in bytes of its JSON text, then of each part. */
  sizes?: number[];
  /** The places of those parts that are texts. */
  texts?: number[];
  /** The parts are JSON lists, not bytes. */
  lists?: boolean;
  /** Names the file that carries a large value; the page says when it has read it. */
  file?: number;
}

export interface FieldFacts {
  isReadOnly: boolean;
  isSecret: boolean;
  isSpellChecked: boolean;
}

export type FromPage =
  | ({ kind: 'call'; id: number; channel: string } & Content)
  /** Part of the text of a message that was too long for one piece; the last one completes it. */
  | { kind: 'piece'; id: number; text: string; last: boolean }
  | { kind: 'read'; file: number }
  /** Where the file lies that the page left with its relay under this id. */
  | { kind: 'path'; id: number }
  | { kind: 'zoom'; factor: number }
  | { kind: 'link'; url: string }
  /** What the window manager changed: focus, visibility, size, place. */
  | { kind: 'window'; focused: boolean; hidden: boolean; place: string }
  | { kind: 'close' }
  /** A right-click on selected text, or in a field, that the page has no menu for. */
  | { kind: 'text'; text: string; field?: FieldFacts }
  /** The key that opens an application's menu. */
  | { kind: 'menu' }
  | { kind: 'failed'; detail: string };

export type ToPage =
  | ({ kind: 'answer'; id: number } & Content)
  | { kind: 'refusal'; id: number; error: string }
  | ({ kind: 'event'; name: string } & Content);

/** Above this many characters or bytes a value travels as a file: faster, and without a limit. */
export const LARGE = 100_000;

/** The world of scripts that pages cannot reach; it alone has the way out. */
export const RELAY_WORLD = 'shell';
export const RELAY_BINDING = 'shellSend';

/**
 * What a page hears that stands still: the answer to its question or, before, the window in which it is
 * asked. A page opens that sooner than anybody else.
 */
export interface StillReply {
  answer?: unknown;
  open?: [url: string, target: string, features: string];
}

/** Path on every served origin that answers a page's alert, confirm and prompt. */
export const DIALOG_PATH = '/.shell/dialog';
