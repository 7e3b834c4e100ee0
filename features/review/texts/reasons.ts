// Why a proposal could not be made, applied or taken back.

import type { Texts } from '#contract/texts/languages.ts';

/**
 * Maps codes for refusals, failures and partial results to sentences in French, English and
 * Spanish, checked against `Texts` while the keys stay literal. Slots are found by name and not by
 * position: in `review.code.broken` the number opens the French and English sentences but comes
 * third in the Spanish one. A slot renamed in one language would no longer match the value given
 * for the others. `review.code.processed` has separate `.one` and `.many` texts, so the right key
 * must be picked from the count, whereas `review.code.unreadable` covers both with "(s)". Wordings
 * may differ in detail: only the French `noIpc` names IPC.
 */
export const REVIEW_REASON_TEXTS = {
  'review.code.classifyFailed': {
    fr: 'Classement impossible : {{value}}',
    en: 'Could not sort: {{value}}',
    es: 'No se ha podido clasificar: {{value}}',
  },
  'review.code.unreadable': {
    fr: '{{value}} note(s) illisible(s), isolée(s)',
    en: '{{value}} unreadable note(s), set aside',
    es: '{{value}} nota(s) ilegible(s), apartada(s)',
  },
  'review.code.unclassified': {
    fr: 'Pas encore de destination',
    en: 'No destination yet',
    es: 'Aún sin destino',
  },
  'review.code.discard': {
    fr: 'Le modèle propose d’écarter cette note : fais-le depuis l’aperçu.',
    en: 'The model proposes to discard this note: do so from the preview.',
    es: 'El modelo propone descartar esta nota: hazlo desde la vista previa.',
  },
  'review.code.conflict': {
    fr: 'Destination occupée : une note porte déjà ce nom. Rien n’a été écrasé.',
    en: 'This name is taken there. Nothing was overwritten.',
    es: 'Ya hay una nota con ese nombre allí. No se ha sobrescrito nada.',
  },
  'review.code.moveFailed': {
    fr: 'Déplacement impossible : {{value}}',
    en: 'Could not move it: {{value}}',
    es: 'No se ha podido mover: {{value}}',
  },
  'review.code.noIpc': {
    fr: 'IPC indisponible',
    en: 'Not available here',
    es: 'No disponible aquí',
  },
  'review.code.processed.one': {
    fr: '{{n}} note relue',
    en: '{{n}} note read again',
    es: '{{n}} nota releída',
  },
  'review.code.processed.many': {
    fr: '{{n}} notes relues',
    en: '{{n}} notes read again',
    es: '{{n}} notas releídas',
  },
  'review.code.stopped': {
    fr: 'Recherche interrompue : résultats partiels',
    en: 'Search stopped: partial results',
    es: 'Búsqueda interrumpida: resultados parciales',
  },
  'review.code.writeFailed': {
    fr: 'Écriture du lien impossible',
    en: 'The link could not be written',
    es: 'No se ha podido escribir el enlace',
  },
  'review.code.linksStay': {
    fr: 'liens gardés dans les notes modifiées depuis : {{value}}',
    en: 'links kept in notes that were changed since: {{value}}',
    es: 'enlaces conservados en notas modificadas desde entonces: {{value}}',
  },
  'review.code.unknownSource': {
    fr: 'Proposition expirée — relance la recherche',
    en: 'Proposal out of date — search again',
    es: 'Propuesta caducada — vuelve a buscar',
  },
  'review.code.nothingSelected': {
    fr: 'Aucune note cochée dans ce lot',
    en: 'No note is checked in this batch',
    es: 'No hay notas marcadas en este lote',
  },
  'review.code.broken': {
    fr: '{{value}} lien(s) casserai(en)t — rangement bloqué',
    en: '{{value}} link(s) would break — tidying is blocked',
    es: 'Se romperían {{value}} enlace(s) — orden bloqueado',
  },
  'review.code.invalid': {
    fr: 'Rangement refusé : {{value}}',
    en: 'Tidying refused: {{value}}',
    es: 'Orden rechazado: {{value}}',
  },
  'review.code.partlyBack': {
    fr: 'notes disparues, ou dont l’ancienne place est prise : {{value}}',
    en: 'notes that are gone, or whose old place is taken: {{value}}',
    es: 'notas desaparecidas, o cuyo antiguo lugar está ocupado: {{value}}',
  },
  'review.code.rangerError': {
    fr: 'Rangement impossible : {{value}}',
    en: 'Could not tidy: {{value}}',
    es: 'No se ha podido ordenar: {{value}}',
  },
  'review.code.stale': {
    fr: 'Plan expiré — la Revue le recalcule',
    en: 'Plan out of date — it is being worked out again',
    es: 'Plan caducado — se está recalculando',
  },
  'review.code.superseded': {
    fr: 'Un rangement plus récent a remplacé ce point d’annulation',
    en: 'A later tidying replaced this restore point',
    es: 'Un orden más reciente ha sustituido este punto de restauración',
  },
  'review.code.noIndex': {
    fr: 'Proximité indisponible ici',
    en: 'Likeness is not available here',
    es: 'Similitud no disponible aquí',
  },
  'review.code.noNoteIndex': {
    fr: 'Les notes ne sont pas encore toutes lues',
    en: 'Not all notes have been read yet',
    es: 'Aún no se han leído todas las notas',
  },
  'review.code.noBatch': {
    fr: 'Une fusion se valide dans l’aperçu',
    en: 'A merge is approved in its preview',
    es: 'Una fusión se aprueba en su vista previa',
  },
  'review.code.aborted': { fr: 'Interrompu', en: 'Stopped', es: 'Interrumpido' },
  'review.code.pathMissing': {
    fr: 'source absente : {{path}}',
    en: 'missing: {{path}}',
    es: 'no está: {{path}}',
  },
  'review.code.pathTaken': {
    fr: 'destination occupée : {{path}}',
    en: 'taken: {{path}}',
    es: 'ocupado: {{path}}',
  },
  'review.code.pathTwice': {
    fr: 'destination en double : {{path}}',
    en: 'wanted twice: {{path}}',
    es: 'pedido dos veces: {{path}}',
  },
  'vlink.budgetHit': {
    fr: 'Budget LLM mensuel atteint — analyse refusée',
    en: 'Monthly model budget reached — not searched',
    es: 'Presupuesto mensual de modelos alcanzado — no se ha buscado',
  },
  'vlink.llmDown': {
    fr: 'LLM indisponible — vérifie ta clé API et réessaie',
    en: 'The model does not answer — check your API key and try again',
    es: 'El modelo no responde — revisa tu clave API y vuelve a intentarlo',
  },
  'vlink.remaining': {
    fr: 'notes peu reliées encore à relire : {{n}} — relance pour continuer',
    en: 'barely linked notes still to be read: {{n}} — search again to go on',
    es: 'notas poco enlazadas aún por releer: {{n}} — vuelve a buscar para seguir',
  },
  'inboxTriage.error.answer': {
    fr: 'le modèle a répondu dans une forme illisible. Réessaie, ou choisis un autre modèle dans Réglages → Routage.',
    en: 'the model answered in an unreadable form. Try again, or pick another model in Settings → Routing.',
    es: 'el modelo ha respondido de forma ilegible. Vuelve a intentarlo o elige otro modelo en Ajustes → Enrutamiento.',
  },
  'inboxTriage.error.required': {
    fr: 'Indique un dossier et un titre.',
    en: 'Give a folder and a title.',
    es: 'Indica una carpeta y un título.',
  },
  'inboxTriage.error.invalid': {
    fr: 'Dossier invalide : pas de segment vide, « . » ni « .. ».',
    en: 'Invalid folder: no empty part, “.” or “..”.',
    es: 'Carpeta no válida: sin partes vacías, «.» ni «..».',
  },
  'inboxTriage.error.same': {
    fr: 'La note est déjà à cet emplacement.',
    en: 'The note is there already.',
    es: 'La nota ya está ahí.',
  },
} as const satisfies Texts;
