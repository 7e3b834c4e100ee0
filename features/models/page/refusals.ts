// What the main process refuses before it sends anything: it says so in words of its own, in one language.

import { translateIn } from '#base/page/i18n.ts';
import type { Language } from '#contract/texts/languages.ts';

const REFUSALS = [
  [/^Multiple API providers are configured/, 'several_providers'],
  [/^Local model(?: unavailable|s require a loopback URL)/, 'no_local_model'],
  [/^Lecture d’image par un modèle désactivée/, 'vision_off'],
  [/^L’IA incluse ne lit pas les images/, 'vision_hosted'],
  [/^Le modèle local ne lit pas les images/, 'vision_local'],
  [/^Le modèle (?<model>.+) n’est pas déclaré capable/, 'vision_model'],
] as const;

/** In the user's language; undefined for any other message. */
export function refusalText(message: string, language: Language): string | undefined {
  for (const [said, name] of REFUSALS) {
    const found = said.exec(message);
    if (found) return translateIn(language, `llmRefusal.${name}`, found.groups);
  }
  return undefined;
}
