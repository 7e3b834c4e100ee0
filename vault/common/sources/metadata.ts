// What the sheet of a source says, whoever wrote it, and how an edit changes it without losing a word.

import { oneLine } from '#base/common/prose/cuts.ts';
import type { Language } from '#contract/texts/languages.ts';
import {
  firstFrontmatterValue,
  frontmatterField,
  noteYamlText,
  readSourceYear,
} from '../header/fields.ts';
import { frontmatterBody, frontmatterSpan, repairFrontmatter } from '../header/frontmatter.ts';
import { parseFrontmatter } from '../header/properties.ts';
import { type SourceMeta, sourceNoteMarkdown } from './sheets.ts';

export interface ReadSourceMeta {
  author?: string | undefined;
  year?: string | undefined;
  tags: string[];
  description?: string | undefined;
  cover?: string | undefined;
}

const AUTHOR_KEYS = ['author', 'auteur'];
const DESCRIPTION_KEYS = ['description', 'résumé', 'resume', 'summary', 'abstract'];
const COVER_KEYS = ['cover', 'image', 'couverture'];
const SHOWN_TAGS = 12;

/** `mostTags` defaults to as many as a panel shows. */
export function readSourceMeta(note: string, mostTags = SHOWN_TAGS): ReadSourceMeta {
  const yaml = noteYamlText(note);
  if (yaml === null) return { tags: [] };
  return {
    author: firstFrontmatterValue(yaml, AUTHOR_KEYS),
    year: readSourceYear(yaml),
    tags: readSourceTags(note).slice(0, mostTags),
    description: firstFrontmatterValue(yaml, DESCRIPTION_KEYS),
    cover: firstFrontmatterValue(yaml, COVER_KEYS),
  };
}

/** Each once, without its "#". */
export function readSourceTags(note: string): string[] {
  const entries = parseFrontmatter(note, Number.POSITIVE_INFINITY);
  const lists = entries.filter(({ key }) => /^tags?$/i.test(key));
  const tags = lists.find(({ values }) => values.length > 0)?.values ?? [];
  return [...new Set(tags.map((tag) => tag.replace(/^#/, '').trim()).filter(Boolean))];
}

/** What an edit decides; every other key belongs to the user or to other features. */
const MANAGED_KEYS = ['title', 'author', 'kind', 'tags', 'description'];

interface HeaderEntry {
  /** In lower case; null for what stands before the first key. */
  key: string | null;
  lines: string[];
}

/** A header that cannot be read stays as it is, and so does the note. */
export function mergeSourceFrontmatter(existing: string, meta: SourceMeta, lang: Language): string {
  const note = repairFrontmatter(existing)?.text ?? existing;
  const { kind, eol, yamlFrom, yamlTo, closeFrom } = frontmatterSpan(note);
  if (kind === 'malformed') return existing;
  const fresh = headerOf(sourceNoteMarkdown(meta, lang));
  if (kind !== 'ok') return `---\n${linesOf(fresh).join('\n')}\n---\n\n${note}`;

  const written = entriesIn(note.slice(yamlFrom, yamlTo).split(/\r?\n/).slice(0, -1));
  const known = new Set(written.map(({ key }) => key));
  const placed = new Set<string>();
  const kept = written.flatMap((entry): HeaderEntry[] => {
    const { key } = entry;
    if (key === null || !MANAGED_KEYS.includes(key)) return [entry];
    const next = fresh.find((entry) => entry.key === key);
    if (placed.has(key)) return [];
    const isUntouched = key !== 'tags' && shownText(entry) === (next && shownText(next));
    if (!isUntouched && !next) return [];
    placed.add(key);
    return [isUntouched || !next || haveSameValues(entry, next) ? entry : next];
  });
  const added = fresh.filter(({ key }) => key !== null && !placed.has(key) && !known.has(key));
  const header = linesOf([...kept, ...added])
    .map((line) => line + eol)
    .join('');
  return withTitle(note.slice(0, yamlFrom) + header + note.slice(closeFrom), meta.title);
}

function headerOf(sheet: string): HeaderEntry[] {
  return entriesIn((noteYamlText(sheet) ?? '').split('\n'));
}

function entriesIn(lines: readonly string[]): HeaderEntry[] {
  const entries: HeaderEntry[] = [];
  for (const line of lines) {
    const key = /^(\w[\w-]{0,80})[ \t]*:/.exec(line)?.[1]?.toLowerCase();
    if (key || entries.length === 0) entries.push({ key: key ?? null, lines: [line] });
    else entries.at(-1)!.lines.push(line);
  }
  return entries;
}

function linesOf(entries: readonly HeaderEntry[]): string[] {
  return entries.flatMap(({ lines }) => lines);
}

/** What a form shows of it: nothing of a list, which nobody meant to remove then. */
function shownText({ key, lines }: HeaderEntry): string | undefined {
  return frontmatterField(lines.join('\n'), key!);
}

/** However they are written: quoted or not, in one line or as a list. */
function haveSameValues(one: HeaderEntry, other: HeaderEntry): boolean {
  const [a, b] = [one, other].map(({ lines }) => {
    const header = ['---', ...lines, '---', ''].join('\n');
    return JSON.stringify(parseFrontmatter(header, Number.POSITIVE_INFINITY)[0]?.values ?? []);
  });
  return a === b;
}

/** Where the note begins with a heading, that is the title. */
function withTitle(note: string, title: string): string {
  const body = frontmatterBody(note);
  const heading = /^\s*# .*/.exec(body)?.[0];
  if (heading === undefined) return note;
  const start = note.length - body.length;
  const end = heading.endsWith('\r') ? '\r' : '';
  const blank = heading.slice(0, heading.indexOf('#'));
  return `${note.slice(0, start)}${blank}# ${oneLine(title)}${end}${body.slice(heading.length)}`;
}
