// The notes as the ranked search knows them: their passages by terms, their names, and which notes
// link to each other.

import { noteBaseName } from '#vault/common/paths/entries.ts';
import type { SourceProvenance } from '../../common/types.ts';
import { analyze, normalizeLinkTarget, processWord, splitWords } from '../text.ts';
import { createVocabulary, detached } from '../vocabulary.ts';
import type { IndexedNote, NoteChunk } from './chunker.ts';
import { lastList } from './json-list.ts';
import { SEARCH_LIMITS } from './limits.ts';
import { type ChunkHit, createTextIndex } from './text-index.ts';

export interface LexicalNoteEntry {
  readonly path: string;
  readonly mtime: number;
  readonly provenance: SourceProvenance;
  /** Parsed at each call: ten thousand notes would be a burden. */
  readonly note: IndexedNote;
  /** The note as the index file holds it. */
  readonly json: Buffer;
  readonly chunkIds: readonly number[];
  /** What a link may call it. */
  readonly titleKeys: readonly string[];
  readonly titleTerms: readonly string[];
  /** What its summary adds to it. */
  readonly context: string;
}

interface FiledNote extends LexicalNoteEntry {
  /** Numbers of all its terms, each once. */
  terms: Uint32Array;
  links: readonly string[];
}

type ContextProvider = (path: string) => string | null | undefined;

export class LexicalIndex {
  #version = 0;
  #nextChunk = 1;
  #contextOf: ContextProvider = () => undefined;
  readonly #vocabulary = createVocabulary();
  readonly #passages = createTextIndex(this.#vocabulary);
  readonly #words = createVocabulary();
  /** The term of each word; -1 for those that say nothing. */
  readonly #termsOfWords: number[] = [];
  readonly #notes = new Map<string, FiledNote>();
  /** The note of each passage. */
  readonly #notesOfChunks = new Map<number, FiledNote>();
  /** In how many notes each term stands. */
  readonly #noteCounts: number[] = [];
  readonly #pathsByTitle = new Map<string, string[]>();
  readonly #pathsByLink = new Map<string, string[]>();

  /** Changes with every change of the content. */
  get version(): number {
    return this.#version;
  }

  get noteCount(): number {
    return this.#notes.size;
  }

  get chunkCount(): number {
    return this.#passages.count;
  }

  has(path: string): boolean {
    return this.#notes.has(path);
  }

  entry(path: string): LexicalNoteEntry | undefined {
    return this.#notes.get(path);
  }

  chunk(id: number): NoteChunk | undefined {
    const entry = this.#notesOfChunks.get(id);
    if (!entry) return undefined;
    const [from, to] = lastList(entry.json, 'chunks')![id - entry.chunkIds[0]!]!;
    return JSON.parse(entry.json.toString('utf8', from, to));
  }

  /** The note that holds a passage. */
  pathOfChunk(id: number): string | undefined {
    return this.#notesOfChunks.get(id)?.path;
  }

  entries(): Iterable<LexicalNoteEntry> {
    return this.#notes.values();
  }

  mtimeOf(path: string): number | undefined {
    return this.#notes.get(path)?.mtime;
  }

  /** In how many notes a term stands. */
  docFreq(term: string): number {
    return this.#noteCounts[this.#vocabulary.find(term) ?? -1] ?? 0;
  }

  setContextProvider(provider: ContextProvider): void {
    this.#contextOf = provider;
  }

  /** To be called when the context of a note may be another one. True when it was. */
  refreshContext(path: string): boolean {
    const entry = this.#notes.get(path);
    if (!entry || (this.#contextOf(path) ?? '') === entry.context) return false;
    this.upsert(entry.note);
    return true;
  }

  upsert(note: IndexedNote): void {
    this.#forget(note.path);
    const names = [note.title, ...note.aliases, noteBaseName(note.path)];
    const title = names.join('\n');
    const context = this.#contextOf(note.path) ?? '';
    const shared = {
      title: this.#termsOf(title),
      context: this.#termsOf(context),
      tags: this.#termsOf(note.tags.join(' ')),
    };
    const terms = new Set([...shared.title, ...shared.context, ...shared.tags]);
    const chunkIds = note.chunks.map(({ trail, also = [], text }) => {
      const headings = this.#termsOf([...trail, ...also].join('\n'));
      const body = this.#termsOf(text);
      for (const term of headings) terms.add(term);
      for (const term of body) terms.add(term);
      const heading = [...headings, ...shared.tags];
      const id = this.#nextChunk++;
      this.#passages.add(id, { title: shared.title, heading, body, context: shared.context });
      return id;
    });
    for (const term of terms) this.#noteCounts[term] = (this.#noteCounts[term] ?? 0) + 1;

    const json = Buffer.from(JSON.stringify(note));
    const entry: FiledNote = {
      path: note.path,
      mtime: note.mtime,
      provenance: note.provenance,
      json,
      get note() {
        return JSON.parse(json.toString()) as IndexedNote;
      },
      chunkIds,
      titleKeys: [...new Set(names.map(normalizeLinkTarget))].filter(Boolean),
      titleTerms: [...new Set(analyze(title))],
      context,
      terms: Uint32Array.from(terms),
      links: note.links.map(detached),
    };
    for (const id of chunkIds) this.#notesOfChunks.set(id, entry);
    for (const key of entry.titleKeys) file(this.#pathsByTitle, key, note.path);
    for (const key of entry.links) file(this.#pathsByLink, key, note.path);
    this.#notes.set(note.path, entry);
    this.#version++;
  }

  /** False when it was not there. */
  remove(path: string): boolean {
    if (!this.#forget(path)) return false;
    this.#version++;
    return true;
  }

  /** The best passages first. */
  searchChunks(text: string, combineWith: 'OR' | 'AND'): ChunkHit[] {
    const terms = analyze(text);
    if (terms.length === 0 || this.#passages.count === 0) return [];
    return this.#passages.search(terms, combineWith, SEARCH_LIMITS.lexicalChunkCandidates);
  }

  pathsWithTitleKey(key: string): readonly string[] {
    return this.#pathsByTitle.get(key) ?? [];
  }

  /** The notes that it links to, and those that link to it. */
  linkNeighbours(path: string): Set<string> {
    const { links = [], titleKeys = [] } = this.#notes.get(path) ?? {};
    const neighbours = new Set([
      ...links.flatMap((key) => this.#pathsByTitle.get(key) ?? []),
      ...titleKeys.flatMap((key) => this.#pathsByLink.get(key) ?? []),
    ]);
    neighbours.delete(path);
    return neighbours;
  }

  #termsOf(text: string): number[] {
    const terms: number[] = [];
    for (const word of splitWords(text)) {
      const number = this.#words.numberOf(word);
      if (number === this.#termsOfWords.length) {
        const term = processWord(word);
        this.#termsOfWords.push(term === undefined ? -1 : this.#vocabulary.numberOf(term));
      }
      const term = this.#termsOfWords[number]!;
      if (term !== -1) terms.push(term);
    }
    return terms;
  }

  #forget(path: string): boolean {
    const entry = this.#notes.get(path);
    if (!entry) return false;
    for (const id of entry.chunkIds) {
      this.#passages.discard(id);
      this.#notesOfChunks.delete(id);
    }
    for (const term of entry.terms) this.#noteCounts[term]!--;
    for (const key of entry.titleKeys) unfile(this.#pathsByTitle, key, path);
    for (const key of entry.links) unfile(this.#pathsByLink, key, path);
    return this.#notes.delete(path);
  }
}

function file(groups: Map<string, string[]>, key: string, path: string): void {
  const paths = groups.get(key);
  if (paths) paths.push(path);
  else groups.set(key, [path]);
}

function unfile(groups: Map<string, string[]>, key: string, path: string): void {
  const paths = groups.get(key)?.filter((other) => other !== path) ?? [];
  if (paths.length > 0) groups.set(key, paths);
  else groups.delete(key);
}
