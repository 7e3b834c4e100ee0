// What the main process refuses before it sends anything, as the user reads it.

import { translateIn } from '#base/page/i18n.ts';
import type { Language } from '#contract/texts/languages.ts';
import {
  NO_LOCAL_MODEL,
  NOT_LOCAL,
  SEVERAL_PROVIDERS,
  VISION_HOSTED,
  VISION_LOCAL,
  VISION_MODEL,
  VISION_OFF,
} from '../common/refusals.ts';

const REFUSALS = [
  [SEVERAL_PROVIDERS, 'several_providers'],
  [NO_LOCAL_MODEL, 'no_local_model'],
  [NOT_LOCAL, 'no_local_model'],
  [VISION_OFF, 'vision_off'],
  [VISION_HOSTED, 'vision_hosted'],
  [VISION_LOCAL, 'vision_local'],
  [VISION_MODEL, 'vision_model'],
] as const;

/** In the user's language; undefined for any other message. */
export function refusalText(message: string, language: Language): string | undefined {
  for (const [said, name] of REFUSALS) {
    const [before = '', after = ''] = said.split('{{model}}');
    if (!message.startsWith(before) || !message.endsWith(after)) continue;
    const model = message.slice(before.length, message.length - after.length);
    return translateIn(language, `llmRefusal.${name}`, { model });
  }
  return undefined;
}
