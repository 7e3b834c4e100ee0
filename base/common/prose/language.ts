// In which language a text is written, as far as its smallest words tell.

export type OcrLanguage = 'fra' | 'eng' | 'spa';

const STOP_WORDS: readonly (readonly [OcrLanguage, ReadonlySet<string>])[] = [
  [
    'fra',
    words(
      'des est une et qui dans pour pas sur au aux du nous vous mais avec ce cette il elle sont ou',
    ),
  ],
  [
    'eng',
    words('the and of to is that in for with it you are this be not have was from what where how'),
  ],
  ['spa', words('el los las del por una con para es al lo como pero mas muy sin esta este sus')],
];

/** For texts read from images. Null where the evidence is weak. */
export function detectOcrLanguage(text: string): OcrLanguage | null {
  const plain = text
    .toLowerCase()
    .normalize('NFD')
    .replace(/[\u0300-\u036f]/g, '');
  const found = plain.match(/[a-z]+/g) ?? [];
  const counts = STOP_WORDS.map(([language, known]) => ({
    language,
    count: found.filter((word) => known.has(word)).length,
  })).sort((a, b) => b.count - a.count);
  const [first, second] = counts;
  return first!.count >= 4 && first!.count >= 2 * second!.count ? first!.language : null;
}

/** French for any language that has no data of its own. */
export function ocrLanguageCode(language: string | null | undefined): OcrLanguage {
  if (language === 'en') return 'eng';
  return language === 'es' ? 'spa' : 'fra';
}

function words(list: string): ReadonlySet<string> {
  return new Set(list.split(' '));
}
