// Reads the texts of all notes, a few at a time, once somebody searches.

export interface NoteLoaderStatus {
  total: number;
  loaded: number;
  pending: number;
  /** In the order in which they failed. */
  failed: readonly string[];
}

export interface NoteTextLoaderOptions {
  ids: readonly string[];
  read(id: string): Promise<string>;
  /** How many are read at once. Defaults to `NOTE_LOAD_CONCURRENCY`. */
  concurrency?: number;
  onChange?(): void;
}

export const NOTE_LOAD_CONCURRENCY = 6;

export function createNoteTextLoader({
  ids,
  read,
  concurrency = NOTE_LOAD_CONCURRENCY,
  onChange,
}: NoteTextLoaderOptions) {
  const all = new Set(ids);
  const most = Math.max(1, Math.floor(concurrency));
  const texts = new Map<string, string>();
  const queued = new Set<string>();
  const reading = new Set<string>();
  const failed = new Set<string>();
  let waiting: (() => void)[] = [];

  return {
    /** Filled as the texts arrive. */
    texts: texts as ReadonlyMap<string, string>,
    status: (): NoteLoaderStatus => ({
      total: all.size,
      loaded: texts.size,
      pending: queued.size + reading.size,
      failed: [...failed],
    }),
    /** Reads what was not read yet; what failed waits for `retry`. Resolves once all is quiet. */
    ensure: () => request([...all].filter((id) => !failed.has(id))),
    retry: () => request([...failed]),
  };

  function request(wanted: readonly string[]): Promise<void> {
    const missing = wanted.filter((id) => !texts.has(id) && !queued.has(id) && !reading.has(id));
    for (const id of missing) {
      failed.delete(id);
      queued.add(id);
    }
    const done = new Promise<void>((resolve) => waiting.push(resolve));
    pump();
    if (missing.length > 0) onChange?.();
    releaseIfIdle();
    return done;
  }

  function pump(): void {
    for (const id of queued) {
      if (reading.size >= most) return;
      queued.delete(id);
      reading.add(id);
      void load(id);
    }
  }

  async function load(id: string): Promise<void> {
    try {
      await null; // whoever asked goes on first
      const text: unknown = await read(id);
      texts.set(id, typeof text === 'string' ? text : '');
    } catch {
      failed.add(id);
    }
    reading.delete(id);
    pump();
    onChange?.();
    releaseIfIdle();
  }

  function releaseIfIdle(): void {
    if (queued.size + reading.size > 0) return;
    for (const resolve of waiting) resolve();
    waiting = [];
  }
}
