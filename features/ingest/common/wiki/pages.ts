// The pages that the wiki should have: one for each family of notes, and one for each note that many
// others lead to. A page keeps its id as long as what it grew from is there.

import { fnv1a32 } from '#base/common/fnv1a.ts';
import { parseRecord } from '#base/common/parse-json.ts';
import { oneLine } from '#base/common/prose/cuts.ts';
import { plainSlug } from '#base/common/prose/letters.ts';
import { isRecord } from '#base/common/records.ts';
import type { Archetype, DomainRecord, DomainSelection } from '#features/graph/common/domains.ts';
import { indexEntryAt, type NoteIndexManifest } from '#vault/common/note-index/model.ts';
import { baseName, noteBaseName, parentPath, withoutMd } from '#vault/common/paths/entries.ts';
import { stripNamePrefix } from '#vault/common/structure/system-notes.ts';
import type { TensionRecord } from '#vault/common/tensions.ts';

export const WIKI_FOLDERS = { domain: 'domains', concept: 'concepts', entity: 'entities' } as const;
export type WikiKind = keyof typeof WIKI_FOLDERS;

export interface WikiPage {
  id: string;
  title: string;
  kind: WikiKind;
  /** Vault paths. */
  members: string[];
  /** Empty until somebody wrote one. */
  summary: string;
  /** Ids of related pages. */
  crossRefs: string[];
  /** What the page grew from, then the sources of its notes. */
  provenance: string[];
  /** Open tensions, one a line. */
  contradictions: string[];
  /** Milliseconds since the epoch. */
  updatedAt: number;
  /** Changes with the texts of the members. */
  membersSig: string;
  /** `membersSig` as it was when the summary was written. */
  summarySig?: string;
}

export interface WikiManifest {
  version: 1;
  generatedAt: number;
  archetype: Archetype;
  pages: WikiPage[];
}

export interface WikiPlan {
  pages: WikiPage[];
  /** Notes that belong to no family. */
  uncovered: number;
}

export const CONCEPT_MIN_REFS = 4;
export const CROSSREF_MIN_WEIGHT = 2;
const MOST_CONCEPTS = 40;
const MOST_DOMAIN_REFS = 5;
const MOST_REFS = 7;
const SLUG_CHARS = 64;

interface Draft {
  kind: 'domain' | 'concept';
  title: string;
  anchor: string;
  members: string[];
  /** The family that it is, or that its note lies in. */
  cell: string | undefined;
}

export function planWikiPages(
  manifest: NoteIndexManifest,
  families: DomainSelection,
  { now, tensions, known }: { now: number; tensions: readonly TensionRecord[]; known: WikiPage[] },
): WikiPlan {
  const drafts = [...families.domains.map(domainDraft), ...conceptDrafts(families)];
  const ids = assignIds(drafts, known);
  const refs = crossReferences(drafts, ids, families);
  const pages = drafts.map((draft): WikiPage => {
    const { kind, title, anchor, members } = draft;
    return {
      id: ids.get(draft)!,
      title,
      kind,
      members,
      summary: '',
      crossRefs: refs.get(draft) ?? [],
      provenance: [anchor, ...sourceFamilies(members, manifest)],
      contradictions: tensionLines(members, tensions),
      updatedAt: now,
      membersSig: contentSignature(title, members, manifest),
    };
  });
  pages.sort(
    (a, b) =>
      kindRank(a) - kindRank(b) ||
      b.members.length - a.members.length ||
      a.title.localeCompare(b.title) ||
      (a.id < b.id ? -1 : 1),
  );
  const covered = new Set(families.domains.flatMap((family) => family.ids));
  return { pages, uncovered: families.notes.filter(({ id }) => !covered.has(id)).length };
}

function domainDraft({ key, label, ids, source, why }: DomainRecord): Draft {
  const anchor =
    source === 'folder' ? `folder:${key === 'root' ? '/' : key}` : `${source}:${why.hubId ?? key}`;
  return {
    kind: 'domain',
    title: cleanWikiTitle(label),
    anchor,
    members: [...ids].sort(),
    cell: key,
  };
}

/** The notes that most others lead to; those that gather a family have its page. */
function conceptDrafts({ notes, edges, domains, cellOf }: DomainSelection): Draft[] {
  const neighbours = new Map(notes.map(({ id }) => [id, new Set<string>()]));
  for (const { source, target } of edges) {
    neighbours.get(source)?.add(target);
    neighbours.get(target)?.add(source);
  }
  const titles = new Map(notes.map(({ id, title }) => [id, title]));
  const hubs = new Set(domains.map(({ why }) => why.hubId));
  return [...neighbours]
    .filter(([id, near]) => near.size >= CONCEPT_MIN_REFS && !hubs.has(id))
    .sort(([a, nearA], [b, nearB]) => nearB.size - nearA.size || (a < b ? -1 : 1))
    .slice(0, MOST_CONCEPTS)
    .map(([id, near]) => ({
      kind: 'concept',
      title: cleanWikiTitle(titles.get(id) || stripNamePrefix(noteBaseName(id))),
      anchor: `concept:${id}`,
      members: [id, ...[...near].sort()],
      cell: cellOf.get(id),
    }));
}

function assignIds(drafts: readonly Draft[], known: readonly WikiPage[]): Map<Draft, string> {
  const keptIds = new Map<string, string>();
  for (const { kind, provenance, id } of known) {
    const anchor = provenance.find((origin) => /^(?:moc|folder|cluster|concept):/.test(origin));
    const key = `${kind} ${anchor}`;
    if (anchor !== undefined && !keptIds.has(key)) keptIds.set(key, id);
  }
  const ids = new Map<Draft, string>();
  const taken = new Set<string>();
  const give = (draft: Draft, id: string) => {
    ids.set(draft, id);
    taken.add(id);
  };
  const sorted = [...drafts].sort(
    (a, b) =>
      (a.kind === b.kind ? 0 : a.kind < b.kind ? -1 : 1) ||
      a.title.localeCompare(b.title) ||
      (a.anchor < b.anchor ? -1 : 1),
  );
  for (const draft of sorted) {
    const kept = keptIds.get(`${draft.kind} ${draft.anchor}`);
    if (kept !== undefined && !taken.has(kept)) give(draft, kept);
  }
  for (const draft of sorted.filter((one) => !ids.has(one))) {
    const id = `${draft.kind}/${wikiSlug(draft.title)}`;
    let free = id;
    for (let n = 2; taken.has(free); n++) free = `${id}-${n}`;
    give(draft, free);
  }
  return ids;
}

function crossReferences(
  drafts: readonly Draft[],
  ids: ReadonlyMap<Draft, string>,
  { edges, cellOf }: DomainSelection,
): Map<Draft, string[]> {
  const domains = new Map(drafts.filter(isDomain).map((draft) => [draft.cell, draft]));
  const near = new Map<Draft, Map<Draft, number>>();
  for (const { source, target, weight = 1 } of edges) {
    const [a, b] = [source, target].map((id) => domains.get(cellOf.get(id)));
    if (!a || !b || a === b) continue;
    for (const [from, to] of [[a, b] as const, [b, a] as const]) {
      const weights = near.get(from) ?? new Map<Draft, number>();
      near.set(from, weights.set(to, (weights.get(to) ?? 0) + weight));
    }
  }
  const refs = new Map<Draft, string[]>();
  for (const draft of drafts) {
    const own = domains.get(draft.cell);
    if (!isDomain(draft)) {
      refs.set(draft, own ? [ids.get(own)!] : []);
      continue;
    }
    const related = [...(near.get(draft) ?? [])]
      .filter(([, weight]) => weight >= CROSSREF_MIN_WEIGHT)
      .map(([other, weight]) => ({ id: ids.get(other)!, weight }))
      .sort((a, b) => b.weight - a.weight || (a.id < b.id ? -1 : 1))
      .slice(0, MOST_DOMAIN_REFS);
    const concepts = drafts
      .filter((other) => !isDomain(other) && other.cell === draft.cell)
      .map((other) => ids.get(other)!)
      .sort();
    refs.set(draft, [...related.map(({ id }) => id), ...concepts].slice(0, MOST_REFS));
  }
  return refs;
}

function isDomain({ kind }: Draft): boolean {
  return kind === 'domain';
}

function kindRank({ kind }: WikiPage): number {
  return kind === 'domain' ? 0 : 1;
}

const INVISIBLE = /[\ufe00-\ufe0f\u200b-\u200d\u2060]/g;

/** Of a map of contents, what it is about. */
export function cleanWikiTitle(label: string): string {
  const bare = label
    .replace(INVISIBLE, '')
    .replace(/\[\[(?:[^\]|]*\|)?([^\]]*)\]\]/g, '$1')
    .trim()
    .replace(/^map[ _-]of[ _-]contents?\b[\s:—–-]*/i, '')
    .replace(/^moc\b[\s:—–-]*/i, '');
  return oneLine(bare) || label.replace(INVISIBLE, '').trim() || 'page';
}

function wikiSlug(title: string): string {
  return plainSlug(title).slice(0, SLUG_CHARS).replace(/-$/, '') || 'page';
}

export function wikiPagePath(id: string): string {
  const at = id.indexOf('/');
  const folder = at > 0 && WIKI_FOLDERS[id.slice(0, at) as WikiKind];
  return `_wiki/${folder || WIKI_FOLDERS.domain}/${id.slice(at + 1)}.md`;
}

function tensionLines(members: readonly string[], tensions: readonly TensionRecord[]): string[] {
  const own = new Set(members);
  const lines = tensions
    .filter(({ a, b, resolved }) => !resolved && (own.has(a) || own.has(b)))
    .map(({ a, b, reason }) => {
      const pair = `[[${withoutMd(a)}]] ⊗ [[${withoutMd(b)}]]`;
      return reason ? `${pair} — ${oneLine(reason)}` : pair;
    });
  return [...new Set(lines)].sort();
}

/** The books and articles from which members were made. */
function sourceFamilies(members: readonly string[], manifest: NoteIndexManifest): string[] {
  const folders = new Set(members.map(parentPath).filter((folder) => folder !== ''));
  return [...folders]
    .filter((folder) => indexEntryAt(manifest, `${folder}/_source.md`))
    .map((folder) => stripNamePrefix(baseName(folder)) || folder)
    .sort();
}

// ---------- What changed ----------

function signature(title: string, parts: readonly string[]): string {
  return fnv1a32([title, ...parts].join('\0'))
    .toString(16)
    .padStart(8, '0');
}

function contentSignature(
  title: string,
  members: readonly string[],
  manifest: NoteIndexManifest,
): string {
  return signature(title, members.map((path) => indexEntryAt(manifest, path)?.hash ?? path).sort());
}

export function needsSummary({ summary, summarySig, membersSig }: WikiPage): boolean {
  return summary === '' || summarySig !== membersSig;
}

export interface WikiChanges {
  /** The plan, with the summaries that still hold. */
  pages: WikiPage[];
  toWrite: Set<string>;
  toDelete: string[];
}

export function compareWikiPlan(
  known: readonly WikiPage[],
  planned: readonly WikiPage[],
): WikiChanges {
  const before = new Map(known.map((page) => [page.id, page]));
  const toWrite = new Set<string>();
  const pages = planned.map((page) => {
    const old = before.get(page.id);
    before.delete(page.id);
    const isSame = old !== undefined && faceOf(old) === faceOf(page);
    if (!isSame) toWrite.add(page.id);
    const { summary = '', summarySig = old?.membersSig } = old ?? {};
    const holds = summary !== '' && old?.membersSig === page.membersSig;
    return {
      ...page,
      ...(isSame && { updatedAt: old.updatedAt }),
      ...(holds && summarySig !== undefined && { summary, summarySig }),
    };
  });
  return { pages, toWrite, toDelete: [...before.keys()].sort() };
}

/** What can be seen of a page, but for its summary. */
function faceOf({ title, members, crossRefs, contradictions, provenance }: WikiPage): string {
  return JSON.stringify([title, members, crossRefs, contradictions, provenance]);
}

export function parseWikiManifest(text: string | null): WikiManifest | null {
  const stored = parseRecord(text ?? '');
  if (stored?.version !== 1 || !Array.isArray(stored.pages)) return null;
  const { generatedAt, archetype, pages } = stored;
  return {
    version: 1,
    generatedAt: typeof generatedAt === 'number' ? generatedAt : 0,
    archetype: archetype === 'flow' ? 'flow' : 'order',
    pages: pages.flatMap(readPage),
  };
}

function readPage(stored: unknown): WikiPage[] {
  if (!isRecord(stored)) return [];
  const { id, title, kind, members } = stored;
  const isPage = typeof id === 'string' && typeof title === 'string';
  const isKind = typeof kind === 'string' && Object.hasOwn(WIKI_FOLDERS, kind);
  if (!isPage || !isKind || !isTexts(members)) return [];
  const { summary, summarySig, membersSig, updatedAt } = stored;
  const texts = (value: unknown) => (isTexts(value) ? value : []);
  return [
    {
      id,
      title,
      kind: kind as WikiKind,
      members,
      summary: typeof summary === 'string' ? summary : '',
      crossRefs: texts(stored.crossRefs),
      provenance: texts(stored.provenance),
      contradictions: texts(stored.contradictions),
      updatedAt: typeof updatedAt === 'number' ? updatedAt : 0,
      membersSig: typeof membersSig === 'string' ? membersSig : '',
      ...(typeof summarySig === 'string' && { summarySig }),
    },
  ];
}

function isTexts(value: unknown): value is string[] {
  return Array.isArray(value) && value.every((item) => typeof item === 'string');
}
