// Lets a weak machine index notes only while nobody works at it.

import { deviceBudget } from '../device/budgets.ts';

const IDLE_THRESHOLD_SEC = 3;
/** Notes must not wait for ever. */
const IDLE_MAX_WAIT_MS = 90_000;
const IDLE_POLL_MS = 1000;

/** Undefined where the system does not tell: that counts as idle. */
export type IdleSeconds = () => Promise<number | undefined>;

let idleSeconds: IdleSeconds = async () => undefined;

export function setUserIdleProvider(provider: IdleSeconds): void {
  idleSeconds = provider;
}

/** Resolves when notes may be indexed that nobody asked for. */
export async function gateAutomaticIndexing(): Promise<void> {
  if (deviceBudget().indexIdleOnly) await waitForUserIdle(idleSeconds);
}

/** False when the user never stopped. */
export async function waitForUserIdle(idleSeconds: IdleSeconds): Promise<boolean> {
  const end = Date.now() + IDLE_MAX_WAIT_MS;
  for (;;) {
    const idle = await idleSeconds().catch(() => undefined);
    if (idle === undefined || idle >= IDLE_THRESHOLD_SEC) return true;
    if (Date.now() >= end) return false;
    await new Promise((resolve) => setTimeout(resolve, IDLE_POLL_MS));
  }
}
