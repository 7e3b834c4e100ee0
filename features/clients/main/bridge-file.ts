// Where the running application tells the programs of assistants how to reach it. Both sides read this.

import { homedir } from 'node:os';
import { join } from 'node:path';

export const BRIDGE_FILE =
  process.env.ORVANE_MCP_BRIDGE_FILE || join(homedir(), '.orvane/mcp-bridge.json');
