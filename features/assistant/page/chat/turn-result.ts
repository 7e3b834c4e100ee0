// What a finished turn says and proposes.

import { oneLine } from '#base/common/prose/cuts.ts';
import { translate } from '#base/page/i18n.ts';
import type { ToolProposal } from '#features/commands/common/tool-records.ts';
import { LlmError, llmFailureMessage } from '#features/models/page/client.ts';
import type { ChatMessage } from '#vault/common/chat-note.ts';
import type { PageResult } from '../ask/artifact-result.ts';
import type { ChatTurnResult, QuestionResult } from '../controller/types.ts';

export type AnswerMessage = Omit<ChatMessage, 'ts'>;

const FAILED = '× ';

/** `streamed` is what came on the way; it stands in for an empty answer. */
export function answerMessage(result: ChatTurnResult, streamed: string): AnswerMessage {
  if (result.kind === 'question') {
    const { madeFrom = [] } = result;
    const content = questionText(result, streamed);
    return { role: 'assistant', content, kind: 'question', madeFrom };
  }
  const { kind, ok } = result;
  if (ok && kind === 'page' && result.slug) {
    const artifact = { slug: result.slug };
    const content = translate('kivoChat.artifact.pageCreated', artifact);
    return { role: 'assistant', content, kind, artifact };
  }
  if (ok && kind === 'code' && result.filename) {
    const { filename, text: code } = result;
    const artifact = { filename, ...(code !== undefined && { code }) };
    const content = translate('kivoChat.artifact.codeCreated', { filename });
    return { role: 'assistant', content, kind, artifact };
  }
  return failureMessage(artifactFailureText(result), kind);
}

/** Why no page or script came of a request. */
export function artifactFailureText({
  message,
  code,
  scope,
  hint,
}: Pick<PageResult, 'message' | 'code' | 'scope' | 'hint'>): string {
  return llmFailureMessage({
    ...(message !== undefined && { error: message }),
    ...(code !== undefined && { code }),
    ...(scope !== undefined && { scope }),
    ...(hint !== undefined && { hint }),
  });
}

export function errorMessage(error: unknown): AnswerMessage {
  return failureMessage(errorText(error));
}

function errorText(error: unknown): string {
  const text = error instanceof LlmError ? llmFailureMessage(error) : (error as Error)?.message;
  return text || translate('kivoChat.error');
}

/** These are told by the answer itself. */
const EXPLAINED = /^(?:vault_changed|note_unavailable|batch_|answer_failed)/;

/** Words that came before a connection broke still count; what was no answer at all does not. */
export function keptWords(result: ChatTurnResult, streamed: string): string {
  const failure = result.kind === 'question' ? result.failure : undefined;
  const isAnswer = failure === undefined || failure instanceof LlmError;
  return isAnswer ? streamed.trim() : '';
}

/** What to do about a turn that gave less than was asked for; empty when its message tells. */
export function recoveryText(message: AnswerMessage, degraded?: string): string {
  if (saysWhy(message, degraded)) return '';
  const hasOnlySearchedBadly = degraded === 'unparsed' && !message.content.startsWith(FAILED);
  return translate(`kivoChat.failure.${hasOnlySearchedBadly ? 'unsearched' : 'recovery'}`);
}

/** The message itself tells what went wrong. */
function saysWhy({ content }: AnswerMessage, degraded = ''): boolean {
  if (content === FAILED + translate('kivoChat.error')) return false;
  return content.startsWith(FAILED) || EXPLAINED.test(degraded);
}

/** No answer, or less than was asked for. */
export function isDegraded(result: ChatTurnResult): boolean {
  return result.kind === 'question' ? result.degraded !== undefined : !result.ok;
}

/** Nothing came of it at all. */
export function hasFailed(result: ChatTurnResult, streamed: string): boolean {
  if (result.kind !== 'question') return !result.ok;
  return isDegraded(result) && !result.answer.trim() && !streamed;
}

/** `collected` came with the tools' outcomes. */
export function proposalsOf(
  result: ChatTurnResult,
  collected: readonly ToolProposal[],
): readonly ToolProposal[] {
  if (result.kind !== 'question') return collected;
  return result.proposals ?? (result.proposal ? [result.proposal] : collected);
}

function questionText(
  { answer, stopped, degraded, failure, clarify }: QuestionResult,
  streamed: string,
): string {
  if (clarify) return clarify.question; // its choices stand below it
  const text = answer || streamed;
  if (stopped) return [text, translate('kivoChat.stopped')].filter(Boolean).join('\n\n');
  if (failure !== undefined) {
    return text ? `${text}\n\n${emphasised(errorText(failure))}` : FAILED + errorText(failure);
  }
  if (text) return text;
  return degraded
    ? translate('kivoChat.degraded', { reason: degraded })
    : translate('kivoChat.error');
}

/** Providers speak of things like `server_error`. */
function emphasised(text: string): string {
  const mark = text.includes('_') ? '*' : '_';
  return mark + oneLine(text) + mark;
}

function failureMessage(text: string, kind: 'question' | 'page' | 'code' = 'question') {
  return { role: 'assistant' as const, content: FAILED + text, kind };
}
