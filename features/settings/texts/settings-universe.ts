// The panes of the settings that tune the universe.

import type { Texts } from '#contract/texts/languages.ts';

export const SETTINGS_UNIVERSE_TEXTS = {
  'settings.tab.visuals': {
    fr: 'Carte 3D',
    en: 'Map 3D',
    es: 'Mapa 3D',
  },
  'settings.tab.controls': {
    fr: 'Contrôles',
    en: 'Controls',
    es: 'Controles',
  },
  'settings.visuals.intro': {
    fr: 'L’allure de ton univers. Chaque changement se voit aussitôt sur la carte.',
    en: 'How your universe looks. Every change shows on the map at once.',
    es: 'El aspecto de tu universo. Cada cambio se ve al momento en el mapa.',
  },
  'settings.controls.intro': {
    fr: 'Comment tu te déplaces sur la carte 3D.',
    en: 'How you move on the 3D map.',
    es: 'Cómo te mueves por el mapa 3D.',
  },
  'settings.visuals.nodeColors': {
    fr: 'Couleurs des notes',
    en: 'Node colors',
    es: 'Colores de las notas',
  },
  'settings.visuals.manageGroups': {
    fr: 'Gérer les groupes de couleur',
    en: 'Manage color groups',
    es: 'Gestionar los grupos de color',
  },
  'settings.visuals.groupsHint': {
    fr: 'Des couleurs pour les dossiers, les tags ou les mots que tu choisis. {{mod}}G.',
    en: 'Colors for the folders, tags or words of your choice. {{mod}}G.',
    es: 'Colores para las carpetas, etiquetas o palabras que elijas. {{mod}}G.',
  },
  'settings.visuals.tryskColor': {
    fr: 'Couleur du cœur Trysk',
    en: 'Trysk core color',
    es: 'Color del núcleo Trysk',
  },
  'settings.visuals.tryskColorSub': {
    fr: 'centre du cristal',
    en: 'crystal center',
    es: 'centro del cristal',
  },
  'settings.visuals.edgeColor': {
    fr: 'Couleur des liens',
    en: 'Edges (links) color',
    es: 'Color de los enlaces',
  },
  'settings.visuals.edgeColorSub': {
    fr: 'liens entre les notes',
    en: 'links between nodes',
    es: 'enlaces entre las notas',
  },
  'settings.visuals.edgeOpacity': {
    fr: 'Opacité des liens',
    en: 'Edge opacity',
    es: 'Opacidad de los enlaces',
  },
  'settings.visuals.beaconIntensity': {
    fr: 'Intensité des balises',
    en: 'Beacon intensity',
    es: 'Intensidad de las balizas',
  },
  'settings.visuals.autoRotate': {
    fr: 'Rotation automatique · 0 = arrêt, 2 = rapide',
    en: 'Camera auto-rotate · 0 = off, 2 = fast',
    es: 'Rotación automática · 0 = apagada, 2 = rápida',
  },
  'settings.visuals.fogIntensity': {
    fr: 'Intensité du brouillard',
    en: 'Fog intensity',
    es: 'Intensidad de la niebla',
  },
  'settings.visuals.showTrysk': {
    fr: 'Afficher le cœur Trysk',
    en: 'Show trysk core',
    es: 'Mostrar el núcleo Trysk',
  },
  'settings.visuals.showTryskHint': {
    fr: 'L’objet au centre de la carte, avec ses particules.',
    en: 'The object at the center of the map, with its particles.',
    es: 'El objeto en el centro del mapa, con sus partículas.',
  },
  'settings.visuals.spatialEdges': {
    fr: 'Liens dans l’espace',
    en: 'Links in space',
    es: 'Enlaces en el espacio',
  },
  'settings.visuals.spatialEdgesHint': {
    fr: 'Arcs élevés, regroupés par domaine, plus pâles quand ils sont longs.',
    en: 'Raised arcs bundled by domain, fainter when long.',
    es: 'Arcos elevados, agrupados por dominio, más tenues cuando son largos.',
  },
  'settings.visuals.defaults': {
    fr: 'Valeurs d’origine',
    en: 'Defaults',
    es: 'Valores originales',
  },
  'settings.visuals.reset': {
    fr: 'Réinitialiser',
    en: 'Reset to defaults',
    es: 'Restablecer los valores',
  },
  'settings.controls.mouseSens': {
    fr: 'Sensibilité de la souris',
    en: 'Mouse sensitivity',
    es: 'Sensibilidad del ratón',
  },
  'settings.controls.scrollZoom': {
    fr: 'Vitesse du zoom à la molette',
    en: 'Scroll-wheel zoom speed',
    es: 'Velocidad del zoom con la rueda',
  },
  'settings.controls.keyboardPan': {
    fr: 'Vitesse de déplacement au clavier',
    en: 'Keyboard pan speed',
    es: 'Velocidad de desplazamiento con el teclado',
  },
  'settings.controls.fov': {
    fr: 'Champ de vision de la caméra',
    en: 'Camera FOV',
    es: 'Campo de visión de la cámara',
  },
} as const satisfies Texts;
