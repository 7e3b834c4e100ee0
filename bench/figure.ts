// One thing that the benchmark measures. A file in `figures/` exports a list of them as `figures`.

export interface Figure {
  name: string;
  /** What it must reach, in words. */
  target: string;
  measure(vault: BenchVault): Promise<Measured>;
}

export interface Measured {
  /** The value with its unit. */
  value: string;
  isMet: boolean;
}

/** A vault of 10,000 notes, the same at each run. A figure that changes it makes its own. */
export interface BenchVault {
  root: string;
  /** Relative to the root. */
  notes: readonly string[];
  /** An empty folder for this figure alone. */
  scratch: string;
}

/** Machines differ and are busy: the middle of several runs says more than one. */
export function median(values: readonly number[]): number {
  return values.toSorted((a, b) => a - b)[Math.floor(values.length / 2)] ?? Number.NaN;
}
