// The name under which a site can be reached, and how a title becomes one.

import type { PublishTarget } from '#contract/channels/publish.ts';
import { ancestorsOf, baseName, parentPath } from '#vault/common/paths/entries.ts';

/** A site's address is its slug, a dot and this. No such domain can exist: there is no service yet. */
export const SITES_DOMAIN = 'sites.orvane.invalid';

/** The service that takes the sites. Notes must never reach a stranger's: this one cannot exist either. */
export const DEFAULT_PUBLISH_API_URL = 'https://publish.orvane.invalid';

const SHORTEST = 3;
const LONGEST = 40;

/** Stands in for a name without a single Latin letter or digit. */
export const SLUG_FALLBACK = 'site';

/** Letters that Unicode does not take apart. */
const LATIN_EXTRA: Readonly<Record<string, string>> = {
  œ: 'oe',
  æ: 'ae',
  ß: 'ss',
  ø: 'o',
  đ: 'd',
  ł: 'l',
  þ: 'th',
  ð: 'd',
  ı: 'i',
};

export function isValidSlug(value: unknown): value is string {
  if (typeof value !== 'string' || value.length < SHORTEST || value.length > LONGEST) return false;
  return /^[a-z0-9]+(?:-[a-z0-9]+)*$/.test(value);
}

/** May be empty. */
export function slugify(name: string): string {
  return name
    .normalize('NFKD')
    .replace(/[\u0300-\u036f]/g, '')
    .toLowerCase()
    .replace(/[œæßøđłþðı]/g, (letter) => LATIN_EXTRA[letter]!)
    .replace(/[^a-z0-9]+/g, '-')
    .replace(/^-|-$/g, '');
}

/** Always valid. */
export function proposeSlugBase(name: string): string {
  const slug = clip(slugify(name), LONGEST);
  if (slug === '') return SLUG_FALLBACK;
  return slug.length < SHORTEST ? `${slug}-${SLUG_FALLBACK}` : slug;
}

/** The base, then the base with a number, for when others are taken. */
export function slugCandidates(base: string, count: number): string[] {
  const candidates = new Set<string>();
  for (let number = 1; candidates.size < count && number <= count + 1; number++) {
    const suffix = number === 1 ? '' : `-${number}`;
    const slug = clip(base, LONGEST - suffix.length) + suffix;
    if (isValidSlug(slug)) candidates.add(slug);
  }
  return [...candidates];
}

/** The deepest folder that holds all of these notes, as the first one spells it; empty for the vault. */
export function commonFolder(paths: readonly string[]): string {
  const [first = '', ...others] = paths;
  const folders = others.map((path) => `${parentPath(path)}/`.toLowerCase());
  const shared = ancestorsOf(first).filter((folder) =>
    folders.every((other) => other.startsWith(`${folder}/`.toLowerCase())),
  );
  return shared.at(-1) ?? '';
}

/** What a site is called: its folder, or its only or first note. */
export function targetName(target: PublishTarget, titleOf: (path: string) => string): string {
  if (target.kind === 'selection') {
    const folder = commonFolder(target.paths);
    return folder === '' ? titleOf(target.paths[0] ?? '') : baseName(folder);
  }
  if (target.kind === 'note') return titleOf(target.path);
  return baseName(target.path.replace(/\/+$/, '')) || target.path;
}

/** Cuts between words, unless that would leave too little. */
function clip(slug: string, longest: number): string {
  if (slug.length <= longest) return slug;
  const start = slug.slice(0, longest);
  const hyphen = start.lastIndexOf('-');
  const cutsWord = slug[longest] !== '-';
  const isLongEnough = hyphen >= Math.max(SHORTEST, Math.floor(longest / 2));
  return (cutsWord && isLongEnough ? start.slice(0, hyphen) : start).replace(/-+$/, '');
}
