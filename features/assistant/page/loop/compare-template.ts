// The shape of an answer that compares two notes.

import { foldForMatch } from '#base/common/prose/fold.ts';
import { markdownHeadings } from '#base/common/prose/markdown-lines.ts';
import { translateIn } from '#base/page/i18n.ts';
import type { Language } from '#contract/texts/languages.ts';
import { kivoText } from '../kivo-text.ts';

export type Pair = readonly [string, string];

const LEAST_LETTERS = 12;

export function compareTemplate(lang: Language, [a, b]: Pair): string {
  const say = (key: string) => kivoText(lang, `kivoPlan.compare.${key}`);
  return [
    say('intro'),
    ...[`## [[${a}]]`, say('essentials')],
    ...[`## [[${b}]]`, say('essentials')],
    ...[`## ${say('common')}`, `## ${say('differ')}`],
    ...[`## ${say('tension')}`, say('tensionHint')],
    ...[`## ${say('use')}`, say('useHint')],
    say('ground'),
  ].join('\n');
}

/** Whether an answer names both notes and says what stands between them. */
export function compareTemplateKept(answer: string, lang: Language, pair: Pair): boolean {
  const folded = foldForMatch(answer);
  if (!pair.every((name) => folded.includes(`[[${foldForMatch(name)}`))) return false;
  const wanted = foldForMatch(translateIn(lang, 'kivoPlan.compare.tension'));
  const headings = markdownHeadings(folded);
  const at = headings.findIndex(({ title }) => title.includes(wanted));
  if (at === -1) return false;
  const body = folded.slice(headings[at]!.end, headings[at + 1]?.start);
  return (body.match(/[a-z0-9]/g)?.length ?? 0) >= LEAST_LETTERS;
}
