// Which notes link to which, for all who ask at the same time: worked out once, while the page draws.

import { runInSlices } from '#base/page/slices.ts';
import { type FollowedLinks, followLinks } from '../../common/note-index/followed-links.ts';
import type { NoteIndexManifest } from '../../common/note-index/model.ts';

let latest: { of: NoteIndexManifest; links: Promise<FollowedLinks> } | undefined;

export function indexLinks(manifest: NoteIndexManifest): Promise<FollowedLinks> {
  if (latest?.of !== manifest) latest = { of: manifest, links: runInSlices(followLinks(manifest)) };
  return latest.links;
}
