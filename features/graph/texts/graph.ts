// The graph and the panels beside it.

import type { Texts } from '#contract/texts/languages.ts';

export const GRAPH_TEXTS = {
  'graph.focus.group': { fr: 'Groupe focalisé', en: 'Group focused', es: 'Grupo enfocado' },
  'graph.focus.folder': { fr: 'Dossier focalisé', en: 'Folder focused', es: 'Carpeta enfocada' },
  'graph.focus.sub.one': {
    fr: '{{n}} note · cliquez ailleurs pour quitter',
    en: '{{n}} note · click elsewhere to exit',
    es: '{{n}} nota · haz clic fuera para salir',
  },
  'graph.focus.sub.many': {
    fr: '{{n}} notes · cliquez ailleurs pour quitter',
    en: '{{n}} notes · click elsewhere to exit',
    es: '{{n}} notas · haz clic fuera para salir',
  },
  'info.outgoing': { fr: 'Sortants', en: 'Outgoing', es: 'Salientes' },
  'info.backlinks': { fr: 'Entrants', en: 'Backlinks', es: 'Entrantes' },
  'info.connected': { fr: 'Reliées', en: 'Connected', es: 'Conectadas' },
  'info.layer': { fr: 'Couche', en: 'Layer', es: 'Capa' },
  'info.summary': { fr: 'Résumé', en: 'Summary', es: 'Resumen' },
  'info.tags': { fr: 'Tags', en: 'Tags', es: 'Etiquetas' },
  'info.frontmatter': { fr: 'Propriétés', en: 'Frontmatter', es: 'Propiedades' },
  'info.action.moc': { fr: 'Ouvrir le MOC', en: 'Open the MOC', es: 'Abrir el MOC' },
  'info.action.review': { fr: 'Réviser maintenant', en: 'Review now', es: 'Repasar ahora' },
  'info.action.complete': {
    fr: 'Compléter la note',
    en: 'Complete the note',
    es: 'Completar la nota',
  },
  'sr.dueCount': { fr: '{{n}} à revoir', en: '{{n}} due', es: '{{n}} por repasar' },
  'topbar.srDue.tip': {
    fr: 'Notes à revoir aujourd’hui (répétition espacée)',
    en: 'Notes due for review today (spaced repetition)',
    es: 'Notas por repasar hoy (repetición espaciada)',
  },
  'suggestions.toggle.tip': {
    fr: 'Hygiène de l’univers · suggestions',
    en: 'Vault hygiene · suggestions',
    es: 'Higiene del universo · sugerencias',
  },
  'suggestions.issues.one': { fr: '{{n}} à revoir', en: '{{n}} issue', es: '{{n}} por revisar' },
  'suggestions.issues.many': { fr: '{{n}} à revoir', en: '{{n}} issues', es: '{{n}} por revisar' },
  'suggestions.orphan': { fr: 'Note sans lien', en: 'Orphan', es: 'Huérfana' },
  'suggestions.needsMoc': { fr: 'Dossier sans sommaire', en: 'Needs MOC', es: 'Sin MOC' },
  'suggestions.clusterTitle': {
    fr: '{{key}} · {{n}} notes',
    en: '{{key}} · {{n}} notes',
    es: '{{key}} · {{n}} notas',
  },
  'suggestions.found.one': { fr: '{{n}} trouvée', en: '{{n}} found', es: '{{n}} encontrada' },
  'suggestions.found.many': { fr: '{{n}} trouvées', en: '{{n}} found', es: '{{n}} encontradas' },
  'suggestions.empty': {
    fr: 'L’univers est en ordre : chaque note a un lien, chaque dossier son sommaire.',
    en: 'Universe looks clean — no orphans, all clusters have MOCs.',
    es: 'El universo está en orden: ninguna huérfana, cada carpeta tiene su MOC.',
  },
} as const satisfies Texts;
