// What macOS tells of the job that installs a downloaded version.

export interface ShipItJobState {
  /**
   * `pended`: submitted, never started. `exited`: of an earlier update. `absent`: none, or nobody can
   * tell; it blocks nothing.
   */
  state: 'running' | 'pended' | 'exited' | 'absent';
  runs: number | null;
}

/** Reads what `launchctl print` says. The job's own fields stand behind exactly one tab. */
export function parseShipItJob(text: string): ShipItJobState {
  const counted = /^\truns = (\d+)[ \t]*$/m.exec(text)?.[1];
  const runs = counted === undefined ? null : Number(counted);
  if (/^\tstate = running[ \t]*$/m.test(text)) return { state: 'running', runs };
  return { state: runs ? 'exited' : 'pended', runs };
}
