// The legal documents that come with the application, and the terms now in force.

import type { Language } from '#contract/texts/languages.ts';

export const LEGAL_DOC_IDS = ['license', 'privacy', 'terms', 'refund', 'notices'] as const;

export type LegalDocId = (typeof LEGAL_DOC_IDS)[number];

export const LEGAL_DOC_LABEL_KEYS: Readonly<Record<LegalDocId, string>> = {
  license: 'legal.doc.license',
  privacy: 'legal.doc.privacy',
  terms: 'legal.doc.terms',
  refund: 'legal.doc.refund',
  notices: 'legal.doc.notices',
};

/** Also the date of their last update. Users accept each version anew. */
export const TERMS_VERSION = '2026-11-05';

export function isTranslatedLegalDoc(id: LegalDocId): boolean {
  return id !== 'notices';
}

/** The language in which a document is shown to someone who reads `language`. */
export function legalDocLanguage(id: LegalDocId, language: Language): Language {
  return isTranslatedLegalDoc(id) ? language : 'en';
}
