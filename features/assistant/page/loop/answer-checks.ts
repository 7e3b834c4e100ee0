// What is done with an answer before it counts: it is held against the notes and the request, and
// completed where it falls short.

import { foldForMatch } from '#base/common/prose/fold.ts';
import { emitProcessLoop } from '#base/page/process-events.ts';
import {
  type CitationCheck,
  checkVaultCitations,
  markDoubtful,
  readCitedNote,
} from '../judge/citations.ts';
import { checkEvidenceCitations, type EvidenceNote } from '../judge/evidence.ts';
import { CONTRACT_JUDGES, runAnswerJudges } from '../judge/judges.ts';
import { completeAnswer } from '../judge/repair.ts';
import { scopeCoverage } from '../judge/scope-coverage.ts';
import type { JudgeInput } from '../judge/verdicts.ts';
import { checkKnowledgePolicy } from '../policy/check.ts';
import { noteExistsChecker } from '../policy/known-notes.ts';
import type { AgentLoopHooks, AgentLoopInput, AgentStep, AnswerChecks } from './types.ts';

export interface CheckedTurn {
  steps: readonly AgentStep[];
  evidence: readonly EvidenceNote[] | null;
  /** All that the tools have brought, as the model got it. */
  material: string | null;
  vaultScoped: boolean;
  isKnownNote(name: string): boolean;
  /** Something waits for a yes: the answer only speaks of it. */
  proposalTurn: boolean;
  writeDenial?: 'regenerated' | 'stripped' | undefined;
  /** Calls of a model that the turn has made. */
  calls: number;
  /** Has the same model answer again, with a request put last. */
  ask(request: string, onChunk?: (text: string) => void): Promise<string>;
}

export async function checkAnswer(
  answer: string,
  input: AgentLoopInput,
  hooks: AgentLoopHooks,
  turn: CheckedTurn,
): Promise<{ answer: string; checks: AnswerChecks }> {
  const judged = judgeInput(input, turn);
  const { evidence } = judged;
  const inOwnWords = (text: string) =>
    evidence ? checkEvidenceCitations(text, evidence).answer : text;

  let text = inOwnWords(answer);
  let completed = false;
  if (judged.contract && !turn.proposalTurn) {
    const result = await completeAnswer(
      {
        answer: text,
        lang: input.lang,
        callsLeft: (input.completionCalls ?? 0) - turn.calls,
        judge: (candidate) => runAnswerJudges({ ...judged, answer: candidate }, CONTRACT_JUDGES),
      },
      {
        ask: turn.ask,
        ...(hooks.onChunk && { onChunk: hooks.onChunk }),
        ...(hooks.onEvent && { onEvent: hooks.onEvent }),
        canGoOn: () =>
          !hooks.shouldStop?.() &&
          hooks.budgetOk?.() !== false &&
          hooks.optionalCallOk?.() !== false,
      },
    );
    text = inOwnWords(result.answer);
    completed = result.outcome === 'merged' || result.outcome === 'kept';
  }

  const outside = evidence ? outsideSentences(checkEvidenceCitations(text, evidence).fixes) : [];
  for (const sentence of outside) text = text.replace(sentence, markDoubtful);
  const knowledge = checkKnowledgePolicy(text, {
    vaultScoped: turn.vaultScoped,
    isKnownNote: turn.isKnownNote,
    subjectNotes: [...(input.mentions ?? []).map(({ path }) => path), ...(input.subjects ?? [])],
  });
  if (knowledge.verdict.status === 'FAIL') {
    console.debug(`[knowledge-policy] kivo-chat: ${knowledge.verdict.reason}`);
    emitProcessLoop(1, 1, knowledge.verdict);
  }
  const { unknownLinks } = knowledge;
  const citations = await checkCitations(knowledge.answer, hooks, unknownLinks.length);
  const final = citations?.answer ?? knowledge.answer;
  const verdicts = judged.contract
    ? runAnswerJudges({ ...judged, answer: final, citations, knowledge })
    : [];
  return {
    answer: final,
    checks: {
      unknownLinks,
      completed,
      outside: outside.length,
      flagged: citations?.flagged ?? 0,
      missing: missingPoints(final, judged),
      failed: verdicts.filter(({ status }) => status === 'fail').map(({ judge }) => judge),
    },
  };
}

function judgeInput(input: AgentLoopInput, turn: CheckedTurn): Omit<JudgeInput, 'answer'> {
  const { question, lang, mentions = [], history = [], noteEdit = false, answerTrailer } = input;
  const { evidence, material, steps, proposalTurn, writeDenial } = turn;
  const contract = input.contract ?? null;
  const isTold = contract?.templateInPrompt || answerTrailer !== undefined;
  const given = mentions.map(({ excerpt }) => excerpt);
  const isGiven = noteExistsChecker(mentions.map(({ path }) => path));
  // A note that the conversation has named before may be named again.
  const said = [material ?? '', ...history.map(({ content }) => content)].join('\n');
  const folded = foldForMatch(said);
  const isKnown = (name: string) => isGiven(name) || folded.includes(foldForMatch(name));
  return {
    question,
    lang,
    steps,
    proposalTurn,
    writeDenial,
    canEditNotes: noteEdit,
    contract: contract && !isTold ? { ...contract, template: null } : contract,
    material: [...(evidence?.map(({ body }) => body) ?? textsOf(steps)), ...given],
    evidence: evidence ? { notes: evidence, isKnown } : undefined,
  };
}

/** Without their first line, which says what was asked for. */
function textsOf(steps: readonly AgentStep[]): string[] {
  return steps.flatMap(({ outcome }) =>
    outcome.status === 'ok' && outcome.sources
      ? [outcome.observation.split('\n').slice(1).join('\n')]
      : [],
  );
}

function outsideSentences(fixes: readonly { kind: string; sentence: string }[]): string[] {
  const sentences = fixes.filter(({ kind }) => kind === 'outside').map(({ sentence }) => sentence);
  return [...new Set(sentences)].filter(Boolean);
}

/** Undefined when the answer cites nothing. */
async function checkCitations(
  answer: string,
  { tools, noteIndex, onCitationCheck }: AgentLoopHooks,
  missingLinks: number,
): Promise<CitationCheck | undefined> {
  const read = readCitedNote(noteIndex?.() ?? null, tools.readNote);
  const check = await checkVaultCitations(answer, read, missingLinks);
  if (check.links === 0) return undefined;
  onCitationCheck?.(check);
  return check;
}

function missingPoints(
  answer: string,
  { contract, proposalTurn }: Pick<JudgeInput, 'contract' | 'proposalTurn'>,
): string[] {
  if (!contract || proposalTurn) return [];
  const { missing } = scopeCoverage(answer, contract.scope, contract.templateInPrompt);
  return missing.map(({ label }) => label);
}
