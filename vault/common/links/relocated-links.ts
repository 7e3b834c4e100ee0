// The text of a note as it reads from another place: for copies, whose note stays where it is.

import { isMd, parentPath, withoutMd } from '../paths/entries.ts';
import { canonicalVaultPath } from '../paths/index-infra.ts';
import {
  ADDRESS_PATTERN,
  decodeAddress,
  parseAddress,
  relativePath,
  withPath,
} from './addresses.ts';
import { maskCodeSpans, unmaskCodeSpans } from './code-mask.ts';

/** `moves` are other notes that lie elsewhere for the copy, by their old paths. */
export function relocateLinks(
  text: string,
  from: string,
  to: string,
  moves: ReadonlyMap<string, string> = new Map(),
): string {
  const { text: masked, store } = maskCodeSpans(text);
  const moved = masked
    .replace(PATH_WIKILINK, (link, open: string, target: string, rest: string) => {
      const place = moves.get(`${canonicalVaultPath(withoutMd(target))}.md`);
      if (place === undefined) return link;
      return open + (isMd(target) ? place : withoutMd(place)) + rest;
    })
    .replace(ADDRESS, (link, written: string) => {
      const address = movedAddress(written, parentPath(from), parentPath(to), moves);
      return address === undefined ? link : `](${address})`;
    });
  return unmaskCodeSpans({ text: moved, store });
}

const PATH_WIKILINK =
  /(!?\[\[)\s*([^\]|#^\n]*\/[^\]|#^\n\\]*?)\s*((?:\\?\||#|\^)[^\]\n]*\]\]|\]\])/g;
const ADDRESS = new RegExp(`\\]\\((${ADDRESS_PATTERN})\\)`, 'g');
/** Not `example.com`. */
const FILE =
  /^\.\.?\/|\.(?:md|pdf|png|jpe?g|gif|webp|svg|avif|bmp|mp[34]|m4[av]|mov|webm|wav|ogg|canvas)$/i;

function movedAddress(
  written: string,
  folder: string,
  newFolder: string,
  moves: ReadonlyMap<string, string>,
): string | undefined {
  const parsed = parseAddress(written);
  if (!parsed) return undefined;
  const plain = decodeAddress(parsed.path);
  const isRooted = plain.startsWith('/');
  const meant = canonicalVaultPath(isRooted ? plain : `${folder}/${plain}`);
  const note = moves.get(meant) ?? withoutMd(moves.get(`${meant}.md`) ?? '');
  if (!note && (isRooted || folder === newFolder || !FILE.test(plain))) return undefined;
  const target = note || meant;
  return withPath(parsed, isRooted ? `/${target}` : relativePath(newFolder, target));
}
