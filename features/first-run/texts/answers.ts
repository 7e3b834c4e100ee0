// The steps of the interview, and what it says when a universe cannot be made.

import type { Texts } from '#contract/texts/languages.ts';

export const INTERVIEW_ANSWER_TEXTS = {
  'onboarding.stepWelcome': { fr: 'Bienvenue', en: 'Welcome', es: 'Bienvenida' },
  'onboarding.stepEssentials': { fr: 'Essentiels', en: 'Essentials', es: 'Lo esencial' },
  'interview.step.context': { fr: 'Cadre', en: 'Setting', es: 'Contexto' },
  'interview.step.goal': { fr: 'Objectif', en: 'Goal', es: 'Objetivo' },
  'interview.step.domains': { fr: 'Domaines', en: 'Fields', es: 'Ámbitos' },
  'interview.step.sources': { fr: 'Sources', en: 'Sources', es: 'Fuentes' },
  'interview.step.archetype': {
    fr: 'Comment tu penses',
    en: 'How you think',
    es: 'Cómo piensas',
  },
  'interview.step.noteform': { fr: 'Forme de note', en: 'Note shape', es: 'Forma de nota' },
  'interview.step.topics': { fr: 'Profil', en: 'Profile', es: 'Perfil' },
  'interview.step.pains': { fr: 'Ce qui coince', en: 'What gets stuck', es: 'Lo que se atasca' },
  'onboarding.stepVault': { fr: 'Univers', en: 'Universe', es: 'Universo' },
  'onboarding.stepProposition': { fr: 'Proposition', en: 'Proposal', es: 'Propuesta' },

  'interview.error.unavailable': {
    fr: 'Création indisponible dans cette fenêtre.',
    en: 'A universe cannot be created in this window.',
    es: 'En esta ventana no se puede crear un universo.',
  },
  'interview.error.universesRoot': {
    fr: 'Ce dossier est le dossier des univers, pas un univers.',
    en: 'This folder is the one that holds your universes, not a universe.',
    es: 'Esta carpeta es la que contiene tus universos, no un universo.',
  },
  'interview.error.invalidName': {
    fr: 'Ce nom d’univers n’est pas valide.',
    en: 'This universe name is not valid.',
    es: 'Este nombre de universo no es válido.',
  },
  'interview.error.exists': {
    fr: 'Un univers porte déjà ce nom.',
    en: 'A universe already has this name.',
    es: 'Ya hay un universo con este nombre.',
  },
  'interview.error.handoff': {
    fr: 'L’univers est créé, mais l’app n’a pas pu redémarrer dessus. Relance-la.',
    en: 'The universe is created, but the app could not restart on it. Start it again.',
    es: 'El universo está creado, pero la app no pudo reiniciarse en él. Vuelve a abrirla.',
  },
  'interview.error.importRepick': {
    fr: 'Choisis à nouveau le dossier à importer, puis recommence.',
    en: 'Choose the folder to import again, then try once more.',
    es: 'Vuelve a elegir la carpeta que quieres importar e inténtalo de nuevo.',
  },
  'interview.error.failed': {
    fr: 'L’univers n’a pas pu être créé. Réessaie.',
    en: 'The universe could not be created. Try again.',
    es: 'No se pudo crear el universo. Inténtalo de nuevo.',
  },
} as const satisfies Texts;
