// Runs one tool for a model and says what came of it. Never throws: the model reads the error and
// does better.

import { messageOf } from '#base/common/message-of.ts';
import { cutText } from '#base/common/prose/cuts.ts';
import type { ToolCall, ToolOutcome } from '#features/commands/common/tool-records.ts';
import { type AssistantTool, validateToolCall } from '#features/commands/common/tools.ts';
import { checkHarness, type PermissionHarness } from '#vault/common/registry/permissions.ts';
import { refuse, type ToolAnswer, ToolRefusal, type ToolRun, textOf } from './answers.ts';
import { listActions, openPanel, runAction } from './application-tools.ts';
import { type ComputedResult, evaluateExpression } from './calc.ts';
import { runDateTool } from './date.ts';
import { proposeIdentity } from './identity.ts';
import { safeNotePath } from './note-paths.ts';
import { proposeEdit } from './propose-edit.ts';
import { proposeFlashcards } from './propose-flashcards.ts';
import { proposeLinks } from './propose-links.ts';
import { proposeNote } from './propose-note.ts';
import { proposeQuiz } from './propose-quiz.ts';
import { proposeTensionNote } from './propose-tension.ts';
import { isStoredNote, noteNamed, storedNotePath } from './stored-path.ts';
import type { ToolSet } from './tool-set.ts';
import { listRecent, mapVault, openGraph, openNote, readNote, searchVault } from './vault-tools.ts';
import { fetchPage, readLink, searchWeb } from './web-tools.ts';

interface Runner {
  run(call: ToolRun): Promise<ToolAnswer>;
  /** The service without which there is no such tool. */
  needs?: keyof ToolSet;
}

const RUNNERS: Readonly<Record<string, Runner>> = {
  search_vault: { run: searchVault },
  calc: {
    run: async ({ values }) => computed('Calcul exact', evaluateExpression(`${values.expression}`)),
  },
  date: { run: async ({ values }) => computed('Date exacte', dateOf(values)) },
  vault_map: { run: mapVault, needs: 'vaultMap' },
  read_note: { run: readNote },
  list_recent: { run: listRecent },
  open_note: { run: openNote },
  open_graph: { run: openGraph, needs: 'openGraph' },
  open_panel: { run: openPanel, needs: 'panels' },
  propose_note: { run: proposeNote },
  propose_links: { run: proposeLinks, needs: 'complete' },
  propose_tension_note: { run: proposeTensionNote },
  propose_flashcards: { run: proposeFlashcards, needs: 'complete' },
  propose_quiz: { run: proposeQuiz },
  propose_edit: { run: proposeEdit },
  list_actions: { run: listActions, needs: 'listActions' },
  run_action: { run: runAction, needs: 'runAction' },
  propose_identity: { run: proposeIdentity, needs: 'profile' },
  web_search: { run: searchWeb, needs: 'webSearch' },
  web_fetch: { run: fetchPage, needs: 'webFetch' },
  read_url: { run: readLink, needs: 'readUrl' },
};

/** Whether a tool can do anything at all: the others are offered to nobody. */
export function servesTool(tools: ToolSet, { name }: AssistantTool): boolean {
  const runner = RUNNERS[name];
  return runner !== undefined && (runner.needs === undefined || tools[runner.needs] !== undefined);
}

export function isBuiltTool(name: string): boolean {
  return Object.hasOwn(RUNNERS, name);
}

export async function executeToolCall(
  call: ToolCall,
  harness: PermissionHarness,
  tools: ToolSet,
  { id }: { id?: string } = {},
): Promise<ToolOutcome> {
  const { tool } = call;
  const valid = validateToolCall(call);
  if (!valid.ok) return { status: 'error', tool, error: valid.error };
  const { spec } = valid;
  const values = withStoredPaths(valid.values, tool);
  try {
    if (!servesTool(tools, spec)) refuse(`unavailable:${tool}`);
    if (spec.type === 'web') checkWeb(harness, textOf(values, 'url'));
    const proposalId = id ?? `${tool}-${Object.keys(values).length}`;
    const answer = await RUNNERS[tool]!.run({
      values,
      written: call.params,
      tools,
      id: proposalId,
    });
    if (answer.status !== 'proposal') return { ...answer, tool };
    return { ...answer, tool, proposal: { ...answer.proposal, tool } };
  } catch (error) {
    const message = messageOf(error);
    if (!(error instanceof ToolRefusal)) {
      return { status: 'error', tool, error: `tool_failed:${cutText(message, 200)}` };
    }
    const { sources } = error;
    return { status: 'error', tool, error: message, ...(sources && { sources }) };
  }
}

const NOTE_PARAMETERS = ['path', 'a', 'b'];

function withStoredPaths(values: ToolRun['values'], tool: string): ToolRun['values'] {
  const stored = Object.entries(values).map(([name, value]) => {
    if (!NOTE_PARAMETERS.includes(name)) return [name, value];
    const safe = safeNotePath(value);
    const path = safe === null ? null : storedNotePath(safe);
    // A new note may have the name of another.
    const isPath = tool === 'propose_note' || (path !== null && isStoredNote(path));
    return [name, (isPath ? null : noteNamed(String(value))) ?? path ?? value];
  });
  return Object.fromEntries(stored);
}

function checkWeb(harness: PermissionHarness, target: string): void {
  const verdict = checkHarness({ type: 'web', target }, harness);
  if (!verdict.ok) refuse(`web_blocked:${verdict.reason} — ${verdict.suggestion}`);
}

function dateOf(values: ToolRun['values']): ComputedResult {
  const { date, days, to } = values;
  return runDateTool(
    textOf(values, 'op').toLowerCase(),
    {
      date: date === undefined ? undefined : String(date),
      days: days === undefined ? undefined : Number(days),
      to: to === undefined ? undefined : String(to),
    },
    new Date(),
  );
}

function computed(label: string, result: ComputedResult): ToolAnswer {
  return result.ok
    ? { status: 'ok', observation: `${label} : ${result.text}` }
    : refuse(result.error);
}
