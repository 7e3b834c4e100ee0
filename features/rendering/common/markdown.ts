// A note's Markdown as the HTML that people read: the same in pages and when publishing.
//
// Every character is escaped, and all markup is built here: what an author types never becomes a
// tag. Links, formulas and drawings are still; the page that shows them brings them to life.

import { addressInVault } from '#vault/common/links/addresses.ts';
import { type NodeMap, wikilinkIndexFor } from '#vault/common/links/wikilinks.ts';
import { isMd } from '#vault/common/paths/entries.ts';
import { renderBlocks } from './blocks.ts';
import { readBody } from './body.ts';
import type { Rendering } from './inline.ts';

/** The notes that exist, by path. */
export interface KnownNotes extends NodeMap {
  has(id: string): boolean;
}

export interface RenderMarkdownOpts {
  /** Shows a single line break in a paragraph. Defaults to false. */
  breaks?: boolean;
  /** The note's folder, from which its media are found. Defaults to the vault's root. */
  assetBase?: string | null;
  /** Whether the page opens such a file, which is no note. Defaults to none. */
  opensFile?(path: string): boolean;
}

/** `text` is the whole note; its header is left out. Without known notes no link is broken. */
export function renderMarkdown(
  text: string,
  notes: KnownNotes | null = null,
  { breaks, assetBase, opensFile }: RenderMarkdownOpts = {},
): string {
  const { lines, tape } = readBody(text);
  const leadsToNote = noteFinder(notes);
  const leadsInside = (path: string) =>
    (isMd(path) ? leadsToNote(path) : opensFile?.(path)) === true;
  return renderBlocks(lines, {
    tape,
    breaks: breaks === true,
    assetBase: assetBase ?? '',
    leadsToNote,
    fileAt: (address) =>
      notes ? addressInVault(address, assetBase ?? '', leadsInside) : undefined,
  });
}

/** Tells whether a wikilink leads to a note; the index is taken once, at the first link. */
export function noteFinder(notes: KnownNotes | null): Rendering['leadsToNote'] {
  let index: ReturnType<typeof wikilinkIndexFor> | undefined;
  return (target) => {
    if (notes === null || notes.has(target) || target.startsWith('#')) return true;
    index ??= wikilinkIndexFor(notes);
    return index.resolve(target) !== null;
  };
}
