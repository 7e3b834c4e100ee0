// Runs in every window before the page's first script: gives the page `window.orvane`.

import { BRIDGE } from '#contract/bridge.ts';
import { buildBridge } from '#contract/build-bridge.ts';
import type { PageEnd } from '#shell/types.ts';

/** The page's end of the request channel: the desktop layer puts it in scope. */
declare const shell: PageEnd;

/** The main page's longest wait. Asked for at once, the graph is there when its scripts have loaded. */
const isMainPage = location.pathname === '/index.html';
let early = isMainPage ? shell.invoke('graph:readCache', ['packed']) : undefined;
early?.catch(() => {}); // the page hears of it when it asks

const transport: PageEnd = {
  ...shell,
  invoke(channel, args) {
    const isSame = channel === 'graph:readCache' && args[0] === 'packed';
    const answer = (isSame && early) || shell.invoke(channel, args);
    if (isSame) early = undefined;
    return answer;
  },
};

Object.defineProperty(window, 'orvane', {
  value: buildBridge(BRIDGE, transport, shell),
  enumerable: true,
});
