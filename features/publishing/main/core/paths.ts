// What the path of a note says about publishing it, and what its page is called.

import { plainSlug } from '#base/common/prose/letters.ts';
import { normalizePath, withoutMd } from '#vault/common/paths/entries.ts';
import { isIndexInfra } from '#vault/common/paths/index-infra.ts';
import { agentEntryPath, chatsPath, forbiddenPath } from '#vault/common/structure/private-notes.ts';

export { chatsPath, forbiddenPath, normalizePath };

/** The longest name of a page: hosts refuse long paths. */
const LONGEST_SLUG = 180;

/** Stays inside the vault. For paths read from the disk: there `Q: why.md` is a name like any other. */
export function isInsideVault(path: string): boolean {
  return (
    !/^[\\/]/.test(path) &&
    segmentsOf(path).every((segment) => segment !== '' && segment !== '.' && segment !== '..')
  );
}

/** The same for a path that a page sent, which might name a drive. */
export function safePath(path: string): boolean {
  return isInsideVault(path) && !/^[a-z]:/i.test(path);
}

/** Written by Orvane from other notes, or its state. In `.orvane/` lies what it knows of its user. */
export function derivedPath(path: string): boolean {
  const known = normalizePath(path);
  if (/^(?:_wiki\/|_orvane-visuals\/|_index\.md$|(?:.*\/)?_source\.md$)/is.test(known)) return true;
  return isIndexInfra(known) && !/^\.orvane\//i.test(known) && !agentEntryPath(known);
}

/** What a folder or note is called in an address. */
export function slugSegment(name: string): string {
  return plainSlug(name) || 'note';
}

/** An address inside the site for each public id, in the same order. */
export function pageSlugs(ids: readonly string[]): string[] {
  const taken = new Set<string>();
  return ids.map((id) => {
    const name = withoutMd(id).split('/').map(slugSegment).join('/');
    let slug = cutSlug(name, '');
    for (let number = 2; taken.has(slug); number++) slug = cutSlug(name, `-${number}`);
    taken.add(slug);
    return slug;
  });
}

/** The address of a site, ending in a slash. */
export function normalizeBaseUrl(raw: string): string {
  const url = URL.parse(raw.trim());
  const isPlain =
    url !== null &&
    /^https?:$/.test(url.protocol) &&
    !/[?#]/.test(raw) &&
    url.username + url.password === '';
  if (!isPlain) throw new Error(`Adresse publique invalide : ${raw}`);
  return url.href.endsWith('/') ? url.href : `${url.href}/`;
}

function cutSlug(name: string, suffix: string): string {
  return name.slice(0, LONGEST_SLUG - suffix.length).replace(/[-/]+$/, '') + suffix;
}

function segmentsOf(path: string): string[] {
  return normalizePath(path).split('/');
}
