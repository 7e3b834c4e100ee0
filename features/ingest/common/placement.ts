// Places the concepts of a source in the vault: under names that are free, with links that lead
// somewhere, and without a second note on what the vault knows already.

import { wikilinkKey } from '#vault/common/links/wikilinks.ts';
import { isMd, noteBaseName } from '#vault/common/paths/entries.ts';
import {
  prepareNoteForSimilarity,
  type SimilarityDocument,
  type SimilarityResult,
  scoreNoteSimilarity,
} from '#vault/common/similarity.ts';
import type { VerifiedQuote } from './concept-plan.ts';
import { ingestNoteFileName } from './file-name.ts';
import type { Claim } from './ideas.ts';
import {
  buildLinkIndex,
  type LinkDecision,
  type LinkEntry,
  pathKey,
  resolveBodyLinks,
  type VaultNote,
  vaultLinkEntry,
} from './link-targets.ts';
import {
  type NotionMeta,
  type NotionNote,
  notionNoteMarkdown,
  quoteCallouts,
  quotesOf,
  shortSourceTitle,
} from './notion.ts';
import {
  isSafeNotePath,
  leadParagraph,
  type OtherSourcesItem,
  otherSourcesEntry,
  otherSourcesId,
} from './other-sources.ts';
import { chooseNotionQuotes } from './quotes.ts';
import type { SourceIndex } from './source-index.ts';

export interface NotionInput {
  title: string;
  body: string;
  claims: readonly Claim[];
  aliases: readonly string[];
  /** Where its note stands already, which is written anew. */
  path?: string | undefined;
  /** Below the folder of the source. */
  familyFolder?: string | undefined;
  /** The user's own words: neither their links nor anything else in them is changed. */
  isVerbatim?: true;
}

/** A note of an earlier run on the same source: links may lead there. */
export type StandingNote = Pick<NotionInput, 'title' | 'body' | 'aliases'> & { path: string };

export interface PlanningInput {
  notions: readonly NotionInput[];
  standing?: readonly StandingNote[] | undefined;
  /** For each notion. */
  images: readonly NotionNote['images'][];
  meta: NotionMeta;
  vault: readonly VaultNote[];
  /** Without it no notion has quotations. */
  source?: SourceIndex;
}

export interface Duplicate {
  path: string;
  title: string;
  similarity: SimilarityResult;
}

export interface PlannedNote {
  /** Of its notion. */
  index: number;
  title: string;
  path: string;
  content: string;
  /** Names of notes. */
  links: string[];
  quotes: VerifiedQuote[];
  decisions: LinkDecision[];
  /** Such a note is not written: the vault has it. */
  duplicateOf?: Duplicate;
}

export interface ClaimRedirect {
  notion: string;
  claim: string;
  to: string | null;
  why: 'other-note' | 'notion-note' | 'none';
}

export interface NotionPlan {
  notes: PlannedNote[];
  proposals: OtherSourcesItem[];
  renamed: { from: string; to: string }[];
  claimRedirects: ClaimRedirect[];
}

/** From there on an existing note and a notion, or one of its ideas, are the same. */
const DUPLICATE_LIMITS = { title: 0.5, content: 0.35 } as const;
const CLAIM_LIMITS = { title: 0.4, content: 0.25, lead: 0.05, stays: 0.2 } as const;

interface Known {
  path: string;
  title: string;
  document: SimilarityDocument;
}

/** The notes that may be the same as a notion. */
interface KnownNotes {
  byPath: Map<string, Known>;
  byWord: Map<string, Known[]>;
}

/** In steps: the vault may be large. Reads and writes nothing. */
export function* planNotionNotes(input: PlanningInput): Generator<void, NotionPlan> {
  const { notions, images, meta, source, standing = [] } = input;
  const { author, lang } = meta;
  const home = `${meta.bookCluster}/${meta.folderName}`;
  const shortTitle = shortSourceTitle(meta.sourceTitle);
  const vault = input.vault.filter(({ path }) => isMd(path));
  const byName = new Map<string, string[]>();
  const taken = new Set<string>();
  const carry = (path: string) => {
    taken.add(pathKey(path));
    addTo(byName, wikilinkKey(noteBaseName(path)), path);
  };
  const entries: LinkEntry[] = [];
  const known: KnownNotes = { byPath: new Map(), byWord: new Map() };
  for (const note of vault) {
    carry(note.path);
    const entry = note.path.startsWith(`${home}/`) ? null : vaultLinkEntry(note);
    entries.push(entry ?? { path: note.path, targetable: false });
    // What a proposal could not name is never taken for a duplicate.
    if (entry?.body !== undefined && isSafeNotePath(note.path)) fileKnown(known, entry);
    yield;
  }

  const quotes: VerifiedQuote[][] = [];
  const documents: SimilarityDocument[] = [];
  const duplicates: (Duplicate | undefined)[] = [];
  for (const notion of notions) {
    const chosen = source && !notion.isVerbatim ? chooseNotionQuotes(notion, source) : [];
    const body = [notion.body, ...chosen.map(({ text }) => text)].join('\n\n');
    const document = prepareNoteForSimilarity({ title: notion.title, body });
    quotes.push(chosen);
    documents.push(document);
    const isProposable = !notion.isVerbatim && !notion.path && isSafeNotePath(`${home}/Note.md`);
    duplicates.push(isProposable ? findSameNote(document, known, DUPLICATE_LIMITS) : undefined);
    yield;
  }

  const renamed: NotionPlan['renamed'] = [];
  const paths = notions.map(({ path: known, title, familyFolder }, at) => {
    if (known) return known;
    const folder = familyFolder ? `${home}/${familyFolder}` : home;
    const plain = ingestNoteFileName(title);
    const name = qualifiedNoteName(plain, folder, byName, shortTitle);
    if (name !== plain && !duplicates[at]) renamed.push({ from: plain, to: name });
    let path = `${folder}/${name}.md`;
    for (let number = 2; taken.has(pathKey(path)); number++) {
      path = `${folder}/${name} (${number}).md`;
    }
    carry(path);
    return path;
  });

  const domain = meta.domain || meta.bookCluster.split('/', 1)[0];
  for (const { path, title, body, aliases } of standing) {
    entries.push({ path, title, body, domain, origin: 'run', labels: aliases });
  }
  const claimRedirects: ClaimRedirect[] = [];
  for (const [at, notion] of notions.entries()) {
    const { title, body, aliases, claims } = notion;
    const planned = { path: paths[at]!, title, domain, origin: 'run' } as const;
    const duplicate = duplicates[at];
    if (!duplicate) {
      const labels = [...new Set([title, ...aliases, ...claims.map((claim) => claim.title)])];
      entries.push({ ...planned, body, labels });
      continue;
    }
    const labels = new Set([title, ...aliases]);
    for (const [number, claim] of claims.entries()) {
      const { to, why } = redirectClaim(claim, duplicate, known);
      claimRedirects.push({ notion: title, claim: claim.title, to, why });
      if (why === 'notion-note') labels.add(claim.title);
      else {
        entries.push({
          ...planned,
          path: `${planned.path}#claim-${number}`,
          title: claim.title,
          body: claim.body,
          labels: [claim.title],
          redirectTo: to ?? `${planned.path}#none`,
        });
      }
      yield;
    }
    entries.push({ ...planned, body, labels: [...labels], redirectTo: duplicate.path });
  }
  const index = yield* buildLinkIndex(entries);

  const notes: PlannedNote[] = [];
  const proposals: OtherSourcesItem[] = [];
  for (const [at, { title, body, claims, isVerbatim }] of notions.entries()) {
    const path = paths[at]!;
    const context = { index, source: documents[at]!, sourceDomain: domain };
    const resolved = isVerbatim
      ? { body, targets: [], decisions: [] }
      : resolveBodyLinks(body, { ...context, selfPath: path });
    const links = resolved.targets;
    const content = notionNoteMarkdown(
      {
        ...{ title, body: resolved.body, claims, links, isVerbatim },
        ...{ images: images[at] ?? [], quotes: quotes[at]! },
      },
      meta,
    );
    const duplicateOf = duplicates[at];
    notes.push({
      index: at,
      title,
      path,
      content,
      links,
      quotes: quotes[at]!,
      decisions: resolved.decisions,
      ...(duplicateOf && { duplicateOf }),
    });
    yield;
    if (!duplicateOf) continue;
    const there = resolveBodyLinks(body, { ...context, selfPath: duplicateOf.path });
    const sourceTitle = shortTitle || meta.sourceTitle;
    proposals.push({
      id: otherSourcesId(duplicateOf.path, meta.sourceTitle, title),
      createdAt: meta.date,
      lang,
      target: { path: duplicateOf.path, title: duplicateOf.title },
      source: { title: meta.sourceTitle, ...(author && { author }), folder: home },
      notion: { title, path, content },
      entry: otherSourcesEntry({
        sourceTitle,
        author,
        lead: leadParagraph(there.body),
        quotes: quoteCallouts(quotes[at]!, { sourceTitle: meta.sourceTitle, author }),
      }),
      similarity: duplicateOf.similarity,
    });
  }
  return { notes, proposals, renamed, claimRedirects };
}

function addTo<Item>(lists: Map<string, Item[]>, key: string, item: Item): void {
  const list = lists.get(key);
  if (list) list.push(item);
  else lists.set(key, [item]);
}

function fileKnown({ byPath, byWord }: KnownNotes, { path, title, body = '' }: LinkEntry): void {
  const name = title?.trim() || noteBaseName(path);
  const document = prepareNoteForSimilarity({ title: name, body, path });
  const note = { path, title: name, document };
  byPath.set(path, note);
  for (const word of document.titleWords) addTo(byWord, word, note);
}

/** Those that share a word of the title. */
function sharing({ titleWords }: SimilarityDocument, { byWord }: KnownNotes): Known[] {
  const notes = new Set([...titleWords].flatMap((word) => byWord.get(word) ?? []));
  return [...notes].sort((a, b) => (a.path < b.path ? -1 : 1));
}

function findSameNote(
  document: SimilarityDocument,
  known: KnownNotes,
  limits: { title: number; content: number },
  except?: string,
): Duplicate | undefined {
  let best: Duplicate | undefined;
  for (const { path, title, document: other } of sharing(document, known)) {
    if (path === except) continue;
    const similarity = scoreNoteSimilarity(document, other);
    const { components, score } = similarity;
    if (components.title < limits.title || components.content < limits.content) continue;
    if (!best || score > best.similarity.score) best = { path, title, similarity };
  }
  return best;
}

/** Where links to an idea go whose concept has a note already. */
function redirectClaim(
  claim: Claim,
  duplicate: Duplicate,
  known: KnownNotes,
): Pick<ClaimRedirect, 'to' | 'why'> {
  const body = [claim.body, ...quotesOf(claim)].join('\n\n');
  const document = prepareNoteForSimilarity({ title: claim.title, body });
  const notion = known.byPath.get(duplicate.path)!;
  const own = scoreNoteSimilarity(document, notion.document);
  const other = findSameNote(document, known, CLAIM_LIMITS, duplicate.path);
  if (other && other.similarity.score > own.score + CLAIM_LIMITS.lead) {
    return { to: other.path, why: 'other-note' };
  }
  if (own.components.content >= CLAIM_LIMITS.stays) {
    return { to: duplicate.path, why: 'notion-note' };
  }
  return other ? { to: other.path, why: 'other-note' } : { to: null, why: 'none' };
}

/** A name that another folder has too would make every link to it ambiguous. */
export function qualifiedNoteName(
  name: string,
  folder: string,
  pathsByName: ReadonlyMap<string, readonly string[]>,
  shortTitle: string,
): string {
  const isElsewhere = (name: string) =>
    pathsByName.get(wikilinkKey(name))?.some((path) => !path.startsWith(`${folder}/`)) ?? false;
  if (!isElsewhere(name)) return name;
  const qualified = `${name} (${shortTitle || 2})`;
  if (!isElsewhere(qualified)) return qualified;
  for (let number = 2; number < 100; number++) {
    if (!isElsewhere(`${qualified} ${number}`)) return `${qualified} ${number}`;
  }
  return `${qualified} ${folder.length}`;
}
