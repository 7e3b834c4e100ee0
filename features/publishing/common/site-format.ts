// The two files that describe a published site, as its own page reads them. Whoever serves the site
// may have changed them, so nothing in them is taken for granted.

import { isRecord } from '#base/common/records.ts';
import { isLanguage, type Language } from '#contract/texts/languages.ts';

export interface SiteNote {
  id: string;
  /** Where the note lies in the site, as `notes/n00001.md`. */
  file: string;
  slug: string;
}

export interface PublishedSite {
  v: 1;
  title: string;
  description: string;
  lang: Language;
  notes: SiteNote[];
}

export interface PublishedGraph {
  nodes: { id: string; title: string }[];
  edges: { source: string; target: string }[];
}

/** What the reader's page holds in place of its texts, in the order in which they are filled in. */
export const TEMPLATE_TOKENS = [
  '__ORVANE_LANG__',
  '__ORVANE_BASE__',
  '__ORVANE_TITLE__',
  '__ORVANE_DESCRIPTION__',
] as const;

const FILE = /^notes\/n\d{5}\.md$/;
/** Lower-case words joined by hyphens, in folders. */
export const PAGE_SLUG = /^[a-z0-9]+(?:-[a-z0-9]+)*(?:\/[a-z0-9]+(?:-[a-z0-9]+)*)*$/;

/** The same value, once it is sure what it is. */
export function validateSiteJson(value: unknown): PublishedSite {
  if (!isRecord(value) || value.v !== 1 || !areTexts(value.title, value.description)) {
    throw new Error('site.json invalide');
  }
  if (!isLanguage(value.lang)) throw new Error('site.json : langue invalide');
  if (!Array.isArray(value.notes)) throw new Error('site.json : notes absentes');
  const known = new Set<unknown>();
  for (const note of value.notes as unknown[]) {
    if (!isRecord(note) || !areTexts(note.id, note.file, note.slug)) {
      throw new Error('site.json : note invalide');
    }
    if (!FILE.test(String(note.file)) || !PAGE_SLUG.test(String(note.slug))) {
      throw new Error('site.json : chemin inattendu');
    }
    if (known.has(note.id)) throw new Error('site.json : identifiant en double');
    known.add(note.id);
  }
  return value as unknown as PublishedSite;
}

/** Every note that the graph names is one of the site. */
export function validateGraphJson(value: unknown, { notes }: PublishedSite): PublishedGraph {
  if (!isRecord(value) || !Array.isArray(value.nodes) || !Array.isArray(value.edges)) {
    throw new Error('graph.json invalide');
  }
  const known = new Set<unknown>(notes.map(({ id }) => id));
  for (const node of value.nodes as unknown[]) {
    if (!isRecord(node) || !known.has(node.id) || !areTexts(node.title)) {
      throw new Error('graph.json : nœud invalide');
    }
  }
  for (const edge of value.edges as unknown[]) {
    if (!isRecord(edge) || !known.has(edge.source) || !known.has(edge.target)) {
      throw new Error('graph.json : arête invalide');
    }
  }
  return value as unknown as PublishedGraph;
}

function areTexts(...values: unknown[]): boolean {
  return values.every((value) => typeof value === 'string');
}
