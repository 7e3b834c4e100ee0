// Two notes that become one.

import type { Texts } from '#contract/texts/languages.ts';

/**
 * Words the merging of two notes from preview through choice, writing and undo, with the failures
 * of each stage. The texts make promises that the merge code has to keep: error.io says the vault
 * is back as it was, while error.half-way says the return is still to be finished at the next
 * merge or start, so the two must not be swapped. The score tip fixes 0.70 = 90% in each language
 * and fills in only {{raw}}, so a new scale means editing all three. The names _archive/ and
 * publish: false stay untranslated because they are literal. Counts use “(s)” rather than separate
 * plural keys.
 */
export const MERGE_TEXTS = {
  'merge.title': { fr: 'Fusionner deux notes', en: 'Merge two notes', es: 'Fusionar dos notas' },
  'merge.loading': {
    fr: 'Préparation de la fusion…',
    en: 'Preparing the merge…',
    es: 'Preparando la fusión…',
  },
  'merge.unavailable': {
    fr: 'Fusion indisponible ici.',
    en: 'Merging is not available here.',
    es: 'No se puede fusionar aquí.',
  },
  'merge.score.tip': {
    fr: 'Compatibilité (score lexical brut : {{raw}} ; 0,70 = 90 %)',
    en: 'Likeness (raw score of the words: {{raw}}; 0.70 = 90%)',
    es: 'Similitud (puntuación de las palabras: {{raw}}; 0,70 = 90 %)',
  },
  'merge.field.title': {
    fr: 'Titre de la fusion',
    en: 'Title of the merged note',
    es: 'Título de la fusión',
  },
  'merge.field.text': {
    fr: 'Texte de la fusion (modifiable)',
    en: 'Text of the merged note (can be changed)',
    es: 'Texto de la fusión (se puede cambiar)',
  },
  'merge.field.read': {
    fr: 'Texte de la fusion',
    en: 'Text of the merged note',
    es: 'Texto de la fusión',
  },
  'merge.edit': { fr: 'Modifier', en: 'Edit', es: 'Editar' },
  'merge.editDone': { fr: 'Lire', en: 'Read', es: 'Leer' },
  'merge.impact.title': { fr: 'Dans ton univers', en: 'In your universe', es: 'En tu universo' },
  'merge.impact.pending': {
    fr: 'Calcul des liens à rediriger dans le vault…',
    en: 'Counting the links to redirect…',
    es: 'Contando los enlaces que redirigir…',
  },
  'merge.apply.pending': {
    fr: 'Disponible dès que les liens du vault sont comptés',
    en: 'Available as soon as the links are counted',
    es: 'Disponible en cuanto se hayan contado los enlaces',
  },
  'merge.report.sections': {
    fr: '{{matched}} section(s) réunie(s), {{added}} ajoutée(s)',
    en: '{{matched}} section(s) joined, {{added}} added',
    es: '{{matched}} sección(es) unida(s), {{added}} añadida(s)',
  },
  'merge.report.deduped': {
    fr: '{{n}} doublon(s) exact(s) retiré(s)',
    en: '{{n}} exact duplicate(s) removed',
    es: '{{n}} duplicado(s) exacto(s) quitado(s)',
  },
  'merge.report.aliases': {
    fr: 'anciens titres en alias : {{list}}',
    en: 'old titles as aliases: {{list}}',
    es: 'títulos antiguos como alias: {{list}}',
  },
  'merge.staysPrivate': {
    fr: 'Au moins une des deux notes est privée : la fusion le reste (publish: false) et ne sera jamais publiée.',
    en: 'At least one of the two notes is private: the merged note stays private (publish: false) and is never published.',
    es: 'Al menos una de las dos notas es privada: la fusión también lo será (publish: false) y no se publicará nunca.',
  },
  'merge.report.conflict': {
    fr: '« {{key}} » : gardé {{kept}}, écarté {{dropped}} (modifiable ci-dessus)',
    en: '“{{key}}”: kept {{kept}}, dropped {{dropped}} (can be changed above)',
    es: '«{{key}}»: se queda {{kept}}, se descarta {{dropped}} (se puede cambiar arriba)',
  },
  'merge.choice.legend': {
    fr: 'Les deux notes d’origine',
    en: 'The two original notes',
    es: 'Las dos notas de origen',
  },
  'merge.choice.archive': { fr: 'Archiver', en: 'Archive', es: 'Archivar' },
  'merge.choice.archive.desc': {
    fr: 'rangées dans _archive/, avec un lien vers la fusion',
    en: 'moved to _archive/, with a link to the merged note',
    es: 'guardadas en _archive/, con un enlace a la fusión',
  },
  'merge.choice.delete': { fr: 'Supprimer', en: 'Delete', es: 'Eliminar' },
  'merge.choice.delete.desc': {
    fr: 'mises à la corbeille (récupérables)',
    en: 'moved to the trash (recoverable)',
    es: 'a la papelera (recuperables)',
  },
  'merge.choice.keep': { fr: 'Garder', en: 'Keep', es: 'Conservar' },
  'merge.choice.keep.desc': {
    fr: 'laissées telles quelles, liens compris',
    en: 'left as they are, links included',
    es: 'se quedan como están, con sus enlaces',
  },
  'merge.impact.path': {
    fr: 'La fusion sera écrite dans {{path}}',
    en: 'The merged note will be written to {{path}}',
    es: 'La fusión se escribirá en {{path}}',
  },
  'merge.impact.keep': {
    fr: 'Aucun lien n’est modifié',
    en: 'No link is changed',
    es: 'No se cambia ningún enlace',
  },
  'merge.impact.links': {
    fr: '{{links}} lien(s) dans {{notes}} note(s) mèneront à la fusion',
    en: '{{links}} link(s) in {{notes}} note(s) will lead to it',
    es: '{{links}} enlace(s) en {{notes}} nota(s) llevarán a la fusión',
  },
  'merge.impact.archive': {
    fr: '« {{from}} » → {{to}}',
    en: '“{{from}}” → {{to}}',
    es: '«{{from}}» → {{to}}',
  },
  'merge.impact.delete': {
    fr: 'Les deux notes d’origine partiront à la corbeille',
    en: 'The two original notes will go to the trash',
    es: 'Las dos notas de origen irán a la papelera',
  },
  'merge.swap': {
    fr: 'Garder plutôt la charpente de l’autre note',
    en: 'Keep the other note’s structure instead',
    es: 'Usar la estructura de la otra nota',
  },
  'merge.dismiss': { fr: 'Pas des doublons', en: 'Not duplicates', es: 'No son duplicados' },
  'merge.cancel': { fr: 'Annuler', en: 'Cancel', es: 'Cancelar' },
  'merge.apply': { fr: 'Fusionner', en: 'Merge', es: 'Fusionar' },
  'merge.done': {
    fr: 'Fusion écrite : {{path}}',
    en: 'Merged note written: {{path}}',
    es: 'Fusión escrita: {{path}}',
  },
  'merge.openMerged': { fr: 'Ouvrir la fusion', en: 'Open the merged note', es: 'Abrir la fusión' },
  'merge.undo': { fr: 'Annuler la fusion', en: 'Undo the merge', es: 'Deshacer la fusión' },
  'merge.back': { fr: 'Retour', en: 'Back', es: 'Volver' },
  'merge.undone': {
    fr: 'Fusion annulée : les notes d’origine et leurs liens sont revenus à l’identique.',
    en: 'Merge undone: the original notes and their links are back exactly as they were.',
    es: 'Fusión deshecha: las notas de origen y sus enlaces han vuelto tal como estaban.',
  },
  'merge.resumed': {
    fr: 'Une fusion interrompue a été annulée',
    en: 'A merge that was cut short was undone',
    es: 'Se ha deshecho una fusión interrumpida',
  },
  'merge.resumed.sub': {
    fr: '{{names}} : revenues comme avant.',
    en: '{{names}}: back as they were.',
    es: '{{names}}: han vuelto como estaban.',
  },
  'merge.drift.intro': {
    fr: 'Des fichiers ont changé depuis la fusion — rien n’a été touché :',
    en: 'Files have changed since the merge — nothing was touched:',
    es: 'Hay archivos que han cambiado desde la fusión — no se ha tocado nada:',
  },
  'merge.drift.edited': {
    fr: '{{path}} a été modifié',
    en: '{{path}} was edited',
    es: '{{path}} se ha modificado',
  },
  'merge.drift.missing': {
    fr: '{{path}} a disparu',
    en: '{{path}} is gone',
    es: '{{path}} ha desaparecido',
  },
  'merge.drift.occupied': {
    fr: '{{path}} est de nouveau occupé',
    en: '{{path}} is taken again',
    es: '{{path}} está ocupado de nuevo',
  },
  'merge.drift.force': {
    fr: 'Annuler quand même (les versions actuelles seront gardées dans _archive/)',
    en: 'Undo anyway (the current versions will be kept in _archive/)',
    es: 'Deshacer de todos modos (las versiones actuales se guardarán en _archive/)',
  },
  'merge.error.changed': {
    fr: 'Une note a changé depuis l’aperçu : rien n’a été écrit. Rouvre l’aperçu.',
    en: 'A note has changed since the preview: nothing was written. Open the preview again.',
    es: 'Una nota ha cambiado desde la vista previa: no se ha escrito nada. Vuelve a abrirla.',
  },
  'merge.renew': {
    fr: 'Rouvrir l’aperçu',
    en: 'Open the preview again',
    es: 'Reabrir la vista previa',
  },
  'merge.renewed.partly': {
    fr: 'Ton texte est resté. Des lignes changées depuis dans les notes n’y sont pas : relis avant de fusionner.',
    en: 'Your text has stayed. Some lines that changed in the notes since are not in it: read it before you merge.',
    es: 'Tu texto se ha conservado. Faltan líneas que han cambiado en las notas: léelo antes de fusionar.',
  },
  'merge.error.target-taken': {
    fr: 'Une note porte déjà ce nom : choisis un autre titre.',
    en: 'A note has this name already: choose another title.',
    es: 'Ya hay una nota con este nombre: elige otro título.',
  },
  'merge.error.io': {
    fr: 'Écriture impossible : le vault est revenu à son état d’avant.',
    en: 'It could not be written: the vault is back as it was.',
    es: 'No se ha podido escribir: el vault ha vuelto a su estado anterior.',
  },
  'merge.error.half-way': {
    fr: 'Écriture impossible, et tout n’a pas pu revenir en place. Rien n’est perdu : le retour reprendra à la prochaine fusion ou au prochain démarrage.',
    en: 'It could not be written, and not everything could be put back. Nothing is lost: it will be put back with the next merge or the next start.',
    es: 'No se ha podido escribir ni devolver todo a su sitio. No se ha perdido nada: se devolverá con la próxima fusión o al próximo inicio.',
  },
  'merge.error.undo': {
    fr: 'L’annulation n’a pas pu aboutir. Rien n’est perdu : les textes d’avant sont gardés, réessaie.',
    en: 'It could not be undone. Nothing is lost: the former texts are kept, try again.',
    es: 'No se ha podido deshacer. No se ha perdido nada: los textos anteriores se conservan, vuelve a intentarlo.',
  },
  'merge.error.same-note': {
    fr: 'C’est la même note.',
    en: 'This is the same note.',
    es: 'Es la misma nota.',
  },
  'merge.error.missing': {
    fr: 'Une des deux notes est introuvable.',
    en: 'One of the two notes cannot be found.',
    es: 'No se encuentra una de las dos notas.',
  },
  'merge.error.empty-title': {
    fr: 'Donne un titre à la fusion.',
    en: 'Give the merged note a title.',
    es: 'Ponle un título a la fusión.',
  },
  'dups.empty': {
    fr: 'Aucun doublon probable',
    en: 'No probable duplicates',
    es: 'Ningún duplicado probable',
  },
  'dups.dismiss': { fr: 'Pas des doublons', en: 'Not duplicates', es: 'No son duplicados' },
} as const satisfies Texts;
