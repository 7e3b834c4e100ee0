// Turns a newcomer's first text into notes, and finds what is worth showing of them: a question, a
// relation, a drawing. What is missing of these never fails the run.

import { eventBus } from '#base/page/event-bus.ts';
import { translate } from '#base/page/i18n.ts';
import { ipcErrorMessage } from '#base/page/ipc-errors.ts';
import { getOrvane } from '#base/page/orvane-bridge.ts';
import { readLinkForIngest } from '#features/extraction/page/reach/reader.ts';
import { getFlashcardDeck } from '#features/learning/page/decks.ts';
import { reportFirstValue } from '#features/learning/page/ritual/telemetry.ts';
import { type LlmError, llmFailureMessage } from '#features/models/page/client.ts';
import { completeQuick } from '#features/models/page/complete.ts';
import type { NodeMap } from '#vault/common/links/wikilinks.ts';
import { isSourceIndex } from '#vault/common/similarity.ts';
import { isInfrastructureNote } from '#vault/common/structure/system-notes.ts';
import { getNoteIndexManifest } from '#vault/page/note-index/slot.ts';
import { readProfilePreferences } from '#vault/page/profile.ts';
import { findPrivateFile } from '#vault/page/same-file.ts';
import { readContradictionList } from '#vault/page/tensions.ts';
import { leftToModels } from '../../common/checkpoint.ts';
import type { DumpInput } from '../../common/first-dump/input.ts';
import {
  type DumpRelation,
  type FreshNote,
  pickDumpRelation,
  type RelationFacts,
} from '../../common/first-dump/relation.ts';
import {
  type DumpStep,
  FIRST_STEPS,
  followIngest,
  type StepState,
  type StepStates,
  withStep,
} from '../../common/first-dump/steps.ts';
import type { CreatedNote } from '../../common/progress.ts';
import type { AutoAtomizeDeps } from '../run/follow-up.ts';
import { type IngestInput, type IngestResult, ingestSource } from '../run/ingest.ts';
import { ingestPdf } from '../run/pdf.ts';
import { detectSourceType } from '../run/source-type.ts';
import { waitingMessage } from '../run/waiting.ts';
import { saveAs, savePdf } from '../ui/drop-target.ts';
import { ingestErrorMessage } from '../ui/error-message.ts';
import { ingestRunStore as store, storedNotesLanguage } from '../ui/run-store.ts';
import { type DumpVisual, drawFreshNotes } from './diagram.ts';

export interface DumpOptions {
  autoAtomize: AutoAtomizeDeps;
  /** Names of a note besides its title. */
  aliasesOf(path: string): readonly string[];
  /** New notes stand in the vault. */
  learnNotes(paths: readonly string[]): void;
  neighborsOf?: RelationFacts['neighborsOf'];
  /** Every note that the window knows. */
  nodes: NodeMap;
}

export interface DumpQuestion {
  cardId: string;
  front: string;
}

/** What is known already, while the run goes on. */
export interface DumpProgress {
  steps: StepStates;
  notes: number;
  question?: DumpQuestion | undefined;
  relation?: DumpRelation | undefined;
}

export interface DumpResult {
  title: string;
  /** With those on the same things that were there. */
  notes: readonly CreatedNote[];
  /** So many of them are new. */
  written: number;
  /** Pages of a PDF that have no text; may be empty. */
  missingPages?: string | undefined;
  /** What is left for another try, in a sentence; may be empty. */
  waiting?: string;
  /** A few words of the user's own, which are the note: nothing more is made of them. */
  isOwn?: boolean;
  /** Nothing was made of the notes. */
  isPlain: boolean;
  /** The note that holds the text as it was typed. */
  words?: string | undefined;
  question?: DumpQuestion | undefined;
  relation?: DumpRelation | undefined;
  visual?: DumpVisual | undefined;
}

/** Why nothing was written, in a sentence. */
export class DumpError extends Error {
  readonly kind: 'busy' | 'input' | 'other';

  constructor(kind: DumpError['kind'], message: string) {
    super(message);
    this.kind = kind;
  }
}

/** Where the PDFs of this page lie: a second try stores none again. */
const stored = new WeakMap<Uint8Array, string>();

/** Rejects only with a `DumpError`. */
export async function runDump(
  input: DumpInput,
  options: DumpOptions,
  onProgress: (progress: DumpProgress) => void,
  stop: AbortSignal,
): Promise<DumpResult> {
  refuseWhileBusy();
  const entries = Object.values(getNoteIndexManifest()?.entries ?? {});
  const earlier = new Map(
    entries
      .filter(({ path }) => !isInfrastructureNote(path) && !isSourceIndex(path))
      .map(({ path, title }) => [path, title]),
  );
  let progress: DumpProgress = { steps: FIRST_STEPS, notes: 0 };
  const tell = (changes: Partial<DumpProgress>) => {
    progress = { ...progress, ...changes };
    onProgress(progress);
  };
  const step = (name: DumpStep, status: StepState['status']) =>
    tell({ steps: withStep(progress.steps, name, { status }) });

  const lang = storedNotesLanguage(readProfilePreferences().outputLanguage);
  const source = await readInput(input);
  refuseWhileBusy(); // reading takes its time
  const { title, text, origin } = source;
  // It can also be stopped in the window that shows any run.
  const stopElsewhere = store.start(title, { origin, text: origin.ref ? null : text });
  const signal = AbortSignal.any([stop, stopElsewhere]);
  const result = await ingest(source, {
    lang,
    auto: options.autoAtomize,
    aliasesOf: options.aliasesOf,
    restoresDeleted: true,
    signal,
    onProgress(news) {
      store.update(news);
      const notes = Math.max(progress.notes, news.notesCreated?.length ?? 0);
      tell({ notes, steps: followIngest(progress.steps, news) });
    },
  }).catch(async (error: unknown) => {
    const sentence = ingestErrorMessage(error);
    store.fail(sentence);
    store.markSeen();
    if (signal.aborted) throw new DumpError('other', sentence);
    throw await diagnose(translate('today.first.error.other', { reason: sentence }));
  });
  const { notesCreated, mocPath, concepts, atomize, missingPages, words } = result;
  const written = new Map(
    [...notesCreated, ...(concepts?.notesReused ?? [])].map((one) => [one.path, one]),
  );
  const notes = [...written.values()];
  if (notes.length === 0) {
    const nothing = translate(
      signal.aborted ? 'ingest.error.stopped' : 'today.first.error.nothing',
    );
    store.fail(nothing);
    store.markSeen();
    throw signal.aborted ? new DumpError('other', nothing) : await diagnose(nothing);
  }
  store.finish({ notesCreated, mocPath, left: concepts ? leftToModels(concepts) : 0 });
  store.markSeen(); // the card says it all
  reportFirstValue('dump');
  options.learnNotes([...written.keys(), ...[mocPath, words].filter((path) => path != null)]);
  eventBus.emit('biblio:refresh', {});

  const isPlain = !atomize;
  tell({ notes: notes.length });
  step('notes', 'done');
  for (const name of ['questions', 'links'] as const) step(name, isPlain ? 'skipped' : 'done');
  const fresh = await readNotes(notes);
  const question = atomize && pickQuestion(atomize.deckId, written);
  const tensions = readContradictionList();
  if (words && concepts) earlier.delete(words); // it is what they are made of
  const relation = await pickDumpRelation({
    fresh,
    earlier,
    tensions,
    neighborsOf: options.neighborsOf,
  });
  if (!concepts) return { title, notes, written: notes.length, isOwn: true, isPlain, relation };
  tell({ question, relation });
  step('diagram', 'active');
  const visual = signal.aborted ? undefined : await drawFreshNotes(fresh, options.nodes, lang);
  step('diagram', !visual ? 'skipped' : visual.kind === 'notice' ? 'failed' : 'done');
  const found = { question, relation, visual };
  return {
    title,
    words,
    notes,
    written: notesCreated.length,
    missingPages,
    waiting: waitingMessage(concepts),
    isPlain,
    ...found,
  };
}

function refuseWhileBusy(): void {
  if (store.isRunning()) throw new DumpError('busy', translate('today.first.error.busy'));
}

type DumpSource = Pick<
  IngestInput,
  'title' | 'text' | 'author' | 'origin' | 'isFromFile' | 'former'
>;

async function readInput(input: DumpInput): Promise<DumpSource> {
  const { title } = input;
  if (input.kind === 'text') {
    const { text, file, former } = input;
    const ref = file && (await keepTextFile(new File([file.bytes], file.name)));
    const origin = { kind: 'text', ...(ref && { ref }) } as const;
    return { title, text, isFromFile: ref !== undefined, former, origin };
  }
  const refuse = (code: 'link' | 'pdf', reason: string) =>
    new DumpError('input', translate(`today.first.error.${code}`, { reason }));
  if (input.kind === 'url') {
    const found = await readLinkForIngest(title).catch((error: unknown) => {
      throw refuse('link', ipcErrorMessage(error));
    });
    if (!found.ok) throw refuse('link', found.reason);
    const author = found.author?.trim() || undefined;
    const origin = { kind: 'link', ref: title } as const;
    return { title: found.title.trim() || title, text: found.text, author, origin };
  }
  const { name, bytes } = input;
  try {
    const ref = stored.get(bytes) ?? (await savePdf(name, bytes));
    stored.set(bytes, ref);
    return { title, text: '', origin: { kind: 'pdf', ref } };
  } catch (error) {
    throw refuse('pdf', ingestErrorMessage(error));
  }
}

/** Undefined when it could not be kept: its words become a note, as if they had been typed. */
async function keepTextFile(file: File): Promise<string | undefined> {
  try {
    return (await findPrivateFile(file)) ?? (await saveAs('TXT', file));
  } catch (error) {
    console.warn('[today-first] the dropped file is not kept', error);
    return undefined;
  }
}

async function ingest(
  source: DumpSource,
  options: Pick<
    IngestInput,
    'lang' | 'auto' | 'aliasesOf' | 'onProgress' | 'restoresDeleted' | 'signal'
  >,
): Promise<IngestResult> {
  const { origin, text, title, author = '' } = source;
  if (origin.kind === 'pdf') return ingestPdf({ pdfPath: origin.ref!, author, ...options });
  const about = { lang: options.lang!, stop: options.signal };
  const type = detectSourceType({ text, title, author }, about);
  return ingestSource({ ...source, ...options, type });
}

/** A model that does not answer is the likeliest reason, and one that the user can do something about. */
async function diagnose(otherwise: string): Promise<DumpError> {
  const user = 'Reply with the single word: ok';
  const failure = await completeQuick({ system: [], user }).then(
    () => undefined,
    (error: LlmError) => error,
  );
  return new DumpError('other', failure ? llmFailureMessage(failure) : otherwise);
}

async function readNotes(notes: readonly CreatedNote[]): Promise<FreshNote[]> {
  const read = getOrvane()?.vault?.readSafe;
  const found = notes.map(async (note) => {
    const content = await read?.(note.path).catch(() => null);
    return { ...note, content: content ?? '' };
  });
  return Promise.all(found);
}

function pickQuestion(
  deckId: string,
  notes: ReadonlyMap<string, CreatedNote>,
): DumpQuestion | undefined {
  const cards = getFlashcardDeck(deckId)?.cards.filter(({ front }) => front.trim() !== '') ?? [];
  const card = cards.find(({ source }) => source && notes.has(source)) ?? cards[0];
  return card && { cardId: card.id, front: card.front.trim() };
}
