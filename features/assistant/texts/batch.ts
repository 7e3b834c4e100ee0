// Several notes and pages created together.

import type { Texts } from '#contract/texts/languages.ts';

export const BATCH_TEXTS = {
  'kivoChat.batch.ready': {
    fr: 'Les {{n}} propositions sont prêtes. Ouvre les aperçus et choisis les éléments à créer.',
    en: 'The {{n}} proposals are ready. Open the previews and choose what to create.',
    es: 'Las {{n}} propuestas están listas. Abre las vistas previas y elige qué crear.',
  },
  'kivoChat.batch.tooLarge': {
    fr: 'Un lot contient au maximum 24 éléments. Fractionne ta demande en lots de 24 ou moins ; rien n’a été créé.',
    en: 'A batch holds 24 items at most. Split your request into batches of 24 or fewer; nothing was created.',
    es: 'Un lote contiene 24 elementos como máximo. Divide tu petición en lotes de 24 o menos; no se creó nada.',
  },
  'kivoChat.batch.prepareFailed': {
    fr: 'Le lot n’a pas été préparé : {{reason}}. Rien n’a été créé.',
    en: 'The batch was not prepared: {{reason}}. Nothing was created.',
    es: 'El lote no se preparó: {{reason}}. No se creó nada.',
  },
  'kivoChat.batch.page': { fr: 'Page', en: 'Page', es: 'Página' },
  'kivoChat.batch.title': {
    fr: '{{n}} créations proposées',
    en: '{{n}} proposed creations',
    es: '{{n}} creaciones propuestas',
  },
  'kivoChat.batch.create.one': {
    fr: 'Créer l’élément',
    en: 'Create the item',
    es: 'Crear el elemento',
  },
  'kivoChat.batch.create.many': {
    fr: 'Créer les {{n}} éléments',
    en: 'Create the {{n}} items',
    es: 'Crear los {{n}} elementos',
  },
  'kivoChat.batch.stop': {
    fr: 'Arrêter après l’élément en cours',
    en: 'Stop after the current item',
    es: 'Parar después del elemento en curso',
  },
  'kivoChat.batch.created': { fr: 'Créé', en: 'Created', es: 'Creado' },
  'kivoChat.batch.createdList': { fr: 'Créé :', en: 'Created:', es: 'Creado:' },
  'kivoChat.batch.excluded': { fr: 'Exclu', en: 'Left out', es: 'Excluido' },
  'kivoChat.batch.pending': { fr: 'Non exécuté', en: 'Not done', es: 'No ejecutado' },
  'kivoChat.batch.failed': {
    fr: 'Échec de création',
    en: 'Could not be created',
    es: 'No se pudo crear',
  },
  'kivoChat.batch.result': {
    fr: '{{created}} éléments créés sur {{total}}. Les autres peuvent être réessayés.',
    en: '{{created}} of {{total}} items created. The others can be tried again.',
    es: '{{created}} de {{total}} elementos creados. Los demás se pueden reintentar.',
  },
  'kivoChat.batch.resultAll': {
    fr: '{{created}} éléments créés sur {{total}}.',
    en: '{{created}} of {{total}} items created.',
    es: '{{created}} de {{total}} elementos creados.',
  },
  'kivoChat.batch.undo': {
    fr: 'Annuler cette création',
    en: 'Undo this creation',
    es: 'Deshacer esta creación',
  },
  'kivoChat.batch.undone': {
    fr: 'Création annulée',
    en: 'Creation undone',
    es: 'Creación deshecha',
  },
  'kivoChat.batch.undoConflict': {
    fr: 'Annulation refusée : le fichier a changé ou n’est plus accessible.',
    en: 'Not undone: the file has changed or can no longer be reached.',
    es: 'No se deshizo: el archivo ha cambiado o ya no está accesible.',
  },
  'kivoChat.batch.error.source': {
    fr: 'Une note mentionnée est introuvable ou ne peut pas être utilisée comme source. Vérifie les références.',
    en: 'A note you named cannot be found or used as a source. Check the references.',
    es: 'Una nota mencionada no se encuentra o no puede usarse como fuente. Revisa las referencias.',
  },
  'kivoChat.batch.error.sourceLimit': {
    fr: 'Un lot peut utiliser jusqu’à trois notes mentionnées. Réduis le nombre de sources.',
    en: 'A batch can use up to three named notes. Name fewer sources.',
    es: 'Un lote puede usar hasta tres notas mencionadas. Reduce el número de fuentes.',
  },
  'kivoChat.batch.error.collision': {
    fr: 'Une cible existe déjà ou a changé. Elle a été conservée.',
    en: 'Something stands there already, or has changed. It was kept.',
    es: 'Ya existe algo en el destino, o ha cambiado. Se ha conservado.',
  },
  'kivoChat.batch.error.exists': {
    fr: '« {{name}} » existe déjà. Demande un autre titre.',
    en: '“{{name}}” exists already. Ask for another title.',
    es: '«{{name}}» ya existe. Pide otro título.',
  },
  'kivoChat.batch.error.vault': {
    fr: 'Le coffre a changé. Prépare un nouveau lot dans le coffre actuel.',
    en: 'Another universe is open. Prepare a new batch in this one.',
    es: 'El universo ha cambiado. Prepara un lote nuevo en el universo actual.',
  },
  'kivoChat.batch.error.stopped': {
    fr: 'Arrêté avant cet élément.',
    en: 'Stopped before this item.',
    es: 'Detenido antes de este elemento.',
  },
  'kivoChat.batch.error.dependency': {
    fr: 'Un élément nécessaire n’a pas été créé.',
    en: 'An item that this one needs was not created.',
    es: 'No se creó un elemento necesario.',
  },
  'kivoChat.batch.error.budget': {
    fr: 'La limite de génération est atteinte. Demande un lot plus petit.',
    en: 'The limit of what can be generated is reached. Ask for a smaller batch.',
    es: 'Se alcanzó el límite de generación. Pide un lote más pequeño.',
  },
  'kivoChat.batch.error.unavailable': {
    fr: 'La création sécurisée est indisponible.',
    en: 'Safe creation is not available.',
    es: 'La creación segura no está disponible.',
  },
  'kivoChat.batch.error.other': {
    fr: 'La préparation ou l’écriture a échoué. Réessaie.',
    en: 'Preparing or writing failed. Try again.',
    es: 'La preparación o la escritura falló. Inténtalo de nuevo.',
  },
} as const satisfies Texts;
