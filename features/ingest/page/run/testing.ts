// A window in small, for tests: a vault of files in memory, and a model that answers as a test says.

import { buildNoteIndexEntry } from '#vault/common/note-index/entry.ts';
import { stampProvenance } from '#vault/common/registry/provenance-stamp.ts';
import type { WriteContext } from '#vault/common/registry/write-context.ts';
import { type IngestInput, type IngestResult, ingestSource } from './ingest.ts';

interface FakeWindow {
  files: Map<string, string>;
  /** Undefined when nobody answers; null for a model that is silent until the call is cancelled. */
  answer(system: string, user: string): string | undefined | null;
  /** Of the failure when nobody answers. */
  code(): string;
  onWritten?(path: string, by: WriteContext): void;
  /** Notes say who wrote them, as they do on the disk. Defaults to false. */
  isStamped?: boolean;
}

export function openFakeWindow({
  files,
  answer,
  code,
  onWritten = () => {},
  isStamped = false,
}: FakeWindow): void {
  type Listener = (push: object) => void;
  const [onChunk, onEnd] = [new Set<Listener>(), new Set<Listener>()];
  const listen = (listeners: Set<Listener>) => (listener: Listener) => {
    listeners.add(listener);
    return () => void listeners.delete(listener);
  };
  const push = (listeners: Set<Listener>, news: object) => {
    for (const listener of [...listeners]) listener(news);
  };
  const write = async (
    path: string,
    content: string | Blob,
    by: WriteContext,
    seen?: { expectedContent?: string },
  ) => {
    const expected = seen?.expectedContent;
    const sent = typeof content === 'string' ? content : await content.text();
    const before = files.get(path);
    if (expected !== undefined && before !== expected) throw new Error('WRITE_CONFLICT');
    if (!seen && path.endsWith('.md') && before !== undefined)
      throw new Error('WRITE_TARGET_EXISTS');
    const text = isStamped ? stampProvenance(path, sent, by, before) : sent;
    files.set(path, text);
    onWritten(path, by);
    return { ok: true, path, content: text, title: '', actionId: '' };
  };
  let streams = 0;
  const silent = new Set<string>();
  globalThis.orvane = {
    app: { info: async () => ({ vaultRoot: '/vault' }) },
    llm: {
      ingestDiag: async () => {},
      async complete({ messages: [system, user] }: Asked) {
        const text = answer(system!.content, user!.content) ?? undefined;
        return text === undefined ? { ok: false, code: code() } : { ok: true, text };
      },
      onStreamChunk: listen(onChunk),
      onStreamEnd: listen(onEnd),
      async streamStart({ messages: [system, user] }: Asked) {
        const id = String(++streams);
        const text = answer(system!.content, user!.content);
        if (text === null) silent.add(id);
        else if (text === undefined) {
          queueMicrotask(() => push(onEnd, { id, ok: false, code: code(), error: 'no' }));
        } else {
          push(onChunk, { id, delta: text });
          push(onEnd, { id, ok: true });
        }
        return { id };
      },
      async cancel(id: string) {
        if (silent.delete(id)) push(onEnd, { id, ok: false, code: 'cancelled', error: 'no' });
      },
    },
    vault: {
      exists: async (path: string) => files.has(path),
      readSafe: async (path: string) => files.get(path) ?? null,
      createNote: async (path: string, text: string, by: WriteContext) => {
        if (files.has(path)) throw new Error('WRITE_TARGET_EXISTS');
        return write(path, text, by);
      },
      writeNote: write,
      listNotes: async () => [],
      queryContext: async () => [],
      appendSourcesLog: async () => {},
      scanIndex: async () => ({
        entries: [...files].map(([path, text]) => buildNoteIndexEntry(path, text, 0)),
      }),
    },
  } as never;
}

interface Asked {
  messages: { content: string }[];
}

export const book = (chapters: number) =>
  Array.from(
    { length: chapters },
    (_, at) => `Chapitre ${at + 1}\nVoici le passage ${at}. ${'Il parle de mémoire. '.repeat(30)}`,
  ).join('\n');

export function ingest(text: string, more: Partial<IngestInput> = {}): Promise<IngestResult> {
  return ingestSource({
    ...{ text, title: 'Essai', type: 'other', origin: { kind: 'text' }, lang: 'fr' },
    isFromFile: true,
    vaultConfig: { language: 'fr', topFolders: [], clusters: [] } as never,
    ...more,
  });
}
