// The part of the morning page that comes from the web: what the user's own searches found, told by a
// model.

import type { DigestSearchResult } from '#contract/channels/digest.ts';
import {
  DIGEST_RESULTS,
  type DigestConfig,
  type DigestSearch,
} from '../../common/digest-config.ts';

export interface OnlinePart {
  briefing: string;
  searches: readonly DigestSearchResult[];
}

export interface BriefingPrompt {
  system: string;
  user: string;
}

export interface BriefingSources {
  config: DigestConfig;
  runSearches(searches: readonly DigestSearch[]): Promise<DigestSearchResult[]>;
  complete(prompt: BriefingPrompt): Promise<{ ok: boolean; text?: string }>;
}

/** Undefined when there is to be none, or when it failed: the rest of the page does not need it. */
export async function runOnlineBriefing({
  config,
  runSearches,
  complete,
}: BriefingSources): Promise<OnlinePart | undefined> {
  if (config.mode === 'offline') return undefined;
  const sources = config.sources.map((query) => ({ query, limit: DIGEST_RESULTS.default }));
  const wanted = [...config.searches, ...sources];
  try {
    const searches = wanted.length > 0 ? await runSearches(wanted) : [];
    const { ok, text } = await complete(buildBriefingPrompt(config, searches));
    return ok && text ? { briefing: text, searches } : undefined;
  } catch (error) {
    console.warn('[digest] briefing', error);
    return undefined;
  }
}

const SYSTEM = `Tu es Kivo. Rédige le briefing du matin demandé ci-dessous, uniquement à partir des résultats fournis.

Règles strictes :
1. Réponds dans la langue de la demande de l’utilisateur.
2. Sois concret et dense : des faits utiles pour agir, jamais de résumé vague.
3. N’invente aucun fait ni aucune source absente des résultats ; dans le doute, n’en parle pas.
4. Après chaque point important, cite le titre de la source entre crochets.
5. Aucun préambule pour annoncer le briefing, et aucun Markdown : des paragraphes simples.`;

function buildBriefingPrompt(
  { prompt }: Pick<DigestConfig, 'prompt'>,
  searches: readonly DigestSearchResult[],
): BriefingPrompt {
  const blocks = searches.map(({ query, results }) =>
    [
      `## Recherche : ${query}`,
      ...results.map(({ title, url, snippet }, at) => `[${at + 1}] ${title}\n${url}\n${snippet}`),
    ].join('\n'),
  );
  const user = `Le briefing demandé par l’utilisateur :
${prompt.trim() || '(prompt vide)'}

Résultats compilés :

${blocks.join('\n\n') || '(aucun résultat)'}`;
  return { system: SYSTEM, user };
}
