// The decision aids: one procedure for each kind of decision. Prompts are French whatever the interface
// speaks; what people read has its other languages in `texts/aids.ts`.

import type { BuiltinFirmwareId } from './models.ts';
import { fillContext } from './template.ts';

/**
 * One record serves two readers. The name, description, hints and `when` lines are shown to
 * people, while `prompt` goes to a model and is the one field that `renderDecisionAidPrompt`
 * needs. An aid is plain data with no behaviour, so adding a kind of decision means adding an
 * entry to `DECISION_AIDS` and its wording in the other languages, without touching the rendering.
 */
export interface DecisionAid {
  /**
   * Forms part of the keys of the translated texts, as in `decision.aid.kpi-auditor.inputHint`. A
   * renamed id must therefore be renamed in `texts/aids.ts` too, or the lookup finds nothing. It
   * must also stay unique, since a repeated one would vanish silently in the union
   * `DecisionAidId`.
   */
  id: string;
  name: string;
  /**
   * The name of an icon, such as 'reset' or 'door'. The type is a plain string, so the compiler
   * does not notice a name that stands for no icon.
   */
  icon: string;
  /** The mental model behind it. */
  firmwareLink?: BuiltinFirmwareId;
  /**
   * Follows one pattern in the table: what goes in, an arrow, then what comes out. 'KPI → 5 façons
   * de le gamer + 3 antagonistes' promises five ways and three counter-measures, and points 2 and
   * 3 of that prompt ask for just these numbers. Change such a number in the description, in
   * `outputHint` and in the prompt together.
   */
  description: string;
  /** What to write. */
  inputHint: string;
  /** What comes back. */
  outputHint: string;
  /** Holds `{{context}}`. */
  prompt: string;
  /**
   * Situations in which a person would reach for this aid, each a full sentence that can be read
   * without the others. The list is readonly, as the table below is a constant that its users
   * share: a caller that wants another order has to sort a copy.
   */
  when: readonly string[];
  /**
   * One string of words parted by spaces, not a list. French and English stand side by side, as in
   * 'cercle compétence circle competence', so that either language can lead to the aid.
   */
  keywords: string;
}

/**
 * Each prompt gives a role, then numbered sections in a set order, then a lead-in that ends in a
 * space and a colon, a blank line, and the place of the user's words. The catalogue test holds
 * every entry to that ending and to a single place. `as const` keeps the ids as literal types, and
 * `satisfies` checks each entry without widening them; a plain annotation would turn every id into
 * `string`. A link need not be unique or present: two aids share 'second-order', and the KPI and
 * JTBD aids have none.
 */
export const DECISION_AIDS = [
  {
    id: 'inversion-engine',
    name: 'Inversion Engine',
    icon: 'reset',
    firmwareLink: 'inversion',
    description: 'Idée → 10 chemins d’échec ranked par probabilité',
    inputHint:
      'Décris l’idée, le plan ou la décision en 2 à 5 phrases, avec les chiffres, l’horizon et les ressources.',
    outputHint:
      '10 chemins d’échec par probabilité, avec leur cause profonde et leur premier signal.',
    prompt: `Tu es un relecteur hostile qui pratique l'inversion. Aucune politesse, aucun « ça dépend ». Réponds en sections numérotées, dans cet ordre :

1. Dix chemins d'échec concrets et plausibles, chacun sous la forme « Chemin N — [titre court] : [mécanisme précis en 1 phrase] ».
2. Les mêmes chemins reclassés du plus probable au moins probable, chaque place justifiée en une ligne.
3. Pour les trois plus probables : un signal précoce observable, et une action concrète à faire cette semaine.

Voici l'idée :

{{context}}`,
    when: [
      'Avant de lancer une idée qui te paraît sûre.',
      'Quand un plan n’a pas de section « risques ».',
      'Quand tu veux savoir quoi surveiller.',
      'Quand il faut convaincre quelqu’un de prudent.',
    ],
    keywords: 'inversion engine invert failure ranked probability mitigation',
  },
  {
    id: 'second-order-lens',
    name: 'Second Order Lens',
    icon: 'pawn',
    firmwareLink: 'second-order',
    description: 'Décision → arbre des conséquences 1er et 2nd ordre',
    inputHint: 'Écris la décision, puis une phrase pour chaque groupe de personnes touché.',
    outputHint: 'L’effet direct, les réactions de chacun, les boucles et un verdict net.',
    prompt: `Tu es un expert des conséquences de second ordre. Réponds en sections numérotées, dans cet ordre :

1. L'effet de premier ordre, en un paragraphe.
2. Pour chaque groupe touché (clients, équipe, concurrents, régulateurs, autres) : de 3 à 5 réactions de second ordre, puis l'effet net une fois qu'elles ont eu lieu.
3. Les boucles de rétroaction qui ramènent un effet de troisième ordre sur la personne qui décide.
4. Le verdict net : la décision tient-elle au second ordre, ou le second ordre l'annule-t-il ou l'inverse-t-il ?

Voici la décision :

{{context}}`,
    when: [
      'Quand ta décision change les règles pour d’autres.',
      'Avant de toucher à un prix, un salaire ou une récompense.',
      'Quand un concurrent va forcément répondre.',
      'Quand la première conséquence est trop belle.',
    ],
    keywords: 'second order consequences ripple reactions feedback',
  },
  {
    id: 'circle-check',
    name: 'Cercle Compétence Check',
    icon: 'target',
    firmwareLink: 'circle-of-competence',
    description: 'Domaine → es-tu DEDANS, SUR LE BORD, ou HORS ?',
    inputHint: 'Nomme le domaine et ce que tu y as déjà fait, avec des résultats.',
    outputHint: '5 compétences à te noter, un verdict et la suite à donner.',
    prompt: `Tu es un mentor qui rend les gens conscients de leurs limites. Réponds en sections numérotées, dans cet ordre :

1. Les 5 compétences non négociables, propres à ce projet.
2. Pour chacune, une question de diagnostic concrète qui permet de se noter de 0 à 10.
3. Le verdict : DEDANS si toutes dépassent 7, SUR LE BORD si elles se mêlent entre 5 et 8, HORS si plusieurs sont sous 5. Dis ce qui te manque pour trancher.
4. La recommandation : y aller seul, s'associer (avec qui), apprendre d'abord (combien de temps) ou passer.

Voici le projet :

{{context}}`,
    when: [
      'Quand on te propose un rôle que tu n’as jamais tenu.',
      'Avant d’investir dans un secteur que tu suis de loin.',
      'Quand tu hésites entre apprendre et t’associer.',
      'Quand tout te paraît facile, vu de l’extérieur.',
    ],
    keywords: 'cercle compétence circle competence expertise edge',
  },
  {
    id: 'type12-decider',
    name: 'Type 1/2 Decider',
    icon: 'door',
    firmwareLink: 'second-order',
    description: 'Décision → réversible ou pas → procédure adaptée',
    inputHint:
      'Donne le calendrier, l’argent engagé, les personnes touchées et ce que tu ferais aujourd’hui.',
    outputHint: 'Le type de décision et la procédure qui va avec.',
    prompt: `Tu es un expert du classement des décisions. Réponds en sections numérotées, dans cet ordre :

1. Le test de réversibilité, en trois questions : combien de temps pour défaire, combien d'argent engagé, quelle réputation en jeu. Estime des chiffres d'après la description.
2. Le classement : Type 1 (irréversible) si défaire prend plus d'un mois, si plus de 10k€ sont engagés ou si la réputation est en jeu ; sinon Type 2. Entre les deux, Type 2 par défaut.
3. La procédure. Type 2 : une seule personne décide sous 24 h, on essaie, on mesure, on ajuste, sans réunion. Type 1 : un pré-mortem, une nuit de sommeil, deux cycles de relecture, plusieurs avis, et une décision sous une à deux semaines.
4. La vérification : l'effort prévu correspond-il au type ?

Voici la décision :

{{context}}`,
    when: [
      'Quand une petite décision traîne depuis des jours.',
      'Quand une grande décision se prend entre deux portes.',
      'Quand une réunion de plus est proposée.',
      'Quand personne ne sait qui doit trancher.',
    ],
    keywords: 'type 1 type 2 decision reversible irreversible classify procedure',
  },
  {
    id: 'kpi-auditor',
    name: 'KPI Auditor',
    icon: 'scales',
    description: 'KPI → 5 façons de le gamer + 3 antagonistes',
    inputHint: 'Nomme le KPI, dis pourquoi il a été choisi et qui il récompense.',
    outputHint: '5 façons de le fausser, 3 KPI antagonistes et un seuil d’alerte.',
    prompt: `Tu es un auditeur sceptique des systèmes d'incitation. Réponds en sections numérotées, dans cet ordre :

1. Le phénomène réel, la vérité que ce KPI essaie de saisir.
2. Cinq façons concrètes et numérotées de le fausser.
3. Trois KPI antagonistes, qui se dégradent quand le premier est faussé : pour chacun son nom, son mouvement et l'endroit où le mesurer.
4. Un seuil d'alerte : si le KPI monte de plus de X % pendant que les antagonistes ne bougent pas, audit immédiat. Donne un X concret.
5. Le verdict : auditable, risqué ou robuste.

Voici le KPI :

{{context}}`,
    when: [
      'Quand un chiffre devient un objectif.',
      'Avant de lier une prime à une mesure.',
      'Quand un indicateur monte et que rien ne va mieux.',
      'Quand tu écris les objectifs du trimestre.',
    ],
    keywords: 'kpi metric measure objective game proxy okr audit antagonist',
  },
  {
    id: 'jtbd-reframer',
    name: 'JTBD Reframer',
    icon: 'tools',
    description: 'Feature → job réel sous-jacent (langue vie, pas produit)',
    inputHint:
      'Décris la fonction ou l’offre : qui paie, pourquoi maintenant, et ce que ces gens faisaient avant.',
    outputHint: 'Le job réel, les quatre forces et la question qui valide.',
    prompt: `Tu es un théoricien des « jobs to be done ». Tu parles la langue de la vie, pas celle du produit. Réponds en sections numérotées, dans cet ordre :

1. Le job, sous la forme « Quand [situation déclencheuse précise], je veux [motivation profonde], pour que [résultat attendu mesurable]. »
2. Le portrait de la personne qui engage cette solution : situation, douleur, urgence, alternative actuelle.
3. Les quatre forces : PUSH, PULL, ANXIETY, HABIT.
4. La force qui domine, et comment y répondre dans le produit, le texte ou le prix.
5. La question de validation : que feraient ces gens si le produit disparaissait demain ?

Voici le produit :

{{context}}`,
    when: [
      'Quand une fonction est réclamée sans qu’on sache pourquoi.',
      'Quand l’offre se décrit par ses caractéristiques.',
      'Avant d’écrire une page de vente.',
      'Quand des clients partent sans se plaindre.',
    ],
    keywords: 'jtbd jobs to be done reframe forces push pull anxiety habit',
  },
] as const satisfies readonly DecisionAid[];

/**
 * The union of the literal ids above, so it grows and shrinks with the table and needs no upkeep.
 * Removing an aid makes the compiler point at code that still names it. An id that comes from
 * outside, such as from saved data, is only a string and has to be looked up before it may count
 * as one of these.
 */
export type DecisionAidId = (typeof DECISION_AIDS)[number]['id'];

/**
 * Asks for no more than the prompt, so a caller can pass a whole aid or an object that holds just
 * that text. The table is not consulted and not changed. For the KPI aid and the context '  NPS
 * ', the result is its full prompt, ending in 'Voici le KPI :', a blank line and 'NPS'.
 */
export function renderDecisionAidPrompt(
  { prompt }: Pick<DecisionAid, 'prompt'>,
  context: string,
): string {
  // Goes through the shared helper instead of a bare `replace`, for three rules that the catalogue
  // test fixes. Signs such as `$&` in the user's words stay as typed, where a replacement string
  // would read them as commands. The first place alone is filled, so a `{{context}}` typed by the
  // user stays in the text. Blank input becomes '(pas de contexte fourni)', so the prompt never
  // ends on an empty lead-in.
  return fillContext(prompt, context);
}
