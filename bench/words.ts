// Words and phrases from which the notes of a made-up vault are written, in three languages.

export const NOTE_LANGUAGES = ['fr', 'en', 'es'] as const;

/**
 * The union of the codes above, which `as const` keeps from widening to `string`. A language added
 * there makes `PHRASES` and `SUBJECTS` fail the type check until they have it too, but
 * `make-vault.ts` and `search-process.ts` draw with `below(3)` and would never choose a fourth.
 * Subjects are split at spaces, so a term of two words needs a hyphen, as `masa-madre` has. Each
 * needs at least six words, because folder names draw from the first six, and the first French
 * word also names the topic's folder and the pictures.
 */
export type NoteLanguage = (typeof NOTE_LANGUAGES)[number];

/** `*` stands for a word of the note's subject, `@` for a link. */
export const PHRASES: Record<NoteLanguage, readonly string[]> = {
  fr: [
    'La question de * revient dans chaque projet, et elle change avec le temps.',
    'On voit que * dépend surtout de *, pour des raisons que @ explique bien.',
    'Il faut relire @ avant de conclure : le lien entre * et * n’est pas évident.',
    'Ce qui compte ici, c’est la patience : * ne vient pas sans *.',
    'Une idée simple, notée après une longue marche : moins de *, plus de *.',
    'Pourquoi est-ce que * nous échappe dès que nous cherchons à le mesurer ?',
    'À garder : les meilleurs exemples de * sont dans @ et dans les notes de l’été.',
  ],
  en: [
    'The question of * comes back in every project, and it changes with time.',
    'Most of what we call * rests on *, for reasons that @ explains well.',
    'Read @ again before deciding: the link between * and * is not obvious.',
    'What matters here is patience; there is no * without *.',
    'A simple idea, written down after a long walk: less *, more *.',
    'Why does * escape us as soon as we try to measure it?',
    'Worth keeping: the best examples of * are in @ and in the notes from last summer.',
  ],
  es: [
    'La cuestión de * vuelve en cada proyecto, y cambia con el tiempo.',
    'Casi todo lo que llamamos * depende de *, por razones que @ explica bien.',
    'Hay que releer @ antes de decidir: la relación entre * y * no es evidente.',
    'Lo que importa aquí es la paciencia; no hay * sin *.',
    'Una idea sencilla, anotada después de un largo paseo: menos *, más *.',
    '¿Por qué se nos escapa * en cuanto intentamos medirlo?',
    'Para guardar: los mejores ejemplos de * están en @ y en las notas del verano.',
  ],
};

/** Each subject with its words, so that notes on one subject resemble each other. */
export const SUBJECTS: readonly Record<NoteLanguage, string>[] = [
  {
    fr: 'mémoire oubli rappel attention répétition sommeil apprentissage habitude lecture récit',
    en: 'memory forgetting recall attention repetition sleep learning habit reading story',
    es: 'memoria olvido recuerdo atención repetición sueño aprendizaje hábito lectura relato',
  },
  {
    fr: 'jardin semis compost abeille récolte forêt sol pluie pépinière verger',
    en: 'garden seedling compost bee harvest forest soil rain nursery orchard',
    es: 'jardín semilla compost abeja cosecha bosque suelo lluvia vivero huerto',
  },
  {
    fr: 'musique rythme mélodie silence accord improvisation orchestre timbre écoute répertoire',
    en: 'music rhythm melody silence chord improvisation orchestra timbre listening repertoire',
    es: 'música ritmo melodía silencio acorde improvisación orquesta timbre escucha repertorio',
  },
  {
    fr: 'stratégie marché client prix marge contrat fournisseur équipe trésorerie croissance',
    en: 'strategy market customer price margin contract supplier team cash growth',
    es: 'estrategia mercado cliente precio margen contrato proveedor equipo tesorería crecimiento',
  },
  {
    fr: 'architecture façade lumière matière béton escalier atelier proportion seuil quartier',
    en: 'architecture façade light matter concrete staircase workshop proportion threshold district',
    es: 'arquitectura fachada luz materia hormigón escalera taller proporción umbral barrio',
  },
  {
    fr: 'énergie batterie réseau chaleur rendement turbine hydrogène stockage isolation sobriété',
    en: 'energy battery grid heat efficiency turbine hydrogen storage insulation sobriety',
    es: 'energía batería red calor rendimiento turbina hidrógeno almacenamiento aislamiento sobriedad',
  },
  {
    fr: 'philosophie liberté doute vérité langage devoir conscience justice bonheur raison',
    en: 'philosophy freedom doubt truth language duty consciousness justice happiness reason',
    es: 'filosofía libertad duda verdad lenguaje deber conciencia justicia felicidad razón',
  },
  {
    fr: 'cuisine levain épice bouillon four recette marché cuisson saison partage',
    en: 'cooking sourdough spice broth oven recipe market simmering season sharing',
    es: 'cocina masa-madre especia caldo horno receta mercado cocción temporada reparto',
  },
  {
    fr: 'réseau protocole serveur cache latence chiffrement sauvegarde journal panne déploiement',
    en: 'network protocol server cache latency encryption backup journal outage deployment',
    es: 'red protocolo servidor caché latencia cifrado copia diario avería despliegue',
  },
  {
    fr: 'voyage frontière carte montagne train rencontre port désert carnet retour',
    en: 'travel border map mountain train encounter harbour desert notebook return',
    es: 'viaje frontera mapa montaña tren encuentro puerto desierto cuaderno regreso',
  },
  {
    fr: 'santé souffle marche équilibre douleur soin cœur effort repos posture',
    en: 'health breath walking balance pain care heart effort rest posture',
    es: 'salud respiración caminata equilibrio dolor cuidado corazón esfuerzo descanso postura',
  },
  {
    fr: 'histoire empire archive révolte commerce monnaie traité épidémie navire ville',
    en: 'history empire archive revolt trade currency treaty epidemic ship city',
    es: 'historia imperio archivo revuelta comercio moneda tratado epidemia navío ciudad',
  },
];
