// The only way by which an image leaves for a model: checked, allowed by the user, readable there.

import { recordOf, type UnknownRecord } from '#base/common/records.ts';
import type { Settings } from '#contract/channels/settings.ts';
import { LOCAL_PROVIDER } from '../common/profiles.ts';
import { VISION_HOSTED, VISION_LOCAL, VISION_MODEL, VISION_OFF } from '../common/refusals.ts';
import type { LlmImage, LlmModelName } from '../common/types.ts';
import type { WireMessage } from './formats.ts';

const MAX_LLM_IMAGES = 4;

/** In characters: about 10 MB of image. */
const MAX_LLM_IMAGE_BASE64 = 14 * 1024 * 1024;

const BASE64_RE = /^[A-Za-z0-9+/]+={0,2}$/;

export function parseLlmImages(raw: unknown): LlmImage[] {
  if (!Array.isArray(raw)) throw new Error('images : liste attendue');
  if (raw.length > MAX_LLM_IMAGES) {
    throw new Error(`images : ${MAX_LLM_IMAGES} au maximum par appel`);
  }
  return raw.map((image) => {
    const { mediaType, data } = recordOf(image);
    if (mediaType !== 'image/png' && mediaType !== 'image/jpeg') {
      throw new Error('images : PNG ou JPEG seulement');
    }
    if (typeof data !== 'string' || data.length > MAX_LLM_IMAGE_BASE64 || !BASE64_RE.test(data)) {
      throw new Error('images : contenu base64 invalide ou trop volumineux');
    }
    return { mediaType, data };
  });
}

export interface VisionCase extends LlmModelName {
  /** The user lets images go to a model. */
  optIn: boolean;
  catalogue: Settings['models'];
  hostedProvider: string;
}

/** Why no image may go to this model; null when it may. */
export function visionRefusal(asked: VisionCase): string | null {
  const { optIn, provider, model, catalogue, hostedProvider } = asked;
  if (!optIn) return VISION_OFF;
  if (provider === hostedProvider) return VISION_HOSTED;
  if (provider === LOCAL_PROVIDER) return VISION_LOCAL;
  const reads = Object.values(catalogue).some(
    (entry) => entry.provider === provider && entry.model === model && entry.vision === true,
  );
  return reads ? null : VISION_MODEL.replace('{{model}}', () => model);
}

export function withImagesOpenAI(
  messages: readonly WireMessage[],
  images: readonly LlmImage[],
): WireMessage[] {
  return withLastUserParts(messages, (text) => [
    text,
    ...images.map(({ mediaType, data }) => ({
      type: 'image_url',
      image_url: { url: `data:${mediaType};base64,${data}` },
    })),
  ]);
}

export function withImagesAnthropic(
  messages: readonly WireMessage[],
  images: readonly LlmImage[],
): WireMessage[] {
  return withLastUserParts(messages, (text) => [
    ...images.map(({ mediaType, data }) => ({
      type: 'image',
      source: { type: 'base64', media_type: mediaType, data },
    })),
    text,
  ]);
}

function withLastUserParts(
  messages: readonly WireMessage[],
  partsOf: (text: UnknownRecord) => UnknownRecord[],
): WireMessage[] {
  const at = messages.findLastIndex(({ role }) => role === 'user');
  const asked = messages[at];
  if (!asked) throw new Error('images : aucun message utilisateur auquel les joindre');
  return messages.with(at, {
    role: asked.role,
    content: partsOf({ type: 'text', text: asked.content }),
  });
}
