// The cards of one vault, kept beside the vault and never in it. A card lies under the fingerprint of
// the text that it describes, so a note that is moved finds its card again.

import { mkdir, readdir, rm } from 'node:fs/promises';
import { dirname, join } from 'node:path';
import { utcDateIso } from '#base/common/local-date.ts';
import { textFingerprint } from '#base/common/prose/fingerprint.ts';
import { isRecord, recordOf } from '#base/common/records.ts';
import { atomicWriteText } from '#base/main/atomic-write.ts';
import { readJson } from '#base/main/read-json.ts';
import { createTurns } from '#base/main/turns.ts';
import { userDataPath } from '#base/main/user-data.ts';
import { isLanguage, LANGUAGES } from '#contract/texts/languages.ts';
import { normalizedNoteBody } from '#vault/common/header/body.ts';
import { privatePlace } from '#vault/main/private-place.ts';
import type { Fiche, FicheEntry } from '../../common/fiche.ts';
import { ficheContextText, verifyFiche } from './verify.ts';

const PATHS_VERSION = 1;
const SAVE_DELAY_MS = 500;
const ORPHAN_MAX_AGE_MS = 30 * 24 * 60 * 60_000;

/** A card as searches use it. */
export interface FicheContext {
  path: string;
  /** Fingerprint of the text that the card describes. */
  hash: string;
  text: string;
}

interface FicheRow extends Omit<FicheEntry, 'path'> {
  /** What a search may find. */
  ctx: string;
}

interface FicheMeta {
  started: boolean;
  /** The day in UTC to which `hostedCount` belongs. */
  hostedDay: string;
  hostedCount: number;
}

export function storeDirFor(vaultRoot: string): string {
  return privatePlace(vaultRoot, 'sha1', (key) => userDataPath('fiches', key));
}

/** Nothing is read before somebody asks. What cannot be read counts as absent, and is made again. */
export class FicheStore {
  readonly #folder: string;
  readonly #now: () => number;
  #rows = new Map<string, FicheRow>();
  #meta: FicheMeta = { started: false, hostedDay: '', hostedCount: 0 };
  #loading: Promise<void> | undefined;
  #saveTimer: NodeJS.Timeout | undefined;

  constructor(folder: string, now: () => number = Date.now) {
    this.#folder = folder;
    this.#now = now;
  }

  /** Comes before `entries`, `contexts` and the figures; all else waits for it by itself. */
  load(): Promise<void> {
    this.#loading ??= this.#read();
    return this.#loading;
  }

  get size(): number {
    return this.#rows.size;
  }

  get started(): boolean {
    return this.#meta.started;
  }

  get hostedToday(): number {
    return this.#meta.hostedDay === this.#today() ? this.#meta.hostedCount : 0;
  }

  entries(): FicheEntry[] {
    return Array.from(this.#rows, ([path, { hash, mtime, lang, source }]) => ({
      path,
      hash,
      mtime,
      lang,
      source,
    }));
  }

  contexts(): FicheContext[] {
    return Array.from(this.#rows, ([path, { hash, ctx }]) => ({ path, hash, text: ctx }));
  }

  contextOf(path: string): FicheContext | undefined {
    const row = this.#rows.get(path);
    return row && { path, hash: row.hash, text: row.ctx };
  }

  async get(path: string): Promise<Fiche | null> {
    await this.load();
    const row = this.#rows.get(path);
    const fiche = row && (await this.#readObject(row.hash, row.lang));
    return isRecord(fiche) && fiche.hash === row?.hash ? (fiche as unknown as Fiche) : null;
  }

  /** The card must have been verified. */
  async put(path: string, fiche: Fiche, mtime: number, viaHosted = false): Promise<void> {
    await this.load();
    const file = this.#objectPath(fiche.hash, fiche.lang);
    await mkdir(dirname(file), { recursive: true });
    await atomicWriteText(file, JSON.stringify(fiche));
    this.#setRow(path, fiche, mtime);
    if (!viaHosted) return;
    const hostedCount = this.hostedToday + 1;
    this.#meta = { ...this.#meta, hostedDay: this.#today(), hostedCount };
  }

  /** Gives a note without a card the one that its text had elsewhere; false when there is none. */
  async adopt(path: string, noteText: string, mtime: number): Promise<boolean> {
    await this.load();
    const hash = textFingerprint(normalizedNoteBody(noteText));
    const found = await Promise.all(LANGUAGES.map((lang) => this.#readObject(hash, lang)));
    const [newest] = found
      .map((fiche) => verifyFiche(fiche, noteText, 0))
      .filter((fiche) => fiche !== null)
      .sort((a, b) => b.at - a.at);
    if (!newest || this.#rows.has(path)) return false;
    this.#setRow(path, newest, mtime);
    return true;
  }

  async start(): Promise<void> {
    await this.load();
    if (this.#meta.started) return;
    this.#meta = { ...this.#meta, started: true };
    this.#scheduleSave();
  }

  /** Forgets the notes that are gone; their cards wait for a while in case the notes come back. */
  async prune(live: { has(path: string): boolean }): Promise<string[]> {
    await this.load();
    const gone = [...this.#rows.keys()].filter((path) => !live.has(path));
    for (const path of gone) this.#rows.delete(path);
    if (gone.length > 0) this.#scheduleSave();
    return gone;
  }

  /** Writes what has changed. Never fails: the next save has all of it. */
  readonly flush = createTurns(async () => {
    clearTimeout(this.#saveTimer);
    this.#saveTimer = undefined;
    await this.load();
    const paths = { version: PATHS_VERSION, rows: Object.fromEntries(this.#rows) };
    try {
      await mkdir(this.#folder, { recursive: true });
      await atomicWriteText(join(this.#folder, 'paths.json'), JSON.stringify(paths));
      await atomicWriteText(join(this.#folder, 'meta.json'), JSON.stringify(this.#meta));
    } catch {
      // still in memory
    }
  });

  /** Removes the cards that no note has had for long; answers how many. */
  async collectGarbage(): Promise<number> {
    await this.load();
    const live = new Set(
      Array.from(this.#rows.values(), ({ hash, lang }) => this.#objectPath(hash, lang)),
    );
    const folder = join(this.#folder, 'objects');
    const names = await readdir(folder, { recursive: true }).catch(() => []);
    const orphans = names.map((name) => join(folder, name)).filter((path) => !live.has(path));
    let removed = 0;
    for (const path of orphans.filter((path) => path.endsWith('.json'))) {
      const at = Number(recordOf(await readJson(path)).at) || 0;
      if (this.#now() - at <= ORPHAN_MAX_AGE_MS) continue;
      await rm(path, { force: true });
      removed++;
    }
    return removed;
  }

  #setRow(path: string, fiche: Fiche, mtime: number): void {
    const { hash, lang, source } = fiche;
    this.#rows.set(path, { hash, mtime, lang, source, ctx: ficheContextText(fiche) });
    this.#scheduleSave();
  }

  #scheduleSave(): void {
    this.#saveTimer ??= setTimeout(() => void this.flush(), SAVE_DELAY_MS).unref();
  }

  async #read(): Promise<void> {
    const [paths, meta] = await Promise.all(
      ['paths.json', 'meta.json'].map((name) => readJson(join(this.#folder, name))),
    );
    const { version, rows } = recordOf(paths);
    if (version === PATHS_VERSION) {
      this.#rows = new Map(Object.entries(recordOf(rows)).filter(isKeptRow));
    }
    const { started, hostedDay, hostedCount } = recordOf(meta);
    this.#meta = {
      started: started === true,
      hostedDay: typeof hostedDay === 'string' ? hostedDay : '',
      hostedCount: typeof hostedCount === 'number' && hostedCount >= 0 ? hostedCount : 0,
    };
  }

  #readObject(hash: string, lang: string): Promise<unknown> {
    return readJson(this.#objectPath(hash, lang));
  }

  #objectPath(hash: string, lang: string): string {
    return join(this.#folder, 'objects', hash.slice(0, 2), `${hash}-${lang}.json`);
  }

  #today(): string {
    return utcDateIso(this.#now());
  }
}

function isKeptRow(entry: [string, unknown]): entry is [string, FicheRow] {
  const { hash, mtime, lang, source, ctx } = recordOf(entry[1]);
  return (
    typeof hash === 'string' &&
    /^[0-9a-z]{1,16}$/.test(hash) && // it names a file
    typeof mtime === 'number' &&
    isLanguage(lang) &&
    (source === 'llm' || source === 'heuristic') &&
    typeof ctx === 'string'
  );
}
