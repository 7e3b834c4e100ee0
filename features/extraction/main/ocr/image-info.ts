// The size of a picture from its first bytes: one that is too large is refused before anything unpacks it.

export const MAX_OCR_IMAGE_BYTES = 40 * 1024 * 1024;
const MAX_OCR_IMAGE_PIXELS = 50_000_000;

export interface ImageInfo {
  type: 'png' | 'jpeg';
  width: number;
  height: number;
}

/** Why it is not read, in words for people; undefined when it can be. */
export function rejectImage(bytes: Buffer): string | undefined {
  if (bytes.length > MAX_OCR_IMAGE_BYTES) {
    return 'Image trop volumineuse pour la lecture du texte (maximum 40 Mo)';
  }
  const info = imageInfo(bytes);
  if (!info) return 'Format d’image non pris en charge par la lecture du texte (PNG ou JPEG)';
  const { width, height } = info;
  if (width * height <= MAX_OCR_IMAGE_PIXELS) return undefined;
  return `Image trop grande pour la lecture du texte (${width} × ${height} px)`;
}

/** Undefined for other formats, and for files that only begin like these. */
export function imageInfo(bytes: Buffer): ImageInfo | undefined {
  const info = pngInfo(bytes) ?? jpegInfo(bytes);
  return info && info.width > 0 && info.height > 0 ? info : undefined;
}

const PNG_SIGNATURE = Buffer.from('\x89PNG\r\n\x1a\n', 'latin1');

function pngInfo(bytes: Buffer): ImageInfo | undefined {
  if (bytes.length < 24 || !bytes.subarray(0, 8).equals(PNG_SIGNATURE)) return undefined;
  if (bytes.toString('latin1', 12, 16) !== 'IHDR') return undefined;
  return { type: 'png', width: bytes.readUInt32BE(16), height: bytes.readUInt32BE(20) };
}

/** Goes from segment to segment until one tells the size. */
function jpegInfo(bytes: Buffer): ImageInfo | undefined {
  if (bytes.length < 4 || bytes.readUInt16BE(0) !== 0xffd8) return undefined;
  let at = 2;
  while (at + 4 <= bytes.length) {
    if (bytes[at] !== 0xff) return undefined;
    const marker = bytes[at + 1]!;
    if (marker === 0xff) {
      at += 1; // filling
    } else if (marker === 0x01 || (marker >= 0xd0 && marker <= 0xd7)) {
      at += 2; // without a length
    } else if (marker === 0xd9 || marker === 0xda) {
      return undefined; // the picture itself, or its end
    } else {
      const length = bytes.readUInt16BE(at + 2);
      if (length < 2) return undefined;
      if (isFrameStart(marker)) {
        if (at + 9 > bytes.length) return undefined;
        const [height, width] = [bytes.readUInt16BE(at + 5), bytes.readUInt16BE(at + 7)];
        return { type: 'jpeg', width, height };
      }
      at += 2 + length;
    }
  }
  return undefined;
}

function isFrameStart(marker: number): boolean {
  return marker >= 0xc0 && marker <= 0xcf && ![0xc4, 0xc8, 0xcc].includes(marker);
}
