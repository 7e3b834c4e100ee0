// Members of the bridge whose family nobody has built yet say so, instead of pretending.

import { BRIDGE } from '../../../common/channels/bridge.ts';
import { listMembers } from '../../../common/channels/build-bridge.ts';
import { NOT_BUILT } from '../../../common/channels/error-codes.ts';
import { handleTrusted, hasHandler } from './guard.ts';

/** Called after every family has registered: answers the channels that are left. */
export function refuseUnbuiltChannels(): void {
  for (const member of listMembers(BRIDGE)) {
    if (!('channel' in member) || hasHandler(member.channel)) continue;
    handleTrusted(member.channel, () => {
      const error = new Error(`${NOT_BUILT}: ${member.channel} is not built yet`);
      throw Object.assign(error, { code: NOT_BUILT });
    });
  }
}
