// Spellings of one word in French, English and Spanish: philosophie and philosophy, musique and music.

/** Endings that change from one language or number to the other. */
const SUFFIX_VARIANTS = new Set(
  ['e ', 's ', 'es s', 'ie y', 'ia y', 'que c', 'eur or', 'ire ry'].flatMap((pair) => {
    const [a, b] = pair.split(' ');
    return [`${a} ${b}`, `${b} ${a}`];
  }),
);

/**
 * Whether two words are spellings of one. Short words never are, since too many of them differ by a
 * letter; nor does a vowel swap count when `vowels` is false.
 */
export function areEquivalentWords(a: string, b: string, { vowels = true } = {}): boolean {
  if (a === b) return true;
  if (Math.min(a.length, b.length) < 6) return false;
  return (vowels && differByOneVowel(a, b)) || areSuffixVariants(a, b);
}

function areSuffixVariants(a: string, b: string): boolean {
  let shared = 0;
  while (shared < a.length && a[shared] === b[shared]) shared++;
  return shared >= 4 && SUFFIX_VARIANTS.has(`${a.slice(shared)} ${b.slice(shared)}`);
}

function differByOneVowel(a: string, b: string): boolean {
  if (a.length !== b.length) return false;
  const differing = [...a].flatMap((letter, i) => (letter === b[i] ? [] : [letter + b[i]]));
  return differing.length === 1 && /^[aeiouy]{2}$/.test(differing[0]!);
}
