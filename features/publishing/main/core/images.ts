// Copies the pictures of published notes into a site, under names that say nothing about them.

import { decodedSource, findNamedFile, joinVaultPath } from '#vault/common/links/media-paths.ts';
import { baseName, parentPath } from '#vault/common/paths/entries.ts';
import { type CopiedImage, hasScheme, isPicture } from './links.ts';
import type { SiteOutput } from './output.ts';
import { forbiddenPath, isInsideVault, normalizePath } from './paths.ts';

export const MAX_IMAGE_BYTES = 15_000_000;

/** A picture of the vault, as PNG and without what cameras write into it. */
export interface SiteImage {
  /** Relative to the vault. */
  path: string;
  bytes: Uint8Array;
  /** In which it is shown, when that is not its own. */
  width?: number;
}

/** `pictures`: where all pictures of the vault lie, in lower case, for those that notes call by name. */
export function createImageCopier(
  images: readonly SiteImage[],
  output: SiteOutput,
  pictures: readonly string[] = [],
) {
  const known = new Map(images.map((image) => [keyOf(image.path), image]));
  const copied = new Map<SiteImage, string>();
  const missing = new Set<string>();

  const places = new Set(pictures);
  const namesakes = Map.groupBy(
    pictures.filter((path) => !/(?:^|\/)\./.test(path)),
    baseName,
  );

  /** As Orvane shows it: beside the note, else wherever a file of that name lies. */
  function pathOfNamed(name: string, beside: string): string {
    if (places.has(keyOf(beside))) return beside;
    const key = keyOf(name);
    return findNamedFile(key, namesakes.get(baseName(key)) ?? []) ?? beside;
  }

  /** Where it lies in the site; undefined for a picture that cannot be shown. */
  function copyImage(reference: string, fromPath: string): CopiedImage | undefined {
    if (hasScheme(reference)) return undefined;
    const written = decodedSource(reference);
    const folder = written.startsWith('/') ? '' : parentPath(fromPath);
    const beside = normalizePath(joinVaultPath(folder, written));
    const path = pathOfNamed(written, beside);
    if (!isInsideVault(path) || forbiddenPath(path) || !isPicture(path)) return undefined;
    const image = known.get(keyOf(path));
    if (!image) missing.add(path);
    if (!image || image.bytes.length > MAX_IMAGE_BYTES) return undefined;
    let address = copied.get(image);
    if (address === undefined) {
      address = `/${output.putImage(copied.size + 1, image.bytes)}`;
      copied.set(image, address);
    }
    return { address, width: image.width };
  }

  return { copyImage, copied, missing };
}

function keyOf(path: string): string {
  return normalizePath(path).toLowerCase();
}
