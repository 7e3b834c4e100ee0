// Lists the videos of a channel for the library.

import { recordOf } from '#base/common/records.ts';
import { handleTyped } from '#base/main/ipc/handle-typed.ts';
import { listChannelVideos, youtubeListArgs } from './youtube.ts';

const USUAL_TIMEOUT = 60_000; // ms
const LONGEST_TIMEOUT = 2 ** 31 - 1; // ms: a timer fires at once above it

export function registerYoutubeHandlers(): void {
  handleTyped('youtube:listChannel', async (_event, channelUrl, options) => {
    if (typeof channelUrl !== 'string' || channelUrl === '') throw new Error('channelUrl required');
    const { limit, timeoutMs } = recordOf(options);
    const args = youtubeListArgs(channelUrl, limit);
    if (!args) throw new Error('channelUrl must be an http(s) URL');
    const timeout = typeof timeoutMs === 'number' ? timeoutMs : USUAL_TIMEOUT;
    return { videos: await listChannelVideos(args, Math.min(timeout, LONGEST_TIMEOUT)) };
  });
}
