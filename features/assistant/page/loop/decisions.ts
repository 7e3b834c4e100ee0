// The agent's search for material: the model chooses tools, sees what they say, and chooses again
// until it knows enough.

import { cutText } from '#base/common/prose/cuts.ts';
import type {
  PendingAction,
  ToolCall,
  ToolOutcome,
  ToolProposal,
} from '#features/commands/common/tool-records.ts';
import { ACTION_TOOLS, type AssistantTool, findTool } from '#features/commands/common/tools.ts';
import { needsDeepReading } from '../policy/questions.ts';
import { parseDecision } from '../tools/model-json.ts';
import {
  AGENT_MAX_TOOL_CALLS,
  callsLeft,
  DEEP_READ_NOTES,
  earlierCall,
  isWholeMention,
  meantMentions,
  ranSteps,
  readPaths,
  sourcesOf,
  unreadCandidates,
} from './budget.ts';
import { buildToolChoicePrompt, vaultMapBlock } from './decide-prompt.ts';
import { buildDecideSchema } from './decide-schema.ts';
import { decideFewShotBlock } from './few-shot.ts';
import { notesGiven } from './given-notes.ts';
import { createToolCalls } from './tool-calls.ts';
import type { AgentLoopHooks, AgentLoopInput, AgentStep, DecideRequest } from './types.ts';
import { buildDecideUserMessage, buildPlainDecideUserMessage } from './user-prompts.ts';

export interface Material {
  steps: AgentStep[];
  proposals: ToolProposal[];
  pendingAction?: PendingAction;
  stopped: boolean;
  /** Why the search ended before the model wanted it to. */
  degraded?: string;
}

/** Nothing was found to answer from. */
export const NO_MATERIAL = 'no_material';

const MOST_UNPARSED = 2;
/** Facts about the user that are proposed in one turn. */
const MOST_FACTS = 3;
const MOST_QUERY_CHARS = 300;
const MOST_KNOWN_PATHS = 50;

export async function gatherMaterial(
  input: AgentLoopInput,
  hooks: AgentLoopHooks,
  offered: readonly AssistantTool[],
): Promise<Material> {
  const { question, sought: [sought = question] = [], mentions = [], carry = [], minReads } = input;
  const { shouldStop = () => false, budgetOk = () => true } = hooks;
  const { callTool = createToolCalls(input.harness, hooks) } = hooks;
  const material: Material = { steps: [...carry], proposals: [], stopped: false };
  const meant = meantMentions(mentions);
  const { steps } = material;
  const wantedReads = minReads ?? (needsDeepReading(question) ? DEEP_READ_NOTES : 0);
  const isStructured = input.structuredDecision !== false;
  const isDecided = offered.length > 0 && mostDecisions(input, hooks) > 0;
  const thread = isDecided ? await hooks.compactThread?.(input.history ?? [], input.lang) : null;
  let request: Omit<DecideRequest, 'user'> | undefined;
  let unparsed = 0;
  let hasSearched = false;
  let hasRefusedEnd = false;

  for (let left = mostDecisions(input, hooks); left > 0 && offered.length > 0; left--) {
    if (shouldStop()) break;
    if (!budgetOk()) return { ...material, degraded: 'budget' };
    let reply: string;
    try {
      request ??= decideRequest(input, offered, wantedReads > 0);
      const user = isStructured
        ? buildDecideUserMessage(input, steps, thread)
        : buildPlainDecideUserMessage(input, steps);
      reply = await hooks.decide({ ...request, user });
    } catch (error) {
      if (shouldStop()) break;
      const degraded = (error instanceof Error && error.message) || 'decide_failed';
      return { ...material, degraded };
    }
    if (shouldStop()) break;
    const decision = parseDecision(reply);
    if (decision.kind === 'unparsed') {
      tell('(illisible)', notJson(decision.raw, isStructured));
      if (++unparsed === MOST_UNPARSED) return { ...material, degraded: 'unparsed' };
      continue;
    }
    unparsed = 0;
    const goesOn =
      decision.kind === 'done'
        ? await readBeforeEnd(left - 1)
        : await runCalls(decision.calls, decision.thought);
    if (!goesOn) break;
  }
  if (shouldStop()) return { ...material, stopped: true };
  if (isSettled()) return material;
  if (minReads !== undefined) await readUnread(minReads);
  const hasMaterial = sourcesOf(steps).length > 0 || meant.some(isWholeMention);
  return input.requireMaterial && !hasMaterial ? { ...material, degraded: NO_MATERIAL } : material;

  /** The model wants to end. True when it has to look further. */
  async function readBeforeEnd(decisionsLeft: number): Promise<boolean> {
    const hasLooked = steps.some(
      ({ call, outcome }) =>
        outcome.status === 'ok' && ['search_vault', 'read_note', 'list_recent'].includes(call.tool),
    );
    const isGiven = hasLooked || meant.some(isWholeMention);
    if (input.ensureRetrieval && !hasSearched && !isGiven && callsLeft(steps) > 0) {
      hasSearched = true;
      const query = cutText(sought.trim(), MOST_QUERY_CHARS);
      await runAll([{ tool: 'search_vault', params: { query } }]);
      return decisionsLeft > 0;
    }
    const missing = missingReads(wantedReads);
    if (minReads !== undefined || missing === 0 || decisionsLeft === 0) return false;
    if (unreadCandidates(steps, mentions).length === 0 && !hasRefusedEnd) {
      hasRefusedEnd = true;
      tell('(done refusé)', readFirst(missing));
      return true;
    }
    await readUnread(wantedReads);
    return false;
  }

  async function readUnread(wanted: number): Promise<void> {
    const paths = unreadCandidates(steps, mentions).slice(0, missingReads(wanted));
    await runAll(paths.map((path) => ({ tool: 'read_note', params: { path } })));
  }

  function missingReads(wanted: number): number {
    const missing = wanted - readPaths(steps, meant).size;
    return Math.max(0, Math.min(missing, callsLeft(steps)));
  }

  /** A change or an action waits for a yes. */
  function isSettled(): boolean {
    return material.proposals.length > 0 || material.pendingAction !== undefined;
  }

  /** The calls of one decision. False when the turn has all it can get. */
  async function runCalls(wanted: readonly ToolCall[], thought?: string): Promise<boolean> {
    const calls = wanted.slice(0, isStructured ? callsLeft(steps) : 1);
    const before = ranSteps(steps).map(({ call }) => call);
    let hasAction = false;
    const refusals = calls.map((call, index) => {
      const isHeldBack = input.narrowTools !== undefined || ACTION_TOOLS.includes(call.tool);
      if (isHeldBack && !offered.some(({ name }) => name === call.tool)) return notOffered(call);
      const earlier = earlierCall(call, [...before, ...calls.slice(0, index)]);
      if (isStructured && earlier > 0) return repeated(call, earlier);
      if (!isAction(call)) return undefined;
      if (hasAction) return secondAction(call);
      hasAction = true;
      return undefined;
    });
    const outcomes = await runAll(calls, refusals, thought);
    const last = outcomes.find(({ status }) => status === 'confirm' || status === 'proposal');
    if (last?.status === 'confirm') material.pendingAction = last.pending;
    if (last?.status === 'proposal') material.proposals.push(last.proposal);
    const wantsMore = last === undefined || (isFactOfUser(last) && countFacts() < MOST_FACTS);
    return wantsMore && callsLeft(steps) > 0;
  }

  /** All at once, but an action waits for the others. What is refused does not run. */
  async function runAll(
    calls: readonly ToolCall[],
    refusals: readonly (string | undefined)[] = [],
    thought?: string,
  ): Promise<ToolOutcome[]> {
    const madeFrom = notesGiven(input, { steps, isSummed: Boolean(thread) });
    const run = (call: ToolCall, at: number): Promise<ToolOutcome> => {
      const error = refusals[at];
      return callTool(call, async (execute) =>
        error === undefined
          ? withSources(onceOnly(await execute()), madeFrom)
          : { status: 'error', tool: call.tool, error },
      );
    };
    const reads = calls.map((call, at) => (waits(call, at) ? undefined : run(call, at)));
    await Promise.all(reads);
    const outcomes: ToolOutcome[] = [];
    for (const [at, call] of calls.entries()) outcomes.push(await (reads[at] ?? run(call, at)));
    for (const [at, call] of calls.entries()) {
      steps.push({ call, outcome: outcomes[at]!, ...(at === 0 && thought && { thought }) });
    }
    return outcomes;

    function waits(call: ToolCall, at: number): boolean {
      return isAction(call) && refusals[at] === undefined;
    }
  }

  /** A fact that waits for a yes already is not proposed again. */
  function onceOnly(outcome: ToolOutcome): ToolOutcome {
    if (!isFactOfUser(outcome)) return outcome;
    const keyOf = ({ target }: ToolProposal) => JSON.stringify(target).toLowerCase();
    const key = keyOf(outcome.proposal);
    if (!material.proposals.some((earlier) => keyOf(earlier) === key)) return outcome;
    const { tool } = outcome;
    return { status: 'error', tool, error: alreadyProposed(tool) };
  }

  function countFacts(): number {
    return material.proposals.filter(({ kind }) => kind === 'identity').length;
  }

  function tell(tool: string, error: string): void {
    steps.push({ call: { tool, params: {} }, outcome: { status: 'error', tool, error } });
  }
}

/** The parts that stay the same from one decision to the next, and the form of the reply. */
function decideRequest(
  input: AgentLoopInput,
  offered: readonly AssistantTool[],
  readsNotes: boolean,
): Omit<DecideRequest, 'user'> {
  const prompt = buildToolChoicePrompt(input, offered, readsNotes);
  if (input.structuredDecision === false) return { systemParts: [prompt] };
  const map = input.vaultMap?.();
  const fewShot = decideFewShotBlock(input, offered);
  return {
    systemParts: [prompt, ...(map ? [vaultMapBlock(map)] : [])],
    structured: {
      name: 'kivo_decision',
      schema: buildDecideSchema(offered, knownPaths(input)),
      ...(fewShot !== undefined && { fewShot }),
    },
  };
}

/** A request about the open note is about no other note, but those that it names. */
function knownPaths({ noteFocus, mentions = [] }: AgentLoopInput): string[] {
  if (!noteFocus) return [];
  return [...new Set(mentions.map(({ path }) => path))].slice(0, MOST_KNOWN_PATHS);
}

function mostDecisions(
  { route, vaultBridge, selfDisclosure }: AgentLoopInput,
  { maxToolCalls = AGENT_MAX_TOOL_CALLS }: AgentLoopHooks,
): number {
  if (route !== 'chat' || !vaultBridge) return maxToolCalls;
  return Math.min(maxToolCalls, selfDisclosure ? 2 : 1); // a general question is worth one look
}

/** What the answer was drawn from: also the notes that the user chose. */
export function sourcesOfTurn(steps: readonly AgentStep[], input: AgentLoopInput): string[] {
  const mentioned = meantMentions(input.mentions).map(({ path }) => path);
  return [...new Set([...mentioned, ...sourcesOf(steps)])];
}

/** A tool that writes its proposal itself knows better what it had for that. */
function withSources(outcome: ToolOutcome, madeFrom: readonly string[]): ToolOutcome {
  if (outcome.status !== 'proposal') return outcome;
  return { ...outcome, proposal: { madeFrom, ...outcome.proposal } };
}

function isFactOfUser(
  outcome: ToolOutcome,
): outcome is Extract<ToolOutcome, { status: 'proposal' }> {
  return outcome.status === 'proposal' && outcome.proposal.kind === 'identity';
}

function isAction({ tool }: ToolCall): boolean {
  const type = findTool(tool)?.type;
  return type === 'nav' || type === 'write';
}

function notJson(raw: string, isStructured: boolean): string {
  const call = '{"tool":…,"params":{…}}';
  const form = isStructured ? `{"thought":…,"done":false,"calls":[${call}]}` : call;
  return `not_json — ta sortie doit être UN objet JSON : ${form} ou {"done":true}. Reçu : ${cutText(raw, 160)}`;
}

function notOffered({ tool }: ToolCall): string {
  return `not_offered:${cutText(tool, 40)} — cet outil n'est pas disponible maintenant ; utilise ceux de la liste`;
}

function alreadyProposed(tool: string): string {
  return `already_proposed:${tool} — cette ligne est déjà proposée à ce tour ; propose un AUTRE fait, ou {"done":true}`;
}

function readFirst(missing: number): string {
  return `read_before_done — une synthèse s'appuie sur le CONTENU des notes, pas sur leurs titres : cherche avec search_vault, puis lis ${missing} note(s) avec read_note, puis {"done":true}.`;
}

function repeated({ tool }: ToolCall, earlier: number): string {
  return `repeated_call:${cutText(tool, 40)} — déjà appelé avec ces paramètres à l'étape [${earlier}] : son résultat est dans les observations. Utilise-le, change de paramètres, ou {"done":true}.`;
}

function secondAction({ tool }: ToolCall): string {
  return `one_action_per_decision:${cutText(tool, 40)} — une seule action (ouvrir, proposer, lancer) par décision ; rappelle-la à la décision suivante si elle sert encore.`;
}
