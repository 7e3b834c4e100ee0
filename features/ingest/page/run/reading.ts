// Reads a source and works out its notes: the ideas of each passage, the concepts that they speak of, and
// a text for each. Nothing is written here but pictures.

import { clipText } from '#base/common/prose/cuts.ts';
import { translateIn } from '#base/page/i18n.ts';
import { runInSlices } from '#base/page/slices.ts';
import { LlmError } from '#features/models/page/client.ts';
import { findMath } from '#features/rendering/common/math-spans.ts';
import { contentHash } from '#vault/common/note-index/entry.ts';
import {
  type CheckpointNote,
  type IngestCheckpoint,
  type SourceReading,
  unwrittenNotes,
} from '../../common/checkpoint.ts';
import { chunkSource, type SourceChunk } from '../../common/chunks.ts';
import { type ConceptPlan, emptyPlan, runConceptPlan } from '../../common/concept-plan.ts';
import { buildIdeaExtractionPrompt } from '../../common/idea-prompts.ts';
import { type Claim, type Idea, mergeChunkIdeas } from '../../common/ideas.ts';
import type { SourceImage } from '../../common/illustrations.ts';
import { linkReport, linkTargetsIn } from '../../common/link-targets.ts';
import { extractionAngle } from '../../common/note-templates.ts';
import { quotesOf } from '../../common/notion.ts';
import { newTally } from '../../common/outcome.ts';
import {
  type NotionInput,
  type NotionPlan,
  type PlannedNote,
  planNotionNotes,
  type StandingNote,
} from '../../common/placement.ts';
import { quoteAt, wholeSentence } from '../../common/quotes.ts';
import {
  isOwnText,
  isShorterThanIdeas,
  isShortText,
  planOwnText,
} from '../../common/short-text.ts';
import { buildSourceIndex, locateEvidence, type SourceIndex } from '../../common/source-index.ts';
import { askModel, isUnanswered, type PaidAnswers, type Prompt } from './ask.ts';
import type { RunContext } from './context.ts';
import { type ExtractedIdeas, extractIdeas } from './extraction.ts';
import { synthesizeNotions } from './notions.ts';
import { saveNowAndThen } from './now-and-then.ts';
import { ingestOutcomeMessage, sendIngestDiagnostics } from './outcome-message.ts';
import { illustrateNotions } from './pictures.ts';
import { readVaultNotes } from './vault-notes.ts';

export interface SourceInput {
  text: string;
  domain?: string | undefined;
  /** Of a PDF. */
  pageTexts?: readonly string[] | undefined;
  pdfImages?: readonly SourceImage[] | undefined;
}

export interface ReadingOptions {
  /** Only what this one could not read is read. */
  earlier?: IngestCheckpoint | undefined;
  /** Of the same text before it was corrected: its notes are written anew where they stand. */
  former?: IngestCheckpoint | undefined;
  /** Hears of what was read before anything is made of it. */
  keep(read: SourceReading): Promise<void>;
}

/**
 * Null for a few words of the user's own that hold no ideas for other notes. Rejects when nothing came of
 * a source.
 */
export async function readSource(
  { text, domain, pageTexts, pdfImages = [] }: SourceInput,
  context: RunContext,
  { earlier, former, keep }: ReadingOptions,
): Promise<SourceReading | null> {
  const { lang, places, label, author, date, enter, tell } = context;
  enter('chunking');
  tell('chunking', { messageKey: 'ingest.progress.chunking.start' });
  const chunks = chunkSource(text);
  if (chunks.length === 0) throw new Error(translateIn(lang, 'ingest.error.noChunks'));
  const waiting = earlier ? chunks.filter(({ index }) => earlier.unread?.includes(index)) : chunks;
  const count = waiting.length;
  if (count > 0) {
    tell('chunking', {
      current: 0,
      total: count,
      messageKey: `ingest.progress.chunking.${count === 1 ? 'one' : 'done'}`,
      messageParams: { count },
    });
  }

  const hasMath = findMath(text).length > 0;
  const isOwnNote = isShortText(text) && isShorterThanIdeas(text);
  const passages = chunks.length;
  const bare = new Map(
    earlier ? unwrittenNotes(earlier).map((note) => [note.conceptId, note]) : [],
  );
  const answers = new Map(Object.entries(earlier?.answers ?? {}));
  /** For the next run, which makes notes of the ideas. */
  const stateOf = (unread: readonly number[], ideas?: readonly Idea[]): SourceReading => ({
    ...{
      plan: earlier?.plan ?? emptyPlan(lang, label),
      notes: [],
      proposals: [],
      passages,
      unread,
    },
    ...(earlier?.unwritten && { unwritten: earlier.unwritten }),
    ...(ideas && { ideas }),
    ...(answers.size > 0 && { answers: Object.fromEntries(answers) }),
  });
  // Whatever ends this run, the next one knows of those notes.
  if (former && !earlier) await keep(stateOf(chunks.map(({ index }) => index)));
  const isRead = isOwnNote || (earlier && count === 0 && !earlier.ideas);
  const { claims, ideas, unread, isAnswered } = isRead
    ? { claims: [], ideas: [], unread: [], isAnswered: false }
    : await findClaims(text, waiting, hasMath, context, {
        earlier,
        hasMore: bare.size > 0,
        keep: (ideas, unread) => keep(stateOf(unread, ideas)),
      });
  if (claims.length === 0 && bare.size === 0) {
    if (earlier) return stateOf(unread);
    if (isOwnText(context)) return null;
  }

  const source = await runInSlices(buildSourceIndex({ text, pageTexts, chunks }));
  const waitingIdeas = ideas.length > 0 ? ideas : undefined;
  const keeping = saveNowAndThen(() => keep(stateOf(unread, waitingIdeas)));
  const paid: PaidAnswers = {
    find: (prompt) => answers.get(questionKey(prompt)),
    keep(prompt, answer) {
      answers.set(questionKey(prompt), answer);
      keeping.changed();
    },
  };
  const planned =
    claims.length === 0 && !earlier
      ? { ...planOwnText(text, context), concepts: [], unwritten: [] }
      : await planNotions(claims, source, hasMath, context, {
          earlier,
          bare,
          isAnswered,
          isWhole: unread.length === 0,
          paid,
        })
          .catch((error: unknown) => {
            if (error instanceof LlmError && isAnswered) return undefined;
            throw error;
          })
          .finally(keeping.close);
  // Notes that nobody planned could not be made good later: what was read waits.
  if (!planned) return stateOf(unread, ideas);
  const { plan, unwritten } = planned;
  const standing = new Map(
    former?.notes.map(({ planned, receipt, now = receipt?.path }) => [planned.title, now]),
  );
  const notions = planned.notions.map((notion) => ({
    ...notion,
    path: notion.path ?? standing.get(notion.title) ?? undefined,
  }));
  enter('images');
  const known = earlier?.notes.flatMap(({ planned }) => picturesIn(planned.content, places));
  const fresh = notions.filter((_, at) => !bare.has(planned.concepts[at]!));
  const found = await illustrateNotions(
    fresh,
    { text, chunks, pageTexts: pageTexts ?? [], images: pdfImages, known: known?.length ?? 0 },
    context,
  );
  const images = notions.map((notion, at) => {
    const note = bare.get(planned.concepts[at]!);
    return note ? picturesIn(note.planned.content, places) : found[fresh.indexOf(notion)]!;
  });

  enter('resolve');
  const names = notions.flatMap(({ title, aliases, body, claims }) => [
    ...[title, ...aliases, ...linkTargetsIn(body), ...claims.map((claim) => claim.title)],
  ]);
  const vault = await readVaultNotes(names, context).catch((error) => {
    console.warn('[ingest] index du vault illisible — liens limités à la run :', error);
    return [];
  });
  const placed = await runInSlices(
    planNotionNotes({
      notions,
      standing: earlier && standingNotes(earlier, notions),
      images,
      vault,
      source,
      meta: {
        bookCluster: places.library,
        folderName: places.folderName,
        sourceTitle: label,
        words: context.words,
        author,
        date,
        lang,
        domain,
      },
    }),
  );
  logPlan(placed);
  const { notes, proposals } = placed;
  const isRewritten = ({ index }: PlannedNote) => bare.has(planned.concepts[index]!);
  const rewritten = notes.filter(isRewritten).map((note) => {
    const id = planned.concepts[note.index]!;
    const { receipt, planned: before } = bare.get(id)!;
    return [id, receipt ? { ...note, path: before.path } : note] as const;
  });
  return {
    ...{ plan, proposals, passages, unread, unwritten },
    notes: notes.filter((note) => !isRewritten(note)),
    rewritten: new Map(rewritten),
  };
}

function questionKey({ system, user }: Prompt): string {
  return contentHash(`${system}\n${user}`);
}

/** Those that a note shows, as they lie on the disk. */
function picturesIn(text: string, { pictures }: RunContext['places']) {
  return Array.from(text.matchAll(/^!\[(.*)\]\((\/.*)\)$/gm), ([, alt = '', path = '']) => ({
    alt,
    path,
  })).filter(({ path }) => path.startsWith(`/${pictures}/`));
}

async function findClaims(
  text: string,
  chunks: readonly SourceChunk[],
  hasMath: boolean,
  context: RunContext,
  {
    earlier,
    hasMore,
    keep,
  }: {
    earlier: IngestCheckpoint | undefined;
    /** There is something to do without new ideas. */
    hasMore: boolean;
    keep(ideas: readonly Idea[], unread: readonly number[]): Promise<void>;
  },
): Promise<{ claims: Claim[]; ideas: Idea[]; unread: number[]; isAnswered: boolean }> {
  const { lang, title, author, date, reach, route, stopped, guard, enter, tell } = context;
  enter('extraction');
  const total = chunks.length;
  const tally = newTally(total);
  const angle = extractionAngle(route.archetype);
  const known = earlier?.ideas ?? [];
  let latest: ExtractedIdeas = { ideas: [], unread: [] };
  const keeping = saveNowAndThen(() => keep([...known, ...latest.ideas], latest.unread));
  const { ideas: found, unread } = await extractIdeas({
    chunks,
    lang,
    sourceTitle: title,
    author,
    date,
    tally,
    reach,
    stopped,
    guard,
    system: buildIdeaExtractionPrompt({ lang, sourceTitle: title, author, angle, hasMath }),
    onChunk: (current, count, { title, text }) =>
      tell('atomizing', {
        current,
        total,
        messageKey: 'ingest.progress.atomizing.chunk',
        messageParams: { count, title: title || clipText(text, 60) },
      }),
    // These answers are paid for, whatever ends the run.
    onRead(read) {
      latest = read;
      if (read.ideas.length > 0) keeping.changed();
    },
  }).finally(keeping.close);
  const ideas = [...known, ...found];
  enter('reduction');
  await guard();
  const { claims, mergedBySimilarity, mergedByTitle } = mergeChunkIdeas(ideas);
  console.info(
    `[ingest] réduction : ${ideas.length} claims → ${claims.length} notes (${mergedBySimilarity} fusions lexicales, ${mergedByTitle} par titre)`,
  );
  tell('atomizing', {
    current: total,
    total,
    messageKey: 'ingest.progress.reduction',
    messageParams: { input: ideas.length, output: claims.length },
  });
  sendIngestDiagnostics(tally, claims.length);
  const isAnswered = tally.answered > 0;
  const isRead =
    isAnswered && (earlier !== undefined || (isShortText(text) && unread.length === 0));
  if (claims.length === 0 && !isRead && !hasMore)
    throw new Error(ingestOutcomeMessage(tally, lang));
  return { claims, ideas, unread, isAnswered };
}

/** Rejects when nobody answers who could plan them. */
async function planNotions(
  claims: readonly Claim[],
  source: SourceIndex,
  hasMath: boolean,
  context: RunContext,
  {
    earlier: checkpoint,
    bare,
    isAnswered,
    isWhole,
    paid,
  }: {
    earlier: IngestCheckpoint | undefined;
    /** By their concepts: notes that wait for a model. */
    bare: ReadonlyMap<string, CheckpointNote>;
    isAnswered: boolean;
    /** Every passage has been read. */
    isWhole: boolean;
    paid: PaidAnswers;
  },
): Promise<{ plan: ConceptPlan; notions: NotionInput[]; concepts: string[]; unwritten: string[] }> {
  const { lang, label, reach, stopped, guard, enter, tell } = context;
  const earlier = checkpoint?.plan;
  enter('concept-planning');
  let hasModel = isAnswered;
  const plan = await runConceptPlan({
    claims,
    lang,
    sourceTitle: label,
    earlier,
    stopped,
    isFatal: (error) =>
      stopped() ||
      error instanceof LlmError ||
      ['VAULT_CHANGED', 'INGEST_CREATE_UNAVAILABLE'].includes((error as Error)?.message),
    async complete(system, user) {
      await guard();
      const known = paid.find({ system, user });
      if (known !== undefined) return known;
      const lost = reach.reason();
      if (lost) throw new LlmError(lost);
      const options = { temperature: 0.2, signal: reach.stop };
      // Passages that nobody could read do not belong to the plan if nobody was there at all: one who
      // comes back later shall read them first.
      const call = () => askModel('synthesis', { system, user }, options);
      const result = await reach.ask(call, isWhole);
      await guard();
      // Notes without a plan would stay as they are.
      if (!result.ok && (!hasModel || isUnanswered(result))) throw new LlmError(result);
      hasModel = true;
      if (!result.ok || result.text === '') throw new Error('CONCEPT_PLAN_EMPTY');
      paid.keep({ system, user }, result.text);
      return result.text;
    },
  });
  verifyEvidence(plan, source);
  const known = earlier?.concepts.length ?? 0;
  const concepts = plan.concepts.filter(({ id }, at) => at >= known || bare.has(id));
  const total = concepts.length;
  tell('atomizing', {
    messageKey: 'ingest.progress.grouping',
    messageParams: { input: claims.length, output: total },
  });
  enter('synthesis');
  const { notions, unwritten, fallbacks } = await synthesizeNotions(plan, concepts, context, {
    earlier,
    hasMath,
    paid,
    onNotion: (current, title) =>
      tell('atomizing', {
        current,
        total,
        messageKey: 'ingest.progress.synthesis',
        messageParams: { title },
      }),
  });
  console.info(`[ingest] notions : ${notions.length} · ${fallbacks} repli(s)`);
  // What still waits for a model stays as it is.
  const made = concepts
    .map(({ id }, at) => ({ id, notion: notions[at]! }))
    .filter(({ id }) => !(bare.has(id) && unwritten.includes(id)));
  return {
    plan,
    unwritten,
    concepts: made.map(({ id }) => id),
    notions: made.map(({ id, notion }) => {
      const { receipt, now = receipt?.path } = bare.get(id) ?? {};
      return now ? { ...notion, path: now } : notion;
    }),
  };
}

/** Each quotation as the source has it; those that it does not have are gone. */
function verifyEvidence({ evidence }: ConceptPlan, source: SourceIndex): void {
  for (const item of evidence) {
    item.verified ??= quotesOf(item.claim).flatMap((quote) => {
      const found = locateEvidence(quote, source);
      return found ? [quoteAt(source, wholeSentence(found, source))] : [];
    });
  }
}

/** Without those that are written anew: `notions` has them. */
function standingNotes(
  { notes, plan }: IngestCheckpoint,
  notions: readonly NotionInput[],
): StandingNote[] {
  const titles = new Map(plan.evidence.map(({ id, claim }) => [id, claim.title]));
  const renewed = new Set(notions.map(({ path }) => path));
  return notes.flatMap(({ planned, receipt, now = receipt?.path }, at) => {
    if (!now || renewed.has(now)) return [];
    const { aliases, claimIds } = plan.concepts[at]!;
    const names = [...aliases, ...claimIds.map((id) => titles.get(id)!)];
    return [{ path: now, title: planned.title, body: planned.content, aliases: names }];
  });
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
