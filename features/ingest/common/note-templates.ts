// The shapes that notes from a source may have: what a model is shown of each, and the rules that go
// with it.

import type { Language } from '#contract/texts/languages.ts';

export type NoteArchetype = 'deep' | 'systemic' | 'atomic' | 'action';

type Headings = Readonly<Record<Language, string>>;

/** Lines that follow each other stand in one item; a blank line parts the items. */
type Item = string | Headings | readonly string[];

interface Template {
  body: readonly Item[];
  rules(lang: Language): string[];
  /** What the extraction of ideas looks for. */
  angle: string;
}

const LINE = '---';

const heading = (fr: string, en: string, es: string): Headings => ({ fr, en, es });

const NAMES_IN_STYLE: Headings = {
  fr: 'Exemples : « Loi de Goodhart », « Effet de réseau ».',
  en: 'Examples: “Goodhart’s Law”, “Network Effect”.',
  es: 'Ejemplos: «Ley de Goodhart», «Efecto de red».',
};

const TEMPLATES: Readonly<Record<NoteArchetype, Template>> = {
  deep: {
    body: [
      '# {Nom de la Notion}',
      [
        '{INTRO NARRATIVE — 2-4 phrases AVANT toute section H2}',
        'Une anecdote concrète, métaphore forte, contraste qui ancre le concept dans le réel.',
        'Inclure des [[liens internes]] si pertinent.',
      ],
      LINE,
      heading(
        '## 1. LE POURQUOI : {Sous-titre du problème résolu}',
        '## 1. THE WHY: {Subtitle of the solved problem}',
        '## 1. EL PORQUÉ: {Subtítulo del problema resuelto}',
      ),
      [
        'Pourquoi ce concept existe. Quel problème fondamental il adresse.',
        'La logique causale profonde. ≥ 150 mots. Prose argumentée, pas de bullets.',
      ],
      LINE,
      heading(
        '## 2. LE COMMENT : {Mécanisme}',
        '## 2. THE HOW: {Mechanism}',
        '## 2. EL CÓMO: {Mecanismo}',
      ),
      [
        'Mécanismes précis. Sous-sections H3 si plusieurs dimensions.',
        'Exemples chiffrés, citations, cas réels (sans recopier verbatim).',
      ],
      ['### A. {Premier mécanisme}', '### B. {Deuxième mécanisme}'],
      LINE,
      heading(
        '## 3. 🔗 Connexions Systémiques',
        '## 3. 🔗 Systemic Connections',
        '## 3. 🔗 Conexiones sistémicas',
      ),
      [
        'Pour chaque lien : POURQUOI la connexion existe.',
        ...[1, 2, 3, 4].map((at) => `- **[[Note ${at}]]** — explication`),
      ],
      'Minimum 4 connexions cross-vault.',
    ],
    rules: (lang) => [
      `Le H1 (# Titre) doit être le NOM NATUREL DE LA NOTION en clair, casse normale, AVEC accents et espaces — JAMAIS de tirets ni de slug. ${NAMES_IN_STYLE[lang]}`,
      "Le titre est court (2-6 mots), évocateur, c'est le nom du concept dans le vault — pas une phrase descriptive.",
      'Intro narrative TOUJOURS sous le H1, jamais commencer par H2.',
      'Section Connexions : liens AVEC explication, jamais une liste brute.',
    ],
    angle: "Explique POURQUOI l'idée tient : la logique causale, pas seulement l'énoncé.",
  },
  systemic: {
    body: [
      '# {Nom du mécanisme ou du système}',
      ['{ANCRE — 1 phrase}', "Une seule phrase qui pose le système et ce qu'il produit."],
      LINE,
      heading(
        '## Diagramme cause → effet',
        '## Cause → effect diagram',
        '## Diagrama causa → efecto',
      ),
      [
        'Déroule la chaîne logique en « Si … → Alors … », une étape par puce :',
        '- **Si** {condition} → **Alors** {conséquence}',
        '- **Si** {conséquence} → **Alors** {conséquence suivante}',
        "- … (dérouler la chaîne causale complète, dans l'ordre)",
      ],
      LINE,
      heading(
        '## Intégration dans le modèle global',
        '## Integration into the global model',
        '## Integración en el modelo global',
      ),
      [
        "Comment ce mécanisme s'emboîte dans un système plus large. Liens explicites :",
        ...[1, 2].map((at) => `- **[[Note ${at}]]** — rôle dans le système`),
      ],
    ],
    rules: () => [
      'Le H1 = nom du mécanisme ou du système (concept clair, pas de slug).',
      'La chaîne cause → effet doit être COMPLÈTE et ORDONNÉE (chaque puce enchaîne sur la précédente).',
    ],
    angle: 'Formule le lien de cause à effet (si X alors Y) au cœur de l’idée.',
  },
  atomic: {
    body: [
      '# {Une question fondamentale ?}',
      '> Le H1 EST une question (il se termine par « ? »).',
      heading(
        '## Réponse — le noyau en 3 puces',
        '## Answer — the core in 3 bullets',
        '## Respuesta — el núcleo en 3 puntos',
      ),
      [
        'Explique comme à un enfant de 10 ans (vulgarisation Zelvik), 3 puces MAXIMUM, mots simples :',
        ...[1, 2, 3].map((at) => `- {idée-noyau ${at}}`),
      ],
      LINE,
      heading('## Maillage', '## Mesh', '## Entramado'),
      [
        'Relie cette question au réseau de notes :',
        ...[1, 2, 3].map((at) => `- **[[Note ${at}]]** — pourquoi c'est relié`),
      ],
    ],
    rules: () => [
      'Le H1 EST une question, formulée en clair et se terminant par « ? » (pas de slug).',
      'Le noyau = 3 puces MAXIMUM, vulgarisation niveau enfant de 10 ans (mots simples, zéro jargon).',
      'Maillage : au moins 3 wikilinks expliqués.',
    ],
    angle: 'Va au plus dense : l’idée nue, sa preuve, rien autour.',
  },
  action: {
    body: [
      '# {Nom actionnable de la notion}',
      heading('## Résumé exécutif', '## Executive summary', '## Resumen ejecutivo'),
      "3 lignes MAXIMUM. L'essentiel, droit au but, zéro remplissage.",
      LINE,
      heading('## Key takeaways', '## Key takeaways', '## Ideas clave'),
      [
        'Faits bruts, chiffres, données — une puce par fait :',
        ...[1, 2, 3].map((at) => `- {fait / chiffre ${at}}`),
      ],
      LINE,
      heading("## Plan d'action", '## Action plan', '## Plan de acción'),
      [
        "Étapes concrètes, chacune commençant par un VERBE d'action :",
        ...[1, 2, 3].map((at) => `${at}. {Verbe} …`),
      ],
    ],
    rules: () => [
      'Le H1 = nom actionnable court (pas de slug).',
      'Résumé exécutif ≤ 3 lignes.',
      "Plan d'action : chaque étape COMMENCE par un verbe d'action (impératif).",
    ],
    angle: 'Termine par ce que le lecteur peut FAIRE de cette idée, concrètement.',
  },
};

/** Every note ends so. What it says of limits is what tensions and cards are made of. */
const CLOSING: readonly Item[] = [
  LINE,
  heading(
    '## ⚠️ Contradictions, Limites et Cas Limites',
    '## ⚠️ Contradictions, Limits and Edge Cases',
    '## ⚠️ Contradicciones, límites y casos límite',
  ),
  [
    '1. **{Titre de la limite}** : *La faille :* explication. Conséquence pratique.',
    '2. **{Titre de la limite}** : *La faille :* explication.',
  ],
  'Minimum 2 limites réelles.',
  LINE,
  heading(
    '## 🎯 En une phrase (Zelvik-flash)',
    '## 🎯 In one sentence (Zelvik-flash)',
    '## 🎯 En una frase (Zelvik-flash)',
  ),
  "UNE seule phrase qui capture l'essentiel, formulée pour être retenue et testée — c'est la graine d'une flashcard.",
];

const CONTRADICTIONS_HEADING: Headings = {
  fr: 'Contradictions / Limites',
  en: 'Contradictions / Limits',
  es: 'Contradicciones / Límites',
};
const ONE_SENTENCE_HEADING: Headings = {
  fr: 'En une phrase',
  en: 'In one sentence',
  es: 'En una frase',
};

export function noteTemplateBlock(
  archetype: NoteArchetype,
  bookCluster: string,
  lang: Language,
): string {
  const header = [
    ...['---', 'tags: [tag1, tag2, tag3]', 'domain: ""', `cluster: "${bookCluster}/{AUTHOR}"`],
    ...['source: "ingested-pdf"', 'links:', '  - [[Note liée 1]]', '  - [[Note liée 2]]'],
    ...['applicable: []', 'captured_at: "{DATE}"', '---'],
  ].join('\n');
  const items = [...TEMPLATES[archetype].body, ...CLOSING].map((item) => {
    if (typeof item === 'string') return item;
    return 'fr' in item ? item[lang] : item.join('\n');
  });
  return ['```markdown', [header, ...items].join('\n\n'), '```'].join('\n');
}

export function archetypeRules(archetype: NoteArchetype, lang: Language): string[] {
  return [
    ...TEMPLATES[archetype].rules(lang),
    `Section « ${CONTRADICTIONS_HEADING[lang]} » : au moins 2 limites RÉELLES (matériau premier des tensions).`,
    `Clôture « ${ONE_SENTENCE_HEADING[lang]} » : EXACTEMENT une phrase, mémorisable.`,
  ].map((rule) => `- ${rule}`);
}

export function extractionAngle(archetype: NoteArchetype): string {
  return TEMPLATES[archetype].angle;
}
