// What a model is asked that crosses several notes, and whether its answer cites them.

import type { Language } from '#contract/texts/languages.ts';
import { fenceVaultData, withoutFences } from '#features/models/common/fences.ts';
import type { LoopVerdict } from '#features/models/common/judge-loop.ts';
import { outputLanguageDirective } from '#features/models/common/output-language.ts';

export interface CrossSourceHit {
  path: string;
  snippet: string;
  /** Defaults to 1. */
  score?: number;
  line?: number;
  /** Said in the conversation a moment ago: it helps, and is no note to cite. */
  source?: 'hot';
}

export interface CrossSourcePromptExtras {
  /** What a note is about, in a few words. */
  describe?(path: string): string;
  /** The families of the vault that matter here. */
  map?: string | undefined;
  extra?: string | undefined;
}

export function crossSourcePrompt(
  query: string,
  hits: readonly CrossSourceHit[],
  language: Language = 'fr',
  { describe, map, extra }: CrossSourcePromptExtras = {},
): { system: string; user: string } {
  const notes = hits.filter(({ source }) => source !== 'hot');
  const said = hits.filter(({ source }) => source === 'hot');
  const sources = notes.map(({ path, snippet }, at) => {
    const about = describe?.(path);
    const head = `[${at + 1}] ${path}${about ? ` · ${about}` : ''}`;
    return `${withoutFences(head)}\n${fenceVaultData(snippet)}`;
  });
  const blocks = [
    `Question : ${query}`,
    map?.trim() &&
      `Carte du vault (couche compilée — familles pertinentes) :\n${fenceVaultData(map.trim())}`,
    said.length > 0 &&
      `Contexte récent de la conversation (mémoire de session — NON citable, ce ne sont pas des notes du vault) :\n${said.map(({ snippet }) => `- ${withoutFences(snippet)}`).join('\n')}`,
    extra?.trim(),
    'Sources :',
    ...sources,
  ];
  return {
    system: `Produis une synthèse en Markdown qui croise les sources données. Cite chaque source par son numéro [N], et reformule plutôt que de copier. Aucun préambule (du type « voici la synthèse… ») et aucun commentaire sur ta réponse : écris directement le Markdown. Environ 200 mots au plus.
${outputLanguageDirective(language)}`,
    user: blocks.filter(Boolean).join('\n\n'),
  };
}

export function judgeSynthesisCitations(markdown: string): LoopVerdict {
  const text = markdown.trim();
  if (!text) return { status: 'FAIL', reason: 'empty synthesis' };
  if (/\[\[[^\]]+\]\]|\[\d+\]/.test(text)) return { status: 'PASS' };
  return { status: 'FAIL', reason: 'synthesis has no citation' };
}
