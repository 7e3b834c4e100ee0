// How much of a PDF is read or given back.

/** The largest PDF that is stored, read or shown. */
export const MAX_PDF_BYTES = 50 * 1024 * 1024;
export const MAX_PDF_PAGES = 1000;
/** Of one page as an image. */
export const MAX_PDF_PIXELS = 16_000_000;
/** Of one page as a PNG, or of all images of a document together. */
export const MAX_IMAGE_BYTES = 24 * 1024 * 1024;
export const MAX_TEXT_BYTES = 8 * 1024 * 1024;
export const MAX_INFO_LENGTH = 4096;
export const MAX_IMAGES = 80;
/** Smaller images are ornaments. */
export const SMALLEST_IMAGE_SIDE = 300;
