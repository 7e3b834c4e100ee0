// The way from a page to the main process.

import type { OrvaneBridge } from '#contract/bridge.ts';

/** Some pages offer only a part of the bridge: look for the member you need. */
export type PageBridge = {
  readonly [Area in keyof OrvaneBridge]?: Partial<OrvaneBridge[Area]>;
};

declare global {
  var orvane: PageBridge | undefined;
}

/** Null outside the application. Ask each time: the bridge may come after this module. */
export function getOrvane(): PageBridge | null {
  return globalThis.orvane || null;
}
