// The card that asks newcomers for a first text, and shows what became of it.

import type { Texts } from '#contract/texts/languages.ts';

export const FIRST_DUMP_TEXTS = {
  'today.first.aria': {
    fr: 'Démarrer : déverser ce qui te travaille',
    en: 'Begin: pour in what is on your mind',
    es: 'Empezar: vuelca lo que te ronda',
  },
  'today.first.defaultTitle': { fr: 'Texte déversé', en: 'Poured text', es: 'Texto volcado' },
  'today.first.title': {
    fr: 'Qu’est-ce qui te travaille cette semaine ?',
    en: 'What is on your mind this week?',
    es: '¿Qué te ronda esta semana?',
  },
  'today.first.done.words': {
    fr: 'Ton texte, mot pour mot :',
    en: 'Your text, word for word:',
    es: 'Tu texto, palabra por palabra:',
  },
  'today.first.drop.label': {
    fr: 'Zone de dépôt : un PDF, un .txt ou un .md',
    en: 'Drop zone: a PDF, a .txt or a .md',
    es: 'Zona para soltar: un PDF, un .txt o un .md',
  },
  'today.first.drop.over': {
    fr: 'Lâche le fichier pour le déverser',
    en: 'Let go of the file to pour it in',
    es: 'Suelta el archivo para volcarlo',
  },
  'today.first.hint': {
    fr: 'Colle un texte, dépose un PDF ou un lien. Orvane écrit les notes.',
    en: 'Paste a text, drop a PDF or a link. Orvane writes the notes.',
    es: 'Pega un texto, suelta un PDF o un enlace. Orvane escribe las notas.',
  },
  'today.first.input.label': {
    fr: 'Ce qui te travaille',
    en: 'What is on your mind',
    es: 'Lo que te ronda',
  },
  'today.first.input.placeholder': {
    fr: 'Une idée, un passage, une question, un lien…',
    en: 'An idea, a passage, a question, a link…',
    es: 'Una idea, un pasaje, una pregunta, un enlace…',
  },
  'today.first.input.empty': {
    fr: 'Colle d’abord un texte ou un lien, ou dépose un PDF.',
    en: 'First paste a text or a link, or drop a PDF.',
    es: 'Primero pega un texto o un enlace, o suelta un PDF.',
  },
  'today.first.input.tooShort': {
    fr: 'Un peu court : il faut au moins une phrase pour écrire une note.',
    en: 'A little short: it takes at least one sentence to write a note.',
    es: 'Un poco corto: hace falta al menos una frase para escribir una nota.',
  },
  'today.first.input.unsupported': {
    fr: 'Ce fichier ne se lit pas ici : un PDF, un .txt ou un .md.',
    en: 'This file cannot be read here: a PDF, a .txt or a .md.',
    es: 'Este archivo no se lee aquí: un PDF, un .txt o un .md.',
  },
  'today.first.input.pdfTooBig': {
    fr: 'Ce PDF dépasse {{max}} Mo.',
    en: 'This PDF is larger than {{max}} MB.',
    es: 'Este PDF supera los {{max}} MB.',
  },
  'today.first.action.dump': { fr: 'Déverser', en: 'Pour it in', es: 'Volcar' },
  'today.first.action.pickPdf': { fr: 'Choisir un PDF', en: 'Choose a PDF', es: 'Elegir un PDF' },
  'today.first.action.keys': { fr: 'Ajouter une clé', en: 'Add a key', es: 'Añadir una clave' },
  'today.first.action.demo': { fr: 'Voir la démo', en: 'See the demo', es: 'Ver la demo' },
  'today.first.action.retry': { fr: 'Réessayer', en: 'Try again', es: 'Reintentar' },
  'today.first.action.keep': {
    fr: 'Garder comme note',
    en: 'Keep as a note',
    es: 'Guardar como nota',
  },
  'today.first.action.stop': { fr: 'Arrêter', en: 'Stop', es: 'Detener' },
  'today.first.action.again': {
    fr: 'Déverser autre chose',
    en: 'Pour in something else',
    es: 'Volcar otra cosa',
  },
  'today.first.noAi.line': {
    fr: 'Il faut une IA pour écrire à ta place.',
    en: 'It takes an AI to write in your place.',
    es: 'Hace falta una IA para escribir por ti.',
  },
  'today.first.demo.line': {
    fr: 'Univers de démo — tout est précalculé à partir de ses notes.',
    en: 'Demo universe — everything is worked out beforehand from its notes.',
    es: 'Universo de demostración — todo está precalculado a partir de sus notas.',
  },
  'today.first.demo.create': {
    fr: 'Créer mon univers',
    en: 'Create my universe',
    es: 'Crear mi universo',
  },
  'today.first.running.title': {
    fr: 'Orvane écrit tes notes…',
    en: 'Orvane is writing your notes…',
    es: 'Orvane escribe tus notas…',
  },
  'today.first.progress.aria': { fr: 'Avancement', en: 'Progress', es: 'Progreso' },
  'today.first.step.read': { fr: 'Lecture', en: 'Reading', es: 'Lectura' },
  'today.first.step.notes': { fr: 'Notes', en: 'Notes', es: 'Notas' },
  'today.first.step.questions': { fr: 'Questions', en: 'Questions', es: 'Preguntas' },
  'today.first.step.links': { fr: 'Liens', en: 'Links', es: 'Enlaces' },
  'today.first.step.diagram': { fr: 'Schéma', en: 'Diagram', es: 'Esquema' },
  'today.first.step.status.pending': { fr: 'en attente', en: 'waiting', es: 'en espera' },
  'today.first.step.status.active': { fr: 'en cours', en: 'under way', es: 'en curso' },
  'today.first.step.status.done': { fr: 'fait', en: 'done', es: 'hecho' },
  'today.first.step.status.skipped': { fr: 'sans objet', en: 'not needed', es: 'no aplicable' },
  'today.first.step.status.failed': { fr: 'en échec', en: 'failed', es: 'con error' },
  'today.first.step.notesOne': { fr: '1 note', en: '1 note', es: '1 nota' },
  'today.first.step.notesMany': { fr: '{{n}} notes', en: '{{n}} notes', es: '{{n}} notas' },
  'today.first.step.progress': {
    fr: '{{current}} / {{total}}',
    en: '{{current}} / {{total}}',
    es: '{{current}} / {{total}}',
  },
  'today.first.done.titleOne': {
    fr: 'Orvane a écrit 1 note.',
    en: 'Orvane wrote 1 note.',
    es: 'Orvane ha escrito 1 nota.',
  },
  'today.first.done.titleMany': {
    fr: 'Orvane a écrit {{n}} notes.',
    en: 'Orvane wrote {{n}} notes.',
    es: 'Orvane ha escrito {{n}} notas.',
  },
  'today.first.results.aria': { fr: 'Résultats', en: 'Results', es: 'Resultados' },
  'today.first.result.question.title': {
    fr: 'Une question pour toi',
    en: 'A question for you',
    es: 'Una pregunta para ti',
  },
  'today.first.result.question.action': { fr: 'Répondre', en: 'Answer', es: 'Responder' },
  'today.first.result.question.skipped': {
    fr: 'Pas de question cette fois : l’atomisation n’a pas abouti. Les notes sont bien écrites.',
    en: 'No question this time: the follow-up did not finish. The notes are written.',
    es: 'Sin pregunta esta vez: la atomización no terminó. Las notas sí están escritas.',
  },
  'today.first.result.question.none': {
    fr: 'Aucune question n’a pu être tirée de ce texte.',
    en: 'No question could be drawn from this text.',
    es: 'No se pudo sacar ninguna pregunta de este texto.',
  },
  'today.first.result.tension.title': { fr: 'Une tension', en: 'A tension', es: 'Una tensión' },
  'today.first.result.pair.action': {
    fr: 'Voir les deux notes',
    en: 'See both notes',
    es: 'Ver las dos notas',
  },
  'today.first.result.link.title': { fr: 'Un lien', en: 'A link', es: 'Un enlace' },
  'today.first.result.via.connects': {
    fr: 'Lien posé par Orvane vers une note que tu avais déjà',
    en: 'Link made by Orvane to a note you already had',
    es: 'Enlace puesto por Orvane hacia una nota que ya tenías',
  },
  'today.first.result.via.wikilink': {
    fr: 'Lien écrit dans la note vers une note que tu avais déjà',
    en: 'Link written in the note to a note you already had',
    es: 'Enlace escrito en la nota hacia una nota que ya tenías',
  },
  'today.first.result.via.similarity': {
    fr: 'Une note que tu avais déjà, proche par ses mots',
    en: 'A note you already had, close by its words',
    es: 'Una nota que ya tenías, cercana por sus palabras',
  },
  'today.first.result.via.internal': {
    fr: 'Deux notes de ce texte qui se répondent',
    en: 'Two notes from this text that answer each other',
    es: 'Dos notas de este texto que se responden',
  },
  'today.first.result.relation.none': {
    fr: 'Aucun lien ni tension avec tes autres notes pour l’instant.',
    en: 'No link or tension with your other notes for now.',
    es: 'Ningún enlace ni tensión con tus otras notas por ahora.',
  },
  'today.first.result.diagram.title': { fr: 'Un schéma', en: 'A diagram', es: 'Un esquema' },
  'today.first.result.diagram.action': { fr: 'Ouvrir', en: 'Open', es: 'Abrir' },
  'today.first.result.diagram.failed': {
    fr: 'Le schéma n’a pas pu être préparé cette fois.',
    en: 'The diagram could not be prepared this time.',
    es: 'No se pudo preparar el esquema esta vez.',
  },
  'today.first.result.diagram.none': {
    fr: 'Rien à mettre en schéma dans ce texte.',
    en: 'Nothing to draw in this text.',
    es: 'Nada que esquematizar en este texto.',
  },
  'today.first.error.busy': {
    fr: 'Une analyse est déjà en cours : attends qu’elle finisse.',
    en: 'An analysis is already under way: wait for it to finish.',
    es: 'Ya hay un análisis en curso: espera a que termine.',
  },
  'today.first.error.link': {
    fr: 'Ce lien ne se lit pas ({{reason}}). Colle plutôt son texte.',
    en: 'This link cannot be read ({{reason}}). Paste its text instead.',
    es: 'Este enlace no se puede leer ({{reason}}). Mejor pega su texto.',
  },
  'today.first.error.pdf': {
    fr: 'Ce PDF n’a pas pu être rangé ({{reason}}).',
    en: 'This PDF could not be stored ({{reason}}).',
    es: 'Este PDF no se pudo guardar ({{reason}}).',
  },
  'today.first.error.nothing': {
    fr: 'Rien n’a pu être écrit à partir de ce texte.',
    en: 'Nothing could be written from this text.',
    es: 'No se pudo escribir nada a partir de este texto.',
  },
  'today.first.error.other': {
    fr: 'Rien n’a pu être écrit : {{reason}}',
    en: 'Nothing could be written: {{reason}}',
    es: 'No se pudo escribir nada: {{reason}}',
  },
} as const satisfies Texts;
