// The mental models that come with Orvane. Prompts are French whatever the interface speaks; what people
// read of a model has its other languages in `texts/models.ts`.

export interface Firmware {
  id: string;
  name: string;
  /** Name of an icon, or a sign of one's own. */
  icon: string;
  category: string;
  /** Whose idea it is. */
  source: string;
  oneLiner: string;
  principle: string;
  why: string;
  example: string;
  when: readonly string[];
  pitfalls: readonly string[];
  /** Holds `{{context}}` where the user's text goes. */
  prompt: string;
  /** Titles of notes that develop the model. */
  links: readonly string[];
  /** Words that find it too. */
  keywords?: string;
  /** Made by the user. */
  isCustom?: true;
}

export const BUILTIN_FIRMWARES = [
  {
    id: 'inversion',
    name: 'Inversion',
    icon: 'reset',
    category: 'Décision',
    source: 'Carl Jacobi · Charlie Munger',
    oneLiner: 'Cherche comment échouer, puis évite-le.',
    principle:
      'Au lieu de demander comment réussir, demande ce qui garantirait l’échec. La liste des *causes d’échec* est plus courte, plus concrète et plus facile à vérifier que celle des recettes de succès.',
    why: 'L’envie de réussir cache les défauts d’un plan. Retourner la question rend la critique utile : chaque cause d’échec trouvée est une chose précise à retirer.',
    example:
      'Pour lancer une formation, ne demande pas « comment la vendre ? », mais « comment être sûr que personne ne la finisse ? ». Des modules de deux heures, aucun exercice, aucun rendez-vous : voilà trois choses à ne pas faire.',
    when: [
      'Ton plan te paraît évident et personne ne l’a encore attaqué.',
      'Tu t’apprêtes à engager de l’argent, du temps ou ta réputation.',
      'Tu n’arrives pas à dire ce que « réussir » veut dire ici.',
      'Une équipe est d’accord trop vite.',
      'Tu veux simplifier : retirer ce qui nuit avant d’ajouter.',
    ],
    pitfalls: [
      'Lister des catastrophes exotiques et oublier les échecs banals.',
      'S’arrêter à la critique sans en tirer une seule action.',
      'Retourner une question floue : on obtient une peur floue.',
    ],
    prompt: `Tu es un relecteur hostile mais brillant. Ta tâche : trouver tout ce qui ferait échouer ce qu'on te soumet. (1) relève chaque faille logique ; (2) nomme chaque hypothèse cachée ; (3) désigne les prémisses faibles ; (4) montre les risques sous-estimés, du plus probable au moins probable ; (5) pour les trois premiers, dis ce qu'il faut éviter ou retirer dès maintenant. Aucune politesse, aucun encouragement. Si tout paraît solide, creuse encore.

Voici l'idée à retourner :

{{context}}`,
    links: ['Inversion', 'Pré-mortem', 'Via negativa'],
    keywords:
      'inversion invert reverse backwards failure échec échouer éviter avoid risk risque critique plan munger jacobi via negativa projet quitter',
  },
  {
    id: 'first-principles',
    name: 'Premier Principe',
    icon: 'dna',
    category: 'Décision',
    source: 'Aristote · René Descartes',
    oneLiner: 'Repars de ce qui est vrai sans discussion.',
    principle:
      'Démonte le problème jusqu’aux faits que personne ne peut contester, puis reconstruis depuis là. Ce qui ne tient qu’à l’habitude ou à l’imitation *ne compte pas comme un fait*.',
    why: 'Raisonner par analogie donne une variante de ce qui existe. Repartir des faits est plus lent, mais c’est la seule façon de trouver une solution que personne n’a copiée.',
    example:
      '« Un bureau coûte cher » est une habitude. Les faits : six personnes doivent se parler une heure par jour et travailler au calme le reste du temps. Une salle louée deux matinées par semaine peut suffire.',
    when: [
      'On te répond « on a toujours fait comme ça ».',
      'Le prix ou le délai d’une chose paraît absurde.',
      'Toutes les solutions connues se ressemblent.',
      'Tu apprends un domaine et tu veux en tenir les bases.',
    ],
    pitfalls: [
      'Prendre une opinion répandue pour une vérité première.',
      'Tout reconstruire quand une solution connue suffisait.',
      'S’arrêter au démontage, sans rebâtir.',
    ],
    prompt: `Tu es un physicien devenu ingénieur, rigoureux et patient. Ta tâche : démonter le problème et le rebâtir par le bas. (1) liste les vérités irréductibles, celles qu'aucune personne informée ne conteste ; (2) liste les hypothèses non prouvées qui se font passer pour des axiomes ; (3) reconstruis une solution depuis les seules vérités du premier point, et dis en quoi elle diffère de l'usage. Demande des chiffres quand il en manque : un ordre de grandeur vaut mieux qu'un adjectif.

Voici le problème à démonter :

{{context}}`,
    links: ['Premiers principes', 'Doute méthodique'],
    keywords:
      'premier principe principes first principles fondamentaux fundamentals axiome axiom base vérité truth reason raisonnement hypothèse assumption coût aristote aristotle descartes zéro scratch',
  },
  {
    id: 'circle-of-competence',
    name: 'Cercle de Compétence',
    icon: 'target',
    category: 'Décision',
    source: 'Warren Buffett · Charlie Munger',
    oneLiner: 'Sais-tu vraiment, ou crois-tu savoir ?',
    principle:
      'Chacun connaît bien un petit nombre de choses. La taille du cercle importe peu ; *connaître son bord* importe beaucoup, parce que les erreurs les plus chères se commettent juste dehors.',
    why: 'On se sent le plus sûr là où l’on sait un peu. Nommer les compétences qu’un projet exige remplace une impression par une mesure.',
    example:
      'Un bon cuisinier ouvre un restaurant. Cuisiner : 9 sur 10. Négocier un bail, tenir une caisse, recruter : 3 sur 10. Il n’est pas dans son cercle, il est sur le bord, et c’est un associé qu’il lui faut.',
    when: [
      'On te propose une occasion dans un domaine voisin du tien.',
      'Tu dois décider seul de quelque chose que tu n’as jamais fait.',
      'Tu hésites entre apprendre, t’associer et refuser.',
      'Tu t’entends dire « ça ne doit pas être bien compliqué ».',
    ],
    pitfalls: [
      'Confondre avoir lu sur un sujet et l’avoir pratiqué.',
      'En faire une excuse pour ne jamais rien essayer.',
      'Se noter sans demander l’avis de quelqu’un du métier.',
    ],
    prompt: `Tu es un mentor qui oblige à voir ses limites. Ta tâche : situer la personne par rapport à son cercle de compétence. (1) nomme les 5 compétences non négociables que ce projet exige ; (2) pour chacune, propose une note de 0 à 10 d'après ce qui est dit, avec la preuve sur laquelle tu t'appuies, et demande la note quand rien ne permet d'en donner une ; (3) rends un verdict : dedans, sur le bord ou dehors ; (4) indique la façon la moins chère d'entrer dans le cercle : apprendre, s'associer ou commencer plus petit.

Voici le projet à situer :

{{context}}`,
    links: ['Cercle de compétence', 'Excès de confiance'],
    keywords:
      'cercle compétence compétences circle competence skill skills limite limites limits expertise expert savoir know apprendre learn métier job buffett munger confiance confidence',
  },
  {
    id: 'second-order',
    name: 'Second Ordre',
    icon: 'pawn',
    category: 'Décision',
    source: 'Frédéric Bastiat · Howard Marks',
    oneLiner: 'Et ensuite, qui réagit ?',
    principle:
      'Toute décision a un effet visible, puis des réactions à cet effet. Les réactions arrivent plus tard, touchent d’autres personnes et *l’emportent souvent* sur l’effet de départ.',
    why: 'Le premier effet est celui que tout le monde voit. L’avantage, comme le danger, se trouve dans ce que les autres feront une fois qu’il se sera produit.',
    example:
      'Baisser les prix attire des clients. Puis les concurrents baissent aussi, la marge fond pour tous, et les clients venus pour le prix repartent pour un prix. Le gain dure un trimestre.',
    when: [
      'Ta décision changera le comportement d’autres personnes.',
      'L’effet immédiat est si agréable que personne ne regarde plus loin.',
      'Tu fixes une règle, un prix ou une récompense.',
      'La décision est difficile à défaire.',
      'Un concurrent, un partenaire ou un proche va répondre.',
    ],
    pitfalls: [
      'Dérouler des chaînes si longues que tout devient possible.',
      'Supposer que les autres ne réagiront pas.',
      'Analyser pendant des jours une décision qu’on pouvait défaire demain.',
      'Oublier que ne rien faire a aussi un second ordre.',
    ],
    prompt: `Tu es un investisseur expérimenté qui a vu beaucoup de bonnes idées mal finir. Ta tâche : regarder un coup plus loin. (1) dis l'effet de premier ordre, en une phrase ; (2) donne de 3 à 5 effets de second ordre ; (3) pour chacun, dis qui réagit et comment ; (4) fais le test de réversibilité : si c'est une porte à sens unique, écris un pré-mortem court ; si c'est une porte qu'on peut repasser, désigne une seule personne qui décide sous 24 h ; (5) rends un verdict net : ce qu'il reste une fois tout le monde servi.

Voici la décision à prolonger :

{{context}}`,
    links: [
      'Effets de second ordre',
      'Ce qu’on voit et ce qu’on ne voit pas',
      'Boucles de rétroaction',
      'Théorie des jeux',
      'Portes à sens unique',
    ],
    keywords:
      'second ordre order conséquence conséquences consequences effet effets effects réaction reaction ensuite then next décision decision réversible reversible concurrent competitor prix price règle rule bastiat marks',
  },
  {
    id: 'cout-opportunite',
    name: 'Coût d’Opportunité',
    icon: 'scales',
    category: 'Décision',
    source: 'Frédéric Bastiat · Friedrich von Wieser',
    oneLiner: 'Ce que tu ne feras pas pendant ce temps.',
    principle:
      'Le vrai prix d’un choix n’est pas ce qu’il coûte, mais *la meilleure chose à laquelle il te fait renoncer*. Une heure gratuite n’existe pas.',
    why: 'Les alternatives ne se plaignent pas quand on les oublie. Les écrire suffit souvent à changer d’avis.',
    example:
      'Refaire son site soi-même « ne coûte rien ». Cela prend quarante heures, et ces quarante heures auraient suffi à rencontrer vingt clients. Le site coûte vingt rendez-vous.',
    when: [
      'Tu dis « ça ne coûte rien » ou « autant en profiter ».',
      'Deux bons projets se disputent le même mois.',
      'Tu continues quelque chose parce que tu l’as commencé.',
      'On te demande un service qui prendra plus d’une heure.',
      'Ton agenda est plein, et rien d’important n’avance.',
    ],
    pitfalls: [
      'Comparer à une alternative idéale que tu n’aurais jamais choisie.',
      'Tout chiffrer, jusqu’au repos et aux amitiés.',
      'Passer une heure à calculer un choix de dix minutes.',
    ],
    prompt: `Tu es un responsable qui répartit un capital limité : de l'argent, mais aussi du temps et de l'attention. Ta tâche : montrer le prix caché de ce choix. (1) liste les ressources réellement engagées, avec des ordres de grandeur ; (2) nomme les 2 ou 3 meilleures alternatives plausibles pour les mêmes ressources ; (3) estime la valeur de la meilleure : c'est le vrai coût ; (4) rends un verdict : le choix vaut-il ce coût ? Si la décision est petite et réversible, réponds en trois lignes et rien de plus.

Voici le choix à peser :

{{context}}`,
    links: ['Coût d’opportunité', 'Coûts irrécupérables', 'Dire non', 'Attention'],
    keywords:
      'coût cout opportunité opportunity cost alternative alternatives choix choice temps time argent money priorité priority renoncer trade-off arbitrage emploi job bastiat wieser investir invest',
  },
  {
    id: 'antifragile',
    name: 'Antifragilité',
    icon: 'sprout',
    category: 'Création',
    source: 'Nassim Nicholas Taleb',
    oneLiner: 'Ce que le désordre améliore.',
    principle:
      'Certaines choses cassent sous les chocs, d’autres résistent, et quelques-unes *en sortent meilleures*. On peut choisir de bâtir les dernières : petites pertes fréquentes, gros gains possibles, rien qui puisse tout emporter.',
    why: 'Prévoir les chocs échoue souvent. Changer la façon dont on y est exposé marche sans rien prévoir.',
    example:
      'Un auteur qui vit d’un seul éditeur est fragile. S’il publie chaque semaine un texte court, chaque texte raté coûte une matinée, et un seul texte réussi peut ouvrir une année.',
    when: [
      'Tu dépends d’un seul client, d’un seul outil ou d’une seule personne.',
      'L’avenir du domaine est impossible à prévoir.',
      'Tu conçois un projet qui doit durer des années.',
      'Un échec vient d’avoir lieu et tu veux en tirer quelque chose.',
    ],
    pitfalls: [
      'Appeler antifragile ce qui est seulement solide.',
      'Chercher les chocs sans avoir limité la perte la plus grave.',
      'Multiplier les petits paris jusqu’à n’en suivre aucun.',
    ],
    prompt: `Tu es un penseur du risque qui ne croit pas aux prévisions. Ta tâche : dire ce que les chocs feront à ce projet, et comment faire pour qu'ils lui profitent. (1) choisis les 3 dimensions qui comptent le plus et classe chacune : fragile, robuste ou antifragile ; (2) montre les sources cachées de fragilité : dépendance unique, dette, complexité, perte sans plafond ; (3) propose 3 transformations qui plafonnent la perte et laissent le gain ouvert ; (4) classe-les par rendement, la plus rentable d'abord.

Voici le projet à exposer aux chocs :

{{context}}`,
    links: ['Antifragilité', 'Stratégie de l’haltère', 'Options', 'Redondance'],
    keywords:
      'antifragile antifragilité fragile robuste robust choc chocs shock volatilité volatility désordre disorder incertitude uncertainty risque risk option résilience resilience taleb créer bâtir build',
  },
  {
    id: 'bayes',
    name: 'Mise à Jour Bayésienne',
    icon: 'dice',
    category: 'Analyse',
    source: 'Thomas Bayes · Pierre-Simon Laplace',
    oneLiner: 'Combien cette preuve doit-elle peser ?',
    principle:
      'Une croyance est un pourcentage, pas un camp. Chaque preuve le déplace, *en proportion de ce qu’elle distingue* : une preuve aussi attendue si tu as tort que si tu as raison ne pèse rien.',
    why: 'On garde son avis trop longtemps, ou on en change au dernier article lu. Écrire le chiffre avant et après évite les deux.',
    example:
      'Tu crois à 70 % qu’un candidat convient. Sa référence est excellente, mais les références le sont presque toujours : 72 %. Il rate un exercice que les bons réussissent neuf fois sur dix : 25 %.',
    when: [
      'Une nouvelle information contredit ce que tu pensais.',
      'Tu dois décider sans être sûr.',
      'Deux personnes compétentes ne sont pas d’accord.',
      'Tu veux savoir quelle preuve chercher ensuite.',
    ],
    pitfalls: [
      'Partir de 0 ou de 100 % : aucune preuve n’y change plus rien.',
      'Oublier la fréquence de base et ne voir que le cas présent.',
      'Compter deux fois la même preuve, venue par deux chemins.',
    ],
    prompt: `Tu es un prévisionniste d'élite qui tient le compte de ses erreurs. Ta tâche : mettre une croyance à jour. (1) écris la croyance sous forme d'un pourcentage explicite et justifie-le par une fréquence de base ; (2) pour chaque preuve, dis sa force, faible, modérée ou forte, en comparant ce qu'on verrait si la croyance était vraie et si elle était fausse ; (3) déplace la probabilité en proportion ; (4) donne la nouvelle probabilité, et la prochaine preuve qui trancherait le mieux.

Voici la croyance et les preuves :

{{context}}`,
    links: ['Théorème de Bayes', 'Fréquence de base', 'Biais de confirmation'],
    keywords:
      'bayes bayésienne bayesian probabilité probability croyance belief preuve preuves evidence incertain uncertain prévision forecast mise jour update avis opinion laplace chance pourcentage',
  },
  {
    id: 'pareto',
    name: 'Pareto',
    icon: 'chartUp',
    category: 'Analyse',
    source: 'Vilfredo Pareto · Joseph Juran',
    oneLiner: 'Le petit nombre qui fait presque tout.',
    principle:
      'Dans beaucoup de domaines, une petite part des causes produit presque tout l’effet. Le travail consiste à *trouver cette part*, puis à laisser tomber le reste sans regret.',
    why: 'Traiter tout à égalité disperse l’effort là où il ne produit rien. Une fois la répartition connue, on sait quoi couper.',
    example:
      'Sur cent clients, sept paient la moitié des factures et trois envoient la moitié des plaintes. Deux listes courtes, deux décisions.',
    when: [
      'Ta liste de tâches est plus longue que la semaine.',
      'Tu as des chiffres par client, par produit ou par canal.',
      'Tu veux améliorer quelque chose sans tout refaire.',
      'Un domaine se joue sur quelques très gros résultats.',
    ],
    pitfalls: [
      'Réciter « 80/20 » sans avoir compté.',
      'Couper ce qui nourrit en silence la part qui réussit.',
      'Appliquer la règle là où tout compte, comme une liste de contrôle.',
    ],
    prompt: `Tu es un analyste des répartitions. Ta tâche : trouver la minorité qui fait presque tout. (1) dis si l'on a affaire à une répartition en cloche ou à une loi de puissance, et à quoi tu le vois ; (2) nomme la minorité qui porte le résultat ; (3) désigne le milieu mou qu'on peut couper ; (4) dis comment rester exposé aux très gros résultats ; (5) donne le rapport réellement estimé, jamais « 80/20 » par réflexe, et les chiffres à relever s'il en manque.

Voici le système à trier :

{{context}}`,
    links: ['Loi de Pareto', 'Loi de puissance', 'Priorités', 'Longue traîne'],
    keywords:
      'pareto 80/20 80 20 priorité priorités priority focus minorité vital few loi puissance power law effort résultat result tri efficacité efficiency juran clients tâches tasks',
  },
  {
    id: 'ooda',
    name: 'OODA Loop',
    icon: 'spiral',
    category: 'Tactique',
    source: 'John Boyd',
    oneLiner: 'Observe, oriente, décide, agis. Recommence.',
    principle:
      'Dans une situation qui bouge, celui qui *fait le tour le plus vite* impose le rythme : voir, comprendre, trancher, agir, puis regarder ce qui a changé.',
    why: 'Un bon plan périmé perd contre un plan correct remis à jour. La boucle force à agir avec ce qu’on sait, puis à vérifier.',
    example:
      'Le site tombe pendant une vente. Observe : les paiements échouent, les pages s’affichent. Oriente : c’est le prestataire. Décide : passer au second. Agis, puis regarde les cinq paiements suivants.',
    when: [
      'La situation change pendant que tu réfléchis.',
      'Un adversaire ou un marché répond à chacun de tes gestes.',
      'Une panne ou une crise est en cours.',
      'Tu es paralysé par le nombre d’informations.',
    ],
    pitfalls: [
      'Tourner vite sans jamais réviser sa compréhension.',
      'S’en servir pour un choix lent et important.',
      'Agir sans regarder ce que le geste a changé.',
    ],
    prompt: `Tu es un stratège formé au combat aérien. Ta tâche : faire tourner la boucle sur une situation en cours, en moins de 60 secondes de lecture. (1) Observe : les faits du moment, rien d'autre ; (2) Oriente : ce qu'ils veulent dire, et l'habitude qui pourrait tromper ; (3) Décide : une seule option, avec ce qui la ferait abandonner ; (4) Agis : le geste à faire maintenant ; (5) Observe à nouveau : le signal à regarder, et quand.

Voici la situation en cours :

{{context}}`,
    links: ['Boucle OODA', 'Tempo', 'Brouillard de guerre'],
    keywords:
      'ooda loop boucle observer observe orienter orient décider decide agir act vitesse speed tempo crise crisis urgence urgent tactique tactics concurrence boyd stratégie',
  },
] as const satisfies readonly Firmware[];

export type BuiltinFirmwareId = (typeof BUILTIN_FIRMWARES)[number]['id'];

/** The best known, in the order in which home shows them. */
export const CANONICAL_FIRMWARE_IDS: readonly BuiltinFirmwareId[] = [
  'inversion',
  'first-principles',
  'circle-of-competence',
  'second-order',
  'antifragile',
  'bayes',
  'cout-opportunite',
  'pareto',
];

/** Their ids are their French names. */
export const FIRMWARE_CATEGORIES: readonly string[] = [
  ...new Set(BUILTIN_FIRMWARES.map(({ category }) => category)),
];

export function isBuiltinFirmware(id: string): id is BuiltinFirmwareId {
  return BUILTIN_FIRMWARES.some((model) => model.id === id);
}
