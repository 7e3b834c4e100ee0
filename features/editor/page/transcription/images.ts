// Prepares images of the vault for a model that reads them.

import { messageOf } from '#base/common/message-of.ts';
import type { PageBridge } from '#base/page/orvane-bridge.ts';
import type { LlmImage } from '#features/models/common/types.ts';
import { drawPdfPage } from '#vault/page/pdfs.ts';

const MIB = 1024 * 1024;
const PAGE_IMAGE_MAX_BYTES = 10 * MIB;
const NOTE_IMAGE_MAX_BYTES = 40 * MIB;
const UNCHANGED_MAX_BYTES = 2.5 * MIB;
const PDF_PAGE_SCALE = 2;
const LONGEST_SIDE = 2048;
const JPEG_QUALITY = 0.9;

export type TranscribeFailure = 'missing' | 'too-large' | 'heic' | 'format' | 'llm' | 'empty';

export class TranscribeError extends Error {
  override readonly name = 'TranscribeError';
  readonly code: TranscribeFailure;
  readonly detail: string | undefined;

  constructor(code: TranscribeFailure, detail?: string) {
    super(detail ?? code);
    this.code = code;
    this.detail = detail;
  }
}

/** One page to read; pages of a PDF count from 1. */
export type PageSource =
  { kind: 'pdf'; rel: string; page: number } | { kind: 'image'; rel: string };

/** The errors carry French texts that callers show. */
export async function loadPageImage({ vault }: PageBridge, source: PageSource): Promise<LlmImage> {
  if (source.kind === 'pdf') {
    const page = await drawPdfPage(vault, source.rel, source.page, PDF_PAGE_SCALE);
    if (!page?.data?.length) throw new Error('Page non rendue');
    const isSmall = page.data.length <= PAGE_IMAGE_MAX_BYTES;
    return llmImage(isSmall ? page.data : await reencodeAsJpeg(page.data, LONGEST_SIDE));
  }
  const file = await vault?.readBinary?.(source.rel, PAGE_IMAGE_MAX_BYTES);
  if (!file) throw new Error('Lecture de l’image impossible');
  if (!file.ok) {
    const isLarge = file.reason === 'too-large';
    throw new Error(isLarge ? 'Image trop volumineuse pour l’envoi' : 'Image introuvable');
  }
  if (!sniffImageType(file.bytes)) {
    throw new Error('Format d’image non pris en charge (PNG ou JPEG)');
  }
  return llmImage(file.bytes);
}

/** An image linked in a note, made smaller where that costs no word of it. */
export async function loadNoteImage(
  { vault }: PageBridge,
  rel: string,
  reencode: (bytes: Uint8Array) => Promise<Uint8Array>,
): Promise<LlmImage> {
  const file = await vault?.readBinary?.(rel, NOTE_IMAGE_MAX_BYTES);
  if (!file) throw new TranscribeError('missing');
  if (!file.ok) throw new TranscribeError(file.reason === 'too-large' ? 'too-large' : 'missing');
  const { bytes } = file;
  if (isHeic(bytes)) throw new TranscribeError('heic');
  if (sniffImageType(bytes) && bytes.length <= UNCHANGED_MAX_BYTES) return llmImage(bytes);
  const smaller = await reencode(bytes).catch((error: unknown) => {
    throw new TranscribeError('format', messageOf(error));
  });
  if (sniffImageType(smaller) !== 'image/jpeg') throw new TranscribeError('format');
  return llmImage(smaller);
}

export async function reencodeAsJpeg(
  bytes: Uint8Array,
  maxSide = LONGEST_SIDE,
): Promise<Uint8Array> {
  const image = await createImageBitmap(new Blob([bytes.slice()]));
  const factor = Math.min(1, maxSide / Math.max(image.width, image.height));
  const canvas = document.createElement('canvas');
  canvas.width = Math.max(1, Math.round(image.width * factor));
  canvas.height = Math.max(1, Math.round(image.height * factor));
  const context = canvas.getContext('2d');
  if (!context) throw new Error('canvas 2d indisponible');
  context.fillStyle = '#ffffff'; // what is transparent reads as paper
  context.fillRect(0, 0, canvas.width, canvas.height);
  context.drawImage(image, 0, 0, canvas.width, canvas.height);
  image.close();
  const encoded = await new Promise<Blob | null>((resolve) =>
    canvas.toBlob(resolve, 'image/jpeg', JPEG_QUALITY),
  );
  if (!encoded) throw new Error('encodage JPEG');
  return new Uint8Array(await encoded.arrayBuffer());
}

/** By its content; what the file is called says nothing. */
function sniffImageType(bytes: Uint8Array): LlmImage['mediaType'] | null {
  if ([137, 80, 78, 71].every((byte, index) => bytes[index] === byte)) return 'image/png';
  return bytes[0] === 255 && bytes[1] === 216 ? 'image/jpeg' : null;
}

function isHeic(bytes: Uint8Array): boolean {
  const brand = String.fromCharCode(...bytes.subarray(4, 12));
  return /^ftyp(?:heic|heix|hevc|heim|heis|mif1|msf1)$/.test(brand);
}

async function llmImage(bytes: Uint8Array): Promise<LlmImage> {
  const url = await new Promise<string>((resolve, reject) => {
    const reader = new FileReader();
    reader.onload = () => resolve(String(reader.result));
    reader.onerror = () => reject(reader.error);
    reader.readAsDataURL(new Blob([bytes.slice()]));
  });
  const mediaType = sniffImageType(bytes) ?? 'image/png';
  return { mediaType, data: url.slice(url.indexOf(',') + 1) };
}
