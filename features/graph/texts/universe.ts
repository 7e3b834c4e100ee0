// The 3D universe: names, the buttons over it, its modes.

import type { Texts } from '#contract/texts/languages.ts';

export const UNIVERSE_TEXTS = {
  'loader.indexing': {
    fr: 'Indexation {{done}} / {{total}}…',
    en: 'Indexing {{done}} / {{total}}…',
    es: 'Indexando {{done}} / {{total}}…',
  },

  'armillary.empty': {
    fr: 'Ta première note s’allumera ici.',
    en: 'Your first note will light up here.',
    es: 'Tu primera nota se encenderá aquí.',
  },
  'armillary.region.root': { fr: 'Autres notes', en: 'Other notes', es: 'Otras notas' },
  'armillary.count.notes.one': { fr: '{{n}} note', en: '{{n}} note', es: '{{n}} nota' },
  'armillary.count.notes.many': { fr: '{{n}} notes', en: '{{n}} notes', es: '{{n}} notas' },
  'armillary.count.islets.one': { fr: '{{n}} îlot', en: '{{n}} islet', es: '{{n}} islote' },
  'armillary.count.islets.many': { fr: '{{n}} îlots', en: '{{n}} islets', es: '{{n}} islotes' },
  'armillary.count.moons.one': { fr: '{{n}} lune', en: '{{n}} moon', es: '{{n}} luna' },
  'armillary.count.moons.many': { fr: '{{n}} lunes', en: '{{n}} moons', es: '{{n}} lunas' },
  'armillary.count.links.one': { fr: '{{n}} lien', en: '{{n}} link', es: '{{n}} enlace' },
  'armillary.count.links.many': { fr: '{{n}} liens', en: '{{n}} links', es: '{{n}} enlaces' },
  'armillary.count.toLink': { fr: '{{n}} à relier', en: '{{n}} to link', es: '{{n}} por enlazar' },
  'armillary.planet.focusHint': {
    fr: 'Double-clic : aller à la planète',
    en: 'Double-click: go to the planet',
    es: 'Doble clic: ir al planeta',
  },

  'topbar.layout.tip': {
    fr: 'Disposition 3D — clique pour recentrer la vue',
    en: 'Active 3D layout — click to reset the view',
    es: 'Disposición 3D activa — haz clic para recentrar la vista',
  },
  'topbar.allLinks': { fr: 'Tous les liens', en: 'All links', es: 'Todos los enlaces' },
  'topbar.allLinks.tip': {
    fr: 'Montrer tous les liens entre les notes (pas seulement les tensions)',
    en: 'Show every link between notes (not only tensions)',
    es: 'Mostrar todos los enlaces entre notas (no solo las tensiones)',
  },
  'topbar.camLock.label': { fr: 'Verrouiller', en: 'Lock', es: 'Bloquear' },
  'topbar.camLock.labelLocked': { fr: 'Déverrouiller', en: 'Unlock', es: 'Desbloquear' },
  'topbar.camLock.tip': {
    fr: 'Verrouiller la vue (bloque tous les gestes)',
    en: 'Click to lock the camera view (blocks all gestures)',
    es: 'Bloquear la vista (impide todos los gestos)',
  },
  'topbar.camLock.tipLocked': {
    fr: 'Vue verrouillée · clique pour la libérer',
    en: 'Interaction locked · click to unlock',
    es: 'Vista bloqueada · haz clic para desbloquearla',
  },

  'mode.focus.on': { fr: 'Mode focus', en: 'Focus mode', es: 'Modo enfoque' },
  'mode.focus.off': {
    fr: 'Mode focus quitté',
    en: 'Focus mode off',
    es: 'Modo enfoque desactivado',
  },
  'mode.focus.points.one': {
    fr: '{{n}} point de repère',
    en: '{{n}} navigation point',
    es: '{{n}} punto de navegación',
  },
  'mode.focus.points.many': {
    fr: '{{n}} points de repère',
    en: '{{n}} navigation points',
    es: '{{n}} puntos de navegación',
  },
  'mode.focus.restored': {
    fr: 'carte complète rétablie',
    en: 'full graph restored',
    es: 'mapa completo restablecido',
  },

  'anchorBadge.clusterMeta.one': {
    fr: '{{n}} note · {{role}}',
    en: '{{n}} note · {{role}}',
    es: '{{n}} nota · {{role}}',
  },
  'anchorBadge.clusterMeta.many': {
    fr: '{{n}} notes · {{role}}',
    en: '{{n}} notes · {{role}}',
    es: '{{n}} notas · {{role}}',
  },
  'anchorBadge.role.projects': { fr: 'Projet', en: 'Project', es: 'Proyecto' },
  'anchorBadge.role.knowledge': { fr: 'Savoir', en: 'Knowledge', es: 'Conocimiento' },

  'heatmap.title.sub': {
    fr: 'L’activité, l’importance et la fraîcheur de tes notes, d’un coup d’œil.',
    en: 'Visualize activity, importance and recency across your knowledge graph.',
    es: 'La actividad, la importancia y la frescura de tus notas, de un vistazo.',
  },
  'heatmap.legend.title': {
    fr: 'Niveau d’activité',
    en: 'Activity Level',
    es: 'Nivel de actividad',
  },
  'heatmap.legend.high': { fr: 'Élevé', en: 'High', es: 'Alto' },
  'heatmap.legend.highDesc': {
    fr: 'Activité maximale',
    en: 'Max activity',
    es: 'Actividad máxima',
  },
  'heatmap.legend.medium': { fr: 'Moyen', en: 'Medium', es: 'Medio' },
  'heatmap.legend.mediumDesc': {
    fr: 'Activité modérée',
    en: 'Moderate activity',
    es: 'Actividad moderada',
  },
  'heatmap.legend.low': { fr: 'Faible', en: 'Low', es: 'Bajo' },
  'heatmap.legend.lowDesc': {
    fr: 'Inactif / ancien',
    en: 'Inactive / Old',
    es: 'Inactivo / antiguo',
  },
  'heatmap.intensity.title': { fr: 'Intensité', en: 'Heat Intensity', es: 'Intensidad' },
  'heatmap.intensity.sub': {
    fr: 'Savoir actif',
    en: 'Active knowledge',
    es: 'Conocimiento activo',
  },
  'heatmap.counts.high': { fr: 'Activité élevée', en: 'High activity', es: 'Actividad alta' },
  'heatmap.counts.medium': { fr: 'Activité moyenne', en: 'Medium activity', es: 'Actividad media' },
  'heatmap.counts.low': { fr: 'Activité faible', en: 'Low activity', es: 'Actividad baja' },
  'heatmap.counts.inactive': { fr: 'Inactif', en: 'Inactive', es: 'Inactivo' },
  'heatmap.activity.title': {
    fr: 'Activité récente',
    en: 'Latest Activity',
    es: 'Actividad reciente',
  },
  'heatmap.activity.more': {
    fr: 'Voir toute l’activité →',
    en: 'View all activity →',
    es: 'Ver toda la actividad →',
  },
  'heatmap.filter.title': { fr: 'Période', en: 'Time Filter', es: 'Periodo' },
  'heatmap.range.1d': { fr: '1J', en: '1D', es: '1D' },
  'heatmap.range.7d': { fr: '7J', en: '7D', es: '7D' },
  'heatmap.range.30d': { fr: '30J', en: '30D', es: '30D' },
  'heatmap.range.all': { fr: 'TOUT', en: 'ALL', es: 'TODO' },
  'heatmap.hint.zoom': {
    fr: 'Molette pour zoomer',
    en: 'Scroll to zoom',
    es: 'Rueda para acercar',
  },
  'heatmap.hint.pan': { fr: 'Glisser pour déplacer', en: 'Drag to pan', es: 'Arrastra para mover' },
  'heatmap.hint.focus': {
    fr: 'Cliquer une note pour s’en approcher',
    en: 'Click node to focus',
    es: 'Haz clic en una nota para acercarte',
  },
  'heatmap.hint.leave': { fr: 'Échap pour quitter', en: 'Esc to leave', es: 'Esc para salir' },
} as const satisfies Texts;
