// What is wrong with an answer, and how wrong: two answers are compared by it.

import type { AgentLoopResult, AnswerChecks } from './types.ts';

export const NO_FAULTS: AnswerChecks = {
  flagged: 0,
  unknownLinks: [],
  outside: 0,
  missing: [],
  failed: [],
  completed: false,
};

export type AnswerDefect =
  | 'citation-flagged'
  | 'unknown-links'
  | 'outside-links'
  | 'coverage'
  | 'false-premise'
  | 'grounding'
  | 'template';

/** Those that a second answer of the same model can mend. */
export const FAST_DEFECTS: readonly AnswerDefect[] = [
  'citation-flagged',
  'unknown-links',
  'template',
];

export function answerDefects(result: AgentLoopResult, keepsTemplate: boolean): AnswerDefect[] {
  const { answer, stopped, proposals, pendingAction, checks = NO_FAULTS } = result;
  if (stopped || !answer.trim() || proposals.length > 0 || pendingAction) return [];
  const { flagged, unknownLinks, outside, missing, failed } = checks;
  const found: Readonly<Record<AnswerDefect, boolean>> = {
    'citation-flagged': flagged > 0,
    'unknown-links': unknownLinks.length > 0,
    'outside-links': outside > 0,
    coverage: missing.length > 0 || failed.includes('coverage'),
    'false-premise': failed.includes('false-premise'),
    grounding: failed.includes('grounding'),
    template: !keepsTemplate,
  };
  return (Object.keys(found) as AnswerDefect[]).filter((defect) => found[defect]);
}

/** Infinite without an answer. */
export function answerWeight(result: AgentLoopResult, keepsTemplate: boolean): number {
  const { answer, stopped, checks = NO_FAULTS } = result;
  if (stopped || !answer.trim()) return Number.POSITIVE_INFINITY;
  const { flagged, unknownLinks, outside, missing, failed } = checks;
  const faults = flagged + unknownLinks.length + outside + 2 * missing.length;
  const premise = failed.includes('false-premise') ? 2 : 0;
  return faults + premise + Number(failed.includes('grounding')) + Number(!keepsTemplate);
}
