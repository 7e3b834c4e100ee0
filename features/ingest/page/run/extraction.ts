// Reads a source piece by piece: each answer is held to the rules, and an idea that breaks one may be
// put right once. Everything is counted, so that a run without notes can say why.

import { mapWithConcurrency } from '#base/common/concurrency.ts';
import { emitProcessLoop, emitProcessRule } from '#base/page/process-events.ts';
import type { Language } from '#contract/texts/languages.ts';
import { type LoopVerdict, runJudgeLoop } from '#features/models/common/judge-loop.ts';
import {
  LLM_NO_AI_CHOICE,
  LLM_NO_API_KEY,
  LLM_QUOTA_EXCEEDED,
} from '#features/models/common/results.ts';
import { afterThoughts } from '#features/models/common/thoughts.ts';
import type { IngestTally, LlmFailure, LlmModelName } from '#features/models/common/types.ts';
import { LlmError, streamLlm } from '#features/models/page/client.ts';
import type { SourceChunk } from '../../common/chunks.ts';
import { buildIdeaRewritePrompt, extractionMessage } from '../../common/idea-prompts.ts';
import {
  IDEA_JUDGE_REASONS,
  type Idea,
  type IdeaContext,
  type IdeaFault,
  judgeIdea,
  parseExtractedIdeas,
  parseRewrittenIdea,
} from '../../common/ideas.ts';
import { countIn } from '../../common/outcome.ts';
import { askModel, type Prompt, type Reach } from './ask.ts';

const CHUNKS_AT_ONCE = 16;
const RETRY_MS = 800;
const LEAST_NOTION = 200;
/** So many passages in a row without an answer: the connection is lost. */
const MOST_SILENT = 16;
/** Nobody can be asked at all, and the user can do something about it. */
const NOBODY_CODES = [LLM_NO_AI_CHOICE, LLM_NO_API_KEY, LLM_QUOTA_EXCEEDED];

interface Answer extends Partial<LlmModelName> {
  text: string;
}

export interface ExtractionOptions {
  chunks: readonly SourceChunk[];
  system: string;
  lang: Language;
  sourceTitle: string;
  author?: string | undefined;
  date: string;
  tally: IngestTally;
  reach: Reach;
  stopped(): boolean;
  /** Rejects when the run must not go on. */
  guard(): Promise<void>;
  onChunk(done: number, kept: number, chunk: SourceChunk): void;
}

export interface ExtractedIdeas {
  /** In the order of the text. */
  ideas: Idea[];
  /** The passages that no model has read: their numbers. */
  unread: number[];
}

/** Rejects when there was nobody to ask from the beginning. */
export async function extractIdeas(options: ExtractionOptions): Promise<ExtractedIdeas> {
  const { chunks, system, sourceTitle, author, tally, reach, guard, stopped } = options;
  let done = 0;
  let silent = 0;
  let refusal: LlmError | undefined;
  const found = await mapWithConcurrency(chunks, CHUNKS_AT_ONCE, async (chunk) => {
    if (stopped() || reach.isLost() || silent > MOST_SILENT) return null;
    const kept: Idea[] = [];
    let isRead = false;
    try {
      await guard();
      const prompt = { system, user: extractionMessage(chunk, options) };
      const raw = await callChunk(prompt, chunk, options);
      silent = raw === null ? silent + 1 : 0;
      const { claims, status } = parseExtractedIdeas(raw, chunk);
      isRead = status !== 'unreadable';
      if (raw !== null) {
        if (status === 'empty') tally.emptyArray++;
        if (status === 'unreadable') tally.unreadable++;
      }
      tally.claimsParsed += claims.length;
      for (const claim of claims) {
        const names = { sourceTitle, author, chunkTitle: chunk.title };
        const idea = await judgeAndRefineIdea(claim, names, options);
        if (idea) kept.push(idea);
        isRead &&= idea !== null || !reach.isLost(); // else nobody was left to put it right
      }
    } catch (error) {
      if (error instanceof LlmError) refusal ??= error;
      else console.warn(`[ingest] chunk ${chunk.index} unexpected error:`, error);
    }
    options.onChunk(++done, kept.length, chunk);
    return isRead ? kept : null;
  });
  if (refusal && tally.answered === 0) throw refusal;
  return {
    ideas: found.flatMap((ideas) => ideas ?? []),
    unread: chunks.filter((_, at) => !found[at]).map(({ index }) => index),
  };
}

/** Null when no model answered. Rejects when none can be asked. */
async function callChunk(
  prompt: Prompt,
  { index }: SourceChunk,
  { tally, reach }: ExtractionOptions,
): Promise<string | null> {
  let failure: LlmFailure & Partial<LlmModelName> = { code: 'empty_response' };
  for (let attempt = 1; attempt <= 2 && !reach.isLost(); attempt++) {
    if (attempt > 1) await pause();
    try {
      const { text, provider = '', model = '' } = await streamText(prompt, 3500);
      if (text.trim() !== '') {
        tally.answered++;
        tally.provider ||= provider;
        tally.model ||= model;
        return text;
      }
      failure = { code: 'empty_response', provider, model };
      console.warn(`[ingest] chunk ${index} : réponse vide (${attempt}/2)`);
    } catch (error) {
      console.warn(`[ingest] chunk ${index} attempt ${attempt} failed:`, error);
      const known = error instanceof LlmError ? error : undefined;
      failure = { ...known, code: known?.code ?? 'llm_failed' };
      reach.heard(failure);
      if (NOBODY_CODES.includes(failure.code!)) throw error;
    }
  }
  countIn(tally.failed, failure.code!);
  if (failure.providerType) countIn(tally.providerTypes, failure.providerType);
  tally.provider ||= failure.provider ?? '';
  tally.model ||= failure.model ?? '';
  return null;
}

async function judgeAndRefineIdea(
  claim: Idea,
  names: IdeaContext,
  { lang, tally, reach, guard }: ExtractionOptions,
): Promise<Idea | null> {
  let idea = claim;
  let fault: IdeaFault | null = null;
  const { status } = await runJudgeLoop(idea, {
    maxIterations: 2,
    judge(candidate): LoopVerdict {
      fault = judgeIdea(candidate, names);
      return fault ? { status: 'FAIL', reason: IDEA_JUDGE_REASONS[fault] } : { status: 'PASS' };
    },
    async onRefine() {
      tally.refineCalls++;
      try {
        await guard();
        if (reach.isLost()) return idea;
        const result = await askModel(
          'synthesis',
          buildIdeaRewritePrompt(idea, fault!, names, lang),
        );
        const rewritten = result.ok ? parseRewrittenIdea(result.text) : null;
        if (!result.ok) {
          tally.refineFailed++;
          reach.heard(result);
        } else if (!rewritten) tally.refineUnreadable++;
        if (rewritten) {
          const { chunkIndex, chunkTitle } = idea;
          idea = { ...rewritten, chunkIndex, chunkTitle };
        }
      } catch (error) {
        console.warn('[ingest] raffinage de claim échoué:', error);
      }
      return idea;
    },
    onRuleUpdate(rule) {
      emitProcessRule(rule);
      console.warn(`[ingest] règle §ingest à ajouter au rulebook : « ${rule} »`);
    },
    onIteration: (iteration, verdict) => emitProcessLoop(iteration, 2, verdict),
  });
  if (status === 'pass') {
    tally.claimsKept++;
    return idea;
  }
  countIn(tally.rejected, fault ?? 'other');
  console.warn(`[ingest] claim écartée (${fault}) : « ${idea.title} »`);
  return null;
}

/** Null for a model that fails twice, or says next to nothing. */
export async function callNotionSynthesis(
  prompt: Prompt,
  index: number,
  reach: Reach,
): Promise<string | null> {
  for (let attempt = 1; attempt <= 2 && !reach.isLost(); attempt++) {
    if (attempt > 1) await pause();
    try {
      const { text } = await streamText(prompt, 8192);
      if (text.trim().length >= LEAST_NOTION) return text;
      console.warn(`[ingest] notion ${index} : sortie trop courte (${attempt}/2)`);
    } catch (error) {
      console.warn(`[ingest] notion ${index} attempt ${attempt} failed:`, error);
      if (error instanceof LlmError) reach.heard(error);
    }
  }
  return null;
}

async function streamText({ system, user }: Prompt, maxTokens: number): Promise<Answer> {
  let text = '';
  const { provider, model } = await streamLlm(
    {
      origin: 'user',
      tier: 'synthesis',
      temperature: 0.6,
      maxTokens,
      messages: [
        { role: 'system', content: system },
        { role: 'user', content: user },
      ],
    },
    { onChunk: (delta) => void (text += delta) },
  );
  return { text: afterThoughts(text), provider, model };
}

function pause(): Promise<void> {
  return new Promise((resolve) => setTimeout(resolve, RETRY_MS));
}
