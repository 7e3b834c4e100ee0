// Whether the open universe is the demo, asked once per page.

import { getOrvane } from '#base/page/orvane-bridge.ts';
import type { DemoStatus } from '#contract/channels/universe.ts';
import { isIndexInfra } from '../common/paths/index-infra.ts';

let status: Promise<DemoStatus> | undefined;

export function getDemoStatus(): Promise<DemoStatus> {
  status ??= askStatus();
  return status;
}

export async function isDemoUniverse(): Promise<boolean> {
  return (await getDemoStatus()).isDemo;
}

const NEW_MS = 15 * 60_000;

/** The note that shows visitors around, while the demo universe is new: the one beside its folders. */
export async function findDemoGuide(
  paths: Iterable<string>,
  now = Date.now(),
): Promise<string | undefined> {
  const status = await getDemoStatus();
  const installedAt = status.isDemo && status.seed ? Date.parse(status.seed.installedAt) : 0;
  if (now - installedAt > NEW_MS) return undefined;
  return [...paths].find((path) => !path.includes('/') && !isIndexInfra(path));
}

async function askStatus(): Promise<DemoStatus> {
  try {
    return (await getOrvane()?.universe?.demoStatus?.()) ?? { isDemo: false };
  } catch (error) {
    console.warn('[demo] demoStatus', error);
    status = undefined; // the next question asks again
    return { isDemo: false };
  }
}
