// The thread of the search, as the main process asks it: both ways to search one vault.

import { askOwner } from '#base/main/thread-owner.ts';
import { splitPaths } from '#vault/main/catalogue/paths-list.ts';
import type {
  FoundNote,
  QueryContextHit,
  SearchScope,
  VaultSearchRequest,
  VaultSearchResponse,
} from '../common/types.ts';
import type { SearchBudget } from './budget.ts';
import type { FicheContext } from './fiches/store.ts';
import { createWordIndex, type WordIndex } from './plain/word-index.ts';
import { SearchEngine } from './ranked/engine.ts';
import type { SearchChannels } from './ranked/query.ts';

export interface SearchedVault {
  vaultRoot: string;
  /** Where the two indexes are kept. */
  wordFile: string;
  indexFile: string;
  /** Of every note, as `joinPaths` writes them. */
  paths: string;
  mtimes: Float64Array;
}

/** Which of its services the main process can offer at this moment. */
export interface OfferedServices {
  vector: boolean;
  vectorVersion: number | undefined;
  rerank: boolean;
}

let words: WordIndex;
let engine: SearchEngine;
/** By the paths of their notes. */
let cards = new Map<string, FicheContext>();

/** Comes before all else. */
export function open(
  { vaultRoot, wordFile, indexFile, paths, mtimes }: SearchedVault,
  contexts: readonly FicheContext[],
): void {
  const notes = new Map(splitPaths(paths).map((path, index) => [path, mtimes[index]!]));
  const log = (line: string) => void askOwner('log', [line]);
  words = createWordIndex({ vaultRoot, file: wordFile, notes, log });
  engine = new SearchEngine({ vaultRoot, notes, persistFile: indexFile, log });
  engine.index.setContextProvider((path) => cards.get(path)?.text);
  setCards(contexts);
}

/** These cards count from now on, and no others. */
export function setCards(contexts: readonly FicheContext[]): void {
  const former = cards;
  cards = new Map(contexts.map((card) => [card.path, card]));
  words.setCards(contexts);
  for (const path of new Set([...former.keys(), ...cards.keys()])) {
    engine.index.refreshContext(path);
  }
}

export function addCard(card: FicheContext): void {
  cards.set(card.path, card);
  words.addCard(card);
  engine.index.refreshContext(card.path);
}

export function noteChanges(paths: readonly string[]): void {
  words.noteChanges(paths);
  engine.noteChanges(paths);
}

export function buildWords(): Promise<void> {
  return words.build();
}

export function buildIndex(batch: number): Promise<void> {
  return engine.ensureBuilt(batch);
}

export function findWords(
  question: string,
  most: number,
  scope?: SearchScope,
): Promise<QueryContextHit[]> {
  return words.answer(question, most, scope);
}

export function findTyped(typed: string, most: number): Promise<FoundNote[]> {
  return words.find(typed, most);
}

export function search(
  request: VaultSearchRequest,
  budget: SearchBudget,
  offered: OfferedServices,
): Promise<VaultSearchResponse> {
  const channels = {
    vectorVersion: offered.vectorVersion,
    ...(offered.vector && { vector: (...args: unknown[]) => askOwner('vector', args) }),
    ...(offered.rerank && { rerank: (...args: unknown[]) => askOwner('rerank', args) }),
  } as SearchChannels;
  return engine.search(request, channels, budget);
}
