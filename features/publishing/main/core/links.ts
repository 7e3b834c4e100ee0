// Rewrites what a published note refers to: the only change that its text undergoes.
//
// A link to another published note stays or names it by its public id; everything else that a link could
// tell, its target, title and shown text, goes.

import type { Language } from '#contract/texts/languages.ts';
import { decodedSource } from '#vault/common/links/media-paths.ts';
import { buildWikilinkIndex } from '#vault/common/links/wikilinks.ts';
import { linkTarget, type Reference, referencesOf, splitInner } from '../../common/references.ts';

export { linkTarget };

/** Pictures that a site can show. */
const RASTER = /\.(?:png|jpe?g|gif|webp|avif|bmp)$/i;

export interface LinkLabels {
  unpublished: string;
  imageOmitted: string;
  externalImageOmitted: string;
}

export const LINK_LABELS: Readonly<Record<Language, LinkLabels>> = {
  fr: {
    unpublished: 'note non publiée',
    imageOmitted: 'image omise',
    externalImageOmitted: 'image externe omise',
  },
  en: {
    unpublished: 'unpublished note',
    imageOmitted: 'image omitted',
    externalImageOmitted: 'external image omitted',
  },
  es: {
    unpublished: 'nota no publicada',
    imageOmitted: 'imagen omitida',
    externalImageOmitted: 'imagen externa omitida',
  },
};

/** What the conversion asks about the vault. `Note` is whatever stands for a note of it. */
export interface LinkContext<Note> {
  resolveNote(target: string, fromPath: string): Note | undefined;
  /** Undefined for a note that is not published. */
  publicIdOf(note: Note): string | undefined;
  /** The note that readers of the site would reach, wherever the link stands. */
  readerResolve(text: string): string | null;
  /** The address of the copied picture. `isNamed`: it may lie anywhere in the vault. */
  copyImage(reference: string, fromPath: string, isNamed?: boolean): string | undefined;
  /** The address of the picture of a drawing. */
  visualImage(note: Note, fromPath: string): string | undefined;
  labels: LinkLabels;
}

export interface ConvertedNote<Note> {
  text: string;
  /** The published notes that it links to, in order, as often as it does. */
  targets: Note[];
  privateLinksRemoved: number;
}

export function convertNoteLinks<Note>(
  source: string,
  fromPath: string,
  context: LinkContext<Note>,
): ConvertedNote<Note> {
  const { labels } = context;
  const targets: Note[] = [];
  let privateLinksRemoved = 0;

  function removed(): string {
    privateLinksRemoved++;
    return labels.unpublished;
  }

  function converted(reference: Reference): string | undefined {
    if ('inner' in reference) {
      const isEmbed = reference.kind === 'embed';
      const { target, alias } = splitInner(reference.inner);
      return isEmbed && isRaster(target)
        ? picture(target, alias)
        : wikilink(reference.inner, isEmbed);
    }
    const { label, target } = reference;
    if (reference.kind !== 'linked-image') {
      return reference.kind === 'link' ? link(label, target) : image(label, target);
    }
    const shown = image(label, reference.image);
    const linked = link(shown, target) ?? `[${shown}](${target})`;
    return linked === labels.unpublished ? shown : linked; // the picture is no secret
  }

  function image(label: string, target: string): string {
    if (hasScheme(target)) return labels.externalImageOmitted;
    const address = context.copyImage(target, fromPath);
    return address ? `![${label}](${address})` : labels.imageOmitted;
  }

  function picture(target: string, alias = ''): string {
    const image = context.copyImage(target.trim(), fromPath, true);
    if (!image) return labels.imageOmitted;
    const width = /^\d{2,4}$/.test(alias.trim()) ? `|${alias.trim()}` : '';
    return `![Image${width}](${image})`;
  }

  /** Undefined for a link that stays as it is. */
  function link(label: string, href: string): string | undefined {
    const written = decodedSource(href);
    if (!/\.md(?:#|$)/i.test(written)) return undefined;
    const note = context.resolveNote(written.split('#', 1)[0]!, fromPath);
    const id = note && context.publicIdOf(note);
    if (note === undefined || id === undefined) return removed();
    targets.push(note);
    const address = id.toWellFormed().split('/').map(encodeURIComponent).join('/');
    return address === href ? undefined : `[${label}](${address})`;
  }

  function wikilink(inner: string, isEmbed: boolean): string | undefined {
    const { target, alias, separator } = splitInner(inner);
    const written = target.trim();
    if (written.startsWith('#')) return undefined; // a place in the same note
    const note = context.resolveNote(linkTarget(decodedSource(written)), fromPath);
    const id = note && context.publicIdOf(note);
    if (note === undefined || id === undefined) {
      const image = isEmbed && note !== undefined && context.visualImage(note, fromPath);
      return image ? `![Image](${image})` : removed();
    }
    if (!isEmbed) targets.push(note);
    if (context.readerResolve(written) === id) return undefined;
    const place = /[#^].*/s.exec(written)?.[0] ?? '';
    return `${isEmbed ? '!' : ''}[[${id}${place}${separator}${alias ?? written}]]`;
  }

  const kept: string[] = [];
  let done = 0;
  for (const reference of referencesOf(source)) {
    const text = converted(reference);
    if (text === undefined) continue;
    kept.push(source.slice(done, reference.start), text);
    done = reference.end;
  }
  return { text: kept.join('') + source.slice(done), targets, privateLinksRemoved };
}

/** What the embeds of a note show, in order, pictures aside. */
export function embedTargets(source: string): string[] {
  return [...referencesOf(source)].flatMap((reference) => {
    if (reference.kind !== 'embed') return [];
    const target = splitInner(reference.inner).target.trim();
    return isRaster(target) ? [] : [linkTarget(decodedSource(target))];
  });
}

/** How a reader of the site finds the note of a link; null when that depends on where the link stands. */
export function readerResolver(ids: readonly string[]): (text: string) => string | null {
  const index = buildWikilinkIndex(ids);
  return (text) => index.resolveUnique(text);
}

export function isRaster(path: string): boolean {
  return RASTER.test(path.trim());
}

export function hasScheme(reference: string): boolean {
  return /^[a-z\d+.-]+:/i.test(reference);
}
