// The user's consent to the hosted AI: asked for each call, and changed by an explicit choice only.

import { diagLog } from '#base/main/diag-log.ts';
import { handleTyped } from '#base/main/ipc/handle-typed.ts';
import { pushToAll } from '#base/main/ipc/main-window.ts';
import { loadSettings, updateSettings } from '#base/main/settings/settings.ts';
import { pickModelFrom } from '../common/routing.ts';
import { type HostedAiState, LLM_TIERS } from '../common/types.ts';
import {
  decideHostedFallback,
  HOSTED_SKIP_LOG,
  type HostedConsent,
  readHostedConsent,
} from './consent.ts';
import type { HostedGate } from './route.ts';

/** A background task may loop: its skipped calls are logged once a minute. */
const SKIP_LOG_MS = 60_000;

export function registerHostedConsentHandlers({ proxyEnabled }: { proxyEnabled: boolean }): void {
  handleTyped('hostedAi:getState', () => readHostedAiState(proxyEnabled));
  handleTyped('hostedAi:setConsent', async (_event, consent) => {
    if (consent !== 'granted' && consent !== 'denied') throw new Error('invalid consent value');
    await setHostedConsent(consent);
    const state = await readHostedAiState(proxyEnabled);
    pushToAll('hostedAi:changed', state);
    return state;
  });
}

export function createHostedGate(now: () => number = Date.now): HostedGate {
  let loggedAt: number | undefined;
  let skipped = 0;

  function noteSkip(): void {
    skipped++;
    if (loggedAt !== undefined && now() - loggedAt < SKIP_LOG_MS) return;
    diagLog('llm', skipped > 1 ? `${HOSTED_SKIP_LOG} (x${skipped})` : HOSTED_SKIP_LOG);
    loggedAt = now();
    skipped = 0;
  }

  return {
    async decide(origin) {
      const verdict = decideHostedFallback(readHostedConsent(await loadSettings()), origin);
      if (verdict === 'skip') noteSkip();
      return verdict === 'allow' || verdict === 'unchosen' ? verdict : 'blocked';
    },
    noteUsed: () => pushToAll('hostedAi:used', { at: now() }),
  };
}

async function setHostedConsent(hostedAiConsent: HostedConsent): Promise<void> {
  const hostedAiConsentAt = Date.now();
  await updateSettings((settings) => ({
    ...settings,
    privacy: { ...settings.privacy, hostedAiConsent, hostedAiConsentAt },
  }));
  diagLog('llm', `hosted AI consent: ${hostedAiConsent}`);
}

async function readHostedAiState(proxyEnabled: boolean): Promise<HostedAiState> {
  const settings = await loadSettings();
  const consent = readHostedConsent(settings);
  const { hostedAiConsentAt: at } = settings.privacy;
  const hasGap = LLM_TIERS.some((tier) => tier !== 'local' && !pickModelFrom(settings, tier));
  return {
    consent,
    at: typeof at === 'number' ? at : 0,
    active: consent === 'granted' && proxyEnabled && hasGap,
  };
}
