// Entries of the command palette.

import type { Texts } from './lookup.ts';

/**
 * `satisfies` makes the compiler demand all three languages for each key, while `as const` keeps
 * the exact keys and wording in the type. The figures in the resurface title, 5 cards and 90 s,
 * are part of the text and not placeholders, so a change to them has to be made by hand in each
 * language.
 */
export const CMDK_TEXTS = {
  'cmdk.foldertree.title': {
    fr: 'Arborescence de l’univers (sidebar)',
    en: 'Folder tree of the universe (sidebar)',
    es: 'Árbol de carpetas del universo (barra lateral)',
  },
  'cmdk.resurface.title': {
    fr: 'Daily Resurface (5 cartes · 90 s)',
    en: 'Daily Resurface (5 cards · 90 s)',
    es: 'Daily Resurface (5 tarjetas · 90 s)',
  },
  'cmdk.filters.title': {
    fr: 'Filtres visualisation (couches · cluster · tag · récence)',
    en: 'View filters (layers · cluster · tag · recency)',
    es: 'Filtros de vista (capas · clúster · etiqueta · recencia)',
  },
  'cmdk.vaultswitch.title': {
    fr: 'Changer d’univers / Gérer mes univers',
    en: 'Switch universe / Manage my universes',
    es: 'Cambiar de universo / Gestionar mis universos',
  },
  'cmdk.settings.title': { fr: 'Réglages', en: 'Settings', es: 'Ajustes' },
  'cmdk.schedule.toast': { fr: 'Planification', en: 'Scheduling', es: 'Planificación' },
  'cmdk.schedule.toastSub': {
    fr: 'Scheduling depuis le panneau Réglages — feature à venir.',
    en: 'Scheduling from the Settings panel — still to come.',
    es: 'Planificación desde el panel de Ajustes: próximamente.',
  },
} as const satisfies Texts;
