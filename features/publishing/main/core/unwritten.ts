// Links to notes that nobody has written yet. To readers of a site they are words, and stay.

import { decodeEntities } from '#features/extraction/common/markup.ts';
import { decodedSource } from '#vault/common/links/media-paths.ts';
import { aliasesOfNode, findWikilinks, linkedNameKey } from '#vault/common/links/wikilinks.ts';
import { pathAndFolders } from '#vault/common/paths/vault-path.ts';
import { referencesOf } from '../../common/references.ts';
import { findTelling } from '../scan/scan.ts';
import type { PrivateNote, ScanContext } from '../scan/types.ts';
import { asWikilink } from './links.ts';
import type { NoteResolver } from './resolution.ts';
import type { NoteRecord, PublishedNote } from './selection.ts';

export interface UnwrittenSearch {
  /** The whole vault. */
  notes: readonly NoteRecord[];
  published: readonly PublishedNote[];
  resolver: NoteResolver<NoteRecord>;
  privateNotes: readonly PrivateNote[];
  context: ScanContext;
}

/** What stands between the brackets of those that tell nothing private. */
export function findUnwrittenLinks(search: UnwrittenSearch): ReadonlySet<string> {
  const { notes, published, resolver, privateNotes, context } = search;
  const isPrivateName = createNameGuard(notes, published);
  const leadsNowhere = (link: string, path: string) => {
    const name = decodedSource(link);
    return !name.includes('/') && !isPrivateName(name) && !resolver.byName(link, path);
  };
  const links = published.flatMap(({ path, source }) =>
    [...findWikilinks(source), ...fileLinksIn(source)].filter((link) => leadsNowhere(link, path)),
  );
  // Words that were a link would stop the whole site, as "Paul Smith" does when a private note is called "Paul".
  const telling = findTelling(new Map(links.map((link) => [link, [link]])), privateNotes, context);
  return new Set(links.filter((link) => !telling.has(link)));
}

function fileLinksIn(source: string): string[] {
  return referencesOf(source).flatMap((reference) =>
    reference.kind === 'link' ? asWikilink(reference.label, decodeEntities(reference.target)) : [],
  );
}

const FIRST_HEADING = /^ {0,3}# (.+)/m;

/** Knows what people may call notes that stay private, and the folders in which nothing is published. */
function createNameGuard(notes: readonly NoteRecord[], published: readonly PublishedNote[]) {
  const open = new Set(published.flatMap(({ path }) => pathAndFolders(path)));
  const names = notes
    .filter(({ path }) => !open.has(path))
    .flatMap(({ path, source, header }) => [
      ...pathAndFolders(path).filter((place) => !open.has(place)),
      ...[header.title ?? '', FIRST_HEADING.exec(source)?.[1] ?? ''],
      ...aliasesOfNode({ frontmatter: header }),
    ]);
  const keys = new Set(names.map(linkedNameKey));
  return (name: string) => keys.has(linkedNameKey(name));
}
