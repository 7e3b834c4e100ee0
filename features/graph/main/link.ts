// Finds out which notes link to each other, on the vault's threads: they rest now and then for others.

import { createPacer, inSlices } from '#base/main/slices.ts';
import { startWikilinkIndex } from '#vault/common/links/wikilinks.ts';
import { isIndexText } from '#vault/common/paths/index-infra.ts';
import {
  factsOf,
  type HandedNote,
  type HandedNotes,
  takeOver,
} from '#vault/main/catalogue/catalogued-note.ts';
import type { LinkedNote } from '../common/connect.ts';
import { PACKED_NOTES, packNotes } from '../common/packed.ts';
import { shownFacts } from './notes.ts';

/** The part of the graph that tells of the notes from place `from` up to `to`: see `packNotes`. */
export async function linkNotes(handed: HandedNotes, from: number, to: number): Promise<string> {
  const pacer = createPacer();
  const notes = takeOver(handed);
  const index = startWikilinkIndex();
  for (const { path } of notes) {
    index.add(path);
    if (pacer.isDue()) await pacer.rest();
  }
  const placeOf = new Map(notes.map(({ path }, place) => [path, place]));
  const texts: string[] = [];
  for (let at = from; at < Math.min(to, notes.length); at += PACKED_NOTES) {
    // Some at a time: all of a large vault would take a hundred megabytes.
    const linked = notes.slice(at, Math.min(at + PACKED_NOTES, to)).map(link);
    texts.push(await inSlices(packNotes(linked, placeOf)));
    if (pacer.isDue()) await pacer.rest();
  }
  return texts.join('\n');

  function link(note: HandedNote): LinkedNote {
    const { path, mtime } = note;
    const facts = factsOf(note);
    const shown = shownFacts(facts);
    // The table of contents that Orvane keeps leads to every note: nobody's backlink.
    const written = isIndexText(path, shown.frontmatter) ? [] : facts.links;
    const targets = new Set(written.map((link) => index.resolve(link, path)));
    targets.delete(null);
    targets.delete(path);
    const links = [...targets] as string[];
    return { id: path, ...shown, outgoing_links: links, mtime: mtime / 1000 };
  }
}
