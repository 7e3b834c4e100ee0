// Which sentences of a note are worth a card: definitions, contrasts, figures.

const LETTER = '[\\p{L}\\p{N}]';

function phrase(...alternatives: string[]): RegExp {
  return new RegExp(`(?<!${LETTER})(?:${alternatives.join('|')})(?!${LETTER})`, 'iu');
}

const DEFINITION = phrase(
  'est',
  'sont',
  'signifie',
  'd[ée]signe',
  'consiste\\s+à',
  'se\\s+d[ée]finit',
);
const CONTRAST = new RegExp(
  [
    phrase('paradoxalement', 'pourtant', 'en\\s+r[ée]alit[ée]', 'contrairement\\s+à').source,
    `(?<!${LETTER})alors\\s+qu[e'’]`,
    `(?<!${LETTER})à\\s+l['’ı]\\s*inverse`,
  ].join('|'),
  'iu',
);
const FIGURE = new RegExp(`(?<!${LETTER})\\d+(?:[.,]\\d+)?(?:\\s*%|(?!${LETTER}))`, 'u');

export const isDefinitionSentence = (sentence: string) => DEFINITION.test(sentence);
export const hasContrastMarker = (sentence: string) => CONTRAST.test(sentence);
export const hasFigure = (sentence: string) => FIGURE.test(sentence);

const EXCERPT = 1200; // characters
const MOST_PASSAGES = 12;

export interface FlashcardNote {
  title: string;
  path: string;
  content: string;
}

/** What the model is asked for the cards of one note. */
export function buildFlashcardUserPrompt(
  { title, path, content }: FlashcardNote,
  max: number,
  passages: readonly string[] = [],
): string {
  const candidates = passages
    .slice(0, MOST_PASSAGES)
    .map((passage, index) => `[${index + 1}] ${passage}`);
  return [
    `Note : ${title}`,
    `Chemin : ${path}`,
    `N (max) : ${max}`,
    '',
    'Passages candidats (triés par score décroissant) :',
    '',
    ...(candidates.length > 0 ? candidates : [content.slice(0, EXCERPT)]),
    '',
    'Génère le JSON.',
  ].join('\n');
}

/** A whole number within bounds; what is no number gives the default. */
export function clampInt(value: unknown, fallback: number, min: number, max: number): number {
  if (typeof value !== 'number' || !Number.isFinite(value)) return fallback;
  return Math.min(max, Math.max(min, Math.floor(value)));
}
