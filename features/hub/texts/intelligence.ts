// What the figures of a vault say of whoever writes in it.

import type { Texts } from '#contract/texts/languages.ts';

export const INTELLIGENCE_TEXTS = {
  'dash.intel.qualifier': { fr: 'en {{domain}}', en: 'in {{domain}}', es: 'en {{domain}}' },
  'dash.intel.axis.acquisition': { fr: 'Acquisition', en: 'Acquisition', es: 'Adquisición' },
  'dash.intel.axis.structuration': { fr: 'Structuration', en: 'Structuring', es: 'Estructuración' },
  'dash.intel.axis.application': { fr: 'Application', en: 'Application', es: 'Aplicación' },
  'dash.intel.axis.connexion': { fr: 'Connexion', en: 'Connection', es: 'Conexión' },
  'dash.intel.axis.consolidation': {
    fr: 'Consolidation',
    en: 'Consolidation',
    es: 'Consolidación',
  },
  'dash.intel.archetype.acquisition': { fr: 'L’Éclaireur', en: 'The Scout', es: 'El Explorador' },
  'dash.intel.archetype.structuration': {
    fr: 'L’Architecte',
    en: 'The Architect',
    es: 'El Arquitecto',
  },
  'dash.intel.archetype.application': { fr: 'L’Artisan', en: 'The Craftsman', es: 'El Artesano' },
  'dash.intel.archetype.connexion': { fr: 'Le Tisserand', en: 'The Weaver', es: 'El Tejedor' },
  'dash.intel.archetype.consolidation': { fr: 'Le Gardien', en: 'The Keeper', es: 'El Guardián' },
  'dash.intel.archetype.polymath': { fr: 'Le Polymathe', en: 'The Polymath', es: 'El Polímata' },
} as const satisfies Texts;
