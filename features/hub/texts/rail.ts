// The hub's navigation rail, whose tools also name their windows.

import type { Texts } from '#contract/texts/languages.ts';

/**
 * Provides the names, tooltips and menu texts of the navigation rail in three languages. A
 * destination has a short label and a longer tip, and the rail.tools keys cover the menu where
 * tools are shown or removed and the notice that follows a removal. Seven of the tips open with
 * the label itself and a dash, so renaming such a label means changing the start of its tip in the
 * same language. The values are fixed strings apart from {{mod}} and {{tool}}, which the
 * displaying code fills in.
 */
export const RAIL_TEXTS = {
  'rail.nav.aria': { fr: 'Navigation du hub', en: 'Hub navigation', es: 'Navegación del hub' },
  'rail.today.label': { fr: 'Aujourd’hui', en: 'Today', es: 'Hoy' },
  'rail.today.tip': {
    fr: 'Aujourd’hui — ta page et le rituel du jour',
    en: "Today — your dashboard and today's ritual",
    es: 'Hoy — tu página y el ritual del día',
  },
  'rail.notes.label': { fr: 'Notes', en: 'Notes', es: 'Notas' },
  'rail.notes.tip': {
    fr: 'Notes — l’arborescence de ton univers ({{mod}}B)',
    en: "Notes — your universe's file tree ({{mod}}B)",
    es: 'Notas — el árbol de archivos de tu universo ({{mod}}B)',
  },
  'rail.library.label': { fr: 'Bibliothèque', en: 'Library', es: 'Biblioteca' },
  'rail.library.tip': {
    fr: 'Bibliothèque — sources, liens et tensions de ton corpus',
    en: 'Library — sources, connections and tensions of the corpus',
    es: 'Biblioteca — fuentes, conexiones y tensiones de tu corpus',
  },
  'rail.review.label': { fr: 'Révision', en: 'Review', es: 'Repaso' },
  'rail.review.tip': {
    fr: 'Révision — les cartes à revoir aujourd’hui',
    en: 'Review — the cards due today',
    es: 'Repaso — las tarjetas de hoy',
  },
  'rail.map.label': { fr: 'Carte', en: 'Map', es: 'Mapa' },
  'rail.map3d.tip': {
    fr: 'La carte 3D de ton univers',
    en: 'Back to the 3D vault map',
    es: 'El mapa 3D de tu universo',
  },
  'rail.feedback.label': { fr: 'Avis', en: 'Feedback', es: 'Opinión' },
  'rail.feedback.tip': {
    fr: 'Donner ton avis — bug, idée, autre',
    en: 'Send feedback — bug, idea, other',
    es: 'Enviar tu opinión: error, idea, otro',
  },
  'rail.revue.label': { fr: 'Revue', en: 'Proposals', es: 'Propuestas' },
  'rail.revue.tip': {
    fr: 'Revue — ce que ORVANE te propose de classer, lier, ranger, fusionner',
    en: 'Proposals — what ORVANE proposes to sort, link, tidy and merge',
    es: 'Propuestas — lo que ORVANE te propone clasificar, enlazar, ordenar y fusionar',
  },
  'rail.tensions.label': { fr: 'Tensions', en: 'Tensions', es: 'Tensiones' },
  'rail.tensions.tip': {
    fr: 'Tensions — les contradictions à trancher',
    en: 'Tensions — internal contradictions to resolve',
    es: 'Tensiones — contradicciones por resolver',
  },
  'rail.firmware.label': { fr: 'Firmware', en: 'Firmware', es: 'Firmware' },
  'rail.firmware.tip': {
    fr: 'Firmware — modèles mentaux à appliquer',
    en: 'Firmware — mental models to apply',
    es: 'Firmware — modelos mentales para aplicar',
  },
  'rail.tools.add': { fr: 'Outil', en: 'Tool', es: 'Herramienta' },
  'rail.tools.addTip': {
    fr: 'Outils de la barre — afficher ou retirer',
    en: 'Rail tools — show or remove',
    es: 'Herramientas de la barra — mostrar o quitar',
  },
  'rail.tools.menuTitle': {
    fr: 'Outils de la barre',
    en: 'Rail tools',
    es: 'Herramientas de la barra',
  },
  'rail.tools.menuHint': {
    fr: 'Clique pour afficher ou retirer. Un clic droit sur une icône de la barre la retire.',
    en: 'Click to show or remove. Right-click a rail icon to remove it.',
    es: 'Haz clic para mostrar o quitar. Clic derecho en un icono de la barra para quitarlo.',
  },
  'rail.tools.rowRemove': {
    fr: 'Retirer de la barre',
    en: 'Remove from the rail',
    es: 'Quitar de la barra',
  },
  'rail.tools.rowAdd': {
    fr: 'Afficher dans la barre',
    en: 'Show in the rail',
    es: 'Mostrar en la barra',
  },
  'rail.tools.removed': {
    fr: 'Retiré de la barre : {{tool}}',
    en: 'Removed from the rail: {{tool}}',
    es: 'Quitado de la barra: {{tool}}',
  },
  'rail.tools.removedSub': {
    fr: 'Le bouton + en bas de la barre le fait revenir.',
    en: 'The + button at the bottom of the rail brings it back.',
    es: 'El botón + al pie de la barra lo recupera.',
  },
} as const satisfies Texts;
