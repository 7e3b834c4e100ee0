// What a run leaves to be looked at: its plan, what is missing, and what it offers to notes that exist.

import type { Texts } from '#contract/texts/languages.ts';

export const CONCEPT_TEXTS = {
  'ingest.concepts.partial': {
    fr: '{{count}} notes créées ; {{failed}} écritures restent à reprendre.',
    en: '{{count}} notes created; {{failed}} writes are left to take up again.',
    es: '{{count}} notas creadas; quedan {{failed}} escrituras por retomar.',
  },
  'ingest.concepts.unread.one': {
    fr: 'Un passage sur {{total}} n’a pas pu être lu. Analyse la source de nouveau : lui seul sera lu.',
    en: 'One passage of {{total}} could not be read. Analyse the source again: only this one will be read.',
    es: 'Un pasaje de {{total}} no se pudo leer. Analiza la fuente de nuevo: solo se leerá ese.',
  },
  'ingest.concepts.unread.many': {
    fr: '{{n}} passages sur {{total}} n’ont pas pu être lus. Analyse la source de nouveau : eux seuls seront lus.',
    en: '{{n}} passages of {{total}} could not be read. Analyse the source again: only these will be read.',
    es: '{{n}} pasajes de {{total}} no se pudieron leer. Analiza la fuente de nuevo: solo se leerán esos.',
  },
  'ingest.concepts.unplanned.one': {
    fr: 'Une idée est lue et gardée, mais aucun modèle n’a répondu pour en faire une note. Analyse la source de nouveau : elle ne sera pas relue.',
    en: 'One idea has been read and kept, but no model answered to make a note of it. Analyse the source again: it will not be read twice.',
    es: 'Una idea está leída y guardada, pero ningún modelo respondió para convertirla en nota. Analiza la fuente de nuevo: no se leerá dos veces.',
  },
  'ingest.concepts.unplanned.many': {
    fr: '{{n}} idées sont lues et gardées, mais aucun modèle n’a répondu pour en faire des notes. Analyse la source de nouveau : elles ne seront pas relues.',
    en: '{{n}} ideas have been read and kept, but no model answered to make notes of them. Analyse the source again: they will not be read twice.',
    es: '{{n}} ideas están leídas y guardadas, pero ningún modelo respondió para convertirlas en notas. Analiza la fuente de nuevo: no se leerán dos veces.',
  },
  'ingest.concepts.unwritten.one': {
    fr: 'Une note attend sa rédaction par un modèle ; elle ne contient que des idées brutes. Analyse la source de nouveau : elle seule sera rédigée.',
    en: 'One note is still to be written by a model; it only holds raw ideas. Analyse the source again: only this one will be written.',
    es: 'Una nota espera que un modelo la redacte; solo contiene ideas en bruto. Analiza la fuente de nuevo: solo se redactará esa.',
  },
  'ingest.concepts.unwritten.many': {
    fr: '{{n}} notes attendent leur rédaction par un modèle ; elles ne contiennent que des idées brutes. Analyse la source de nouveau : elles seules seront rédigées.',
    en: '{{n}} notes are still to be written by a model; they only hold raw ideas. Analyse the source again: only these will be written.',
    es: '{{n}} notas esperan que un modelo las redacte; solo contienen ideas en bruto. Analiza la fuente de nuevo: solo se redactarán esas.',
  },
  'ingest.concepts.unfinished': {
    fr: 'Le résumé, la carte de l’auteur, les flashcards ou les liens ne sont pas complets. Analyse la source de nouveau : seul ce qui manque sera fait.',
    en: 'The summary, the author’s map, the flashcards or the links are not complete. Analyse the source again: only what is missing will be made.',
    es: 'El resumen, el mapa del autor, las tarjetas o los enlaces no están completos. Analiza la fuente de nuevo: solo se hará lo que falta.',
  },
  'ingest.concepts.deleted.one': {
    fr: 'Cette source a déjà été analysée. Une de ses notes a été supprimée depuis.',
    en: 'This source was analysed before. One of its notes has been deleted since.',
    es: 'Esta fuente ya se había analizado. Una de sus notas se ha eliminado desde entonces.',
  },
  'ingest.concepts.deleted.many': {
    fr: 'Cette source a déjà été analysée. {{n}} de ses notes ont été supprimées depuis.',
    en: 'This source was analysed before. {{n}} of its notes have been deleted since.',
    es: 'Esta fuente ya se había analizado. {{n}} de sus notas se han eliminado desde entonces.',
  },
  'ingest.concepts.restore.one': {
    fr: 'Écrire cette note de nouveau',
    en: 'Write this note again',
    es: 'Escribir esta nota de nuevo',
  },
  'ingest.concepts.restore.many': {
    fr: 'Écrire ces notes de nouveau',
    en: 'Write these notes again',
    es: 'Escribir estas notas de nuevo',
  },
  'ingest.concepts.proposalsReview': {
    fr: 'Certaines propositions doivent être vérifiées dans Autres sources. Une reprise ne rétablit pas un choix déjà traité.',
    en: 'Some proposals need checking in Other sources. Taking up again does not bring back a choice already made.',
    es: 'Algunas propuestas deben revisarse en Otras fuentes. Retomar no recupera una elección ya hecha.',
  },
  'ingest.concepts.review': {
    fr: 'Le plan ou certaines notes demandent une relecture. Les preuves sont conservées dans l’index.',
    en: 'The plan or some notes need a second look. The evidence is kept in the index.',
    es: 'El plan o algunas notas piden una relectura. Las pruebas se conservan en el índice.',
  },
  'ingest.concepts.index': { fr: 'Ouvrir l’index', en: 'Open the index', es: 'Abrir el índice' },
  'ingest.concepts.retry': {
    fr: 'Reprendre les écritures',
    en: 'Take up the writes',
    es: 'Retomar las escrituras',
  },
  'ingest.concepts.retryFailed': {
    fr: 'La reprise a échoué. Les notes déjà créées sont conservées.',
    en: 'It could not be taken up again. The notes already created are kept.',
    es: 'No se pudo retomar. Las notas ya creadas se conservan.',
  },
  'ingest.concepts.mapBranch': {
    fr: 'Partie de la carte',
    en: 'Part of the map',
    es: 'Parte del mapa',
  },
  'ingest.concepts.mapPart': {
    fr: 'Partie {{n}}/{{total}}',
    en: 'Part {{n}}/{{total}}',
    es: 'Parte {{n}}/{{total}}',
  },
  'ingest.concepts.mapGenerate': {
    fr: 'Générer une carte mentale',
    en: 'Generate a mind map',
    es: 'Generar un mapa mental',
  },
  'ingest.concepts.mapOpen': { fr: 'Ouvrir la carte', en: 'Open the map', es: 'Abrir el mapa' },
  'ingest.concepts.mapBusy': {
    fr: 'Création de la carte…',
    en: 'Creating the map…',
    es: 'Creando el mapa…',
  },
  'ingest.concepts.mapFailed': {
    fr: 'La carte n’a pas été créée. Vérifie l’index, puis réessaie. Tes notes restent disponibles.',
    en: 'The map was not created. Check the index, then try again. Your notes are still there.',
    es: 'El mapa no se ha creado. Revisa el índice e inténtalo de nuevo. Tus notas siguen disponibles.',
  },
  'ingest.concepts.mapCoverage': {
    fr: 'Vue partielle : {{shown}} notions sur {{total}}, partie {{page}}/{{pages}}. L’index donne accès à toutes les notes.',
    en: 'Partial view: {{shown}} of {{total}} concepts, part {{page}}/{{pages}}. The index leads to all the notes.',
    es: 'Vista parcial: {{shown}} de {{total}} nociones, parte {{page}}/{{pages}}. El índice da acceso a todas las notas.',
  },
  'ingest.otherSources.title': { fr: 'Autres sources', en: 'Other sources', es: 'Otras fuentes' },
  'ingest.otherSources.count': {
    fr: '{{n}} en attente',
    en: '{{n}} pending',
    es: '{{n}} pendientes',
  },
  'ingest.otherSources.intro': {
    fr: "Ces notions existent déjà dans ton vault. Ajoute ce que la nouvelle source en dit à la note existante, ou garde une note séparée si ce n'est pas la même notion.",
    en: "These notions already exist in your vault. Add what the new source says to the existing note, or keep a separate note if it isn't the same notion.",
    es: 'Estas nociones ya existen en tu vault. Añade lo que dice la nueva fuente a la nota existente, o guarda una nota aparte si no es la misma noción.',
  },
  'ingest.otherSources.from': {
    fr: 'Source : {{source}}',
    en: 'Source: {{source}}',
    es: 'Fuente: {{source}}',
  },
  'ingest.otherSources.why': { fr: 'Pourquoi :', en: 'Why:', es: 'Por qué:' },
  'ingest.otherSources.reason.title': {
    fr: 'titre proche',
    en: 'similar title',
    es: 'título parecido',
  },
  'ingest.otherSources.reason.content': {
    fr: 'contenu proche',
    en: 'similar content',
    es: 'contenido parecido',
  },
  'ingest.otherSources.reason.links': {
    fr: 'liens partagés',
    en: 'shared links',
    es: 'enlaces compartidos',
  },
  'ingest.otherSources.preview': {
    fr: 'Ce qui serait ajouté',
    en: 'What would be added',
    es: 'Lo que se añadiría',
  },
  'ingest.otherSources.accept': {
    fr: 'Ajouter à « {{title}} »',
    en: 'Add to “{{title}}”',
    es: 'Añadir a «{{title}}»',
  },
  'ingest.otherSources.keep': {
    fr: 'Garder une note séparée',
    en: 'Keep a separate note',
    es: 'Guardar una nota aparte',
  },
  'ingest.otherSources.accepted': {
    fr: 'Ajouté à la note existante.',
    en: 'Added to the existing note.',
    es: 'Añadido a la nota existente.',
  },
  'ingest.otherSources.kept': {
    fr: 'Note séparée créée.',
    en: 'Separate note created.',
    es: 'Nota aparte creada.',
  },
  'ingest.otherSources.failed': {
    fr: "Rien n'a été écrit — la proposition reste en attente.",
    en: 'Nothing was written — the proposal stays pending.',
    es: 'No se ha escrito nada — la propuesta sigue pendiente.',
  },
} as const satisfies Texts;
