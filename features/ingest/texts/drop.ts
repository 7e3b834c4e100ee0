// Files that are dropped on the window, and what becomes of them.

import type { Texts } from '#contract/texts/languages.ts';

export const DROP_TEXTS = {
  'ingest.dz.title': {
    fr: 'Déposer pour analyser',
    en: 'Drop to analyse',
    es: 'Suelta para analizar',
  },
  'ingest.dz.sub': {
    fr: "Le document s'ouvre dans le flux d'analyse · {{types}}",
    en: 'The document opens in the analysis flow · {{types}}',
    es: 'El documento se abre en el flujo de análisis · {{types}}',
  },
  'ingest.drop.unsupported': {
    fr: 'Fichier non pris en charge : {{ext}}',
    en: 'Unsupported file: {{ext}}',
    es: 'Archivo no compatible: {{ext}}',
  },
  'ingest.drop.supported': {
    fr: 'ORVANE analyse les fichiers {{types}}.',
    en: 'ORVANE analyses {{types}} files.',
    es: 'ORVANE analiza los archivos {{types}}.',
  },
  'ingest.drop.skipped': {
    fr: '{{n}} fichier(s) du lot non analysé(s)',
    en: '{{n}} file(s) of the batch not analysed',
    es: '{{n}} archivo(s) del lote sin analizar',
  },
  'ingest.drop.tooBig': {
    fr: 'PDF trop volumineux : {{mb}} Mo (maximum {{max}} Mo)',
    en: 'PDF too large: {{mb}} MB (maximum {{max}} MB)',
    es: 'PDF demasiado grande: {{mb}} MB (máximo {{max}} MB)',
  },
  'ingest.drop.stored.one': {
    fr: 'Fichier rangé',
    en: 'File stored',
    es: 'Archivo guardado',
  },
  'ingest.drop.stored.many': {
    fr: '{{n}} fichiers rangés',
    en: '{{n}} files stored',
    es: '{{n}} archivos guardados',
  },
  'ingest.drop.renamed': {
    fr: 'Nom déjà pris — rangé sous {{name}}',
    en: 'Name already taken — stored as {{name}}',
    es: 'Nombre ya usado — guardado como {{name}}',
  },
  'ingest.drop.renamedN': {
    fr: '{{n}} noms déjà pris — dont {{name}}',
    en: '{{n}} names already taken — {{name}} among them',
    es: '{{n}} nombres ya usados — entre ellos {{name}}',
  },
  'ingest.drop.dismissed': {
    fr: '{{n}} document(s) retiré(s) de « documents non analysés »',
    en: '{{n}} document(s) removed from “documents not analysed”',
    es: '{{n}} documento(s) quitado(s) de «documentos sin analizar»',
  },
  'ingest.drop.storeFailed': {
    fr: 'Échec pour {{n}} fichier(s)',
    en: '{{n}} file(s) failed',
    es: 'Error con {{n}} archivo(s)',
  },
  'ingest.drop.inbox.saved.one': {
    fr: 'Note déposée dans l’Inbox',
    en: 'Note added to the Inbox',
    es: 'Nota añadida al Inbox',
  },
  'ingest.drop.inbox.saved.many': {
    fr: '{{n}} notes déposées dans l’Inbox',
    en: '{{n}} notes added to the Inbox',
    es: '{{n}} notas añadidas al Inbox',
  },
  'ingest.drop.inbox.failed': {
    fr: 'Échec pour {{n}} fichier(s)',
    en: '{{n}} file(s) failed',
    es: 'Error con {{n}} archivo(s)',
  },
  'drop.choice.aria': {
    fr: 'Que faire du fichier déposé ?',
    en: 'What should happen to the dropped file?',
    es: '¿Qué hacer con el archivo soltado?',
  },
  'drop.choice.tag': { fr: 'Dépôt', en: 'Drop', es: 'Archivo soltado' },
  'drop.choice.files': {
    fr: '{{n}} fichiers déposés',
    en: '{{n}} files dropped',
    es: '{{n}} archivos soltados',
  },
  'drop.choice.what': { fr: 'Que faire ?', en: 'What should happen?', es: '¿Qué hacer?' },
  'drop.choice.analyze': { fr: 'Analyser', en: 'Analyse', es: 'Analizar' },
  'drop.choice.store': { fr: 'Ranger tel quel', en: 'Store as it is', es: 'Guardar tal cual' },
  'drop.choice.analyze.desc': {
    fr: "ORVANE lit le document, le découpe en notes atomiques et en tire des flashcards. Le fichier d'origine reste dans le vault.",
    en: 'ORVANE reads the document, splits it into atomic notes and draws flashcards from it. The original file stays in the vault.',
    es: 'ORVANE lee el documento, lo divide en notas atómicas y saca tarjetas. El archivo original se queda en el vault.',
  },
  'drop.choice.analyze.unavailable': {
    fr: "L'analyse ne sait traiter que les fichiers {{types}}.",
    en: 'Only {{types}} files can be analysed.',
    es: 'Solo se pueden analizar archivos {{types}}.',
  },
  'drop.choice.where': { fr: 'Où le ranger', en: 'Where to store it', es: 'Dónde guardarlo' },
  'drop.choice.dest.inbox': { fr: 'Inbox', en: 'Inbox', es: 'Inbox' },
  'drop.choice.dest.resources': { fr: 'Ressources', en: 'Resources', es: 'Recursos' },
  'drop.choice.dest.loading': {
    fr: 'Lecture des dossiers du vault…',
    en: 'Reading the folders of the vault…',
    es: 'Leyendo las carpetas del vault…',
  },
  'drop.choice.dest.failed': {
    fr: "Impossible de lire les dossiers du vault : le rangement est indisponible pour l'instant.",
    en: 'The folders of the vault cannot be read: storing is unavailable for now.',
    es: 'No se pueden leer las carpetas del vault: por ahora no se puede guardar.',
  },
  'drop.choice.store.desc': {
    fr: 'Le fichier est copié dans le vault, sans aucun traitement : destination {{dest}}.',
    en: 'The file is copied into the vault as it is: destination {{dest}}.',
    es: 'El archivo se copia en el vault tal cual: destino {{dest}}.',
  },
  'drop.choice.sub': { fr: 'Sous-dossier', en: 'Subfolder', es: 'Subcarpeta' },
  'drop.choice.sub.placeholder': {
    fr: 'Facultatif — un dossier existant ou un nouveau',
    en: 'Optional — an existing folder or a new one',
    es: 'Opcional — una carpeta existente o nueva',
  },
  'drop.choice.name': { fr: 'Nom du fichier', en: 'File name', es: 'Nombre del archivo' },
  'drop.choice.hint.cancel': { fr: 'annuler', en: 'cancel', es: 'cancelar' },
  'drop.choice.hint.ok': { fr: 'valider', en: 'confirm', es: 'confirmar' },
  'drop.choice.confirm': { fr: 'Continuer', en: 'Continue', es: 'Continuar' },
} as const satisfies Texts;
