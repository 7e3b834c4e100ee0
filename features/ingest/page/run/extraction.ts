// Reads a source piece by piece: each answer is held to the rules, and an idea that breaks one may be
// put right once. Everything is counted, so that a run without notes can say why.

import { mapWithConcurrency } from '#base/common/concurrency.ts';
import { countPartedWords } from '#base/common/prose/unparted.ts';
import { emitProcessLoop, emitProcessRule } from '#base/page/process-events.ts';
import type { Language } from '#contract/texts/languages.ts';
import { type LoopVerdict, runJudgeLoop } from '#features/models/common/judge-loop.ts';
import {
  LLM_NO_AI_CHOICE,
  LLM_NO_API_KEY,
  LLM_QUOTA_EXCEEDED,
} from '#features/models/common/results.ts';
import { afterThoughts } from '#features/models/common/thoughts.ts';
import type { IngestTally, LlmCompleteResult } from '#features/models/common/types.ts';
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
import { askModel, isUnanswered, type Prompt, type Reach } from './ask.ts';

const CHUNKS_AT_ONCE = 16;
/** Letters of the shortest note. Chinese needs fewer for as many words. */
const LEAST_NOTION = 200;
const LEAST_NOTION_WORDS = 40;
/** So many passages in a row without an answer: the connection is lost. */
const MOST_SILENT = 16;
/** A model that answers, and then says nothing for so long, is not waited for after a stop. */
const SILENCE_MS = 15_000;
/** Nobody can be asked at all, and the user can do something about it. */
const NOBODY_CODES = [LLM_NO_AI_CHOICE, LLM_NO_API_KEY, LLM_QUOTA_EXCEEDED];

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
  /** Another passage has been read. */
  onRead(read: ExtractedIdeas): void;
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
  const read = new Map<SourceChunk, Idea[]>();
  const asked = new Set<SourceChunk>();
  const unanswered = new Set<SourceChunk>();
  let silent = 0;
  let refusal: LlmError | undefined;
  let count: number;
  let waiting = chunks;
  // Those to which nobody answered are asked about again, for as long as that helps.
  do {
    count = read.size;
    silent = 0;
    await mapWithConcurrency(waiting, CHUNKS_AT_ONCE, readChunk);
    waiting = chunks.filter((chunk) => unanswered.has(chunk));
  } while (waiting.length > 0 && read.size > count && !stopped() && !reach.isLost());
  if (refusal && tally.answered === 0) throw refusal;
  return soFar();

  function soFar(): ExtractedIdeas {
    return {
      ideas: chunks.flatMap((chunk) => read.get(chunk) ?? []),
      unread: chunks.filter((chunk) => !read.has(chunk)).map(({ index }) => index),
    };
  }

  async function readChunk(chunk: SourceChunk): Promise<void> {
    unanswered.add(chunk);
    if (stopped() || reach.isLost() || silent > MOST_SILENT) return;
    const kept: Idea[] = [];
    try {
      await guard();
      const prompt = { system, user: extractionMessage(chunk, options) };
      const raw = await callChunk(prompt, chunk, options);
      silent = raw === null ? silent + 1 : 0;
      const { claims, status } = parseExtractedIdeas(raw, chunk);
      if (raw !== null) {
        unanswered.delete(chunk);
        if (status === 'empty') tally.emptyArray++;
        if (status === 'unreadable') tally.unreadable++;
      }
      tally.claimsParsed += claims.length;
      for (const claim of claims) {
        const names = { sourceTitle, author, chunkTitle: chunk.title };
        const idea = await judgeAndRefineIdea(claim, names, options);
        if (idea === undefined)
          unanswered.add(chunk); // nobody was left to put it right
        else if (idea) kept.push(idea);
      }
      if (status !== 'unreadable' && !unanswered.has(chunk)) {
        read.set(chunk, kept);
        options.onRead(soFar());
      }
    } catch (error) {
      if (error instanceof LlmError) refusal ??= error;
      else console.warn(`[ingest] chunk ${chunk.index} unexpected error:`, error);
    }
    options.onChunk(asked.add(chunk).size, kept.length, chunk);
  }
}

/** Null when no model answered. Rejects when none can be asked. */
async function callChunk(
  prompt: Prompt,
  { index }: SourceChunk,
  { tally, reach }: ExtractionOptions,
): Promise<string | null> {
  let result: LlmCompleteResult;
  let attempt = 0;
  do {
    result = await reach.ask(() => streamText(prompt, 3500, reach.stop));
    tally.provider ||= result.provider;
    tally.model ||= result.model;
    if (result.ok && result.text.trim() !== '') {
      tally.answered++;
      return result.text;
    }
    console.warn(`[ingest] chunk ${index}:`, result.ok ? 'empty answer' : result.error);
  } while (result.ok && ++attempt < 2);
  const { code = 'empty_response', providerType } = result.ok ? {} : result;
  if (!result.ok && NOBODY_CODES.includes(code)) throw new LlmError(result);
  countIn(tally.failed, code);
  if (providerType) countIn(tally.providerTypes, providerType);
  return null;
}

/** Null for one that breaks the rules; undefined when nobody answered who could put it right. */
async function judgeAndRefineIdea(
  claim: Idea,
  names: IdeaContext,
  { lang, tally, reach, guard }: ExtractionOptions,
): Promise<Idea | null | undefined> {
  let idea = claim;
  let isAnswered = true;
  let fault: IdeaFault | null = null;
  const { status } = await runJudgeLoop(idea, {
    maxIterations: 2,
    judge(candidate): LoopVerdict {
      fault = judgeIdea(candidate, names);
      return fault ? { status: 'FAIL', reason: IDEA_JUDGE_REASONS[fault] } : { status: 'PASS' };
    },
    async onRefine() {
      tally.refineCalls++;
      isAnswered = false;
      try {
        await guard();
        if (reach.isLost()) return idea;
        const prompt = buildIdeaRewritePrompt(idea, fault!, names, lang);
        const result = await reach.ask(() => askModel('synthesis', prompt, { signal: reach.stop }));
        isAnswered = !isUnanswered(result);
        const rewritten = result.ok ? parseRewrittenIdea(result.text) : null;
        if (!result.ok) tally.refineFailed++;
        else if (!rewritten) tally.refineUnreadable++;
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
  if (!isAnswered) return undefined;
  countIn(tally.rejected, fault ?? 'other');
  console.warn(`[ingest] claim écartée (${fault}) : « ${idea.title} »`);
  return null;
}

/** Null when nobody answers, or next to nothing. */
export async function callNotionSynthesis(
  prompt: Prompt,
  index: number,
  reach: Reach,
): Promise<string | null> {
  for (let attempt = 1; attempt <= 2; attempt++) {
    if (reach.isLost() || reach.stop?.aborted) return null;
    const result = await reach.ask(() => streamText(prompt, 8192, reach.stop));
    if (result.ok && isNotion(result.text.trim())) return result.text;
    console.warn(`[ingest] notion ${index}:`, result.ok ? 'answer too short' : result.error);
    if (!result.ok) return null;
  }
  return null;
}

function isNotion(text: string): boolean {
  return text.length >= LEAST_NOTION || countPartedWords(text) >= LEAST_NOTION_WORDS;
}

async function streamText(
  { system, user }: Prompt,
  maxTokens: number,
  stop: AbortSignal | undefined,
): Promise<LlmCompleteResult> {
  let text = '';
  const call = endedInSilence(stop);
  try {
    const { id: _id, ...end } = await streamLlm(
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
      {
        signal: call.signal,
        onChunk(delta) {
          text += delta;
          call.heard();
        },
      },
    );
    return { ...end, text: afterThoughts(text) };
  } finally {
    call.close();
  }
}

/** After a stop a call may say what it has begun to say; one that is silent ends. */
function endedInSilence(stop: AbortSignal | undefined) {
  const call = new AbortController();
  let hasSpoken = false;
  let timer: ReturnType<typeof setTimeout> | undefined;
  const listen = () => {
    clearTimeout(timer);
    if (hasSpoken) timer = setTimeout(() => call.abort(), SILENCE_MS);
    else call.abort();
  };
  stop?.addEventListener('abort', listen);
  return {
    signal: call.signal,
    heard(): void {
      hasSpoken = true;
      if (stop?.aborted) listen();
    },
    close(): void {
      clearTimeout(timer);
      stop?.removeEventListener('abort', listen);
    },
  };
}
