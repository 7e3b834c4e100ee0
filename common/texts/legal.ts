// Legal documents and their acceptance.

import type { Texts } from './lookup.ts';

/**
 * These are the names of the documents, not their contents. The French terms stand in double
 * quotes because their straight apostrophe would end a single-quoted string.
 */
export const LEGAL_TEXTS = {
  'legal.doc.license': { fr: 'Licence', en: 'License', es: 'Licencia' },
  'legal.doc.privacy': {
    fr: 'Politique de confidentialité',
    en: 'Privacy policy',
    es: 'Política de privacidad',
  },
  'legal.doc.terms': {
    fr: "Conditions Générales d'Utilisation",
    en: 'Terms of use',
    es: 'Condiciones generales de uso',
  },
  'legal.doc.refund': {
    fr: 'Politique de remboursement',
    en: 'Refund policy',
    es: 'Política de reembolso',
  },
  'legal.doc.notices': {
    fr: 'Mentions tierces',
    en: 'Third-party notices',
    es: 'Avisos de terceros',
  },
} as const satisfies Texts;
