// The cards of a conversation: what was done, what is proposed, where to begin.

import type { Texts } from '#contract/texts/languages.ts';

export const CARD_TEXTS = {
  'kivoChat.approve.kind.note': { fr: 'Nouvelle note', en: 'New note', es: 'Nueva nota' },
  'kivoChat.approve.kind.links': {
    fr: 'Liens à ajouter',
    en: 'Links to add',
    es: 'Enlaces para añadir',
  },
  'kivoChat.approve.kind.tension': {
    fr: 'Note de tension',
    en: 'Tension note',
    es: 'Nota de tensión',
  },
  'kivoChat.approve.kind.flashcards': { fr: 'Flashcards', en: 'Flashcards', es: 'Flashcards' },
  'kivoChat.approve.kind.identity': { fr: 'Profil', en: 'Profile', es: 'Perfil' },
  'kivoChat.approve.kind.edit': { fr: 'Modification', en: 'Edit', es: 'Modificación' },
  'kivoChat.proposal.create': {
    fr: 'Créer {{path}}',
    en: 'Create {{path}}',
    es: 'Crear {{path}}',
  },
  'kivoChat.proposal.replace': {
    fr: 'Remplacer {{path}}',
    en: 'Replace {{path}}',
    es: 'Reemplazar {{path}}',
  },
  'kivoChat.proposal.replaces': {
    fr: 'la note existante est REMPLACÉE',
    en: 'the existing note is REPLACED',
    es: 'la nota existente se REEMPLAZA',
  },
  'kivoChat.proposal.cut': {
    fr: 'texte coupé à {{n}} caractères',
    en: 'text cut at {{n}} characters',
    es: 'texto cortado a {{n}} caracteres',
  },
  'kivoChat.proposal.edit': {
    fr: 'Modifier {{title}}',
    en: 'Edit {{title}}',
    es: 'Modificar {{title}}',
  },
  'kivoChat.proposal.quiz.one': {
    fr: 'Ajouter un quiz de {{n}} question à la fin de {{title}}',
    en: 'Add a quiz of {{n}} question at the end of {{title}}',
    es: 'Añadir un cuestionario de {{n}} pregunta al final de {{title}}',
  },
  'kivoChat.proposal.quiz.many': {
    fr: 'Ajouter un quiz de {{n}} questions à la fin de {{title}}',
    en: 'Add a quiz of {{n}} questions at the end of {{title}}',
    es: 'Añadir un cuestionario de {{n}} preguntas al final de {{title}}',
  },
  'kivoChat.approve.identityTarget': {
    fr: 'Ton profil · {{domain}}',
    en: 'Your profile · {{domain}}',
    es: 'Tu perfil · {{domain}}',
  },
  'kivoChat.approve.accept': { fr: 'Approuver', en: 'Approve', es: 'Aprobar' },
  'kivoChat.approve.apply': { fr: 'Appliquer', en: 'Apply', es: 'Aplicar' },
  'kivoChat.approve.refuse': { fr: 'Refuser', en: 'Refuse', es: 'Rechazar' },
  'kivoChat.approve.changedSinceProposal': {
    fr: 'La note a changé depuis la proposition — rien n’a été écrasé. Redemande à Kivo.',
    en: 'The note has changed since the proposal — nothing was overwritten. Ask Kivo again.',
    es: 'La nota ha cambiado desde la propuesta: no se sobrescribió nada. Vuelve a pedírselo a Kivo.',
  },
  'kivoChat.approve.done': {
    fr: 'Écrit : {{target}}',
    en: 'Written: {{target}}',
    es: 'Escrito: {{target}}',
  },
  'kivoChat.approve.written': {
    fr: '✓ Écrit dans ton coffre : {{target}}',
    en: '✓ Written in your universe: {{target}}',
    es: '✓ Escrito en tu universo: {{target}}',
  },
  'kivoChat.approve.identityWritten': {
    fr: '✓ Retenu dans ton profil : {{target}}',
    en: '✓ Kept in your profile: {{target}}',
    es: '✓ Guardado en tu perfil: {{target}}',
  },
  'kivoChat.approve.failed': {
    fr: 'Échec : {{error}}',
    en: 'Failed: {{error}}',
    es: 'Error: {{error}}',
  },
  'kivoChat.approve.refusedDone': {
    fr: "Refusé — rien n'a été écrit.",
    en: 'Refused — nothing was written.',
    es: 'Rechazado: no se escribió nada.',
  },
  'kivoChat.approve.refusedNote': {
    fr: "Compris, je n'écris rien.",
    en: 'Understood, I write nothing.',
    es: 'Entendido, no escribo nada.',
  },
  'kivoChat.approve.identityRefusedNote': {
    fr: 'Compris, je ne le retiens pas — et je ne te le reproposerai plus.',
    en: 'Understood, I will not keep it — nor propose it again.',
    es: 'Entendido, no lo guardo ni volveré a proponértelo.',
  },
  'kivoChat.approve.refuseFailed': {
    fr: 'Refus non mémorisé : {{error}}',
    en: 'The refusal was not remembered: {{error}}',
    es: 'El rechazo no se recordó: {{error}}',
  },
  'kivoChat.edit.appliedInEditor': {
    fr: 'Appliqué dans l’éditeur — {{mod}}Z annule, l’enregistrement se fait comme d’habitude.',
    en: 'Applied in the editor — {{mod}}Z undoes it, and it saves as usual.',
    es: 'Aplicado en el editor: {{mod}}Z lo deshace y se guarda como siempre.',
  },
  'kivoChat.edit.appliedInEditorNote': {
    fr: '✓ Modification posée dans « {{target}} » (éditeur ouvert).',
    en: '✓ Edit placed in “{{target}}” (open in the editor).',
    es: '✓ Modificación puesta en «{{target}}» (editor abierto).',
  },
  'kivoChat.edit.count.one': { fr: '1 changement', en: '1 change', es: '1 cambio' },
  'kivoChat.edit.count.other': {
    fr: '{{n}} changements',
    en: '{{n}} changes',
    es: '{{n}} cambios',
  },
  'kivoChat.edit.showAll': {
    fr: 'Tout afficher (+{{n}} caractères)',
    en: 'Show all (+{{n}} characters)',
    es: 'Mostrar todo (+{{n}} caracteres)',
  },
  'kivoChat.edit.diffLabel': {
    fr: 'Changements proposés',
    en: 'Proposed changes',
    es: 'Cambios propuestos',
  },
  'kivoChat.edit.warn.wholeBody': {
    fr: 'Réécrit toute la note (hors en-tête).',
    en: 'Rewrites the whole note (except its header).',
    es: 'Reescribe toda la nota (salvo el encabezado).',
  },
  'kivoChat.edit.warn.linksRemoved': {
    fr: 'Retire {{n}} lien(s) : {{links}}',
    en: 'Removes {{n}} link(s): {{links}}',
    es: 'Quita {{n}} enlace(s): {{links}}',
  },
  'kivoChat.edit.warn.removesMost': {
    fr: 'Remplace {{percent}} % du texte.',
    en: 'Replaces {{percent}}% of the text.',
    es: 'Reemplaza el {{percent}} % del texto.',
  },
  'kivoChat.edit.warn.removesLarge': {
    fr: 'Retire {{n}} caractères.',
    en: 'Removes {{n}} characters.',
    es: 'Quita {{n}} caracteres.',
  },
  'kivoChat.edit.warn.emptiesNote': {
    fr: 'Vide la note.',
    en: 'Empties the note.',
    es: 'Vacía la nota.',
  },
  'kivoChat.edit.warn.otherNote': {
    fr: 'Modifie une autre note que celle de la conversation : {{path}}',
    en: 'Changes another note than that of the conversation: {{path}}',
    es: 'Modifica otra nota que la de la conversación: {{path}}',
  },
  'kivoChat.edit.warn.frontmatterRepaired': {
    fr: 'L’en-tête abîmé de cette note sera réparé dans la même écriture.',
    en: 'The damaged header of this note will be repaired in the same write.',
    es: 'El encabezado dañado de esta nota se reparará en la misma escritura.',
  },
  'actions.confirm.kind.create': { fr: 'À confirmer', en: 'To confirm', es: 'Por confirmar' },
  'actions.confirm.kind.modify': {
    fr: 'Modification à confirmer',
    en: 'Change to confirm',
    es: 'Cambio por confirmar',
  },
  'actions.confirm.kind.destructive': {
    fr: 'Suppression à confirmer',
    en: 'Deletion to confirm',
    es: 'Eliminación por confirmar',
  },
  'actions.confirm.kind.external': {
    fr: 'Appel à l’IA à confirmer',
    en: 'AI call to confirm',
    es: 'Llamada a la IA por confirmar',
  },
  'actions.confirm.yes': { fr: 'Confirmer', en: 'Confirm', es: 'Confirmar' },
  'actions.confirm.yesDestructive': {
    fr: 'Mettre à la corbeille',
    en: 'Move to the trash',
    es: 'Mover a la papelera',
  },
  'actions.confirm.no': { fr: 'Annuler', en: 'Cancel', es: 'Cancelar' },
  'actions.confirm.done': { fr: 'Fait.', en: 'Done.', es: 'Hecho.' },
  'actions.confirm.expired': {
    fr: "Cette demande n'est plus valable : redemande-la à Kivo.",
    en: 'This request no longer holds: ask Kivo again.',
    es: 'Esta petición ya no es válida: vuelve a pedírsela a Kivo.',
  },
  'actions.confirm.refused': {
    fr: "Annulé : rien n'a été fait.",
    en: 'Cancelled: nothing was done.',
    es: 'Cancelado: no se hizo nada.',
  },
  'actions.confirm.refusedNote': {
    fr: "« {{title}} » annulé, rien n'a été fait.",
    en: '“{{title}}” cancelled, nothing was done.',
    es: '«{{title}}» cancelado, no se hizo nada.',
  },
  'kivoChat.greeting.morning': {
    fr: 'Bonjour. Sur quoi on réfléchit ?',
    en: 'Good morning. What are we thinking about?',
    es: 'Buenos días. ¿Sobre qué pensamos?',
  },
  'kivoChat.greeting.afternoon': {
    fr: 'Bon après-midi. Sur quoi on réfléchit ?',
    en: 'Good afternoon. What are we thinking about?',
    es: 'Buenas tardes. ¿Sobre qué pensamos?',
  },
  'kivoChat.greeting.evening': {
    fr: 'Bonsoir. Sur quoi on réfléchit ?',
    en: 'Good evening. What are we thinking about?',
    es: 'Buenas noches. ¿Sobre qué pensamos?',
  },
  'kivoChat.emptyHint': {
    fr: "Demande, et Kivo cherche, lit, puis propose. Rien n'est écrit sans ton accord.",
    en: 'Ask, and Kivo searches, reads, then proposes. Nothing is written without your consent.',
    es: 'Pregunta, y Kivo busca, lee y propone. Nada se escribe sin tu acuerdo.',
  },
  'kivoChat.suggest.tension': {
    fr: 'Explique la tension entre « {{a}} » et « {{b}} »',
    en: 'Explain the tension between “{{a}}” and “{{b}}”',
    es: 'Explica la tensión entre «{{a}}» y «{{b}}»',
  },
  'kivoChat.suggest.summarize': {
    fr: 'Résume « {{title}} » en trois points',
    en: 'Sum up “{{title}}” in three points',
    es: 'Resume «{{title}}» en tres puntos',
  },
  'kivoChat.suggest.extend': {
    fr: 'Qu’est-ce qui, dans mes notes, prolonge « {{title}} » ?',
    en: 'What in my notes carries “{{title}}” further?',
    es: '¿Qué hay en mis notas que prolongue «{{title}}»?',
  },
  'kivoChat.suggest.static1': {
    fr: 'Qu’ai-je noté cette semaine ?',
    en: 'What did I note this week?',
    es: '¿Qué anoté esta semana?',
  },
  'kivoChat.suggest.static2': {
    fr: 'Quelles idées reviennent le plus dans mes notes ?',
    en: 'Which ideas come back most in my notes?',
    es: '¿Qué ideas se repiten más en mis notas?',
  },
  'kivoChat.suggest.static3': {
    fr: 'Sur quoi devrais-je réfléchir aujourd’hui ?',
    en: 'What should I think about today?',
    es: '¿Sobre qué debería reflexionar hoy?',
  },
  'kivoTrace.sum.read.one': { fr: 'a lu 1 note', en: 'read 1 note', es: 'leyó 1 nota' },
  'kivoTrace.sum.read.other': {
    fr: 'a lu {{n}} notes',
    en: 'read {{n}} notes',
    es: 'leyó {{n}} notas',
  },
  'kivoTrace.sum.search.one': { fr: '1 recherche', en: '1 search', es: '1 búsqueda' },
  'kivoTrace.sum.search.other': {
    fr: '{{n}} recherches',
    en: '{{n}} searches',
    es: '{{n}} búsquedas',
  },
  'kivoTrace.sum.web': {
    fr: 'a cherché sur le web',
    en: 'searched the web',
    es: 'buscó en la web',
  },
  'kivoTrace.sum.proposal.one': { fr: '1 proposition', en: '1 proposal', es: '1 propuesta' },
  'kivoTrace.sum.proposal.other': {
    fr: '{{n}} propositions',
    en: '{{n}} proposals',
    es: '{{n}} propuestas',
  },
  'kivoTrace.sum.written.one': {
    fr: 'a modifié 1 note',
    en: 'changed 1 note',
    es: 'modificó 1 nota',
  },
  'kivoTrace.sum.written.other': {
    fr: 'a modifié {{n}} notes',
    en: 'changed {{n}} notes',
    es: 'modificó {{n}} notas',
  },
  'kivoTrace.sum.undone.one': { fr: '1 annulation', en: '1 undone', es: '1 anulación' },
  'kivoTrace.sum.undone.other': {
    fr: '{{n}} annulations',
    en: '{{n}} undone',
    es: '{{n}} anulaciones',
  },
  'kivoTrace.sum.steps.one': { fr: '1 étape', en: '1 step', es: '1 paso' },
  'kivoTrace.sum.steps.other': { fr: '{{n}} étapes', en: '{{n}} steps', es: '{{n}} pasos' },
  'kivoTrace.sum.failed.one': { fr: '1 échec', en: '1 failure', es: '1 fallo' },
  'kivoTrace.sum.failed.other': { fr: '{{n}} échecs', en: '{{n}} failures', es: '{{n}} fallos' },
  'kivoTrace.used': { fr: 'Notes utilisées', en: 'Notes used', es: 'Notas utilizadas' },
  'kivoTrace.modified': { fr: 'Notes modifiées', en: 'Notes changed', es: 'Notas modificadas' },
  'kivoTrace.more': { fr: '+{{n}}', en: '+{{n}}', es: '+{{n}}' },
  'kivoTrace.write.label': { fr: 'A modifié', en: 'Changed', es: 'Modificó' },
  'kivoTrace.undo': { fr: 'Annuler', en: 'Undo', es: 'Deshacer' },
  'kivoTrace.undoConfirm': {
    fr: 'Confirmer l’annulation',
    en: 'Confirm the undo',
    es: 'Confirmar la anulación',
  },
} as const satisfies Texts;
