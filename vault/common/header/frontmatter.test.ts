import { describe, expect, test } from 'vitest';
import {
  frontmatterBody,
  frontmatterSpan,
  frontmatterStartIn,
  frontmatterYaml,
  isFrontmatterDamaged,
  repairFrontmatter,
} from './frontmatter.ts';

test.each([
  ['a header', '---\ntitle: A\n---\nbody', 'ok', 'title: A', 'body'],
  ['an empty header', '---\n---\nbody', 'ok', '', 'body'],
  ['a header and nothing else', '---\na: 1\n---', 'ok', 'a: 1', ''],
  ['a Windows note', '\uFEFF---\r\na: 1\r\n---\r\nbody', 'ok', 'a: 1', 'body'],
  ['blanks behind the closing fence', '---\na: 1\n--- \t\nbody', 'ok', 'a: 1', 'body'],
  ['a comment first', '---\n# Notes\na: 1\n---\nbody', 'ok', '# Notes\na: 1', 'body'],
  ['keys with quotes and blanks', '---\n"a: b" : 1\nmy key: 2\n---\nx', 'ok', undefined, 'x'],
  ['a fence glued to a heading', '---\na: 1\n---## Part\nx', 'fused', 'a: 1', '## Part\nx'],
  ['a fence glued to a list', '---\na: 1\n---- item\nx', 'fused', 'a: 1', '- item\nx'],
  ['a rule above a heading', '---\n## Part\n---\nx', 'none', null, undefined],
  ['a rule above prose', '---\nAt 10:30 we met.\n---\nx', 'none', null, undefined],
  ['a rule above an address', '---\nhttps://a.b\n---\nx', 'none', null, undefined],
  ['blanks behind the opening fence', '--- \na: 1\n---\nx', 'none', null, undefined],
  ['only a fence', '---', 'none', null, undefined],
  ['four hyphens at the end', '---\na: 1\n----\nx', 'malformed', null, undefined],
  ['no end', '---\na: 1\nb: 2\n', 'malformed', null, undefined],
  ['an end only behind prose', '---\na: 1\nA sentence.\n---\nx', 'malformed', null, undefined],
])('%s', (_case, text, kind, yaml, body) => {
  expect(frontmatterSpan(text).kind).toBe(kind);
  if (yaml !== undefined) expect(frontmatterYaml(text)).toBe(yaml);
  expect(frontmatterBody(text)).toBe(body ?? text);
});

test('a header ends within 200 lines, and a scan within 16,384 characters', () => {
  const keys = (count: number) => `---\n${'k: v\n'.repeat(count)}---\nx`;
  expect(frontmatterSpan(keys(199))).toMatchObject({ kind: 'ok', closeLine: 200 });
  expect(frontmatterSpan(keys(200))).toMatchObject({ kind: 'malformed', reason: 'too-long' });
  const long = (length: number) => `---\nk: ${'v'.repeat(length)}\n---\nx`;
  expect(frontmatterSpan(long(16_380)).kind).toBe('ok');
  expect(frontmatterSpan(long(16_381)).kind).toBe('malformed');
});

test('while a first key is being typed, the probable closing fence is known', () => {
  expect(frontmatterSpan('---\ntit\n---\nx')).toMatchObject({ kind: 'none', tolerantClose: 8 });
  expect(frontmatterSpan('---\ntit\nx')).toMatchObject({ kind: 'none', tolerantClose: -1 });
});

describe('repair', () => {
  test.each([
    [
      'sets a glued fence apart',
      '---\ntitle: X\n---## Part\ntext',
      '---\ntitle: X\n---\n## Part\ntext',
      [],
    ],
    [
      'puts in a missing fence and leaves a later rule in the body',
      '---\na: 1\n\nA sentence.\n---\nx',
      '---\na: 1\n---\n\nA sentence.\n---\nx',
      [],
    ],
    [
      'brings stray provenance lines back',
      '---\r\na: 1\r\nA sentence.\r\norigin: ai\r\nrole: work\r\n---\r\nx',
      '---\r\na: 1\r\norigin: ai\r\nrole: work\r\n---\r\nA sentence.\r\n---\r\nx',
      ['origin: ai', 'role: work'],
    ],
    [
      'doubles no provenance line',
      '---\norigin: human\nA sentence.\norigin: ai\n---\nx',
      '---\norigin: human\n---\nA sentence.\norigin: ai\n---\nx',
      [],
    ],
  ])('%s', (_case, text, repaired, movedLines) => {
    expect(isFrontmatterDamaged(text)).toBe(true);
    expect(repairFrontmatter(text)).toMatchObject({ text: repaired, movedLines });
    expect(repairFrontmatter(repaired)).toBeNull();
  });

  test('loses no line of any text', () => {
    const lines = ['---', '--- ', '----', '---x', 'a: 1', 'role: work', 'origin: ai', '', 'So.'];
    let seed = 7;
    const random = (below: number) => (seed = (seed * 48_271) % 2_147_483_647) % below;
    for (let round = 0; round < 5_000; round++) {
      const noteLines = Array.from({ length: random(9) }, () => lines[random(lines.length)]);
      const text = ['---', 'a: 1', ...noteLines].join('\n');
      const repair = repairFrontmatter(text);
      if (repair === null) continue;
      const letters = (text: string) => text.replaceAll(/[-\n]/g, '').split('').sort().join('');
      expect(letters(repair.text), text).toBe(letters(text));
      expect(frontmatterSpan(repair.text).kind, text).toBe('ok');
    }
  });
});

test('finds the header behind the chatter of a language model', () => {
  expect(frontmatterStartIn('Here it is:\n\n---\na: 1\n---\nx')).toBe(13);
  expect(frontmatterStartIn(`${'.\n'.repeat(40)}---\na: 1\n---\nx`)).toBe(-1);
  expect(frontmatterStartIn('Here:\n---\na: 1\n---x')).toBe(-1);
});
