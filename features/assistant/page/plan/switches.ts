// Which layers of the assistant's thinking are on: all, unless the settings say false.

import { recordOf } from '#base/common/records.ts';

export interface ThinkingSwitches {
  /** A plan and a level for each turn. Without it the agent alone answers. */
  effort: boolean;
  /** Decisions are held to a schema, and get a long conversation in short. */
  decision: boolean;
  /** What a complete answer has to treat. */
  contracts: boolean;
  /** Answers are held against the notes that were read. */
  evidence: boolean;
  /** An answer with faults gets another try. */
  escalation: boolean;
}

export function readThinkingSwitches(settings: unknown): ThinkingSwitches {
  const kivo = recordOf(recordOf(settings).kivo);
  const isOn = (name: string) => recordOf(kivo[name]).enabled !== false;
  const effort = isOn('effort');
  return {
    effort,
    decision: isOn('decision'),
    contracts: effort && isOn('contracts'),
    evidence: effort && isOn('evidence'),
    escalation: effort && isOn('escalation'),
  };
}
