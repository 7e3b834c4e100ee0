// Runs the tools of one turn and tells of each, whoever asks: a plan or the model.

import type { ToolCall, ToolOutcome } from '#features/commands/common/tool-records.ts';
import type { PermissionHarness } from '#vault/common/registry/permissions.ts';
import { executeToolCall } from '../tools/executor.ts';
import type { ToolSet } from '../tools/tool-set.ts';
import type { TurnEvent } from './events.ts';

/** `around` may refuse a call, or change what came of it. Nobody hears of a silent one. */
export type CallTool = (
  call: ToolCall,
  around?: (run: () => Promise<ToolOutcome>) => Promise<ToolOutcome>,
  isSilent?: boolean,
) => Promise<ToolOutcome>;

export function createToolCalls(
  harness: PermissionHarness,
  { tools, onEvent }: { tools: ToolSet; onEvent?(event: TurnEvent): void },
): CallTool {
  let next = 0;
  return async (call, around = (run) => run(), isSilent = false) => {
    if (isSilent) return around(() => executeToolCall(call, harness, tools));
    const index = next++;
    onEvent?.({ type: 'tool-call', index, call });
    const outcome = await around(() =>
      executeToolCall(call, harness, tools, { id: `t${index + 1}` }),
    );
    onEvent?.({ type: 'tool-outcome', index, call, outcome });
    return outcome;
  };
}
