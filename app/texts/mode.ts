// The workspace modes and the frozen scene.

import type { Texts } from '#contract/texts/languages.ts';

export const MODE_TEXTS = {
  'mode.picker.aria': { fr: 'Sélecteur de mode', en: 'Mode switcher', es: 'Selector de modo' },
  'mode.picker.title': { fr: 'Mode interface', en: 'Interface mode', es: 'Modo de interfaz' },
  'mode.picker.sub': {
    fr: 'Choisis un preset · transitions automatiques',
    en: 'Choose a preset · automatic transitions',
    es: 'Elige un preajuste · transiciones automáticas',
  },
  'mode.hub.desc': {
    fr: "Hub primaire — analytics, santé de l'univers, kanban.",
    en: 'Primary hub — analytics, universe health, kanban.',
    es: 'Hub principal: analíticas, salud del universo, kanban.',
  },
  'mode.hub.best': {
    fr: 'Dashboard · pilotage',
    en: 'Dashboard · control',
    es: 'Panel · control',
  },
  'mode.explore.desc': {
    fr: 'Split-view reader + 3D actif. Le mode équilibré pour naviguer.',
    en: 'Split-view reader + live 3D. The balanced mode for navigating.',
    es: 'Lector en vista dividida y 3D activo. El modo equilibrado para navegar.',
  },
  'mode.explore.best': {
    fr: 'Reading + navigation',
    en: 'Reading + navigation',
    es: 'Lectura y navegación',
  },
  'mode.map.desc': {
    fr: '3D fullscreen sans distractions. Exploration spatiale pure.',
    en: 'Fullscreen 3D, no distractions. Pure spatial exploration.',
    es: '3D a pantalla completa, sin distracciones. Pura exploración espacial.',
  },
  'mode.map.best': {
    fr: 'Topologie · découverte',
    en: 'Topology · discovery',
    es: 'Topología · descubrimiento',
  },
  'mode.toast.switched': { fr: 'Mode {{name}}', en: '{{name}} mode', es: 'Modo {{name}}' },
  'mode.frozen.title': { fr: 'Mode figé', en: 'Frozen mode', es: 'Modo congelado' },
  'mode.frozen.sub': {
    fr: 'Gèle les animations 3D · gain perf · canvas immobile',
    en: 'Freezes 3D animations · perf gain · still canvas',
    es: 'Congela las animaciones 3D · más rendimiento · lienzo inmóvil',
  },
  'mode.frozen.on': { fr: 'ON', en: 'ON', es: 'ON' },
  'mode.frozen.off': { fr: 'OFF', en: 'OFF', es: 'OFF' },
  'mode.frozen.badge': { fr: 'Figé', en: 'Frozen', es: 'Congelado' },
  'mode.frozen.toast.on': {
    fr: 'Animations figées',
    en: 'Animations frozen',
    es: 'Animaciones congeladas',
  },
  'mode.frozen.toast.onSub': {
    fr: '{{mod}}{{alt}}F pour réactiver',
    en: '{{mod}}{{alt}}F to re-enable',
    es: '{{mod}}{{alt}}F para reactivar',
  },
  'mode.frozen.toast.off': {
    fr: 'Animations reprises',
    en: 'Animations resumed',
    es: 'Animaciones reanudadas',
  },
  'mode.frozen.toast.offSub': {
    fr: 'Boucle 3D active',
    en: '3D loop active',
    es: 'Bucle 3D activo',
  },
  'mode.freeze3d.title': {
    fr: 'Figer ({{mod}}{{alt}}F)',
    en: 'Freeze ({{mod}}{{alt}}F)',
    es: 'Congelar ({{mod}}{{alt}}F)',
  },
  'mode.freeze3d.freeze': {
    fr: 'Figer les animations 3D',
    en: 'Freeze 3D animations',
    es: 'Congelar las animaciones 3D',
  },
  'mode.freeze3d.resume': {
    fr: 'Reprendre les animations 3D',
    en: 'Resume 3D animations',
    es: 'Reanudar las animaciones 3D',
  },
  'mode.foot.direct': { fr: 'mode direct', en: 'direct mode', es: 'modo directo' },
  'mode.foot.freeze': { fr: 'figer', en: 'freeze', es: 'congelar' },
  'mode.foot.close': { fr: 'fermer', en: 'close', es: 'cerrar' },
} as const satisfies Texts;
