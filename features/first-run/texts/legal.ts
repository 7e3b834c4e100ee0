// Legal documents and their acceptance.

import type { Texts } from '#contract/texts/languages.ts';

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
  'legal.gate.title': { fr: 'Avant de commencer', en: 'Before you begin', es: 'Antes de empezar' },
  'legal.gate.subtitle': {
    fr: "Merci de consulter et d'accepter nos Conditions Générales d'Utilisation et notre Politique de confidentialité pour continuer.",
    en: 'Please read and accept our Terms of use and our Privacy policy to go on.',
    es: 'Lee y acepta nuestras Condiciones generales de uso y nuestra Política de privacidad para continuar.',
  },
  'legal.gate.checkbox': {
    fr: "J'ai lu et j'accepte les {{terms}} et la {{privacy}}.",
    en: 'I have read and accept the {{terms}} and the {{privacy}}.',
    es: 'He leído y acepto las {{terms}} y la {{privacy}}.',
  },
  'legal.gate.linkTerms': {
    fr: "Conditions Générales d'Utilisation",
    en: 'Terms of use',
    es: 'Condiciones generales de uso',
  },
  'legal.gate.linkPrivacy': {
    fr: 'Politique de confidentialité',
    en: 'Privacy policy',
    es: 'Política de privacidad',
  },
  'legal.gate.accept': {
    fr: 'Accepter et continuer',
    en: 'Accept and continue',
    es: 'Aceptar y continuar',
  },
  'legal.viewer.langGroup': { fr: 'Langue', en: 'Language', es: 'Idioma' },
  'legal.viewer.lang.en': { fr: 'English', en: 'English', es: 'English' },
  'legal.viewer.lang.fr': { fr: 'Français', en: 'Français', es: 'Français' },
  'legal.viewer.lang.es': { fr: 'Español', en: 'Español', es: 'Español' },
  'legal.viewer.loading': { fr: 'Chargement…', en: 'Loading…', es: 'Cargando…' },
  'legal.viewer.error': {
    fr: 'Impossible de charger ce document.',
    en: 'This document could not be loaded.',
    es: 'No se pudo cargar este documento.',
  },
  'legal.viewer.retry': { fr: 'Réessayer', en: 'Try again', es: 'Reintentar' },
} as const satisfies Texts;
