// Finds out which notes link to each other, on the vault's threads: they rest now and then for others.

import { createPacer, inSlices } from '#base/main/slices.ts';
import { startWikilinkIndex } from '#vault/common/links/wikilinks.ts';
import { INDEX_NOTE_PATH } from '#vault/common/paths/index-infra.ts';
import { factsOf, type HandedNotes, takeOver } from '#vault/main/catalogue/catalogued-note.ts';
import type { LinkedNote } from '../common/connect.ts';
import { packNotes } from '../common/packed.ts';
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
  const linked: LinkedNote[] = [];
  for (const note of notes.slice(from, to)) {
    const { path, mtime } = note;
    const facts = factsOf(note);
    const shown = shownFacts(facts);
    // The table of contents that Orvane keeps leads to every note: nobody's backlink.
    const isContents = path === INDEX_NOTE_PATH && shown.frontmatter.role === 'system';
    const links = isContents ? [] : facts.links;
    const targets = new Set(links.map((link) => index.resolve(link, path)));
    targets.delete(null);
    targets.delete(path);
    linked.push({
      id: path,
      ...shown,
      outgoing_links: [...targets] as string[],
      mtime: mtime / 1000,
    });
    if (pacer.isDue()) await pacer.rest();
  }
  const placeOf = new Map(notes.map(({ path }, place) => [path, place]));
  return inSlices(packNotes(linked, placeOf));
}
