// Reads a source and works out its notes: the ideas of each passage, the concepts that they speak of, and
// a text for each. Nothing is written here but pictures.

import { clipText } from '#base/common/prose/cuts.ts';
import { translateIn } from '#base/page/i18n.ts';
import { runInSlices } from '#base/page/slices.ts';
import { LlmError } from '#features/models/page/client.ts';
import { findMath } from '#features/rendering/common/math-spans.ts';
import type { IngestCheckpoint, SourceReading } from '../../common/checkpoint.ts';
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
  planNotionNotes,
  type StandingNote,
} from '../../common/placement.ts';
import { quoteAt } from '../../common/quotes.ts';
import {
  isOwnText,
  isShorterThanIdeas,
  isShortText,
  planOwnText,
} from '../../common/short-text.ts';
import { buildSourceIndex, locateEvidence, type SourceIndex } from '../../common/source-index.ts';
import { askModel } from './ask.ts';
import type { RunContext } from './context.ts';
import { extractIdeas } from './extraction.ts';
import { synthesizeNotions } from './notions.ts';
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
  { earlier, keep }: ReadingOptions,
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
      messageKey: 'ingest.progress.chunking.done',
      messageParams: { count },
    });
  }

  const hasMath = findMath(text).length > 0;
  const isOwnNote = isShortText(text) && isShorterThanIdeas(text);
  const passages = chunks.length;
  const { claims, unread, isAnswered } = isOwnNote
    ? { claims: [], unread: [], isAnswered: false }
    : await findClaims(text, waiting, hasMath, context, {
        earlier,
        async keep(ideas, unread) {
          const plan = earlier?.plan ?? emptyPlan(lang, label);
          await keep({ plan, notes: [], proposals: [], passages, unread, ideas });
        },
      });
  if (earlier && claims.length === 0) {
    return { plan: earlier.plan, notes: [], proposals: [], passages, unread };
  }

  if (claims.length === 0 && isOwnText(context)) return null;

  const source = await runInSlices(buildSourceIndex({ text, pageTexts, chunks }));
  const { plan, notions } =
    claims.length === 0
      ? planOwnText(text, context)
      : await planNotions(claims, source, hasMath, context, { earlier: earlier?.plan, isAnswered });
  enter('images');
  const known = earlier?.notes.flatMap(({ planned }) =>
    planned.content.split(`](/${places.pictures}/`).slice(1),
  );
  const images = await illustrateNotions(
    notions,
    { text, chunks, pageTexts: pageTexts ?? [], images: pdfImages, known: known?.length ?? 0 },
    context,
  );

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
      standing: earlier && standingNotes(earlier),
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
  return { plan, notes: placed.notes, proposals: placed.proposals, passages, unread };
}

async function findClaims(
  text: string,
  chunks: readonly SourceChunk[],
  hasMath: boolean,
  context: RunContext,
  {
    earlier,
    keep,
  }: {
    earlier: IngestCheckpoint | undefined;
    keep(ideas: readonly Idea[], unread: readonly number[]): Promise<void>;
  },
): Promise<{ claims: Claim[]; unread: number[]; isAnswered: boolean }> {
  const { lang, title, author, date, reach, route, stopped, guard, enter, tell } = context;
  enter('extraction');
  const total = chunks.length;
  const tally = newTally(total);
  const angle = extractionAngle(route.archetype);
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
  });
  const ideas = [...(earlier?.ideas ?? []), ...found];
  if (found.length > 0) {
    await keep(ideas, unread).catch((error) => console.warn('[ingest] reading not kept:', error));
  }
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
  if (claims.length === 0 && !isRead) throw new Error(ingestOutcomeMessage(tally, lang));
  return { claims, unread, isAnswered };
}

async function planNotions(
  claims: readonly Claim[],
  source: SourceIndex,
  hasMath: boolean,
  context: RunContext,
  { earlier, isAnswered }: { earlier: ConceptPlan | undefined; isAnswered: boolean },
): Promise<{ plan: ConceptPlan; notions: NotionInput[] }> {
  const { lang, label, reach, stopped, guard, enter, tell } = context;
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
      if (hasModel && reach.isLost()) throw new Error('CONCEPT_PLAN_EMPTY');
      const result = await askModel('synthesis', { system, user }, { temperature: 0.2 });
      if (!result.ok) reach.heard(result);
      // What an earlier run has read waits for a model: notes without one would stay as they are.
      if (!result.ok && !hasModel) throw new LlmError(result);
      hasModel = true;
      if (!result.ok || result.text === '') throw new Error('CONCEPT_PLAN_EMPTY');
      return result.text;
    },
  });
  verifyEvidence(plan, source);
  const total = plan.concepts.length - (earlier?.concepts.length ?? 0);
  tell('atomizing', {
    messageKey: 'ingest.progress.grouping',
    messageParams: { input: claims.length, output: total },
  });
  enter('synthesis');
  const { notions, fallbacks } = await synthesizeNotions(plan, context, {
    earlier,
    hasMath,
    onNotion: (current, title) =>
      tell('atomizing', {
        current,
        total,
        messageKey: 'ingest.progress.synthesis',
        messageParams: { title },
      }),
  });
  console.info(`[ingest] notions : ${notions.length} · ${fallbacks} repli(s)`);
  return { plan, notions };
}

/** Each quotation as the source has it; those that it does not have are gone. */
function verifyEvidence({ evidence }: ConceptPlan, source: SourceIndex): void {
  for (const item of evidence) {
    item.verified ??= quotesOf(item.claim).flatMap((quote) => {
      const found = locateEvidence(quote, source);
      return found ? [quoteAt(source, found)] : [];
    });
  }
}

function standingNotes({ notes, plan }: IngestCheckpoint): StandingNote[] {
  return notes.flatMap(({ planned, receipt, now = receipt?.path }, at) =>
    now
      ? [
          {
            path: now,
            title: planned.title,
            body: planned.content,
            aliases: plan.concepts[at]!.aliases,
          },
        ]
      : [],
  );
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
