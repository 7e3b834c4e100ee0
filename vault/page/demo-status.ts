// Whether the open universe is the demo, asked once per page.

import { getOrvane } from '#base/page/orvane-bridge.ts';

/** What the demo brings along stands beside `isDemo`. */
export interface DemoStatus {
  isDemo: boolean;
  [member: string]: unknown;
}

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
    const answer = (await getOrvane()?.universe?.demoStatus?.()) as DemoStatus | undefined;
    return answer?.isDemo === true ? answer : { isDemo: false };
  } catch (error) {
    console.warn('[demo] demoStatus', error);
    status = undefined; // the next question asks again
    return { isDemo: false };
  }
}
