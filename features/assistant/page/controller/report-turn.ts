// Tells the assistants panel what a turn of the chat is doing, and how it ended.

import { translate } from '#base/page/i18n.ts';
import { emitProcessDone, emitProcessStart } from '#base/page/process-events.ts';
import { toolCallLabel } from '../chat/tool-rows.ts';
import type { ChatTurnHandlers, ChatTurnResult } from './types.ts';

export async function reportTurn(
  handlers: ChatTurnHandlers,
  answer: (reported: ChatTurnHandlers) => Promise<ChatTurnResult>,
): Promise<ChatTurnResult> {
  let steps = 0;
  let summary = translate('kivoChat.tool.failed');
  try {
    const result = await answer({
      ...handlers,
      onEvent(event) {
        if (event.type === 'tool-call') {
          steps++;
          emitProcessStart(toolCallLabel(event.call));
        }
        handlers.onEvent?.(event);
      },
    });
    summary = turnSummary(result, steps) ?? summary;
    return result;
  } finally {
    emitProcessDone(summary);
  }
}

/** Undefined when nothing came of it. */
function turnSummary(result: ChatTurnResult, steps: number): string | undefined {
  if (result.kind !== 'question') return result.ok ? result.kind : undefined;
  if (result.stopped) return translate('kivoChat.tool.interrupted');
  const proposal = result.proposals?.[0];
  if (proposal) return proposal.summary;
  if (result.failure !== undefined) return undefined;
  if (steps === 0) return translate('kivoChat.turn.answered');
  return translate(`kivoTrace.sum.steps.${steps === 1 ? 'one' : 'other'}`, { n: steps });
}
