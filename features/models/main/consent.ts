// Whether a call may leave for the hosted AI. Without a yes of the user's, nothing does.

import type { UnknownRecord } from '#base/common/records.ts';
import type { Settings } from '#contract/channels/settings.ts';
import { NO_AI_CHOSEN_MESSAGE } from '../common/results.ts';

export type HostedConsent = Settings['privacy']['hostedAiConsent'];

/** `background`: a task that the user did not start just now. */
export type CallOrigin = 'user' | 'background';

/** For a user who never chose. */
export const HOSTED_UNCHOSEN_ERROR = `${NO_AI_CHOSEN_MESSAGE}. Add an API key, or allow the hosted AI in Settings → Privacy.`;

export const HOSTED_SKIP_LOG = 'hosted AI: background call skipped, no consent';

/** Anything but a clear answer counts as none. */
export function readHostedConsent(settings: Settings): HostedConsent {
  const { hostedAiConsent } = settings.privacy;
  return hostedAiConsent === 'granted' || hostedAiConsent === 'denied' ? hostedAiConsent : 'unset';
}

export function normalizeOrigin(origin: unknown): CallOrigin {
  return origin === 'background' ? 'background' : 'user';
}

/** `unchosen`: tell the user where to choose. `refuse`: the user said no. `skip`: say nothing. */
export function decideHostedFallback(
  consent: HostedConsent,
  origin: CallOrigin,
): 'allow' | 'skip' | 'unchosen' | 'refuse' {
  if (consent === 'granted') return 'allow';
  if (origin === 'background') return 'skip';
  return consent === 'unset' ? 'unchosen' : 'refuse';
}

/** A page's change to the privacy settings, without the consent that only its own channel sets. */
export function stripConsent(privacy: UnknownRecord): UnknownRecord {
  const { hostedAiConsent, hostedAiConsentAt, ...others } = privacy;
  return others;
}
