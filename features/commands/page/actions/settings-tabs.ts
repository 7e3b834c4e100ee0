// The tabs of the settings by the words that people use for them.

/** In the order of the settings. */
export const SETTINGS_TAB_IDS = [
  'appearance',
  'reading',
  'general',
  'visuals',
  'controls',
  'profiles',
  'data',
  'publish',
  'privacy',
  'behavior',
  'ritual',
  'digest',
  'keys',
  'routing',
  'budget',
  'connectors',
  'mcp',
  'about',
] as const;

/** Beside the name that each has in the interface. */
export const SETTINGS_TAB_ALIASES: Readonly<Record<string, string>> = {
  general: 'langue language idioma interface interfaz archetype archétype fenetre fenêtre window',
  appearance: 'theme thème sombre clair dark light oscuro claro couleur couleurs color colors',
  publish: 'share partager compartir',
  privacy: 'internet web navigation consentement consent consentimiento',
  behavior: 'performance rendement economie économie batterie battery bateria',
  ritual: 'matin morning mañana moment heure hour hora resurface',
  keys: 'cle clé cles clés key keys clave claves api fournisseur provider proveedor',
  about: 'version versión',
};
