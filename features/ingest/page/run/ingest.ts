// Turns the text of one source into notes. What has been worked out is kept before the first note is
// written: the same source is never paid for twice.

import { clipText } from '#base/common/prose/cuts.ts';
import { translateIn } from '#base/page/i18n.ts';
import { getOrvane } from '#base/page/orvane-bridge.ts';
import {
  emitProcessDone,
  emitProcessHarness,
  emitProcessStart,
} from '#base/page/process-events.ts';
import { runInSlices } from '#base/page/slices.ts';
import type { Language } from '#contract/texts/languages.ts';
import { findMath } from '#features/rendering/common/math-spans.ts';
import { contentHash } from '#vault/common/note-index/entry.ts';
import { baseName } from '#vault/common/paths/entries.ts';
import { SOURCE_COVERS_FOLDER } from '#vault/common/sources/covers.ts';
import { coverSlug, sanitizeSourceTitle } from '#vault/common/sources/names.ts';
import type { SourceOrigin } from '#vault/common/sources/sheets.ts';
import { readProfilePreferences } from '#vault/page/profile.ts';
import { getVaultStructure, type VaultStructure } from '#vault/page/structure.ts';
import {
  checkpointPathFor,
  type IngestCheckpoint,
  type IngestWriteOutcome,
  validateCheckpoint,
} from '../../common/checkpoint.ts';
import { chunkSource, type SourceChunk } from '../../common/chunks.ts';
import { type ConceptPlan, runConceptPlan } from '../../common/concept-plan.ts';
import { buildIdeaExtractionPrompt } from '../../common/idea-prompts.ts';
import { type Claim, mergeChunkIdeas } from '../../common/ideas.ts';
import type { SourceImage } from '../../common/illustrations.ts';
import { linkReport, linkTargetsIn } from '../../common/link-targets.ts';
import { extractionAngle } from '../../common/note-templates.ts';
import { quotesOf } from '../../common/notion.ts';
import { OTHER_SOURCES_PATH } from '../../common/other-sources.ts';
import { newTally } from '../../common/outcome.ts';
import { createPhaseTimer } from '../../common/phase-timer.ts';
import { type NotionPlan, planNotionNotes } from '../../common/placement.ts';
import type { CreatedNote, IngestPhase, IngestProgress } from '../../common/progress.ts';
import { quoteAt } from '../../common/quotes.ts';
import { isShorterThanIdeas, isShortText, planOwnText } from '../../common/short-text.ts';
import { buildSourceIndex, locateEvidence, type SourceIndex } from '../../common/source-index.ts';
import { routeSourceType, type SourceType } from '../../common/source-type.ts';
import { askModel } from './ask.ts';
import { writeAuthorMap } from './author-map.ts';
import type { RunContext, SourcePlaces } from './context.ts';
import { extractIdeas } from './extraction.ts';
import { type AutoAtomizeDeps, autoAtomizeAfterIngest } from './follow-up.ts';
import { createIngestWriteGate, ensureVaultRoot } from './gate.ts';
import { logSource, writePlainSheet, writeSourceSheet } from './library-entry.ts';
import { synthesizeNotions } from './notions.ts';
import { ingestOutcomeMessage, sendIngestDiagnostics } from './outcome-message.ts';
import { illustrateNotions } from './pictures.ts';
import { bookCorpusFolder, rememberSourceType } from './source-type.ts';
import { readVaultNotes } from './vault-notes.ts';
import { startCheckpoint, writeFromCheckpoint } from './write.ts';

export interface IngestInput {
  text: string;
  /** May be empty. */
  title: string;
  author?: string | undefined;
  type: SourceType;
  origin: SourceOrigin;
  domain?: string | undefined;
  /** Of the notes. Defaults to the one that the user has chosen. */
  lang?: Language | undefined;
  signal?: AbortSignal | undefined;
  onProgress?: ((progress: IngestProgress) => void) | undefined;
  vaultConfig?: VaultStructure | undefined;
  /** Without it nothing is made of the notes. */
  auto?: AutoAtomizeDeps | undefined;
  /** Of a PDF. */
  pageTexts?: readonly string[] | undefined;
  pdfImages?: readonly SourceImage[] | undefined;
  coverPng?: Uint8Array | undefined;
  /** Names of a note besides its title. */
  aliasesOf?: ((path: string) => readonly string[]) | undefined;
}

export interface IngestResult {
  notesCreated: CreatedNote[];
  mocPath: string | null;
  concepts: IngestWriteOutcome;
  /** Of a PDF of which only its own text was read: pages that have none, as `2, 5–9`. */
  missingPages?: string;
  /** For notes that are written later: without its sheet the library does not know the source. */
  addSheet(): Promise<void>;
  atomize?: { deckId: string; cards: number; tensions: number };
}

/** Rejects with a code, or with a sentence for the user. */
export async function ingestSource(input: IngestInput): Promise<IngestResult> {
  if (!getOrvane()) throw new Error('IPC unavailable');
  const { text, signal, onProgress, auto } = input;
  const vaultRoot = await ensureVaultRoot();
  const stopped = () => signal?.aborted ?? false;
  const structure = input.vaultConfig ?? (await getVaultStructure());
  const context = await openContext(input, vaultRoot, structure, stopped);
  const { lang, places, gate, guard, label, title, author, date, route } = context;
  const sourceKey = ingestSourceKey(text, lang, [
    ...[input.type, title, author ?? '', input.domain ?? '', route.archetype],
  ]);
  const tell = (phase: IngestPhase, more: Omit<IngestProgress, 'phase'> = {}) =>
    onProgress?.({ phase, ...more });

  const addSheet = () =>
    writePlainSheet({ ...context, gate: createIngestWriteGate(vaultRoot, places.folder) });

  const stored = await gate.read(checkpointPathFor(places.folder, sourceKey));
  if (stored !== null) {
    const checkpoint = validateCheckpoint(stored, sourceKey, vaultRoot, places.folder);
    if (!checkpoint) throw new Error('INGEST_CHECKPOINT_INVALID');
    return resume(checkpoint);
  }

  rememberSourceType(text, input.type); // before the first note: a run that is cut off is found again by it
  const timer = createPhaseTimer();
  const enter = (phase: string) => {
    timer.phase(phase);
    emitProcessStart(`Ingest · ${phase}`);
  };
  emitProcessHarness(context.harness);

  enter('chunking');
  tell('chunking', { messageKey: 'ingest.progress.chunking.start' });
  const chunks = chunkSource(text);
  if (chunks.length === 0) throw new Error(translateIn(lang, 'ingest.error.noChunks'));
  const count = chunks.length;
  tell('chunking', {
    current: 0,
    total: count,
    messageKey: 'ingest.progress.chunking.done',
    messageParams: { count },
  });

  const hasMath = findMath(text).length > 0;
  const isShort = isShortText(text);
  const claims = isShort && isShorterThanIdeas(text) ? [] : await findClaims(chunks, hasMath);
  const ownText = claims.length === 0 ? planOwnText(text, context) : undefined;
  enter('concept-planning');
  const plan =
    ownText?.plan ??
    (await runConceptPlan({
      claims,
      lang,
      sourceTitle: label,
      stopped,
      isFatal: (error) =>
        stopped() ||
        ['VAULT_CHANGED', 'INGEST_CREATE_UNAVAILABLE'].includes((error as Error)?.message),
      async complete(system, user) {
        await guard();
        const result = await askModel('synthesis', { system, user }, { temperature: 0.2 });
        if (!result.ok || result.text === '') throw new Error('CONCEPT_PLAN_EMPTY');
        return result.text;
      },
    }));
  const { pageTexts } = input;
  const source = await runInSlices(buildSourceIndex({ text, pageTexts, chunks }));
  verifyEvidence(plan, source);
  tell('atomizing', {
    messageKey: 'ingest.progress.grouping',
    messageParams: { input: claims.length, output: plan.concepts.length },
  });

  enter('synthesis');
  const { notions, fallbacks } = ownText
    ? { ...ownText, fallbacks: 0 }
    : await synthesizeNotions(plan, context, {
        hasMath,
        onNotion: (current, title) =>
          tell('atomizing', {
            current,
            total: plan.concepts.length,
            messageKey: 'ingest.progress.synthesis',
            messageParams: { title },
          }),
      });
  enter('images');
  const images = await illustrateNotions(
    notions,
    { text, chunks, pageTexts: pageTexts ?? [], images: input.pdfImages ?? [] },
    context,
  );

  enter('resolve');
  const names = notions.flatMap(({ title, aliases, body, claims }) => [
    ...[title, ...aliases, ...linkTargetsIn(body), ...claims.map((claim) => claim.title)],
  ]);
  const vault = await readVaultNotes(names, context.aliasesOf).catch((error) => {
    console.warn('[ingest] index du vault illisible — liens limités à la run :', error);
    return [];
  });
  const planned = await runInSlices(
    planNotionNotes({
      notions,
      images,
      vault,
      source,
      meta: {
        bookCluster: places.library,
        folderName: places.folderName,
        sourceTitle: label,
        author,
        date,
        lang,
        domain: input.domain,
      },
    }),
  );
  logPlan(planned);

  enter('writing');
  const { notes, proposals } = planned;
  const run = { sourceKey, vaultId: vaultRoot, folder: places.folder, plan, notes, proposals };
  const outcome = await writeFromCheckpoint(startCheckpoint(run), gate);
  const { notesCreated, failed } = outcome;
  console.info(
    `[ingest] notions : ${notesCreated.length} notes · ${fallbacks} repli(s) · ${failed} écriture(s) en attente`,
  );
  if (stopped() || !hasWritten(outcome)) {
    return { notesCreated, mocPath: null, concepts: outcome, addSheet };
  }

  let mocPath: string | null = null;
  if (author) {
    enter('moc');
    mocPath = await writeAuthorMap(notesCreated, context);
  }
  enter('biblio');
  await logSource(context, notesCreated.length, structure);
  await writeSheet(outcome, () => writeSourceSheet(context, { text, coverPng: input.coverPng }));
  const atomize = auto && !stopped() && failed === 0 ? await followUp(outcome, auto) : undefined;

  timer.endPhase();
  console.info(timer.line(`${label} (${count} chunks)`));
  const { totalMs } = timer.snapshot();
  emitProcessDone(`Ingest — ${notesCreated.length} notes · ${(totalMs / 1000).toFixed(1)}s`);
  tellDone(outcome);
  return { notesCreated, mocPath, concepts: outcome, addSheet, ...(atomize && { atomize }) };

  async function findClaims(chunks: readonly SourceChunk[], hasMath: boolean): Promise<Claim[]> {
    enter('extraction');
    const tally = newTally(count);
    const angle = extractionAngle(route.archetype);
    const ideas = await extractIdeas({
      chunks,
      lang,
      sourceTitle: title,
      author,
      date,
      tally,
      stopped,
      guard,
      system: buildIdeaExtractionPrompt({ lang, sourceTitle: title, author, angle, hasMath }),
      onChunk: (current, kept, { title, text }) =>
        tell('atomizing', {
          current,
          total: count,
          messageKey: 'ingest.progress.atomizing.chunk',
          messageParams: { count: kept, title: title || clipText(text, 60) },
        }),
    });
    enter('reduction');
    await guard();
    const { claims, mergedBySimilarity, mergedByTitle } = mergeChunkIdeas(ideas);
    console.info(
      `[ingest] réduction : ${ideas.length} claims → ${claims.length} notes (${mergedBySimilarity} fusions lexicales, ${mergedByTitle} par titre)`,
    );
    tell('atomizing', {
      current: count,
      total: count,
      messageKey: 'ingest.progress.reduction',
      messageParams: { input: ideas.length, output: claims.length },
    });
    sendIngestDiagnostics(tally, claims.length);
    const isRead = tally.answered > 0 && tally.unreadable < tally.answered;
    if (claims.length === 0 && !(isShort && isRead)) {
      throw new Error(ingestOutcomeMessage(tally, lang));
    }
    return claims;
  }

  /** Asks no model: what is missing is written, and nothing else. */
  async function resume(checkpoint: IngestCheckpoint): Promise<IngestResult> {
    const outcome = await writeFromCheckpoint(checkpoint, gate);
    if (!stopped() && hasWritten(outcome)) {
      await writeSheet(outcome, () => writePlainSheet(context));
    }
    tellDone(outcome);
    return { notesCreated: outcome.notesCreated, mocPath: null, concepts: outcome, addSheet };
  }

  function tellDone({ notesCreated, failed }: IngestWriteOutcome): void {
    tell('done', {
      notesCreated,
      messageKey: failed > 0 ? 'ingest.concepts.partial' : 'ingest.progress.done',
      messageParams: { count: notesCreated.length, failed },
    });
  }

  async function followUp(outcome: IngestWriteOutcome, auto: AutoAtomizeDeps) {
    let phase = 'auto-atomize';
    enter(phase);
    const deckId = `gen:${places.folder}`;
    const { notes } = outcome.checkpoint;
    const vault = getOrvane()?.vault;
    try {
      const { cards, tensions } = await autoAtomizeAfterIngest({
        notesCreated: outcome.notesCreated,
        author: author ?? places.folderName,
        source: label,
        deckId,
        deckTitle: author ?? places.folderName,
        harness: context.harness,
        auto,
        lang,
        readNote: async (path) => vault?.readSafe?.(path),
        async writeNote(path, content) {
          await guard();
          const note = notes.find(({ receipt }) => receipt?.path === path);
          if (!note?.receipt) throw new Error('INGEST_UNKNOWN_RECEIPT');
          note.receipt = await gate.update(path, content, note.receipt.content);
        },
        async queryIndex(query, limit) {
          const hits = (await vault?.queryContext?.(query, limit)) ?? [];
          return hits.map(({ path, content }) => ({ path, snippet: content }));
        },
        onProgress(next, message, current, total) {
          if (next !== phase) enter((phase = next));
          tell(next, { message, current, total, notesCreated: outcome.notesCreated });
        },
      });
      return { deckId, cards, tensions };
    } catch (error) {
      console.warn('[ingest] auto-atomize step failed (notes safe):', error);
      return undefined;
    }
  }
}

/** Another text, type, title, author, domain, language or kind of notes is another source. */
function ingestSourceKey(text: string, lang: Language, facts: readonly string[]): string {
  return `${contentHash(`${lang}\n${facts.join(':')}\n${text}`)}-${text.length}`;
}

async function openContext(
  input: IngestInput,
  vaultRoot: string,
  structure: VaultStructure,
  stopped: () => boolean,
): Promise<RunContext> {
  const { noteArchetype, outputLanguage } = readProfilePreferences();
  const { origin, aliasesOf, onProgress } = input;
  const lang = input.lang ?? outputLanguage;
  const title = input.title.trim();
  const author = input.author?.trim() || undefined;
  const label = title || sourceOriginLabel(origin, lang);
  const library = await bookCorpusFolder({ ...structure, language: lang });
  const key = ingestSourceKey(input.text, lang, [title, author ?? '']);
  const places = placesOf(library, { title, author }, contentHash(key).slice(0, 8));
  return {
    vaultRoot,
    lang,
    title,
    label,
    author,
    origin,
    places,
    stopped,
    aliasesOf,
    date: new Date().toISOString().slice(0, 10),
    route: routeSourceType(input.type, noteArchetype),
    harness: {
      vaultRoot: library,
      sandbox: false,
      webAllowed: false,
      approvedWrites: [
        ...[places.folder, places.authorMap, SOURCE_COVERS_FOLDER, PICTURES_FOLDER],
        OTHER_SOURCES_PATH,
      ],
    },
    gate: createIngestWriteGate(vaultRoot, places.folder, {
      stopped,
      progress: (notesCreated, total) =>
        onProgress?.({
          phase: 'writing',
          message: '',
          notesCreated,
          current: notesCreated.length,
          total,
        }),
    }),
    async guard() {
      if (stopped()) throw new Error('INGEST_STOPPED');
      const root = await ensureVaultRoot().catch(() => undefined);
      if (root !== vaultRoot) throw new Error('VAULT_CHANGED');
    },
  };
}

const PICTURES_FOLDER = '.orvane/ingest-images';

/** `mark` keeps apart what titles in other letters would all call "cover". */
function placesOf(
  library: string,
  { title, author }: { title: string; author: string | undefined },
  mark: string,
): SourcePlaces {
  const authorName = author && sanitizeSourceTitle(author);
  const titleName = sanitizeSourceTitle(title);
  const folderName = authorName ? `${authorName}/${titleName}` : titleName;
  const authorFolder = authorName ? `${library}/${authorName}` : library;
  return {
    library,
    folderName,
    authorFolder,
    folder: `${library}/${folderName}`,
    authorMap: `${authorFolder}/MOC — ${authorName ?? ''}.md`,
    cover: `${SOURCE_COVERS_FOLDER}/${coverSlug(`${folderName}-${title || titleName}`)}-${mark}`,
    pictures: `${PICTURES_FOLDER}/${coverSlug(folderName)}-${mark}`,
  };
}

function sourceOriginLabel({ kind, ref }: SourceOrigin, lang: Language): string {
  if (kind === 'pdf') return baseName(ref ?? '') || 'PDF';
  if (kind === 'link') return ref || translateIn(lang, 'ingest.origin.link');
  return translateIn(lang, 'ingest.origin.pasted');
}

/** Each quotation as the source has it; those that it does not have are gone. */
function verifyEvidence({ evidence }: ConceptPlan, source: SourceIndex): void {
  for (const item of evidence) {
    item.verified = quotesOf(item.claim).flatMap((quote) => {
      const found = locateEvidence(quote, source);
      return found ? [quoteAt(source, found)] : [];
    });
  }
}

function hasWritten({ notices, notesCreated, notesReused }: IngestWriteOutcome): boolean {
  return !notices.includes('checkpoint-failed') && notesCreated.length + notesReused.length > 0;
}

/** The notes are sound without it. */
async function writeSheet({ notices }: IngestWriteOutcome, write: () => Promise<void>) {
  try {
    await write();
  } catch (error) {
    console.warn('[ingest] dépôt Bibliothèque ignoré (notes saines):', error);
    notices.push('source-index-failed');
  }
}

function logPlan({ notes, renamed, claimRedirects }: NotionPlan): void {
  for (const { title, decisions, duplicateOf } of notes) {
    const { linked, total, byVia, plain } = linkReport(decisions);
    const words = plain.length > 0 ? ` · texte brut : ${plain.join(', ')}` : '';
    const known = duplicateOf ? ` · DÉJÀ PRÉSENTE → ${duplicateOf.path}` : '';
    console.info(
      `[ingest][links] « ${title} » : ${linked}/${total} liés ${JSON.stringify(byVia)}${words}${known}`,
    );
  }
  for (const { from, to } of renamed) {
    console.info(`[ingest] nom qualifié (déjà porté ailleurs) : « ${from} » → « ${to} »`);
  }
  for (const { claim, notion, to, why } of claimRedirects) {
    console.info(
      `[ingest][links] idée « ${claim} » (notion déjà présente « ${notion} ») → ${to ?? 'texte brut'} (${why})`,
    );
  }
}
