// The sheet of a source: a note in the source's own folder that says what it is and who made it.

import { oneLine } from '#base/common/prose/cuts.ts';
import type { Language } from '#contract/texts/languages.ts';
import { yamlScalar } from '../header/properties.ts';

export const SOURCE_NOTE_NAME = '_source.md';

export type SourceKind = 'book' | 'article' | 'mental-model' | 'lens' | 'project';

export interface SourceOrigin {
  kind: 'pdf' | 'link' | 'text';
  /** The path of the file, or the address. */
  ref?: string | undefined;
}

export interface SourceMeta {
  title: string;
  kind: SourceKind;
  author?: string | undefined;
  /** A path in the vault, or an address. */
  cover?: string | undefined;
  /** YYYY-MM-DD. */
  created?: string | undefined;
  origin?: SourceOrigin | undefined;
  tags?: readonly string[] | undefined;
  description?: string | undefined;
}

/** They tell a sheet from the notes around it. */
export const SHEET_TAGS: readonly string[] = ['Bibliothèque', 'source'];

interface SheetWords {
  byAuthor(author: string): string;
  generic: string;
  originLink(ref: string): string;
  originPdf(ref: string): string;
  originText: string;
  autogen: string;
}

/** What a sheet says, in the language of the notes. */
export const SOURCE_NOTE_TEXTS: Readonly<Record<Language, SheetWords>> = {
  fr: {
    byAuthor: (author) => `> Source de **${author}** ajoutée à la Bibliothèque.`,
    generic: '> Source ajoutée à la Bibliothèque.',
    originLink: (ref) => `> Origine : [${ref}](${ref})`,
    originPdf: (ref) => `> Origine : PDF \`${ref}\``,
    originText: '> Origine : texte collé.',
    autogen: "*Note d'index auto-générée — édite librement.*",
  },
  en: {
    byAuthor: (author) => `> Source by **${author}** added to the Library.`,
    generic: '> Source added to the Library.',
    originLink: (ref) => `> Origin: [${ref}](${ref})`,
    originPdf: (ref) => `> Origin: PDF \`${ref}\``,
    originText: '> Origin: pasted text.',
    autogen: '*Auto-generated index note — edit freely.*',
  },
  es: {
    byAuthor: (author) => `> Fuente de **${author}** añadida a la Biblioteca.`,
    generic: '> Fuente añadida a la Biblioteca.',
    originLink: (ref) => `> Origen: [${ref}](${ref})`,
    originPdf: (ref) => `> Origen: PDF \`${ref}\``,
    originText: '> Origen: texto pegado.',
    autogen: '*Nota de índice autogenerada — edítala libremente.*',
  },
};

/** `body` is a summary; without one the sheet says in a line or two where the source comes from. */
export function sourceNoteMarkdown(
  meta: SourceMeta,
  lang: Language,
  body = '',
  sheetTags = SHEET_TAGS,
): string {
  const words = SOURCE_NOTE_TEXTS[lang] ?? SOURCE_NOTE_TEXTS.fr;
  const paragraphs = body.trim() === '' ? introduction(meta, words) : [body.trim()];
  return [
    ...headerLines(meta, sheetTags),
    ...[`# ${oneLine(meta.title)}`, ...paragraphs, words.autogen].join('\n\n').split('\n'),
    '',
  ].join('\n');
}

function headerLines(meta: SourceMeta, sheetTags: readonly string[]): string[] {
  const { title, author, kind, cover, created, origin, tags = [], description } = meta;
  const further = new Set(tags.map((tag) => tag.trim()).filter(Boolean));
  for (const tag of sheetTags) further.delete(tag);
  const allTags = [...sheetTags, ...[...further].map(yamlScalar)];
  const scalar = (key: string, value: string | undefined) =>
    value ? [`${key}: ${yamlScalar(value)}`] : [];
  return [
    ...['---', `title: ${yamlScalar(title)}`, ...scalar('author', author), `kind: ${kind}`],
    ...scalar('cover', cover),
    ...(created ? [`created: ${created}`] : []),
    ...(origin ? [`origin: ${origin.kind}`, ...scalar('source_ref', origin.ref)] : []),
    ...(allTags.length > 0 ? ['tags:', ...allTags.map((tag) => `  - ${tag}`)] : []),
    ...[...scalar('description', description), '---'],
  ];
}

function introduction({ author, origin, description }: SourceMeta, words: SheetWords): string[] {
  return [
    author ? words.byAuthor(author) : words.generic,
    ...(origin ? originLine(origin, words) : []),
    ...(description ? [description] : []),
  ];
}

function originLine({ kind, ref }: SourceOrigin, words: SheetWords): string[] {
  if (kind === 'text') return [words.originText];
  if (!ref) return [];
  return [kind === 'pdf' ? words.originPdf(ref) : words.originLink(ref)];
}
