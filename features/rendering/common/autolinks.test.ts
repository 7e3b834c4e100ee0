import { expect, test } from 'vitest';
import { findAutolinks } from './autolinks.ts';

/** Each address as it shows, and where it leads. */
test.each<[string, [string, string | undefined][]]>([
  ['see www.a.fr.', [['www.a.fr', 'http://www.a.fr']]],
  [
    '(https://a.fr/x) https://a.fr/x_(y)!?',
    [
      ['https://a.fr/x', 'https://a.fr/x'],
      ['https://a.fr/x_(y)', 'https://a.fr/x_(y)'],
    ],
  ],
  [
    'https://a.fr/x&copy; https://a.fr:80/x',
    [
      ['https://a.fr/x', 'https://a.fr/x'],
      ['https://a.fr', 'https://a.fr'],
    ],
  ],
  ['https://localhost HTTPS://a.fr xhttps://a.fr https://a.b_c.fr', []],
  [
    '**https://a.fr** _https://a.fr_ éhttps://a.fr',
    Array(3).fill(['https://a.fr', 'https://a.fr']),
  ],
  ['a.b+c@d.fr. a@b.fr- a@b', [['a.b+c@d.fr', 'mailto:a.b+c@d.fr']]],
  [
    'mailto:a@b.fr xmpp:a@b.fr/c',
    [
      ['mailto:a@b.fr', 'mailto:a@b.fr'],
      ['xmpp:a@b.fr/c', undefined],
    ],
  ],
  [
    '<HTTPS://a.fr> <a@b.fr> <javascript:a> <a:b>',
    [
      ['HTTPS://a.fr', 'HTTPS://a.fr'],
      ['a@b.fr', 'mailto:a@b.fr'],
      ['javascript:a', undefined],
    ],
  ],
])('addresses of %j', (text, links) => {
  const found = findAutolinks(text).map(({ html }) => [
    />([^<]*)</.exec(html)?.[1],
    /href="([^"]*)"/.exec(html)?.[1],
  ]);
  expect(found).toEqual(links.map(([shown, href]) => [shown, href]));
});
