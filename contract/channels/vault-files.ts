// The channels over files that are no notes: pictures, PDFs and whatever is filed beside notes.

import type { WriteContext } from '#vault/common/registry/write-context.ts';

export interface VaultAsset {
  path: string;
  /** In lower case, with its dot. */
  ext: string;
  bytes: number;
  /** Whole milliseconds. */
  mtime: number;
}

export type FileBytes =
  | { ok: true; bytes: Uint8Array; size: number }
  | { ok: false; reason: 'missing' | 'too-large'; size: number; limit: number };

export interface PdfText {
  text: string;
  pageTexts: string[];
  pages: number;
  info: Record<string, string>;
  title: string;
  author: string;
}

/** A page as a PNG image. */
export interface PdfPage {
  data: Uint8Array;
  width: number;
  height: number;
  /** Pages of the document. */
  total: number;
}

interface PdfImage {
  page: number;
  data: Uint8Array;
  width: number;
  height: number;
  /** It fills the page, as in a scan. */
  isWholePage: boolean;
}

export interface PdfImages {
  cover: { data: Uint8Array; width: number; height: number } | null;
  images: PdfImage[];
}

export interface VaultFileChannels {
  /** Images, newest first, at most 200. */
  'vault:listAssets': () => VaultAsset[];
  'vault:readBinary': (path: string, maxBytes?: number) => FileBytes;
  'vault:reveal': (path: string) => { ok: true };
  'vault:renderPdfPage': (path: string, page?: number, scale?: number) => PdfPage | null;
  'vault:parsePDF': (path: string) => PdfText;
  'vault:extractPDFImages': (path: string) => PdfImages;
  /** Files an uploaded PDF below the vault's knowledge folder; never replaces one. */
  'vault:savePDF': (
    filename: string,
    bytes: Uint8Array | ArrayBuffer,
    knowledgeRoot: string,
    context: WriteContext,
  ) => { path: string; size: number };
  /** Replaces what stands at `path`. */
  'vault:writeBinary': (
    path: string,
    bytes: Uint8Array | ArrayBuffer,
    context: WriteContext,
  ) => { path: string; size: number };
  /** Files something dropped by the user under its own name or, when taken, the next free one. */
  'vault:importFile': (
    file: { name: string; dest?: string; bytes: Uint8Array | ArrayBuffer },
    context: WriteContext,
  ) => { path: string; size: number; renamedTo: string | null };
  'vault:appendSourcesLog': (
    line: string,
    knowledgeRoot: string,
    context: WriteContext,
  ) => { ok: true };
}
