// Asks a model for drawings of a passage, and has it mend one. Nothing is written here.

import { messageOf } from '#base/common/message-of.ts';
import { detectSourceLanguage } from '#base/common/prose/language.ts';
import { runJudgeLoop } from '#features/models/common/judge-loop.ts';
import { contentHash } from '#vault/common/note-index/entry.ts';
import type {
  GenerationFailure,
  VisualCandidate,
  VisualGenerationInput,
  VisualGenerationResult,
  VisualRefineResult,
} from '../../common/generate/candidates.ts';
import { boundPassage } from '../../common/generate/passage.ts';
import {
  allowedVisualTypes,
  buildVisualGenerationPrompt,
  buildVisualRepairPrompt,
  MAX_VISUAL_CANDIDATES,
  type VisualPrompt,
} from '../../common/generate/prompt.ts';
import {
  checkCandidate,
  invalidCandidate,
  isBetterCandidate,
  modelFacingJson,
  parseCandidateReply,
  parseSingleCandidate,
  topDefect,
} from '../../common/generate/reply.ts';
import type { CompletionReply, VisualGenerationService } from '../services.ts';

const TEMPERATURE = 0.2;
const MOST_KEPT = 50;

const kept = new Map<string, VisualGenerationResult>();
/** Another model would answer something else. */
let lastModel = '';

/** `asksAnew`: what was answered before does not count. */
export async function generateVisualCandidates(
  service: VisualGenerationService,
  input: VisualGenerationInput,
  { asksAnew = false } = {},
): Promise<VisualGenerationResult> {
  const { wholeNote, noteBody, outputLanguage, source } = input;
  const { text: passage, truncated } = boundPassage(input.passage, wholeNote);
  if (passage.trim() === '') {
    const error = 'The passage is empty: there is nothing to visualize.';
    return { status: 'blocked', candidates: [], cached: false, failure: { error } };
  }
  const types = allowedVisualTypes(input.types);
  const lang = detectSourceLanguage(passage, noteBody, outputLanguage);
  const key = () => contentHash([passage, types.join(), lang, lastModel].join('\0'));
  const known = asksAnew ? undefined : kept.get(key());
  if (known) {
    keep(key(), known);
    const candidates = known.candidates.map((candidate) => ({
      ...candidate,
      spec: candidate.spec && { ...candidate.spec, id: service.newId(), source },
    }));
    return { ...known, candidates, cached: true };
  }

  const prompt = buildVisualGenerationPrompt({ passage, lang, types, wholeNote, truncated });
  const reply = await ask(service, prompt);
  if (!reply.ok) {
    const { ok: _, ...failure } = reply;
    return { status: 'call-failed', candidates: [], cached: false, failure };
  }
  lastModel = reply.model || lastModel;
  const candidates = parseCandidateReply(reply.text, types, MAX_VISUAL_CANDIDATES).map((proposal) =>
    checkCandidate(proposal, { passage, lang, source, id: service.newId() }),
  );
  const usable = candidates.filter(({ status }) => status !== 'invalid').length;
  const status = usable === 0 ? 'parse-failed' : usable < candidates.length ? 'partial' : 'ok';
  const result: VisualGenerationResult = { status, candidates, cached: false };
  if (usable > 0) keep(key(), result);
  return result;
}

function keep(key: string, result: VisualGenerationResult): void {
  kept.delete(key);
  kept.set(key, result);
  if (kept.size > MOST_KEPT) kept.delete(kept.keys().next().value!);
}

/** Has the model mend a candidate, twice at most. It keeps its id and its kind. */
export async function refineVisualCandidate(
  service: VisualGenerationService,
  { passage: whole, wholeNote }: VisualGenerationInput,
  candidate: VisualCandidate,
): Promise<VisualRefineResult> {
  if (candidate.status === 'ok') return { status: 'pass', candidate, iterations: 0 };
  if (!candidate.spec) return { status: 'cap-reached', candidate, iterations: 0 };
  const { text: passage } = boundPassage(whole, wholeNote);
  const { type, lang, source, id } = candidate.spec;
  /** The last one that could be read: the next repair starts there. */
  let base = candidate as VisualCandidate & { spec: NonNullable<VisualCandidate['spec']> };
  let best = candidate;
  let latest = candidate;
  let failure: GenerationFailure | undefined;

  async function repair(): Promise<VisualCandidate> {
    const candidateJson = modelFacingJson(base.spec);
    const prompt = buildVisualRepairPrompt({ passage, lang, candidateJson, issues: base.issues });
    const reply = await ask(service, prompt);
    if (!reply.ok) {
      const { ok: _, ...reason } = reply;
      failure = reason;
      return latest;
    }
    const proposal = parseSingleCandidate(reply.text);
    if (!proposal) {
      const detail = 'The reply contained no JSON object.';
      return invalidCandidate([{ code: 'json-invalid', detail }]);
    }
    if (proposal.type !== type) {
      const detail = `The corrected spec must keep the type "${type}".`;
      return invalidCandidate([{ code: 'schema-invalid', detail, path: 'type' }]);
    }
    return checkCandidate(proposal, { passage, lang, source, id });
  }

  const { status, iterations } = await runJudgeLoop(candidate, {
    judge({ issues }) {
      const reason = topDefect(issues);
      return failure || !reason ? { status: 'PASS' } : { status: 'FAIL', reason };
    },
    async onRefine() {
      latest = await repair();
      if (latest.spec) {
        base = { ...latest, spec: latest.spec };
        if (isBetterCandidate(latest, best)) best = latest;
      }
      return latest;
    },
  });
  if (failure) return { status: 'call-failed', candidate: best, iterations, failure };
  return { status, candidate: status === 'pass' ? latest : best, iterations };
}

async function ask(
  service: VisualGenerationService,
  prompt: VisualPrompt,
): Promise<CompletionReply> {
  try {
    const reply = await service.complete({ ...prompt, temperature: TEMPERATURE });
    return reply.ok && reply.text.trim() === '' ? { ok: false, code: 'empty_response' } : reply;
  } catch (error) {
    return { ok: false, error: messageOf(error) };
  }
}
