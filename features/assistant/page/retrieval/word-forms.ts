// Finds notes that say the words of a question in another form. The plain search finds whole words
// only: without this, "midge season" misses the note that warns of midges.

import { STOP_WORDS } from '#base/common/prose/words/stop-words.ts';
import { scopeTerms } from '../request/terms.ts';

/** One and many, in French, English and Spanish, and what somebody is doing. */
const ENDINGS: readonly (readonly [ending: RegExp, other: string])[] = [
  [/s$/, ''],
  [/es$/, ''],
  [/ies$/, 'y'],
  [/aux$/, 'al'],
  [/ing$/, ''],
  [/(?<![sxz])$/, 's'],
];
/** A shorter word is mostly another one. */
const LEAST_LENGTH = 4;

type Search<Hit> = (query: string, count: number) => Promise<readonly Hit[]>;

/** What the question finds as it stands comes first; other forms only fill the places that are left. */
export async function searchInAllForms<Hit extends { path: string }>(
  search: Search<Hit>,
  query: string,
  count: number,
): Promise<readonly Hit[]> {
  const found = await search(query, count);
  const forms = found.length < count ? otherForms(query) : '';
  if (forms === '') return found;
  const known = new Set(found.map(({ path }) => path));
  const others = await search(forms, count);
  return [...found, ...others.filter(({ path }) => !known.has(path))].slice(0, count);
}

function otherForms(query: string): string {
  const words = scopeTerms(query).filter((word) => !STOP_WORDS.has(word));
  const forms = words.flatMap((word) =>
    ENDINGS.filter(([ending]) => ending.test(word)).map(([ending, other]) =>
      word.replace(ending, other),
    ),
  );
  return [...new Set(forms)].filter(({ length }) => length >= LEAST_LENGTH).join(' ');
}
