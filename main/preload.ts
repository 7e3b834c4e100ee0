// Runs in every window before the page's first script: gives the page `window.orvane`.

import { BRIDGE } from '../common/channels/bridge.ts';
import { buildBridge } from '../common/channels/build-bridge.ts';
import type { PageEnd } from '../shell/types.ts';

/** The page's end of the request channel: the desktop layer puts it in scope. */
declare const shell: PageEnd;

const MAIN_PAGE = '/index.html';
/** The main page's longest wait. Asked for at once, the graph is there when its scripts have loaded. */
const FIRST_QUESTION = ['graph:readCache', 'packed'] as const;

const [channel, form] = FIRST_QUESTION;
let early = location.pathname === MAIN_PAGE ? shell.invoke(channel, [form]) : undefined;
early?.catch(() => {}); // the page hears of it when it asks

const transport: PageEnd = {
  ...shell,
  invoke(asked, args) {
    if (!early || asked !== channel || args[0] !== form) return shell.invoke(asked, args);
    const answer = early;
    early = undefined;
    return answer;
  },
};

Object.defineProperty(window, 'orvane', {
  value: buildBridge(BRIDGE, transport, shell),
  enumerable: true,
});
