// Runs in every window before the page's first script: gives the page `window.orvane`.

import { BRIDGE } from '../common/channels/bridge.ts';
import { buildBridge } from '../common/channels/build-bridge.ts';
import type { PageEnd } from '../shell/types.ts';

/** The page's end of the request channel: the desktop layer puts it in scope. */
declare const shell: PageEnd;

Object.defineProperty(window, 'orvane', {
  value: buildBridge(BRIDGE, shell, shell),
  enumerable: true,
});
