// What a view of a file works with: the file's facts and contents, and its place in the window's head.

import { readText } from '#base/common/text-of-file.ts';
import { getOrvane } from '#base/page/orvane-bridge.ts';
import type { PdfPage } from '#contract/channels/vault-files.ts';
import { vaultMediaURL } from '#vault/common/links/media-paths.ts';
import { baseName } from '#vault/common/paths/entries.ts';
import { type FileKind, fileExtensionOf, fileKindOf } from '#vault/page/file-kinds.ts';
import { drawPdfPage } from '#vault/page/pdfs.ts';
import { createPageTextLoader, type PageTextLoader } from './page-loader.ts';
import type { TextNote } from './text-note.ts';

export const MAX_PREVIEW_BYTES = 50 * 1024 * 1024;
/** Of each style sheet or subtitle file that a page links. */
const PREVIEW_LINKED_TEXT_BYTES = 2 * 1024 * 1024;
const SNIFFED_BYTES = 8192;

export interface PreviewExtraAction {
  label: string;
  icon: string;
  pressed?(): boolean;
  run(): void;
}

/** What the window may use of the rest of the application; what is left out has no button. */
export interface PreviewHost {
  playAudio?: (path: string, options: { title: string; plays: boolean }) => void;
  /** Null once the window is closed. */
  onShown?: (path: string | null) => void;
  /** Makes the note and shows it. */
  keepNote?: (note: TextNote) => Promise<unknown>;
}

/** How a view speaks to the window. After another file has taken the stage nobody listens. */
export interface PreviewPort {
  alive(): boolean;
  /** Behind the file's type, in the head. Words are a function: they follow the language. */
  setDetail(text: string | (() => string)): void;
  setExtraAction(action: PreviewExtraAction): void;
  syncExtraAction(): void;
  /** Runs when another file comes, or at once when one has come already. */
  onDispose(end: () => void): void;
}

export interface PreviewContext extends PreviewPort {
  path: string;
  name: string;
  kind: FileKind;
  ext: string;
  /** For elements that load by themselves. */
  url: string;
  /** As far as known; 0 before that. */
  readonly size: number;
  /** Why the file could not be read as text. */
  readonly obstacle: TextObstacle | undefined;
  /** Null when it is missing, too large or no text. Reads once. */
  readText(): Promise<string | null>;
  statSize(): Promise<number>;
  readTextAt(path: string): Promise<string | null>;
  /** Null as well when `isWanted` says no before its turn comes. */
  renderPdfPage(page: number, scale: number, isWanted?: () => boolean): Promise<PdfPage | null>;
  /** Absent where the application has no player of its own. */
  playAudio: PreviewHost['playAudio'];
  keepNote: PreviewHost['keepNote'];
  /** For files that may have text in their pictures. */
  pageText: PageTextLoader | undefined;
}

export type TextObstacle = { kind: 'binary' } | { kind: 'too-large'; size: number; limit: number };

export function createPreviewContext(
  path: string,
  port: PreviewPort,
  { playAudio, keepNote }: PreviewHost = {},
): PreviewContext {
  const ext = fileExtensionOf(path);
  let size = 0;
  let obstacle: TextObstacle | undefined;
  let text: Promise<string | null> | undefined;

  async function read(): Promise<string | null> {
    const answer = await readBytes(path, MAX_PREVIEW_BYTES);
    if (!answer) return null;
    size = answer.size;
    if (!answer.ok) {
      if (answer.reason === 'too-large')
        obstacle = { kind: 'too-large', size, limit: answer.limit };
      return null;
    }
    if (isText(answer.bytes)) return readText(answer.bytes);
    obstacle = { kind: 'binary' };
    return null;
  }

  return {
    ...port,
    path,
    name: baseName(path),
    kind: fileKindOf(path),
    ext,
    url: vaultMediaURL(path),
    get size() {
      return size;
    },
    get obstacle() {
      return obstacle;
    },
    readText: () => (text ??= read()),
    async statSize() {
      // The size is told even when the limit forbids to read.
      if (size === 0) size = (await readBytes(path, 1))?.size ?? 0;
      return size;
    },
    async readTextAt(linked) {
      const answer = await readBytes(linked, PREVIEW_LINKED_TEXT_BYTES);
      return answer?.ok ? readText(answer.bytes) : null;
    },
    renderPdfPage: (page, scale, isWanted) =>
      drawPdfPage(getOrvane()?.vault, path, page, scale, isWanted),
    playAudio,
    keepNote,
    pageText: createPageTextLoader(path, ext),
  };
}

async function readBytes(path: string, limit: number) {
  return getOrvane()
    ?.vault?.readBinary?.(path, limit)
    .catch(() => undefined);
}

/** Only what says at its start that it is in UTF-16 may hold zeros. */
function isText(bytes: Uint8Array): boolean {
  const [first, second] = bytes;
  const isUtf16 = (first === 0xff && second === 0xfe) || (first === 0xfe && second === 0xff);
  return isUtf16 || !bytes.subarray(0, SNIFFED_BYTES).includes(0);
}
