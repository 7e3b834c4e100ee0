// Members of the bridge that nobody answers yet say so, instead of pretending.

import { NOT_BUILT } from '#contract/error-codes.ts';

/** What a call to `channel` fails with until its family registers. */
export function notBuilt(channel: string): Error {
  const error = new Error(`${NOT_BUILT}: ${channel} is not built yet`);
  return Object.assign(error, { code: NOT_BUILT });
}
