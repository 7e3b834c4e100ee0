// Makes notes of a source, and goes on with them after a stop or a failure. How far it is stands in the
// store: the window may be closed meanwhile.

import { eventBus } from '#base/page/event-bus.ts';
import { translate } from '#base/page/i18n.ts';
import { type IngestWriteOutcome, leftToDo } from '../../common/checkpoint.ts';
import type { CreatedNote } from '../../common/progress.ts';
import { canGoOn, type IngestRun, type RunSource } from '../../common/run.ts';
import type { SourceType } from '../../common/source-type.ts';
import type { AutoAtomizeDeps } from '../run/follow-up.ts';
import { type IngestInput, ingestSource } from '../run/ingest.ts';
import { readPdfImages } from '../run/pictures.ts';
import { ingestErrorMessage } from './error-message.ts';
import { ingestRunStore as store } from './run-store.ts';
import type { FindType } from './type-choice.ts';

type Facts =
  | 'text'
  | 'author'
  | 'origin'
  | 'isFromFile'
  | 'former'
  | 'domain'
  | 'lang'
  | 'madeFrom'
  | 'pageTexts';

/** All that people said of a source. */
export interface TakenSource extends Pick<IngestInput, Facts> {
  title: string;
  type: SourceType | FindType;
}

export interface SourceRunOptions {
  autoAtomize?: AutoAtomizeDeps;
  onNotesCreated(paths: readonly string[]): void;
  aliasesOf?(path: string): readonly string[];
}

export function createSourceRun({ autoAtomize, aliasesOf, onNotesCreated }: SourceRunOptions) {
  /** Of which the last run made notes, or was to make them: the next try goes on from it. */
  let taken: (TakenSource & { source: RunSource }) | undefined;
  let addSheet: (() => Promise<void>) | undefined;

  async function run(from: NonNullable<typeof taken>): Promise<void> {
    const { title, text, origin, type, source } = from;
    const signal = store.start(title, source);
    const facts = { ...from };
    from.former = text;
    try {
      const pictures =
        origin.kind === 'pdf' && origin.ref ? await readPdfImages(origin.ref) : undefined;
      const { notesCreated, mocPath, concepts, words, ...result } = await ingestSource({
        ...facts,
        type: typeof type === 'string' ? type : findType(from, type, signal),
        pdfImages: pictures?.images,
        coverPng: pictures?.cover,
        signal,
        auto: autoAtomize,
        aliasesOf,
        onProgress: store.update,
      });
      addSheet = result.addSheet;
      if (concepts) end(concepts, mocPath);
      else store.finish({ notesCreated, mocPath });
      announce(notesCreated, mocPath);
      if (words) onNotesCreated([words]);
    } catch (error) {
      console.warn('[ingest] run failed:', error);
      store.fail(ingestErrorMessage(error));
    }
  }

  function end(outcome: IngestWriteOutcome, mocPath: string | null): void {
    const { failed, notesCreated, notesReused } = outcome;
    if (failed === 0 || notesCreated.length + notesReused.length > 0) {
      store.finish({ notesCreated, mocPath, left: leftToDo(outcome), outcome });
    } else {
      const key = store.get().isStopped ? 'ingest.error.stopped' : 'ingest.concepts.partial';
      store.fail(translate(key, { count: 0, failed }), outcome);
    }
  }

  function announce(notes: readonly CreatedNote[], more: string | null): void {
    const paths = [...notes.map(({ path }) => path), ...(more ? [more] : [])];
    if (paths.length > 0) onNotesCreated(paths);
    eventBus.emit('biblio:refresh', {});
  }

  return {
    /** Never rejects. */
    start(from: TakenSource): Promise<void> {
      const { origin, text } = from;
      taken = { ...from, source: { origin, text: origin.ref ? null : text } };
      return run(taken);
    },
    /** With the source as it was taken, also when its form is closed by now. */
    goOn: () => run(taken!),
    canGoOn: (run: IngestRun) => run.source === taken?.source && canGoOn(run),
    /** Notes that were missing have been written since. */
    async addWritten(outcome: IngestWriteOutcome): Promise<void> {
      if (!store.isRunning()) end(outcome, store.get().mocPath); // else another source came meanwhile
      if (outcome.notesCreated.length + outcome.notesReused.length > 0) {
        await addSheet?.().catch((error) => console.warn('[ingest] no sheet:', error));
      }
      announce(outcome.notesCreated, outcome.indexPath);
    },
  };
}

async function findType(from: TakenSource, find: FindType, stop: AbortSignal): Promise<SourceType> {
  const type = await find(stop);
  if (!stop.aborted) from.type = type;
  return type;
}
