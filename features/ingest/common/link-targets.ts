// Which note a link means that a model wrote: it knows names only, and half of them by heart. A link
// that finds exactly one sound note leads there; every other becomes plain text.

import { frontmatterBody } from '#vault/common/header/frontmatter.ts';
import { parseFrontmatter } from '#vault/common/header/properties.ts';
import { wikilinkKey } from '#vault/common/links/wikilinks.ts';
import { baseName, isMd, noteBaseName, withoutMd } from '#vault/common/paths/entries.ts';
import { isIndexInfra, isKivoBlindPath } from '#vault/common/paths/index-infra.ts';
import {
  contentCosine,
  prepareNoteForSimilarity,
  type SimilarityDocument,
  titleSimilarity,
} from '#vault/common/similarity.ts';

/** What a link may lead to. */
export interface LinkEntry {
  /** With `.md`. */
  path: string;
  title?: string | undefined;
  aliases?: readonly string[];
  /** Names that only this run knows. */
  labels?: readonly string[];
  domain?: string | undefined;
  body?: string | undefined;
  /** `run`: planned, and not written yet. Defaults to `vault`. */
  origin?: 'vault' | 'run';
  /** Stands for a name whose links go to another note. */
  redirectTo?: string;
  /** False for a note that is there and no target. Defaults to true. */
  targetable?: boolean;
}

/** A note of the vault; without its text it is known by its names. */
export interface VaultNote {
  path: string;
  title?: string | undefined;
  aliases?: readonly string[];
  content?: string | undefined;
}

export type LinkWay =
  'exact' | 'alias' | 'label' | 'normalized' | 'content' | 'self' | 'ambiguous' | 'unresolved';

export interface LinkResolution {
  via: LinkWay;
  entry?: IndexedEntry;
  score?: number;
  candidates: number;
  redirected?: true;
}

export interface LinkDecision extends Omit<LinkResolution, 'entry'> {
  /** As the model wrote it. */
  raw: string;
  target: string;
  path?: string;
  /** What stands in its place. */
  written: string;
}

export interface IndexedEntry extends LinkEntry {
  basename: string;
  exists: boolean;
  names: readonly SimilarityDocument[];
  /** Of its text. */
  document(): SimilarityDocument;
}

export interface LinkIndex {
  byPath: ReadonlyMap<string, IndexedEntry>;
  byGraphKey: ReadonlyMap<string, readonly IndexedEntry[]>;
  byAlias: ReadonlyMap<string, readonly IndexedEntry[]>;
  byLabel: ReadonlyMap<string, readonly IndexedEntry[]>;
  byNorm: ReadonlyMap<string, readonly IndexedEntry[]>;
  byWord: ReadonlyMap<string, readonly IndexedEntry[]>;
  redirects: readonly IndexedEntry[];
}

/** Where the links stand. */
export interface LinkContext {
  index: LinkIndex;
  selfPath: string;
  source: SimilarityDocument;
  sourceDomain?: string | undefined;
}

const LIMITS = { name: 0.75, content: 0.2, tie: 0.02 } as const;

/** Null for what is no note of the user's. */
export function vaultLinkEntry({ path, ...known }: VaultNote): LinkEntry | null {
  const isOwn = isMd(path) && !isIndexInfra(path) && !isKivoBlindPath(path);
  if (!isOwn || baseName(path).startsWith('_')) return null;
  const folder = path.includes('/') ? path.split('/', 1)[0] : '';
  const { content } = known;
  if (content === undefined) return { path, ...known, domain: folder };
  const body = frontmatterBody(content);
  const header = parseFrontmatter(content, Infinity);
  const valuesOf = (...keys: string[]) =>
    header.find(({ key }) => keys.includes(key.toLowerCase()))?.values ?? [];
  const heading = (/^#[ \t]+(.+)$/m.exec(body)?.[1] ?? '').replace(/\s+#*\s*$/, '').trim();
  return {
    path,
    title: valuesOf('title')[0] ?? heading,
    aliases: valuesOf('aliases', 'alias'),
    domain: valuesOf('domain')[0] ?? folder,
    body,
  };
}

/** In steps: a large vault has many names. */
export function* buildLinkIndex(entries: readonly LinkEntry[]): Generator<void, LinkIndex> {
  const byPath = new Map<string, IndexedEntry>();
  const rank = ({ origin }: LinkEntry) => (origin === 'run' ? 1 : 0);
  const sorted = entries
    .filter(({ path }) => path !== '')
    .sort((a, b) => (a.path === b.path ? rank(a) - rank(b) : a.path < b.path ? -1 : 1));
  for (const entry of sorted) {
    byPath.set(pathKey(entry.path), indexed(entry));
    yield;
  }
  const lists = {
    byGraphKey: new Map<string, IndexedEntry[]>(),
    byAlias: new Map<string, IndexedEntry[]>(),
    byLabel: new Map<string, IndexedEntry[]>(),
    byNorm: new Map<string, IndexedEntry[]>(),
    byWord: new Map<string, IndexedEntry[]>(),
  };
  for (const entry of byPath.values()) {
    if (entry.exists) file(lists.byGraphKey, wikilinkKey(entry.basename), entry);
    if (entry.targetable === false) continue;
    for (const alias of entry.aliases ?? []) file(lists.byAlias, wikilinkKey(alias), entry);
    for (const label of entry.labels ?? []) file(lists.byLabel, wikilinkKey(label), entry);
    for (const { titleKey, titleWords } of entry.names) {
      file(lists.byNorm, titleKey, entry);
      for (const word of titleWords) file(lists.byWord, word, entry);
    }
    yield;
  }
  return { byPath, ...lists, redirects: [...byPath.values()].filter(({ exists }) => !exists) };
}

export function resolveLinkTarget(raw: string, context: LinkContext): LinkResolution {
  const { index, selfPath } = context;
  const found = findTarget(raw.trim(), context);
  let { entry } = found;
  if (!entry) return found;
  if (entry.redirectTo !== undefined) {
    entry = index.byPath.get(pathKey(entry.redirectTo));
    const { candidates } = found;
    if (!entry?.exists || entry.targetable === false) return { via: 'unresolved', candidates };
    found.redirected = true;
  }
  const result = { ...found, entry };
  if (pathKey(entry.path) === pathKey(selfPath)) return { ...result, via: 'self' };
  const namesakes = index.byGraphKey.get(wikilinkKey(entry.basename)) ?? [];
  return namesakes.some((other) => other !== entry) ? { ...result, via: 'ambiguous' } : result;
}

function findTarget(target: string, context: LinkContext): LinkResolution {
  if (target === '') return { via: 'unresolved', candidates: 0 };
  const { byPath, byGraphKey, byAlias, byLabel, byNorm, redirects } = context.index;
  const key = wikilinkKey(target);
  const nameKey = wikilinkKey(noteBaseName(target));
  const name = nameDocument(target);
  const ways: [LinkWay, () => readonly (IndexedEntry | undefined)[]][] = [
    ['exact', () => (target.includes('/') ? [byPath.get(pathKey(target))] : [])],
    [
      'exact',
      () => [
        ...(byGraphKey.get(nameKey) ?? []),
        ...redirects.filter(({ basename }) => wikilinkKey(basename) === nameKey),
      ],
    ],
    ['alias', () => byAlias.get(key) ?? []],
    ['label', () => byLabel.get(key) ?? []],
    ['normalized', () => byNorm.get(name.titleKey) ?? []],
  ];
  for (const [via, candidatesOf] of ways) {
    const candidates = candidatesOf().filter(isUsable);
    if (candidates.length === 0) continue;
    if (candidates.length === 1) return { via, entry: candidates[0]!, candidates: 1 };
    const [best] = ranked(candidates, context);
    return { via, ...best!, score: rounded(best!.score), candidates: candidates.length };
  }
  return findByContent(name, context);
}

/** A name half remembered: nearly the same words, in a note that speaks of the same things. */
function findByContent(name: SimilarityDocument, context: LinkContext): LinkResolution {
  const { byWord } = context.index;
  const sharing = new Set([...name.titleWords].flatMap((word) => byWord.get(word) ?? []));
  const likeness = (entry: IndexedEntry) =>
    Math.max(...entry.names.map((other) => titleSimilarity(name, other)));
  const named = [...sharing].filter((entry) => isUsable(entry) && likeness(entry) >= LIMITS.name);
  const alike = ranked(named, context).filter(({ score }) => score >= LIMITS.content);
  const candidates = named.length;
  if (alike.length === 0) return { via: 'unresolved', candidates };
  const { entry } = alike[0]!;
  return { via: 'content', entry, score: rounded(likeness(entry)), candidates };
}

/** The most alike first; among equals those of the same domain, then the first path. */
function ranked(
  entries: readonly IndexedEntry[],
  { source, sourceDomain }: LinkContext,
): { entry: IndexedEntry; score: number }[] {
  const domain = sourceDomain && wikilinkKey(sourceDomain);
  const isNear = (entry: IndexedEntry) =>
    domain && wikilinkKey(entry.domain ?? '') === domain ? 0 : 1;
  return entries
    .map((entry) => ({ entry, score: contentCosine(entry.document(), source) }))
    .sort((a, b) => {
      if (Math.abs(a.score - b.score) >= LIMITS.tie) return b.score - a.score;
      return isNear(a.entry) - isNear(b.entry) || (a.entry.path < b.entry.path ? -1 : 1);
    });
}

export interface ResolvedBody {
  body: string;
  decisions: LinkDecision[];
  /** Names of the notes that are linked now, each once. */
  targets: string[];
}

/** Code stays as it is, and so do embeds. */
export function resolveBodyLinks(text: string, context: LinkContext): ResolvedBody {
  const decisions: LinkDecision[] = [];
  const targets = new Set<string>();
  const body = text
    .split(/(```[\s\S]*?```)/)
    .map((part, at) => (at % 2 === 1 ? part : part.replace(LINK, rewrite)))
    .join('');
  return { body, decisions, targets: [...targets] };

  function rewrite(raw: string, inner: string): string {
    const { target, anchor, shown } = linkParts(inner);
    const { entry, ...resolution } = resolveLinkTarget(target, context);
    const name = shown || baseName(target);
    const isLinked = entry && !PLAIN_WAYS.includes(resolution.via);
    let written = name || anchor.slice(1);
    if (isLinked) {
      targets.add(entry.basename);
      const label = name.replaceAll('|', '/').replaceAll(']]', ']').replaceAll('[[', '[');
      const alias = label === entry.basename ? '' : `|${label}`;
      written = `[[${entry.basename}${anchor}${alias}]]`;
    }
    const path = isLinked ? { path: entry.path } : {};
    decisions.push({ raw, target, ...resolution, ...path, written });
    return written;
  }
}

/** A model also links "Podcast #433 [2024]". */
const LINK = /(?<!!)\[\[((?:\[[^[\]\n]*\]|[^\]\n])+)\]\]/g;
const PLAIN_WAYS: readonly LinkWay[] = ['self', 'ambiguous', 'unresolved'];

function linkParts(inner: string): { target: string; anchor: string; shown: string } {
  const [whole = '', ...label] = inner.split('|');
  const at = whole.search(/[#^](?!.*\[)/);
  const target = (at === -1 ? whole : whole.slice(0, at)).trim();
  return { target, anchor: at === -1 ? '' : whole.slice(at).trim(), shown: label.join('|').trim() };
}

/** What the links of a text name. */
export function linkTargetsIn(text: string): string[] {
  return Array.from(text.matchAll(LINK), ([, inner = '']) => linkParts(inner).target);
}

/** For a map of the notes that this run wrote. */
export function* resolveMocLinks(
  body: string,
  {
    vault,
    written,
    selfPath,
  }: {
    vault: readonly VaultNote[];
    written: readonly { path: string; title: string }[];
    selfPath: string;
  },
): Generator<void, ResolvedBody> {
  const fresh = new Set(written.map(({ path }) => path));
  const entries = vault
    .filter(({ path }) => isMd(path) && !fresh.has(path))
    .map((note) => vaultLinkEntry(note) ?? { path: note.path, targetable: false });
  const planned = written.map((note): LinkEntry => ({ ...note, origin: 'run' }));
  const index = yield* buildLinkIndex([...entries, ...planned]);
  const source = prepareNoteForSimilarity({ title: '', body });
  return resolveBodyLinks(body, { index, selfPath, source });
}

export interface LinkReport {
  total: number;
  linked: number;
  byVia: Partial<Record<LinkWay, number>>;
  plain: string[];
}

export function linkReport(decisions: readonly LinkDecision[]): LinkReport {
  const plain = decisions.filter(({ via }) => PLAIN_WAYS.includes(via));
  const byVia: LinkReport['byVia'] = {};
  for (const { via } of decisions) byVia[via] = (byVia[via] ?? 0) + 1;
  return {
    total: decisions.length,
    linked: decisions.length - plain.length,
    byVia,
    plain: plain.map(({ target }) => target),
  };
}

export function pathKey(path: string): string {
  return wikilinkKey(withoutMd(path));
}

export function nameDocument(name: string): SimilarityDocument {
  return prepareNoteForSimilarity({ title: name, body: '' });
}

function indexed(entry: LinkEntry): IndexedEntry {
  const basename = noteBaseName(entry.path);
  const clean = (names: readonly string[] = []) => names.map((name) => name.trim()).filter(Boolean);
  const [aliases, labels] = [clean(entry.aliases), clean(entry.labels)];
  const title = entry.title?.trim() || basename;
  const names = entry.targetable === false ? [] : [title, basename, ...aliases, ...labels];
  let document: SimilarityDocument | undefined;
  return {
    ...entry,
    title,
    aliases,
    labels,
    basename,
    exists: entry.redirectTo === undefined,
    names: [...new Set(names)].map(nameDocument),
    document: () =>
      (document ??= prepareNoteForSimilarity({ title, body: entry.body ?? '', path: entry.path })),
  };
}

function isUsable(entry: IndexedEntry | undefined): entry is IndexedEntry {
  return entry !== undefined && entry.targetable !== false;
}

function file(lists: Map<string, IndexedEntry[]>, key: string, entry: IndexedEntry): void {
  if (key === '') return;
  const list = lists.get(key);
  if (!list) lists.set(key, [entry]);
  else if (!list.includes(entry)) list.push(entry);
}

function rounded(value: number): number {
  return Math.round(value * 10_000) / 10_000;
}
