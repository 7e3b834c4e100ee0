// Whether the open universe is the demo, asked once per page.

import { getOrvane } from '#base/page/orvane-bridge.ts';
import type { DemoStatus } from '#contract/channels/universe.ts';

let status: Promise<DemoStatus> | undefined;

export function getDemoStatus(): Promise<DemoStatus> {
  status ??= askStatus();
  return status;
}

export async function isDemoUniverse(): Promise<boolean> {
  return (await getDemoStatus()).isDemo;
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
