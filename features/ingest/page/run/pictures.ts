// Brings the pictures of a document to the notes that come from the pages around them.

import { getOrvane } from '#base/page/orvane-bridge.ts';
import { whenPdfsAllow } from '#vault/page/pdfs.ts';
import type { SourceChunk } from '../../common/chunks.ts';
import {
  assignImagesToNotions,
  chunkPageRanges,
  dropRepeatedImages,
  dropSmallSquareImages,
  type SourceImage,
} from '../../common/illustrations.ts';
import type { NotionNote } from '../../common/notion.ts';
import type { NotionInput } from '../../common/placement.ts';
import { chunkIndexes } from '../../common/quotes.ts';
import { pageStartOffsets } from '../../common/source-index.ts';
import { type RunContext, writeBeside } from './context.ts';

/** For each notion. Never rejects: a note is whole without pictures. */
export async function illustrateNotions(
  notions: readonly NotionInput[],
  source: {
    text: string;
    chunks: readonly SourceChunk[];
    pageTexts: readonly string[];
    images: readonly SourceImage[];
    /** Pictures that lie there already. */
    known: number;
  },
  context: RunContext,
): Promise<NotionNote['images'][]> {
  const none = notions.map(() => []);
  if (source.images.length === 0 || source.pageTexts.length === 0) return none;
  try {
    const { text, chunks, pageTexts, images } = source;
    const kept = dropSmallSquareImages(dropRepeatedImages(images, pageTexts));
    const pages = chunkPageRanges(
      text,
      chunks.map((chunk) => chunk.text),
      pageStartOffsets(text, pageTexts),
    );
    const notionChunks = notions.map(({ claims }) => claims.flatMap(chunkIndexes));
    const assigned = assignImagesToNotions(kept, notionChunks, pages);
    let number = source.known;
    const written: { alt: string; path: string }[][] = [];
    for (const own of assigned) {
      const shown: { alt: string; path: string }[] = [];
      for (const { page, data } of own) {
        const name = `p${String(page).padStart(3, '0')}-${++number}.png`;
        const path = `${context.places.pictures}/${name}`;
        if (await writePicture(path, data, context)) {
          shown.push({ path: `/${path}`, alt: `p. ${page} — ${context.label}` });
        }
      }
      written.push(shown);
    }
    const count = written.flat().length;
    console.info(
      `[ingest] illustrations : ${images.length} extraites → ${kept.length} après dédup → ${count} rattachées`,
    );
    return written;
  } catch (error) {
    console.warn('[ingest] rattachement des illustrations ignoré (notes saines):', error);
    return none;
  }
}

async function writePicture(path: string, data: Uint8Array, context: RunContext): Promise<boolean> {
  const { guard, harness } = context;
  const writer = { harness, guard: () => guard(true) }; // the notes that show it are kept after a stop
  try {
    return await writeBeside(writer, path, (vault, by) => vault.writeBinary?.(path, data, by));
  } catch (error) {
    console.warn(`[ingest] écriture illustration échouée (${path}):`, error);
    return false;
  }
}

/** Of a PDF; a document without any is none the worse. The pages of a scan are no pictures. */
export async function readPdfImages(
  path: string,
): Promise<{ images: readonly SourceImage[]; cover?: Uint8Array }> {
  try {
    const found = await whenPdfsAllow(async () => getOrvane()?.vault?.extractPDFImages?.(path));
    const cover = found?.cover?.data;
    const images = (found?.images ?? []).filter(({ isWholePage }) => !isWholePage);
    return { images, ...(cover && { cover }) };
  } catch (error) {
    console.warn('[ingest] extraction images PDF ignorée (repli SVG):', error);
    return { images: [] };
  }
}
