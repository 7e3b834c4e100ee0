// Runs in every window before the page's first script: gives the page `window.orvane`.

import { BRIDGE } from '../common/channels/bridge.ts';
import { buildBridge } from '../common/channels/build-bridge.ts';

void BRIDGE;
void buildBridge;
