// One turn of the agent: it looks for material, then answers from it. Failures of tools and of
// decisions leave it with less material, never without an answer.

import type { ToolProposal } from '#features/commands/common/tool-records.ts';
import { type AssistantTool, selectOfferedTools } from '#features/commands/common/tools.ts';
import { checkKnowledgePolicy } from '../policy/check.ts';
import { noteExistsChecker } from '../policy/known-notes.ts';
import { isVaultScoped } from '../policy/questions.ts';
import { needsComputeTools } from '../tools/compute-cues.ts';
import { servesTool } from '../tools/executor.ts';
import { buildAnswerSystemPrompt } from './answer-prompt.ts';
import { gatherMaterial, type Material, NO_MATERIAL, sourcesOfTurn } from './decisions.ts';
import { NO_FAULTS } from './defects.ts';
import { DENIAL_CORRECTION, deniesNoteAccess, stripNoteAccessDenials } from './denials.ts';
import { buildToolResultsContext, describeProposals, linkTargets } from './material.ts';
import { joinBlocks } from './prompt-rules.ts';
import type { AgentLoopHooks, AgentLoopInput, AgentLoopResult } from './types.ts';
import { buildTurnUserMessage } from './user-prompts.ts';

export async function runAgentLoop(
  input: AgentLoopInput,
  hooks: AgentLoopHooks,
): Promise<AgentLoopResult> {
  const { shouldStop = () => false, onEvent, onChunk } = hooks;
  const material = await gatherMaterial(input, hooks, offeredTools(input, hooks));
  const result = { ...material, sources: sourcesOfTurn(material.steps, input), answer: '' };
  if (material.stopped || material.degraded === NO_MATERIAL) return result;
  const summary = hasActed(material.steps) ? hooks.summarizeApp?.(material.steps) : undefined;
  if (summary) {
    onChunk?.(summary);
    return { ...result, answer: summary };
  }
  onEvent?.({ type: 'answer-start' });
  const { system, user, vaultScoped } = answerPrompts(input, material);
  let answer: string;
  try {
    answer = await hooks.answer(system, user, onChunk);
    if (input.noteEdit) answer = await withoutDenials(answer, { system, user }, hooks);
  } catch (failure) {
    return shouldStop() ? { ...result, stopped: true } : { ...result, failure };
  }
  if (shouldStop()) return { ...result, stopped: true };
  const checked = checkKnowledgePolicy(answer, {
    vaultScoped,
    isKnownNote: knownNotes(input, hooks, result),
    subjectNotes: (input.mentions ?? []).map(({ path }) => path),
  });
  if (checked.verdict.status === 'FAIL') {
    console.debug(`[knowledge-policy] kivo-chat: ${checked.verdict.reason}`);
  }
  const checks = { ...NO_FAULTS, unknownLinks: checked.unknownLinks };
  return { ...result, answer: checked.answer, checks };
}

function hasActed(steps: Material['steps']): boolean {
  return steps.some(
    ({ call, outcome }) =>
      call.tool === 'run_action' && (outcome.status === 'nav' || outcome.status === 'confirm'),
  );
}

/** Asks once more when the model denies that it can change notes, and cuts what is left of it. */
async function withoutDenials(
  answer: string,
  { system, user }: { system: string; user: string },
  hooks: AgentLoopHooks,
): Promise<string> {
  if (!deniesNoteAccess(answer) || hooks.shouldStop?.()) return answer;
  const corrected = await hooks.answer(`${system}\n\n${DENIAL_CORRECTION}`, user).catch(() => '');
  if (corrected.trim() && !deniesNoteAccess(corrected)) return corrected;
  return stripNoteAccessDenials(corrected || answer) || answer;
}

function offeredTools(
  { question, harness, ...input }: AgentLoopInput,
  { tools }: AgentLoopHooks,
): AssistantTool[] {
  const { route, vaultBridge = false, selfDisclosure = false } = input;
  const { noteEdit = false, noteFocus = false } = input;
  const offered = selectOfferedTools({
    ...{ route, vaultBridge, selfDisclosure, noteEdit, noteFocus },
    serves: (tool: AssistantTool) => servesTool(tools, tool),
    compute: needsComputeTools(question),
    webAllowed: harness.webAllowed,
    ...(input.appActions && { appActions: input.appActions }),
  });
  return input.narrowTools?.(offered) ?? offered;
}

function answerPrompts(input: AgentLoopInput, { steps, proposals, pendingAction }: Material) {
  const mentioned = (input.mentions ?? []).map(({ path }) => path);
  const vaultScoped = isVaultScoped(input.question, mentioned);
  const system = buildAnswerSystemPrompt(input, {
    vaultScoped,
    proposals: proposals.length,
    hasPendingAction: pendingAction !== undefined,
  });
  const trailer = joinBlocks([
    describeProposals(proposals),
    pendingAction &&
      `DEMANDE DE CONFIRMATION affichée à l'utilisateur : « ${pendingAction.title} » — ${pendingAction.description}`,
    input.answerTrailer,
  ]);
  const user = buildTurnUserMessage(input, buildToolResultsContext(steps), trailer);
  return { system, user, vaultScoped };
}

/** Beside a proposal, an answer may name the notes of that proposal and no others. */
function knownNotes(
  { mentions = [] }: AgentLoopInput,
  { noteIndex }: AgentLoopHooks,
  { proposals, sources }: Pick<AgentLoopResult, 'proposals' | 'sources'>,
): (name: string) => boolean {
  if (proposals.length === 0) return noteExistsChecker(sources, noteIndex?.());
  const named = proposals.flatMap(notesOfProposal);
  return noteExistsChecker([...named, ...mentions.map(({ path }) => path)]);
}

function notesOfProposal({ target, content = '' }: ToolProposal): string[] {
  return [...(target.kind === 'vault' ? [target.path] : []), ...linkTargets(content)];
}
