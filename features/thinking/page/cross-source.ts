// A short text that crosses several notes and cites each by its number. The caller brings the searches
// and the model.

import { clampInt } from '#base/common/clamp-int.ts';
import {
  emitProcessAuth,
  emitProcessDone,
  emitProcessHarness,
  emitProcessLoop,
  emitProcessRule,
  emitProcessStart,
} from '#base/page/process-events.ts';
import { type LoopVerdict, runJudgeLoop } from '#features/models/common/judge-loop.ts';
import { checkHarness, type PermissionHarness } from '#vault/common/registry/permissions.ts';
import type { CrossSourceHit } from '../common/cross-source.ts';

type Search = (query: string, most: number) => Promise<readonly CrossSourceHit[]>;

/** What a model is given; its notes are numbered as the sources of the result. */
export interface CrossSourceMaterial {
  query: string;
  hits: readonly CrossSourceHit[];
}

export interface CrossSourceOptions {
  query: string;
  /** Hits of each search, and of all together. Defaults to 8. */
  topK?: number;
  /** More where the text cites one further down. Defaults to 5. */
  maxSources?: number;
  searchVault: Search;
  semanticSearchVault?: Search;
  wikiSearchVault?: Search;
  /** With one, the model is only asked where the web is allowed. */
  harness?: PermissionHarness;
  synthesizeLLM(material: CrossSourceMaterial): Promise<string>;
  loop?: {
    taskLabel?: string;
    maxIterations?: number;
    judge(text: string): LoopVerdict | Promise<LoopVerdict>;
    refine(verdict: LoopVerdict, text: string, material: CrossSourceMaterial): Promise<string>;
    /** The same fault came twice. */
    onRuleUpdate?(rule: string): void;
  };
}

export interface CrossSourceResult {
  query: string;
  markdown: string;
  sources: { path: string; snippet: string; score: number; line?: number | undefined }[];
  /** Notes that were found. */
  inspectedCount: number;
}

const MODEL_CALL = { type: 'web', target: 'llm:complete' } as const;

/** Rejects when the search, the model or the loop does; the other searches may fail. */
export async function crossSourceSynthesis(
  options: CrossSourceOptions,
): Promise<CrossSourceResult> {
  const query = options.query.trim();
  const nothing = (inspectedCount: number) => ({
    query,
    markdown: '',
    sources: [],
    inspectedCount,
  });
  if (!query) return nothing(0);
  const hits = await findHits(query, options);
  if (hits.length === 0) return nothing(0);
  if (options.harness && !mayAskModel(options.harness)) return nothing(hits.length);

  const material = { query, hits };
  const first = await options.synthesizeLLM(material);
  const markdown = options.loop ? await improve(first, material, options.loop) : first;
  const notes = hits.filter(isNote);
  const listed = Math.max(
    clampInt(options.maxSources, 5, 1, 20),
    lastCited(markdown, notes.length),
  );
  const sources = notes
    .slice(0, listed)
    .map(({ path, snippet, score = 1, line }) => ({ path, snippet, score, line }));
  if (options.loop) emitProcessDone(`${sources.length} / ${notes.length}`);
  return { query, markdown: markdown.trim(), sources, inspectedCount: notes.length };
}

/** The best notes first: a citation counts them as the result lists them. What was only said comes last. */
async function findHits(query: string, options: CrossSourceOptions): Promise<CrossSourceHit[]> {
  const most = clampInt(options.topK, 8, 1, 40);
  let hits = [...(await options.searchVault(query, most))];
  for (const search of [options.semanticSearchVault, options.wikiSearchVault]) {
    const found = (await search?.(query, most).catch(() => [])) ?? [];
    const known = new Set(hits.map(({ path }) => path));
    if (found.length > 0) {
      hits = [...hits, ...found.filter(({ path }) => !known.has(path))].slice(0, most);
    }
  }
  const notes = hits.filter(isNote).sort((a, b) => (b.score ?? 1) - (a.score ?? 1));
  return [...notes, ...hits.filter((hit) => !isNote(hit))];
}

/** A larger number in brackets is a year, or made up. */
function lastCited(markdown: string, notes: number): number {
  const cited = Array.from(markdown.matchAll(/\[(\d+)\]/g), ([, number]) => Number(number));
  return Math.max(0, ...cited.filter((number) => number <= notes));
}

function isNote({ source }: CrossSourceHit): boolean {
  return source !== 'hot';
}

function mayAskModel(harness: PermissionHarness): boolean {
  emitProcessHarness(harness);
  const verdict = checkHarness(MODEL_CALL, harness);
  if (!verdict.ok) {
    emitProcessAuth(MODEL_CALL.type, MODEL_CALL.target, verdict.reason, verdict.suggestion);
  }
  return verdict.ok;
}

async function improve(
  first: string,
  material: CrossSourceMaterial,
  loop: NonNullable<CrossSourceOptions['loop']>,
): Promise<string> {
  const { taskLabel = 'Synthèse cross-source', maxIterations = 3, judge, refine } = loop;
  let text = first;
  emitProcessStart(taskLabel);
  await runJudgeLoop(first, {
    maxIterations,
    judge,
    async onRefine(verdict) {
      text = await refine(verdict, text, material);
      return text;
    },
    onRuleUpdate(rule) {
      loop.onRuleUpdate?.(rule);
      emitProcessRule(rule);
    },
    onIteration: (iteration, verdict) => emitProcessLoop(iteration, maxIterations, verdict),
  });
  return text;
}
