// What a tool gives back: an outcome without the name of the tool, or a refusal that it throws.

import type {
  ToolCall,
  ToolOutcome,
  ToolProposal,
} from '#features/commands/common/tool-records.ts';
import type { ToolValues } from '#features/commands/common/tools.ts';
import type { ToolSet } from './tool-set.ts';

type WithoutTool<Outcome> = Outcome extends unknown ? Omit<Outcome, 'tool'> : never;

export type ToolAnswer = WithoutTool<ToolOutcome>;

export interface ToolRun {
  values: ToolValues;
  /** All that the model wrote, also what the tool does not declare. */
  written: ToolCall['params'];
  tools: ToolSet;
  /** Of the proposal that the call may make. */
  id: string;
}

/** Tells the model what to do otherwise: a code, then " — " and a hint. */
export class ToolRefusal extends Error {
  /** The notes whose words the message tells. */
  readonly sources: readonly string[] | undefined;

  constructor(message: string, sources?: readonly string[]) {
    super(message);
    this.sources = sources;
  }
}

export function refuse(message: string, sources?: readonly string[]): never {
  throw new ToolRefusal(message, sources);
}

export function textOf(values: ToolValues, name: string): string {
  return String(values[name] ?? '').trim();
}

export function proposed(observation: string, proposal: Omit<ToolProposal, 'tool'>): ToolAnswer {
  const whose = ['links', 'tension'].includes(proposal.kind) ? '' : " de l'utilisateur";
  return {
    status: 'proposal',
    observation: `Proposition prête : ${observation}. En attente de l'approbation${whose}.`,
    proposal: proposal as ToolProposal,
  };
}
