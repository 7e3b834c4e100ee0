// Judges what a model made and has it made again, until it passes or the same fault comes back.

export type LoopVerdict = { status: 'PASS' } | { status: 'FAIL'; reason: string };

export type LoopResult =
  | { status: 'pass'; iterations: number }
  /** The same fault twice: `rule` says it, for whoever learns from it. */
  | { status: 'rule-updated'; iterations: number; rule: string; lastVerdict: LoopVerdict }
  | { status: 'cap-reached'; iterations: number; lastVerdict?: LoopVerdict };

export interface JudgeLoopOptions<Candidate> {
  /** Defaults to 3. */
  maxIterations?: number;
  judge(candidate: Candidate): LoopVerdict | Promise<LoopVerdict>;
  /** The next candidate. */
  onRefine(verdict: LoopVerdict): Candidate | Promise<Candidate>;
  onRuleUpdate?(rule: string): void;
  onIteration?(iteration: number, verdict: LoopVerdict): void;
}

export async function runJudgeLoop<Candidate>(
  first: Candidate,
  { maxIterations = 3, judge, onRefine, onRuleUpdate, onIteration }: JudgeLoopOptions<Candidate>,
): Promise<LoopResult> {
  const seen = new Set<string>();
  let candidate = first;
  let lastVerdict: LoopVerdict | undefined;
  for (let iterations = 1; iterations <= maxIterations; iterations++) {
    const verdict = await judge(candidate);
    onIteration?.(iterations, verdict);
    const remark = verdict.status === 'FAIL' ? ` — ${verdict.reason}` : '';
    console.debug(
      `[loop] iteration ${iterations}/${maxIterations}: judge ${verdict.status}${remark}`,
    );
    if (verdict.status === 'PASS') return { status: 'pass', iterations };
    lastVerdict = verdict;
    const rule = verdict.reason.trim().toLowerCase();
    if (seen.has(rule)) {
      onRuleUpdate?.(rule);
      console.debug(`[loop] 2× same failure → rule added: ${rule}`);
      return { status: 'rule-updated', iterations, rule, lastVerdict };
    }
    seen.add(rule);
    if (iterations < maxIterations) candidate = await onRefine(verdict);
  }
  return {
    status: 'cap-reached',
    iterations: maxIterations,
    ...(lastVerdict && { lastVerdict }),
  };
}
