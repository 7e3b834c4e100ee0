// Why a PDF could not be read. Inside the main process each reason is, or begins with, its French text.

import type { Texts } from '#contract/texts/languages.ts';

export const PDF_TEXTS = {
  'pdf.error.unreadable': {
    fr: 'PDF illisible, endommagé ou trop complexe. Essayez un document plus petit.',
    en: 'The PDF is unreadable, damaged or too complex. Try a smaller document.',
    es: 'El PDF es ilegible, está dañado o es demasiado complejo. Prueba con un documento más pequeño.',
  },
  'pdf.error.locked': {
    fr: 'Ce PDF est protégé par un mot de passe. Enregistre une copie sans mot de passe, puis réessaie avec elle.',
    en: 'This PDF is locked by a password. Save a copy without a password, then try again with that one.',
    es: 'Este PDF está protegido con contraseña. Guarda una copia sin contraseña e inténtalo de nuevo con ella.',
  },
  'pdf.error.tooLarge': {
    fr: 'PDF trop volumineux',
    en: 'The PDF is too large (50 MB at most)',
    es: 'El PDF es demasiado grande (máximo 50 MB)',
  },
  'pdf.error.busy': {
    fr: 'Deux PDF sont déjà en cours de traitement. Réessayez dans un instant.',
    en: 'Two PDFs are being read already. Try again in a moment.',
    es: 'Ya se están leyendo dos PDF. Inténtalo de nuevo en un momento.',
  },
  'pdf.error.memory': {
    fr: 'Le PDF dépasse la limite de mémoire (512 Mo).',
    en: 'The PDF needs more than 512 MB of memory.',
    es: 'El PDF necesita más de 512 MB de memoria.',
  },
  'pdf.error.time': {
    fr: 'Le PDF dépasse le délai de traitement (30 secondes).',
    en: 'The PDF takes longer than 30 seconds to read.',
    es: 'El PDF tarda más de 30 segundos en leerse.',
  },
  'pdf.error.interrupted': {
    fr: 'Le traitement du PDF a été interrompu. Le document original est conservé.',
    en: 'Reading the PDF was interrupted. The document itself is unchanged.',
    es: 'Se interrumpió la lectura del PDF. El documento original se conserva.',
  },
} satisfies Texts;
