// What one turn may do, and what it has read so far.

import type { ToolCall } from '#features/commands/common/tool-records.ts';
import { findTool, NOTE_CONTEXT_MAX_CHARS } from '#features/commands/common/tools.ts';
import type { AgentLoopHooks, AgentStep, Mention } from './types.ts';

export const AGENT_MAX_TOOL_CALLS = 6;
/** Notes that a synthesis rests on, at least. */
export const DEEP_READ_NOTES = 3;
/** A chosen note up to this length is given whole; of a longer one, its beginning. */
const WHOLE_MENTION_CHARS = 6000;
export const MENTION_EXCERPT_CHARS = 1200;

export function isWholeMention({ excerpt, isSubject }: Mention): boolean {
  return excerpt.length <= (isSubject ? NOTE_CONTEXT_MAX_CHARS : WHOLE_MENTION_CHARS);
}

/** Those that the question is about. */
export function meantMentions(mentions: readonly Mention[] = []): Mention[] {
  return mentions.filter(({ isBackground }) => !isBackground);
}

/** Steps that only told the model something cost nothing. */
export function ranSteps(steps: readonly AgentStep[]): AgentStep[] {
  return steps.filter(({ call }) => !call.tool.startsWith('('));
}

export function callsLeft(steps: readonly AgentStep[]): number {
  return Math.max(0, AGENT_MAX_TOOL_CALLS - ranSteps(steps).length);
}

/** Counts the calls of a model that go through it. */
export function countingModel({ decide, answer }: Pick<AgentLoopHooks, 'decide' | 'answer'>) {
  let calls = 0;
  const counted: typeof decide = (request) => {
    calls++;
    return decide(request);
  };
  const countedAnswer: typeof answer = (...request) => {
    calls++;
    return answer(...request);
  };
  return { decide: counted, answer: countedAnswer, calls: () => calls };
}

/** Notes whose text the model has. */
export function readPaths(
  steps: readonly AgentStep[],
  mentions: readonly Mention[],
): ReadonlySet<string> {
  return new Set([
    ...mentions.filter(isWholeMention).map(({ path }) => path),
    ...sourcesOf(steps, ['read_note']),
  ]);
}

/** Notes that were found or named and not read yet, the likeliest first. */
export function unreadCandidates(
  steps: readonly AgentStep[],
  mentions: readonly Mention[],
): string[] {
  const read = readPaths(steps, mentions);
  const found = [...mentions.map(({ path }) => path), ...sourcesOf(steps, ['search_vault'])];
  return [...new Set(found)].filter((path) => !read.has(path));
}

/** The notes that these tools answered from, each once; all tools by default. */
export function sourcesOf(steps: readonly AgentStep[], tools?: readonly string[]): string[] {
  const sources = steps.flatMap(({ call, outcome }) =>
    outcome.status === 'ok' && (tools?.includes(call.tool) ?? true) ? (outcome.sources ?? []) : [],
  );
  return [...new Set(sources)];
}

/** Position from 1 of the same call made before; 0 for a new one. */
export function earlierCall(call: ToolCall, before: readonly ToolCall[]): number {
  // A corrected quotation may differ in nothing but a capital letter.
  const isExact = findTool(call.tool)?.type === 'write';
  const keyOf = ({ tool, params }: ToolCall) =>
    JSON.stringify([
      tool,
      ...Object.entries(params)
        .map(([name, value]) => [name, isExact ? value : withoutLooks(value)])
        .sort(([a], [b]) => (String(a) < String(b) ? -1 : 1)),
    ]);
  const key = keyOf(call);
  return before.findIndex((earlier) => keyOf(earlier) === key) + 1;
}

function withoutLooks(value: string | number): string | number {
  return typeof value === 'string' ? value.trim().toLowerCase().replace(/\s+/g, ' ') : value;
}
