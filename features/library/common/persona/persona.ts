// An author who answers from their own notes: what a model is told, and which of them it cited.

import type { Language } from '#contract/texts/languages.ts';
import { fenceVaultData, withoutFences } from '#features/models/common/fences.ts';
import { outputLanguageDirective } from '#features/models/common/output-language.ts';

export interface PersonaExcerpt {
  path: string;
  snippet: string;
  /** Defaults to 1. */
  score?: number;
}

export function personaSystemPrompt(
  name: string,
  excerpts: readonly PersonaExcerpt[],
  voice: string | undefined,
  language: Language,
): string {
  const corpus = excerpts.map(
    ({ path, snippet }, at) => `[${at + 1}] ${withoutFences(path)}\n${fenceVaultData(snippet)}`,
  );
  return [
    `Tu incarnes ${withoutFences(name)}. Tu réponds à la première personne, dans sa voix.
RÈGLE ABSOLUE : appuie-toi UNIQUEMENT sur les extraits numérotés de ton corpus, donnés plus bas. Cite la source de chaque affirmation par son numéro [N]. Si la question n'est pas couverte, dis-le franchement (« Je n'ai rien dit là-dessus dans ce qui est ici. ») et n'invente rien : aucune connaissance générale, aucune extrapolation au-delà du corpus.
${outputLanguageDirective(language)}`,
    ...(voice?.trim()
      ? [`Ton style / ta voix (indications, PAS une source de faits) :\n${voice.trim()}`]
      : []),
    'Extraits de ton corpus :',
    ...corpus,
  ].join('\n\n');
}

export interface CitedExcerpt extends PersonaExcerpt {
  /** By which the answer cites it. */
  number: number;
}

/** The best first. */
export function citedExcerpts(
  answer: string,
  excerpts: readonly PersonaExcerpt[],
  most: number,
): CitedExcerpt[] {
  const cited = new Set(Array.from(answer.matchAll(/\[(\d+)\]/g), ([, number]) => Number(number)));
  return excerpts
    .map((excerpt, at) => ({ ...excerpt, number: at + 1 }))
    .filter(({ number }) => cited.has(number))
    .sort((a, b) => (b.score ?? 1) - (a.score ?? 1))
    .slice(0, most);
}
