// What went wrong with a call: a code for the page, a text without secrets, a line in the log.

import { parseJson } from '#base/common/parse-json.ts';
import { partWords } from '#base/common/prose/unparted.ts';
import { recordOf, type UnknownRecord } from '#base/common/records.ts';
import { diagLog } from '#base/main/diag-log.ts';
import type { LlmFailure, LlmMessage, LlmModelName, Shortfall } from '../common/types.ts';
import { reasoningTokens } from './answers.ts';
import { readStart } from './http.ts';
import { codeForStatus, httpErrorDetail, LlmCallError } from './provider-errors.ts';

const SHOWN_BODY = 300;

/** The error for a refused request. `secrets` are those that went with it: a body may repeat them. */
export async function httpError(
  response: Response,
  secrets: readonly string[],
): Promise<LlmCallError> {
  const { status, statusText } = response;
  const text = await readStart(response);
  const body = parseJson(text);
  const code = status === 408 || status === 504 ? 'timeout' : codeForStatus(status);
  const failure = { ...(code && { code }), ...httpErrorDetail(status, body) };
  const told = redactSecrets(text, secrets).slice(0, SHOWN_BODY);
  return new LlmCallError(`HTTP ${`${status} ${statusText}`.trim()} — ${told}`, failure, status);
}

/** What is known of an error that ended a call; empty when nothing is. */
export function classifyFailure(error: unknown): LlmFailure {
  if (error instanceof LlmCallError) return error.failure;
  return /fetch failed|ENOTFOUND|ECONNREFUSED|ETIMEDOUT/i.test(String(error))
    ? { code: 'network_error' }
    : {};
}

/** The text without credentials: those given, and whatever looks like one. */
export function redactSecrets(text: string, secrets: readonly string[] = []): string {
  const known = secrets
    .filter(Boolean)
    .reduce((masked, secret) => masked.replaceAll(secret, '***'), text);
  return known
    .replace(/\b(Bearer|Basic)\s+[\w.~+/=-]{8,}/gi, '$1 ***')
    .replace(/\b(?:sk|pk|rk|xai)-[\w.-]{8,}/gi, '***')
    .replace(
      /("?(?:x-api-key|api[_-]?key|authorization|token)"?\s*[:=]\s*"?)[^",\s}]{8,}/gi,
      '$1***',
    );
}

/** So many words in a row are no chance: they are quoted. */
const QUOTED_WORDS = 3;

/** What a provider says, without what it repeats of the request: no word of a note may stand in the log. */
export function withoutQuotes(told: string, request: readonly LlmMessage[]): string {
  const sent = request.map(({ content }) => lettersOf(content));
  const parts = withoutEscapes(told)
    .split(/([\p{L}\p{M}\p{N}]+)/u)
    .flatMap((part, at) => (at % 2 === 0 ? part : partWords(part).split(' ')));
  const words = [...parts.keys()].filter((at) => lettersOf(parts[at]!) !== '');
  const quoted = new Set<number>();
  for (const [at, last] of words.slice(QUOTED_WORDS - 1).entries()) {
    const first = words[at]!;
    const run = lettersOf(parts.slice(first, last + 1).join(''));
    if (!sent.some((letters) => letters.includes(run))) continue;
    for (let part = first; part <= last; part++) quoted.add(part);
  }
  const shown = (part: string, at: number) => {
    if (!quoted.has(at)) return part;
    return quoted.has(at - 1) ? '' : '…';
  };
  return parts.map(shown).join('');
}

/** Whoever quotes may change the blanks, and some scripts have none. */
function lettersOf(text: string): string {
  return text.toLowerCase().replace(/[^\p{L}\p{M}\p{N}]+/gu, '');
}

/** In JSON, the end of a line and a letter with an accent look like other letters. */
function withoutEscapes(text: string): string {
  return text
    .replace(/\\+u(?!00[0189])([\da-f]{4})/gi, (_all, code) =>
      String.fromCharCode(Number.parseInt(code, 16)),
    )
    .replace(/\\+[nrt]/g, ' ');
}

export interface LlmFailureInfo extends LlmModelName {
  tier: string;
  stream: boolean;
  messages: readonly LlmMessage[];
  latencyMs: number;
  code: string | undefined;
  /** Without secrets and quotes already. */
  message: string;
}

/** Sizes and codes only: no prompt ever reaches the log. */
export function logLlmFailure(info: LlmFailureInfo): void {
  const { provider, model, tier, stream, messages, latencyMs, code = '-', message } = info;
  const promptChars = messages.reduce((sum, { content }) => sum + content.length, 0);
  diagLog(
    'llm',
    `FAIL provider=${provider} model=${model} tier=${tier} stream=${stream ? 'yes' : 'no'} promptChars=${promptChars} latencyMs=${latencyMs} code=${code} — ${onOneLine(message, SHOWN_BODY)}`,
  );
}

export function logStructuredRefusal({ provider, model }: LlmModelName, message: string): void {
  diagLog(
    'llm',
    `structured-output refusé par ${provider}/${model} — décision rejouée sans format : ${onOneLine(message, 160)}`,
  );
}

/** What the log says of an answer without text, or with half of it. */
export function shortfallMessage(
  code: Shortfall,
  usage: UnknownRecord | undefined,
  { stream, maxTokens }: { stream: boolean; maxTokens: number },
): string {
  if (code === 'truncated') return `réponse coupée à son plafond (${describeUsage(usage)})`;
  if (code !== 'reasoning_exhausted') {
    const told = describeUsage(usage);
    return stream ? `flux sans aucun delta (${told})` : `réponse sans contenu textuel (${told})`;
  }
  const spent = 'budget de sortie entièrement consommé par le raisonnement';
  const tokens = reasoningTokens(usage);
  return stream
    ? `flux sans aucun delta — ${spent} (${tokens} jetons pour un plafond de ${maxTokens})`
    : `${spent} (${tokens} jetons de raisonnement pour un plafond de ${maxTokens})`;
}

function describeUsage(usage: UnknownRecord | undefined): string {
  if (!usage) return 'aucun `usage` rapporté';
  const { completion_tokens = '-', completion_tokens_details } = usage;
  const { reasoning_tokens = '-' } = recordOf(completion_tokens_details);
  return `completion=${completion_tokens} reasoning=${reasoning_tokens}`;
}

/** A provider's message may hold line breaks; a failure is one line. */
function onOneLine(message: string, length: number): string {
  return message.replace(/\s+/g, ' ').slice(0, length);
}
