// The workspace modes and the frozen scene.

import type { Texts } from '#contract/texts/languages.ts';

export const MODE_TEXTS = {
  'mode.picker.aria': { fr: 'Sélecteur de mode', en: 'Mode switcher', es: 'Selector de modo' },
  'mode.picker.title': { fr: 'Mode interface', en: 'Interface mode', es: 'Modo de interfaz' },
  'mode.picker.sub': {
    fr: 'Choisis ce que montre la fenêtre',
    en: 'Choose what the window shows',
    es: 'Elige lo que muestra la ventana',
  },
  'mode.hub.desc': {
    fr: 'Ta page d’accueil : ce qui t’attend, ton activité, tes projets.',
    en: 'Your home page: what awaits you, your activity, your projects.',
    es: 'Tu página de inicio: lo que te espera, tu actividad, tus proyectos.',
  },
  'mode.hub.best': { fr: 'Ta page d’accueil', en: 'Your home page', es: 'Tu página de inicio' },
  'mode.explore.desc': {
    fr: 'La carte et tes notes côte à côte.',
    en: 'The map and your notes side by side.',
    es: 'El mapa y tus notas, uno al lado del otro.',
  },
  'mode.explore.best': {
    fr: 'La carte et tes notes',
    en: 'The map and your notes',
    es: 'El mapa y tus notas',
  },
  'mode.map.desc': {
    fr: 'La carte en plein écran, sans rien autour.',
    en: 'The map on the whole screen, with nothing around it.',
    es: 'El mapa en toda la pantalla, sin nada alrededor.',
  },
  'mode.map.best': { fr: 'La carte seule', en: 'The map alone', es: 'Solo el mapa' },
  'mode.toast.switched': { fr: 'Mode {{name}}', en: '{{name}} mode', es: 'Modo {{name}}' },
  'mode.frozen.title': { fr: 'Mode figé', en: 'Frozen mode', es: 'Modo congelado' },
  'mode.frozen.sub': {
    fr: 'Arrête les animations de la carte et ménage l’ordinateur',
    en: 'Stops the animations of the map and spares the computer',
    es: 'Detiene las animaciones del mapa y alivia el ordenador',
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
    fr: 'La carte bouge de nouveau',
    en: 'The map moves again',
    es: 'El mapa vuelve a moverse',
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
