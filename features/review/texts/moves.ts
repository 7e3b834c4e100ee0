// Notes that find their place: from the inbox, and those that lie at the root.

import type { Texts } from '#contract/texts/languages.ts';

/**
 * Words the triage of inbox notes and the reorganising of folders, including the return of notes
 * after an interrupted run. Counted texts come as .one and .many keys, so the caller has to choose
 * by number: 1 gives “1 link checked”, 4 gives “4 links checked”. The resumed.partly text puts
 * {{n}} after a colon and so needs no such pair. In discardFailed a new sentence follows
 * {{reason}} directly, so the reason must bring its own full stop. The why texts explain a single
 * note's move, as in “3 of its 4 links lead here”, while the batch texts speak for a group.
 */
export const MOVES_TEXTS = {
  'inboxTriage.field.destination': {
    fr: 'Dossier cible…',
    en: 'Target folder…',
    es: 'Carpeta de destino…',
  },
  'inboxTriage.field.destinationLabel': {
    fr: 'Dossier cible',
    en: 'Target folder',
    es: 'Carpeta de destino',
  },
  'inboxTriage.field.destinationNamed': {
    fr: 'Dossier cible pour « {{name}} »',
    en: 'Target folder for “{{name}}”',
    es: 'Carpeta de destino para «{{name}}»',
  },
  'inboxTriage.field.title': { fr: 'Titre final', en: 'Final title', es: 'Título final' },
  'inboxTriage.field.titleNamed': {
    fr: 'Titre final pour « {{name}} »',
    en: 'Final title for “{{name}}”',
    es: 'Título final para «{{name}}»',
  },
  'inboxTriage.action.useFree': {
    fr: 'Utiliser « {{title}} »',
    en: 'Use “{{title}}”',
    es: 'Usar «{{title}}»',
  },
  'inboxTriage.list.emptyOk': { fr: 'Inbox vide ✓', en: 'Inbox empty ✓', es: 'Inbox vacío ✓' },
  'inboxTriage.status.discarded': {
    fr: 'Écartée : elle reste dans l’Inbox, hors de la file.',
    en: 'Discarded: it stays in the Inbox, out of this list.',
    es: 'Descartada: se queda en el Inbox, fuera de la lista.',
  },
  'inboxTriage.error.discardFailed': {
    fr: 'Impossible d’écarter : {{reason}} La note reste dans la file.',
    en: 'Could not discard it: {{reason}} The note stays in the list.',
    es: 'No se ha podido descartar: {{reason}} La nota sigue en la lista.',
  },
  'reorg.resuming': {
    fr: 'Un rangement a été interrompu',
    en: 'A reorganisation was cut short',
    es: 'Se interrumpió una reorganización',
  },
  'reorg.resuming.sub': {
    fr: 'Tes notes reviennent à leur place : {{done}} sur {{total}}.',
    en: 'Your notes are going back to their places: {{done}} of {{total}}.',
    es: 'Tus notas vuelven a su sitio: {{done}} de {{total}}.',
  },
  'reorg.resumed': {
    fr: 'Un rangement interrompu a été annulé',
    en: 'A reorganisation that was cut short was undone',
    es: 'Se ha deshecho una reorganización interrumpida',
  },
  'reorg.resumed.sub': {
    fr: 'Tes notes sont revenues à leur place.',
    en: 'Your notes are back in their places.',
    es: 'Tus notas han vuelto a su sitio.',
  },
  'reorg.resumed.partly': {
    fr: 'Notes disparues, ou dont l’ancienne place est prise : {{n}}.',
    en: 'Notes that are gone, or whose old place is taken: {{n}}.',
    es: 'Notas desaparecidas, o cuyo antiguo lugar está ocupado: {{n}}.',
  },
  'reorg.root': { fr: 'Racine', en: 'Root', es: 'Raíz' },
  'reorg.tidyTitle': { fr: 'Rien à ranger', en: 'Nothing to tidy', es: 'Nada que ordenar' },
  'reorg.batch.rename': {
    fr: 'Renommer « {{from}} » en « {{to}} »',
    en: 'Rename “{{from}}” to “{{to}}”',
    es: 'Renombrar «{{from}}» como «{{to}}»',
  },
  'reorg.batch.inbox': { fr: 'Vers {{folder}}', en: 'To {{folder}}', es: 'A {{folder}}' },
  'reorg.batch.home': { fr: 'Vers {{folder}}', en: 'To {{folder}}', es: 'A {{folder}}' },
  'reorg.batch.newFolder': { fr: 'nouveau dossier', en: 'new folder', es: 'carpeta nueva' },
  'reorg.batch.renameWhy': {
    fr: 'Le nom de ta méthode, dans ta langue. ORVANE reconnaît déjà ce dossier : c’est cosmétique.',
    en: 'Your method’s name, in your language. ORVANE knows this folder already: this is only for looks.',
    es: 'El nombre de tu método, en tu idioma. ORVANE ya reconoce esta carpeta: es solo estética.',
  },
  'reorg.batch.inboxWhy': {
    fr: 'Pas de place évidente : la boîte de réception, en attendant ton tri.',
    en: 'No obvious place: the inbox, until you sort them.',
    es: 'Sin un lugar evidente: la bandeja de entrada, hasta que las clasifiques.',
  },
  'reorg.batch.homeWhy.one': {
    fr: 'Ses liens mènent à ce dossier.',
    en: 'Its links lead to this folder.',
    es: 'Sus enlaces llevan a esta carpeta.',
  },
  'reorg.batch.homeWhy.many': {
    fr: 'Leurs liens mènent à ce dossier.',
    en: 'Their links lead to this folder.',
    es: 'Sus enlaces llevan a esta carpeta.',
  },
  'reorg.why.home': {
    fr: '{{n}} de ses {{total}} liens mènent ici',
    en: '{{n}} of its {{total}} links lead here',
    es: '{{n}} de sus {{total}} enlaces llevan aquí',
  },
  'reorg.why.inboxNone': {
    fr: 'Aucun lien vers le reste du vault',
    en: 'No link to the rest of the vault',
    es: 'Sin enlaces con el resto del vault',
  },
  'reorg.why.inboxOne': {
    fr: 'Un seul lien : trop peu pour lui trouver une place',
    en: 'A single link: too little to find it a place',
    es: 'Un solo enlace: muy poco para encontrarle un lugar',
  },
  'reorg.why.inboxSplit': {
    fr: 'Ses {{total}} liens partent dans plusieurs dossiers',
    en: 'Its {{total}} links lead to several folders',
    es: 'Sus {{total}} enlaces van a varias carpetas',
  },
  'reorg.why.rename': {
    fr: 'Suit le renommage du dossier',
    en: 'Follows the renamed folder',
    es: 'Sigue a la carpeta renombrada',
  },
  'reorg.lineAria': {
    fr: 'Retenir ce déplacement',
    en: 'Keep this move',
    es: 'Mantener este traslado',
  },
  'reorg.allTip': {
    fr: 'Retenir toutes les notes du lot',
    en: 'Keep all notes of the batch',
    es: 'Mantener todas las notas del lote',
  },
  'reorg.count.one': { fr: '{{n}} note', en: '{{n}} note', es: '{{n}} nota' },
  'reorg.count.many': { fr: '{{n}} notes', en: '{{n}} notes', es: '{{n}} notas' },
  'reorg.previewNone': {
    fr: 'Rien de retenu pour l’instant.',
    en: 'Nothing is kept yet.',
    es: 'Nada marcado por ahora.',
  },
  'reorg.previewLeave': { fr: 'Quittent', en: 'Leave', es: 'Salen de' },
  'reorg.previewArrive': { fr: 'Arrivent', en: 'Arrive in', es: 'Llegan a' },
  'reorg.integrity.checked.one': {
    fr: '{{n}} lien vérifié',
    en: '{{n}} link checked',
    es: '{{n}} enlace comprobado',
  },
  'reorg.integrity.checked.many': {
    fr: '{{n}} liens vérifiés',
    en: '{{n}} links checked',
    es: '{{n}} enlaces comprobados',
  },
  'reorg.integrity.rewritten.one': {
    fr: '{{n}} note réécrite',
    en: '{{n}} note rewritten',
    es: '{{n}} nota reescrita',
  },
  'reorg.integrity.rewritten.many': {
    fr: '{{n}} notes réécrites',
    en: '{{n}} notes rewritten',
    es: '{{n}} notas reescritas',
  },
  'reorg.integrity.broken.one': {
    fr: '{{n}} lien casserait — application bloquée',
    en: '{{n}} link would break — blocked',
    es: '{{n}} enlace se rompería — bloqueado',
  },
  'reorg.integrity.broken.many': {
    fr: '{{n}} liens casseraient — application bloquée',
    en: '{{n}} links would break — blocked',
    es: '{{n}} enlaces se romperían — bloqueado',
  },
  'reorg.integrity.none': {
    fr: 'aucun lien cassé',
    en: 'no broken link',
    es: 'ningún enlace roto',
  },
} as const satisfies Texts;
