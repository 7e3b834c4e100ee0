// Which domain a note resembles, by its folder, its tags or the words of its title, and why.

import { tokenSet } from '#base/common/prose/tokens.ts';
import { parentPath } from '#vault/common/paths/entries.ts';
import { DOMAIN_TEXTS } from '../texts/domains.ts';
import type { DomainRecord } from './domains.ts';

export interface EvidenceNote {
  path: string;
  title?: string;
  tags?: readonly string[];
}

export interface DomainPrediction {
  domainKey: string;
  /** 0 to 1: the share of the evidence that speaks for this domain. */
  confidence: number;
  why: {
    signal: 'folder' | 'tags' | 'lexical';
    /** What the text `orphan.evidence.<signal>` names. */
    displayParams: Record<string, string | number>;
    /** That text in French. */
    evidence: string;
  };
}

/** How many notes of each domain lie in a folder, carry a tag or hold a word. */
type Counts = Map<string, Map<string, number>>;

export interface DomainEvidence {
  /** Ascending. */
  keys: string[];
  byKey: Map<string, { key: string; label: string; source: string; size: number; words: number }>;
  /** A folder counts the notes below it too. */
  folders: Counts;
  tags: Counts;
  /** The words of titles, and the tags. */
  words: Counts;
  profiledNotes: number;
}

/** One note alone proves nothing about a folder or a tag. */
const FEWEST_NOTES = 2;
const FEWEST_SHARED_WORDS = 2;
const WORDS_SHOWN = 6;

export function buildDomainEvidence(
  notes: readonly EvidenceNote[],
  domains: readonly Pick<DomainRecord, 'key' | 'label' | 'source' | 'ids'>[],
): DomainEvidence {
  const noteOf = new Map(notes.map((note) => [note.path, note]));
  const evidence: DomainEvidence = {
    keys: domains.map(({ key }) => key).sort(),
    byKey: new Map(),
    folders: new Map(),
    tags: new Map(),
    words: new Map(),
    profiledNotes: 0,
  };
  for (const { key, label, source, ids } of domains) {
    const members = ids.flatMap((id) => noteOf.get(id) ?? []);
    const words = new Set(members.flatMap((note) => [...noteTokens(note)]));
    for (const note of members) {
      for (const folder of folderChain(parentPath(note.path))) add(evidence.folders, folder, key);
      for (const tag of distinctTags(note)) add(evidence.tags, tag, key);
    }
    for (const word of words) add(evidence.words, word, key);
    evidence.byKey.set(key, { key, label, source, size: members.length, words: words.size });
    evidence.profiledNotes += members.length;
  }
  return evidence;
}

/** The first of folder, tags and words that points to a domain. */
export function predictDomain(
  note: EvidenceNote,
  evidence: DomainEvidence,
): DomainPrediction | null {
  return (
    explainByFolder(note, evidence) ??
    explainByTags(note, evidence) ??
    explainByWords(note, evidence)
  );
}

/** The nearest folder above the note in which notes of some domain lie. */
function explainByFolder(
  { path }: EvidenceNote,
  { folders }: DomainEvidence,
): DomainPrediction | null {
  for (const folder of folderChain(parentPath(path))) {
    const counts = folders.get(folder);
    if (!counts) continue;
    const best = pickBestScore(counts);
    if (!best || best.total < FEWEST_NOTES) continue;
    return predict(best, 'folder', { folder, n: best.score, total: best.total });
  }
  return null;
}

function explainByTags(note: EvidenceNote, { tags }: DomainEvidence): DomainPrediction | null {
  const candidates = distinctTags(note)
    .filter((tag) => sum(tags.get(tag)) >= FEWEST_NOTES)
    .sort();
  const scores = new Map<string, number>();
  for (const tag of candidates) {
    const counts = tags.get(tag)!;
    const total = sum(counts);
    for (const [key, n] of counts) scores.set(key, (scores.get(key) ?? 0) + n / total);
  }
  const best = pickBestScore(scores);
  if (!best) return null;
  const shared = candidates.filter((tag) => tags.get(tag)!.has(best.key));
  return predict(best, 'tags', {
    n: shared.length,
    total: candidates.length,
    tags: shared.map((tag) => `#${tag}`).join(', '),
  });
}

function explainByWords(
  note: EvidenceNote,
  { words, byKey }: DomainEvidence,
): DomainPrediction | null {
  const tokens = noteTokens(note);
  const shares = new Map<string, number>();
  for (const token of tokens) {
    for (const key of words.get(token)?.keys() ?? []) shares.set(key, (shares.get(key) ?? 0) + 1);
  }
  const overlap = ([key, n]: [string, number]): [string, number] => [
    key,
    n / (tokens.size + byKey.get(key)!.words - n + 0.1),
  ];
  const best = pickBestScore([...shares].map(overlap));
  if (!best || shares.get(best.key)! < FEWEST_SHARED_WORDS) return null;
  const common = [...tokens].filter((token) => words.get(token)?.has(best.key)).sort();
  return predict(best, 'lexical', {
    n: common.length,
    words: common.slice(0, WORDS_SHOWN).join(', '),
  });
}

interface BestScore {
  key: string;
  score: number;
  /** Of all scores. */
  total: number;
}

function pickBestScore(scores: Iterable<[string, number]>): BestScore | null {
  let best: BestScore | null = null;
  let total = 0;
  for (const [key, score] of scores) {
    if (score <= 0) continue;
    total += score;
    if (!best || score > best.score || (score === best.score && key < best.key)) {
      best = { key, score, total };
    }
  }
  return best && { ...best, total };
}

function predict(
  { key, score, total }: BestScore,
  signal: DomainPrediction['why']['signal'],
  displayParams: Record<string, string | number>,
): DomainPrediction {
  const evidence = DOMAIN_TEXTS[`orphan.evidence.${signal}`].fr.replace(
    /\{\{(\w+)\}\}/g,
    (_, name: string) => String(displayParams[name]),
  );
  return { domainKey: key, confidence: score / total, why: { signal, displayParams, evidence } };
}

/** The folder and those above it, the deepest first. */
function folderChain(folder: string): string[] {
  const chain = [];
  for (let at = folder; at !== ''; at = parentPath(at)) chain.push(at);
  return chain;
}

function distinctTags({ tags = [] }: EvidenceNote): string[] {
  return [...new Set(tags.map((tag) => tag.trim().toLowerCase()))].filter((tag) => tag !== '');
}

function noteTokens(note: EvidenceNote): Set<string> {
  return tokenSet(note.title ?? '', distinctTags(note));
}

function add(counts: Counts, item: string, key: string): void {
  let byDomain = counts.get(item);
  if (!byDomain) counts.set(item, (byDomain = new Map()));
  byDomain.set(key, (byDomain.get(key) ?? 0) + 1);
}

function sum(counts: ReadonlyMap<string, number> | undefined): number {
  let total = 0;
  for (const n of counts?.values() ?? []) total += n;
  return total;
}
