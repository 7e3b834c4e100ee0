// What a model is told when it learns about the user.

import type { Language } from '#contract/texts/languages.ts';
import { outputLanguageDirective } from '#features/models/common/output-language.ts';
import type { IdentityCorpus } from './corpus.ts';
import type { LinesPrompt } from './dash-lines.ts';

export type ProfileField = 'user' | 'memory';

const TASKS: Readonly<Record<ProfileField, string>> = {
  user: 'Extrais du corpus QUI EST cette personne : domaines de travail, projets en cours, rôle, vocabulaire récurrent, contraintes de travail, préférences de réponse. Uniquement des traits STABLES, à évolution lente.',
  memory:
    "Extrais du corpus ce qu'un assistant qui travaille avec cette personne devrait RETENIR de son monde : décisions durables, conventions qu'elle s'est fixées, impasses constatées, corrections récurrentes. Des faits ACTIONNABLES, pas de la biographie.",
};

/** `current` is what the profile says already. */
export function extractionPrompt(
  field: ProfileField,
  { entries, text }: IdentityCorpus,
  current: string,
  lang: Language,
): LinesPrompt {
  const system = `${TASKS[field]}

Règles STRICTES :
1. ${outputLanguageDirective(lang)}
2. Format de sortie : UNIQUEMENT des lignes commençant par "- " (tiret, espace). Une affirmation courte et autonome par ligne. AUCUN titre, AUCUN préambule, AUCUNE conclusion, AUCUN commentaire.
3. INTERDIT d'inventer : chaque affirmation doit être directement appuyée par les extraits fournis. Dans le doute, ne l'écris pas.
4. INTERDIT de produire des généralités applicables à n'importe qui (« aime apprendre », « organise ses idées »). Chaque ligne doit être SPÉCIFIQUE à cette personne : noms propres, projets, outils, domaines réels.
5. INTERDIT de reformuler une ligne déjà présente dans le PROFIL ACTUEL ci-dessous. N'émets que du NOUVEAU, ou rien.
6. Si les extraits ne permettent aucune affirmation solide, ne réponds RIEN (sortie vide).

PROFIL ACTUEL (ne pas répéter) :
${current.trim() || '(vide)'}`;
  return { system, user: `Extraits du coffre (${entries.length} notes) :\n\n${text}` };
}

/** `isRetry`: the last answer was too long. */
export function condensePrompt(
  text: string,
  most: number,
  lang: Language,
  isRetry: boolean,
): LinesPrompt {
  const insistence = isRetry
    ? ' IMPÉRATIF ABSOLU : la limite a été dépassée à la tentative précédente — condense plus fort, fusionne les lignes redondantes, sacrifie les moins spécifiques.'
    : '';
  const system = `Réécris l'ENSEMBLE de ces affirmations en gardant le plus utile, en STRICTEMENT MOINS de ${most} caractères au total.${insistence}
Règles :
1. ${outputLanguageDirective(lang)}
2. Même format : UNIQUEMENT des lignes commençant par "- ". Aucun titre, aucun préambule, aucune conclusion.
3. CONDENSE : fusionne ce qui va ensemble, garde le spécifique, jette le générique. N'invente RIEN de nouveau.`;
  return { system, user: text };
}
