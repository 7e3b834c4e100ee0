// What kind of source a text is: the kind decides how its notes are built.

import { cutText } from '#base/common/prose/cuts.ts';
import type { Language } from '#contract/texts/languages.ts';
import { parseJsonObjectLoose } from '#features/models/common/json-lenient.ts';
import { outputLanguageDirective } from '#features/models/common/output-language.ts';
import type { NoteArchetype } from './note-templates.ts';

/** In this order an answer is searched for them. */
export const SOURCE_TYPES = ['book', 'article', 'course', 'other'] as const;

export type SourceType = (typeof SOURCE_TYPES)[number];

export interface SourceSample {
  text?: string | undefined;
  title?: string | undefined;
  author?: string | undefined;
  /** How an earlier try had the text. */
  former?: string | undefined;
}

const SAMPLE_CHARS = 3000;

const COVERS: Readonly<Record<SourceType, string>> = {
  book: 'livre, ebook, chapitre de livre, essai long, monographie.',
  article: 'article de presse/blog, papier académique, newsletter, page web éditoriale, billet.',
  course:
    'cours, tutoriel, transcription de vidéo/conférence/podcast pédagogique, support de formation, contenu structuré en leçons/étapes.',
  other: 'tout le reste (note personnelle, extrait ambigu, données brutes).',
};

export function sourceTypePrompt(lang: Language): string {
  return [
    'Tu classes une SOURCE de connaissance en un seul type, pour router son atomisation.',
    [
      'Types possibles (réponds avec EXACTEMENT un de ces mots-clés en anglais) :',
      ...SOURCE_TYPES.map((type) => `- "${type}": ${COVERS[type]}`),
    ].join('\n'),
    outputLanguageDirective(lang),
    'Réponds STRICTEMENT en JSON valide, sans markdown ni backticks, format EXACT :\n{"type":"book"}',
    'Aucune explication. Juste le JSON avec la clé "type".',
  ].join('\n\n');
}

export function sourceTypeSample({ title, author, text }: SourceSample): string {
  return [
    title && `TITRE: ${title}`,
    author && `AUTEUR: ${author}`,
    text && `EXTRAIT:\n${cutText(text.trim(), SAMPLE_CHARS)}`,
  ]
    .filter(Boolean)
    .join('\n\n');
}

export function parseSourceType(answer: string): SourceType {
  const named = String(parseJsonObjectLoose(answer)?.type ?? '')
    .trim()
    .toLowerCase();
  const isIn = (type: SourceType) => new RegExp(`\\b${type}\\b`, 'i').test(answer);
  return SOURCE_TYPES.find((type) => type === named) ?? SOURCE_TYPES.find(isIn) ?? 'other';
}

export interface SourceRoute {
  archetype: NoteArchetype;
  kind: 'book' | 'article';
}

/** `usual` is the kind of notes that the user has chosen. */
export function routeSourceType(type: SourceType, usual: NoteArchetype): SourceRoute {
  if (type === 'course') return { archetype: 'systemic', kind: 'book' };
  if (type === 'other') return { archetype: usual, kind: 'article' };
  return { archetype: 'deep', kind: type };
}
