// Marks each stage of the page's start, and reads them back: where did the time go?

const PREFIX = 'orvane:';

const BOOT_PHASES = [
  ...(['doc-head', 'renderer-start', 'universe', 'legal-gate', 'scene', 'graph-cache'] as const),
  ...(['graph-adjacency', 'graph-force', 'graph-meshes', 'graph-clusters'] as const),
  ...(['graph-fringe', 'graph-layout', 'graph', 'anchor-index', 'visuals', 'modes'] as const),
  ...(['panels', 'anim-start', 'boot-complete', 'hub-paint'] as const),
];

export interface BootTimeline {
  /** Milliseconds since the epoch. */
  timeOrigin: number;
  rows: { name: string; at: number; delta: number }[];
  missing: string[];
}

export function markBootPhase(phase: string): void {
  performance.mark(PREFIX + phase);
}

/** Between the first and the last mark of the main window. Other pages are never starting. */
export function isPageStarting(): boolean {
  const isMarked = (phase: string) => performance.getEntriesByName(PREFIX + phase).length > 0;
  return isMarked('renderer-start') && !isMarked('boot-complete');
}

export function readBootTimeline(): BootTimeline {
  const rows: BootTimeline['rows'] = [];
  const missing: string[] = [];
  let before = 0;
  for (const name of BOOT_PHASES) {
    const [mark] = performance.getEntriesByName(PREFIX + name);
    if (!mark) {
      missing.push(name);
      continue;
    }
    rows.push({ name, at: tenths(mark.startTime), delta: tenths(mark.startTime - before) });
    before = mark.startTime;
  }
  return { timeOrigin: performance.timeOrigin, rows, missing };
}

export function tenths(milliseconds: number): number {
  return Math.round(milliseconds * 10) / 10;
}
