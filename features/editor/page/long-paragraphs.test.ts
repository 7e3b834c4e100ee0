import { GFM, parser as markdown } from '@lezer/markdown';
import { expect, test } from 'vitest';
import { readInPieces } from './long-paragraphs.ts';

const parser = () => markdown.configure(GFM);

test.each([
  ['emphasis', 'a **b\nc** d _e\nf_ snake_case\n*g*'],
  ['a struck passage', 'a ~~b\nc~~'],
  ['code', 'a `b\nc` d\n`` ` ``'],
  ['a tag', 'a <b\nclass="x"> c <!-- d\n*e* -->'],
  ['the text of a link', '[a\n*b*](http://x.y) [[Note]]\n[[Other\nnote]]'],
  ['its address', '[a](\nhttp://x.y) *b*'],
  ['its title', '[a](<x y> "b\n*c*") *d*\n[e](x\n"f\ng")'],
  ['code that breaks up a link', '[a ` b](http://x.y)\nc ` *d*'],
  ['a link that breaks up emphasis', '*a [b*\nc](http://x.y)'],
])('%s over several lines is found as in one piece', (_name, text) => {
  const found = readInPieces(parser(), 1).parseInline(text, 7);
  expect(found).toEqual(parser().parseInline(text, 7));
});

test('a long list is read in short pieces', () => {
  const plain = parser();
  const lengths: number[] = [];
  const parseInline = plain.parseInline.bind(plain);
  plain.parseInline = (text, offset) => {
    lengths.push(text.length);
    return parseInline(text, offset);
  };
  const line =
    '- [x] 2 * 3 of [[Tea]], see [a page](http://x.y/a_b) or [b](my file.md), `<br>` **c**\n';
  readInPieces(plain).parseInline(line.repeat(500), 0);
  expect(Math.max(...lengths)).toBeLessThan(1200);
});
