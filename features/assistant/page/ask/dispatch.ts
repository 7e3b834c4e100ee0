// Answers whatever is asked outside the chat: with a page, a script, or words from the notes.

import type { Language } from '#contract/texts/languages.ts';
import { classifyArtifactRequest } from '../request/artifact-kind.ts';
import type { ArtifactMakers } from '../studio/artifact-deps.ts';
import type { CodeResult, PageResult } from './artifact-result.ts';
import { makeArtifact } from './make-artifact.ts';
import { type ScreenContext, uiContextBlock } from './screen-context.ts';
import { askVault, type VaultAnswer } from './vault-answer.ts';

export interface Ask {
  question: string;
  /** What the user is looking at. */
  ctx: ScreenContext | null;
  lang: Language;
  onChunk?(text: string): void;
  signal?: AbortSignal;
}

export type AskResult = PageResult | CodeResult | { kind: 'question'; result: VaultAnswer };

/** Without `makers` every request is answered in words. */
export async function dispatchAsk(
  { ctx, ...ask }: Ask,
  makers: ArtifactMakers | null,
): Promise<AskResult> {
  const kind = classifyArtifactRequest(ask.question);
  if (makers && kind !== 'question') return makeArtifact({ ...ask, kind }, makers);
  return { kind: 'question', result: await askVault({ ...ask, uiContext: uiContextBlock(ctx) }) };
}
