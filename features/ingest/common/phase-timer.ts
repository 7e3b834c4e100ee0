// How long each part of a run takes, for whoever reads the log.

interface Step {
  step: string;
  ms: number;
  /** Phases follow each other; other steps run side by side and only add up. */
  wall: boolean;
}

export function createPhaseTimer(clock: () => number = Date.now) {
  const start = clock();
  const steps: Step[] = [];
  let open: { step: string; since: number } | undefined;

  function add(step: string, ms: number, wall = false): void {
    const known = steps.find((entry) => entry.step === step && entry.wall === wall);
    if (known) known.ms += ms;
    else steps.push({ step, ms, wall });
  }

  function endPhase(): void {
    if (open) add(open.step, clock() - open.since, true);
    open = undefined;
  }

  function snapshot() {
    const copies = steps.map((step) => ({ ...step }));
    if (open) {
      const now = { step: open.step, ms: clock() - open.since, wall: true };
      const known = copies.find(({ step, wall }) => wall && step === now.step);
      if (known) known.ms += now.ms;
      else copies.push(now);
    }
    return {
      wall: copies.filter(({ wall }) => wall),
      cumulative: copies.filter(({ wall }) => !wall),
      totalMs: clock() - start,
    };
  }

  return {
    phase(step: string): void {
      endPhase();
      open = { step, since: clock() };
    },
    endPhase,
    add: (step: string, ms: number): void => add(step, ms),
    async measure<Result>(step: string, task: () => Promise<Result>): Promise<Result> {
      const since = clock();
      try {
        return await task();
      } finally {
        add(step, clock() - since);
      }
    },
    snapshot,
    line(label: string): string {
      const { wall, cumulative, totalMs } = snapshot();
      const phases = wall.map(({ step, ms }) => `${step} ${seconds(ms)}`).join(' · ');
      const sums = cumulative.map(({ step, ms }) => `${step} ${seconds(ms)}*`).join(' · ');
      const more = sums && ` || cumulé: ${sums}`;
      return `[ingest][timing] ${label} — total ${seconds(totalMs)} | ${phases}${more}`;
    },
  };
}

function seconds(ms: number): string {
  return `${(ms / 1000).toFixed(1)}s`;
}
