// Channels whose failures reach the page typed, without system messages or paths.

import { toIpcThrowable } from './errors.ts';
import { type Handler, handleTrusted } from './guard.ts';

/** As `handleTrusted`, but whatever the handler throws is made fit for the page first. */
export function handleTyped<const Channel extends string>(
  channel: Channel,
  handler: NoInfer<Handler<Channel>>,
): void {
  const typed = async (...call: Parameters<typeof handler>) => {
    try {
      return await handler(...call);
    } catch (error) {
      throw toIpcThrowable(error, channel);
    }
  };
  handleTrusted(channel, typed as Handler<Channel>);
}
