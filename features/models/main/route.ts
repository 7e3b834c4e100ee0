// Who answers a call, decided before a word of it leaves.

import type { Settings } from '#contract/channels/settings.ts';
import { localModelEndpoint } from '../common/local-endpoint.ts';
import { HOSTED_PROVIDER, LOCAL_PROVIDER } from '../common/profiles.ts';
import { NO_LOCAL_MODEL, SEVERAL_PROVIDERS } from '../common/refusals.ts';
import { NO_API_KEY_MESSAGE } from '../common/results.ts';
import { apiKeyOf, keyedProviders, type LlmTarget, pickModelFrom } from '../common/routing.ts';
import { type CallOrigin, HOSTED_UNCHOSEN_ERROR } from './consent.ts';
import { HOSTED_MODEL, type HostedAuth, type HostedClient } from './hosted.ts';
import { visionRefusal } from './images.ts';
import type { CheckedRequest } from './request.ts';
import type { Transport } from './transport.ts';

export interface Route {
  target: LlmTarget;
  /** Who asks, when the hosted AI answers. */
  auth?: HostedAuth;
}

/** The user's consent to the hosted AI. */
export interface HostedGate {
  /** `blocked`: nothing may be sent, and there is nothing to tell. */
  decide(origin: CallOrigin): Promise<'allow' | 'unchosen' | 'blocked'>;
  /** Shows that a call is leaving for the hosted AI. */
  noteUsed(): void;
}

export interface RouteContext {
  settings: Settings;
  stream: boolean;
  hosted: HostedClient;
  gate: HostedGate;
  transport: Pick<Transport, 'isCallable'>;
}

const HOSTED_TARGET: LlmTarget = { provider: HOSTED_PROVIDER, model: HOSTED_MODEL, key: '' };

/** Pages take it for the absence of a strong model, and never show it. */
const STRONG_UNAVAILABLE = 'strong_unavailable';

/** Throws a text that tells the user what to do; nothing has been sent by then. */
export async function resolveRoute(request: CheckedRequest, context: RouteContext): Promise<Route> {
  const { tier, modelId, escalate } = request;
  const { settings, stream, transport } = context;
  if (escalate && (!stream || modelId !== undefined)) throw new Error(STRONG_UNAVAILABLE);

  const own =
    modelId === undefined ? pickModelFrom(settings, tier) : chosenModel(settings, modelId);
  if (tier === 'local' && own?.provider !== LOCAL_PROVIDER) {
    throw new Error(NO_LOCAL_MODEL);
  }
  if (!own) {
    if (keyedProviders(settings).length > 1) {
      throw new Error(SEVERAL_PROVIDERS);
    }
    return hostedRoute(request, context);
  }
  if (own.provider === LOCAL_PROVIDER) localModelEndpoint(settings.qwenLocal.url);
  if (escalate) throw new Error(STRONG_UNAVAILABLE);
  if (!transport.isCallable(own.provider)) throw new Error(`unknown provider: ${own.provider}`);
  assertImagesMayGo(request, own, settings);
  return { target: own };
}

function chosenModel(settings: Settings, id: string): LlmTarget {
  const { models } = settings;
  const entry = Object.hasOwn(models, id) ? models[id] : undefined;
  if (!entry) throw new Error(`unknown modelId: ${id}`);
  const { provider, model } = entry;
  const key = apiKeyOf(settings, provider);
  if (key === '' && provider !== LOCAL_PROVIDER) {
    throw new Error(`no api key for provider ${provider}`);
  }
  return { provider, model, key, id };
}

async function hostedRoute(request: CheckedRequest, context: RouteContext): Promise<Route> {
  const { settings, stream, hosted, gate } = context;
  const verdict = hosted.enabled ? await gate.decide(request.origin) : 'blocked';
  if (verdict === 'unchosen') throw new Error(HOSTED_UNCHOSEN_ERROR);
  if (verdict === 'blocked') {
    const shortcut = process.platform === 'darwin' ? '⌘,' : 'Ctrl+,';
    const advice = stream ? '' : `. Open Settings (${shortcut}) to add one.`;
    throw new Error(NO_API_KEY_MESSAGE + advice);
  }
  assertImagesMayGo(request, HOSTED_TARGET, settings); // before anybody is told or asked
  const auth = await hosted.auth();
  gate.noteUsed();
  return { target: HOSTED_TARGET, auth };
}

function assertImagesMayGo(
  { images }: CheckedRequest,
  target: LlmTarget,
  settings: Settings,
): void {
  if (!images) return;
  const refusal = visionRefusal({
    optIn: settings.privacy.ocrVisionEnabled === true,
    provider: target.provider,
    model: target.model,
    catalogue: settings.models,
    hostedProvider: HOSTED_PROVIDER,
  });
  if (refusal !== null) throw new Error(refusal);
}
