// Which of the user's models answers a call, and which one takes over when it only thought.

import type { ModelEntry, Settings } from '#contract/channels/settings.ts';
import { LOCAL_PROVIDER } from './profiles.ts';
import type { LlmModelName, LlmRetryNotice, Shortfall } from './types.ts';

type Routes = Pick<Settings, 'apiKeys' | 'models' | 'routing'>;

export interface LlmTarget extends LlmModelName {
  /** Empty for the local model and the hosted AI. */
  key: string;
  /** Its id in the catalogue; the hosted AI has none. */
  id?: string;
}

/** The hosted AI, as far as routing must know it. */
export interface HostedModel {
  provider: string;
  /** Its thinking can be switched off for a request. */
  toggle: boolean;
}

export const THINKING_DISABLED = { type: 'disabled' } as const;

export interface ThinkingFields {
  thinking?: typeof THINKING_DISABLED;
}

interface PickOptions {
  /** Only models that write without thinking first. */
  nonReasoning?: boolean;
  exclude?: LlmTarget;
}

/**
 * The first usable model of the tier's route. Without one, that of the only provider with a key:
 * between several the user chooses, never the order of the catalogue.
 */
export function pickModelFrom(
  settings: Routes,
  tier: string,
  { nonReasoning = false, exclude }: PickOptions = {},
): LlmTarget | null {
  const { models, routing } = settings;
  const qualifies = ([id, entry]: readonly [string, ModelEntry]) =>
    !(nonReasoning && entry.reasoning === true) &&
    !(exclude && isTarget(exclude, id, entry)) &&
    (tier !== 'local' || entry.provider === LOCAL_PROVIDER);
  const targetOf = ([id, { provider, model }]: readonly [string, ModelEntry]): LlmTarget => ({
    provider,
    model,
    key: apiKeyOf(settings, provider),
    id,
  });

  const chain: unknown = routing[tier]; // a page may ask for any tier, a file may hold anything
  const routed = (Array.isArray(chain) ? chain : [])
    .flatMap((id) => (Object.hasOwn(models, id) ? [[id, models[id]!] as const] : []))
    .filter(qualifies)
    .find(([, { provider }]) => provider === LOCAL_PROVIDER || apiKeyOf(settings, provider));
  if (routed) return targetOf(routed);
  if (tier === 'local') return null; // what must stay on the machine has no other way

  const [provider, ...others] = keyedProviders(settings);
  if (provider === undefined || others.length > 0) return null;
  const own = Object.entries(models).filter(
    (entry) => entry[1].provider === provider && qualifies(entry),
  );
  const writer = tier === 'artifact' ? own.find(([, entry]) => writesArtifacts(entry)) : undefined;
  const found = writer ?? own[0];
  return found ? targetOf(found) : null;
}

/** The cloud providers that have both a key and a model. */
export function keyedProviders(settings: Routes): string[] {
  const providers = new Set(Object.values(settings.models).map(({ provider }) => provider));
  return [...providers].filter((provider) => apiKeyOf(settings, provider));
}

/** Empty for a model on the machine, and without a key: blanks are none. */
export function apiKeyOf({ apiKeys }: Pick<Settings, 'apiKeys'>, provider: string): string {
  return provider === LOCAL_PROVIDER ? '' : (apiKeys[provider] ?? '').trim();
}

/** The entry that a target stands for; two ids may name one API model. */
export function entryOfTarget(
  models: Settings['models'],
  { id, provider, model }: Omit<LlmTarget, 'key'>,
): ModelEntry | undefined {
  if (id !== undefined && Object.hasOwn(models, id)) return models[id];
  return Object.values(models).find(
    (entry) => entry.provider === provider && entry.model === model,
  );
}

function thinkingToggles({ models }: Routes, target: LlmTarget, hosted: HostedModel): boolean {
  if (target.provider === hosted.provider) return hosted.toggle;
  return entryOfTarget(models, target)?.thinkingToggle === true;
}

/** Can write at length without spending its budget on thinking. */
export function writesArtifacts({ reasoning, thinkingToggle }: ModelEntry): boolean {
  return reasoning !== true || thinkingToggle === true;
}

/** What switches thinking off, for calls that want text or speed rather than thought. */
export function thinkingFields(
  settings: Routes,
  tier: string,
  target: LlmTarget,
  hosted: HostedModel,
  { allowReasoning = false, off = false }: { allowReasoning?: boolean; off?: boolean },
): ThinkingFields {
  const unwanted = off || tier === 'artifact' || (tier === 'quick' && !allowReasoning);
  return unwanted && thinkingToggles(settings, target, hosted)
    ? { thinking: THINKING_DISABLED }
    : {};
}

/** Only a model that thought and wrote nothing is replaced, and only once. */
export function shouldRetryReasoningExhausted(attempt: {
  code: Shortfall | undefined;
  producedOutput: boolean;
  alreadyRetried: boolean;
}): boolean {
  return (
    attempt.code === 'reasoning_exhausted' && !attempt.producedOutput && !attempt.alreadyRetried
  );
}

export function formatRetryLine({ tier, code, from, to }: LlmRetryNotice): string {
  return `RETRY tier=${tier} code=${code} from=${from.provider}/${from.model} to=${to.provider}/${to.model}`;
}

/** The routes of someone who chooses one provider for everything that it can do. */
export function routingForModel(
  models: Settings['models'],
  provider: string,
  current: Settings['routing'],
): Settings['routing'] {
  const own = Object.entries(models).filter(([, entry]) => entry.provider === provider);
  const idsOf = (suits: (entry: ModelEntry) => boolean) =>
    own.filter(([, entry]) => suits(entry)).map(([id]) => id);
  const all = idsOf(() => true);
  const thinks = ({ reasoning }: ModelEntry) => reasoning === true;
  const routes = {
    quick: all,
    synthesis: all,
    artifact: idsOf(writesArtifacts),
    reasoning: [...idsOf(thinks), ...idsOf((entry) => !thinks(entry))],
    vision: idsOf(({ vision }) => vision === true),
  };
  // Local models get every tier: then nothing leaves the machine by another way.
  return provider === LOCAL_PROVIDER
    ? { ...routes, vision: all, local: all }
    : { ...current, ...routes };
}

/** Another id of the same model counts as another one only where it means it without its thinking. */
function isTarget(target: LlmTarget, id: string, entry: ModelEntry): boolean {
  const isSameModel = target.provider === entry.provider && target.model === entry.model;
  if (target.id === undefined) return isSameModel;
  return target.id === id || (isSameModel && entry.thinkingAlwaysOff !== true);
}
