// Starts the application anew: what was fixed at the start, such as the vault, changes only so.

let relaunch: (() => Promise<void>) | undefined;

/** Called once at start; a development run has nothing that could start it again. */
export function installRelaunch(start: () => Promise<void>): void {
  relaunch = start;
}

/**
 * Ends this run and begins another, once the answer to the page is on its way. False when the user
 * has to do it. `prepare` runs before, and its failure does not matter.
 */
export function relaunchApp(prepare: () => Promise<void> = async () => {}): boolean {
  const start = relaunch;
  if (!start) return false;
  setImmediate(async () => {
    await prepare().catch(() => {});
    await start();
  });
  return true;
}
