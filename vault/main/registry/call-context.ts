// Channels that change the vault: each call brings its WriteContext, and all it starts sees that one.

import { AsyncLocalStorage } from 'node:async_hooks';
import { toIpcThrowable } from '#base/main/ipc/errors.ts';
import { type Handler, handleTrusted } from '#base/main/ipc/guard.ts';
import type { ChannelCall } from '#contract/channels/index.ts';
import type { Unchecked } from '#contract/members.ts';
import type { InvokeEvent } from '#shell/types.ts';
import { requireWriteContext, type WriteContext } from '../../common/registry/write-context.ts';

/** As a plain handler, without the context that ends the channel's arguments. */
export type WriteHandler<Channel extends string> = (
  event: InvokeEvent,
  ...args: Unchecked<WithoutLast<Parameters<ChannelCall<Channel>>>>
) => ReturnType<Handler<Channel>>;

type WithoutLast<Args extends readonly unknown[]> = Args extends readonly [...infer Rest, unknown]
  ? Rest
  : Args;

const calls = new AsyncLocalStorage<WriteContext>();

/** Refuses a call without a valid context: none is ever made up for a page. */
export function handleRegisteredWrite<const Channel extends string>(
  channel: Channel,
  handler: NoInfer<WriteHandler<Channel>>,
): void {
  const answer = async (event: InvokeEvent, ...args: unknown[]) => {
    try {
      const context = args.pop();
      requireWriteContext(context);
      const call = handler as (event: InvokeEvent, ...args: unknown[]) => unknown;
      return await calls.run(context, () => call(event, ...args));
    } catch (error) {
      throw toIpcThrowable(error, channel);
    }
  };
  handleTrusted(channel, answer as Handler<Channel>);
}

/** The context of the registered write being served; refuses outside of one. */
export function currentWriteContext(): WriteContext {
  const context = calls.getStore();
  requireWriteContext(context);
  return context;
}
