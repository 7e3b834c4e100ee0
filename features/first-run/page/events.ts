// How the first run goes, for those who agreed to have it counted on their computer.

import { nextTask } from '#base/page/next-task.ts';
import { getOrvane } from '#base/page/orvane-bridge.ts';
import type { OnboardingEventInput } from '#contract/channels/universe.ts';

/** Never fails and never keeps its caller waiting. */
export function recordOnboardingEvent(
  event: OnboardingEventInput['event'],
  props: NonNullable<OnboardingEventInput['props']> = {},
): void {
  const send = async () => {
    await nextTask();
    await getOrvane()?.onboarding?.analytics?.({ event, props });
  };
  void send().catch(() => {});
}
