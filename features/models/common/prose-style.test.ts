import { expect, test } from 'vitest';
import { lintProse, type ProseKind, proseStyleRules } from './prose-style.ts';

test.each<[ProseKind, string, string[]]>([
  ['rewrite', 'Un texte — net.', ['em_dash:—']],
  ['rewrite', '`a — b` [[c — d]] « e — f »\n> g — h\n```\ni — j\n```\nhttps://k—l', []],
  ['rewrite', "It's not the price, it's the time.", ["not_x_its_y:It's not the price, it's"]],
  ['rewrite', "It's not the price. Now it's time.", []],
  [
    'rewrite',
    'Ce n’est pas un outil, c’est un métier.',
    ['not_x_its_y_fr:Ce n’est pas un outil, c’est'],
  ],
  ['rewrite', 'A robust, crucial plan.', []],
  [
    'public-writing',
    'A robust plan. De plus, essentiellement.',
    ['ai_words_en:robust', 'ai_words_fr:De plus,'],
  ],
  ['public-writing', 'Fragile things, not robust ones.', []],
  [
    'public-writing',
    'Simple. Rapide. Local.\nUn. Deux.',
    ['triplet_fragments:Simple. Rapide. Local.'],
  ],
])('%s: %j', (kind, text, hits) => {
  expect(lintProse(text, { kind }).map(({ rule, excerpt }) => `${rule}:${excerpt}`)).toEqual(hits);
});

test('names and the opening of a video may use what is else avoided', () => {
  const text = 'Here’s the truth about Seamless Pay.\n\nHere’s the truth about seamless.';
  const options = {
    kind: 'public-writing',
    protectedTerms: ['seamless pay'],
    videoHook: true,
  } as const;
  expect(lintProse(text, options).map(({ index }) => index)).toEqual([38, 61]);
});

test('the rules end with those of the kind', () => {
  expect(proseStyleRules('rewrite').split('\n').at(-1)).toMatch(/^RÉÉCRITURE/);
});
