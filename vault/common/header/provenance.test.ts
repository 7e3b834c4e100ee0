import { describe, expect, test } from 'vitest';
import type { WriteContext } from '../registry/write-context.ts';
import { frontmatterBody, repairFrontmatter } from './frontmatter.ts';
import {
  type HeaderMap,
  isMeaningfulHumanEdit,
  matchesProvenanceView,
  resolveProvenance,
  stampProvenance,
} from './provenance.ts';

const editor: WriteContext = { actor: 'user', tool: 'editor' };
const kivo: WriteContext = { actor: 'kivo', tool: 'chat' };

test.each<[path: string, header: HeaderMap, role: string, origin: string]>([
  ['Thoughts/a.md', {}, 'thought', 'human'],
  ['10. Templates/a.md', {}, 'system', 'human'],
  ['x/Pie\u0300ces jointes/a.md', {}, 'system', 'human'],
  ['_INDEX.md', {}, 'system', 'ai'],
  ['sub/_INDEX.md', {}, 'system', 'human'],
  ['_wiki/a.md', {}, 'system', 'ai'],
  ['.orvane/pages/a.md', {}, 'work', 'ai'],
  ['01 - Chats\\a.md', {}, 'work', 'ai'],
  ['a.md', { type: 'kivo-chat' }, 'work', 'ai'],
  ['a.md', { source: 'orvane-capture' }, 'thought', 'human'],
  ['a.md', { source: 'web' }, 'resource', 'ai'],
  ['a.md', { type: 'note', kind: 'atom' }, 'thought', 'human'],
  ['_wiki/a.md', { role: 'thought', origin: 'mixed' }, 'thought', 'mixed'],
])('%s with %j is a note of role %s and origin %s', (path, header, role, origin) => {
  expect(resolveProvenance(path, header)).toMatchObject({ role, origin });
});

test('the view of own thoughts hides what the assistant wrote', () => {
  expect(matchesProvenanceView('thought', 'a.md', {})).toBe(true);
  expect(matchesProvenanceView('thought', 'a.md', { origin: 'ai' })).toBe(false);
});

describe('a meaningful edit', () => {
  const body = (length: number) =>
    'ab cd '
      .repeat(length)
      .slice(0, length - 1)
      .concat('.');
  test.each([
    ['15 characters more in 300', body(300), `x${'y'.repeat(14)}${body(300)}`, false],
    ['25 characters more in 300', body(300), `x${'y'.repeat(24)}${body(300)}`, true],
    ['40 characters more in 1,000', body(1000), `${'y'.repeat(40)}${body(1000)}`, false],
    ['other line breaks', body(300), body(300).replaceAll(' ', '\n  \u00A0'), false],
    [
      'another header',
      `---\na: 1\n---\n${body(300)}`,
      `---\nb: ${body(99)}\n---\n${body(300)}`,
      false,
    ],
  ])('%s: %3$s', (_case, before, after, meaningful) => {
    expect(isMeaningfulHumanEdit(before, after)).toBe(meaningful);
  });

  test('is one of 20 single-character changes, wherever they lie', () => {
    let seed = 11;
    const random = (below: number) => (seed = (seed * 48_271) % 2_147_483_647) % below;
    for (let round = 0; round < 1500; round++) {
      const letters = Array.from({ length: 60 + random(60) }, () => 'ab \n'[random(4)]!);
      const changed = [...letters];
      for (let change = 0; change < 15 + random(25); change++) {
        changed.splice(
          random(changed.length),
          random(2),
          ...(random(3) ? ['ab \n'[random(4)]!] : []),
        );
      }
      const [a, b] = [letters.join(''), changed.join('')];
      expect(isMeaningfulHumanEdit(a, b), `${a} ${b}`).toBe(
        editDistance(squeeze(a), squeeze(b)) >= 20,
      );
    }
  });

  test('is decided fast in a long note', () => {
    const text = Array.from({ length: 60_000 }, (_, index) => `w${index % 977}`).join(' ');
    const started = performance.now();
    isMeaningfulHumanEdit(text, text.replaceAll('1', '2'));
    expect(performance.now() - started).toBeLessThan(10_000);
  });
});

describe('the stamp', () => {
  const stamp = (origin: string, tool: string, role: string) =>
    `origin: ${origin}\norigin_tool: ${tool}\nrole: ${role}\n`;
  const aiNote = `---\n${stamp('ai', 'ingest', 'resource')}---\n${'text '.repeat(60)}`;

  test.each<[string, string, WriteContext, string | undefined, string]>([
    ['makes a header', 'x', editor, undefined, `---\n${stamp('human', 'editor', 'thought')}---\nx`],
    [
      'stands behind a byte-order mark, with the line ends of the note',
      '\uFEFFx\r\n',
      editor,
      undefined,
      `\uFEFF---\r\n${stamp('human', 'editor', 'thought').replaceAll('\n', '\r\n')}---\r\nx\r\n`,
    ],
    [
      'gathers stray lines at the end, with all that belongs to them',
      '---\nrole: thought\n  or not\na: 1\norigin: human\nb: 2\n---\nx',
      editor,
      undefined,
      `---\na: 1\nb: 2\n${stamp('human', 'editor', 'thought')}---\nx`,
    ],
    [
      'lets no new text of the assistant pass for human',
      '---\norigin: human\nrole: Expert\n---\nx',
      kivo,
      undefined,
      `---\n${stamp('ai', 'chat', 'thought')}---\nx`,
    ],
    [
      'leaves a role alone that means something else to the user',
      '---\nrole: Designer\nphone: 1\n---\ny',
      editor,
      '---\nrole: Designer\n---\nx',
      '---\nrole: Designer\nphone: 1\norigin: human\norigin_tool: editor\n---\ny',
    ],
    [
      'leaves a list of roles alone',
      '---\nrole:\n  - Designer\n---\nx',
      editor,
      undefined,
      '---\nrole:\n  - Designer\norigin: human\norigin_tool: editor\n---\nx',
    ],
    ['keeps the tool behind a small edit', `${aiNote}!`, editor, aiNote, `${aiNote}!`],
    [
      'shares the origin after a large edit',
      `${aiNote}${'more '.repeat(9)}`,
      editor,
      aiNote,
      `${aiNote.replace('origin: ai', 'origin: mixed').replace('ingest', 'editor')}${'more '.repeat(9)}`,
    ],
    [
      'shares the origin when the user validates',
      aiNote,
      { actor: 'user', tool: 'reader', reason: 'validate-provenance' },
      aiNote,
      aiNote.replace('origin: ai', 'origin: mixed').replace('ingest', 'reader'),
    ],
    [
      'shares the origin of a human text that the assistant changes',
      '---\n---\nx y',
      kivo,
      '---\n---\nx',
      `---\n${stamp('mixed', 'chat', 'thought')}---\nx y`,
    ],
    ['leaves other files alone', 'x', kivo, undefined, 'x'],
  ])('%s', (title, text, context, before, after) => {
    const path = title.includes('other files') ? 'a.txt' : 'a.MD';
    expect(stampProvenance(path, text, context, before)).toBe(after);
    if (after !== text) expect(stampProvenance(path, after, context, after)).toBe(after);
  });

  test.each([
    ['a damaged header', '---\na: 1\nA sentence.\n---\nx'],
    ['a full header', `---\n${'k: v\n'.repeat(198)}---\nx`],
  ])('does not keep the user from saving %s', (_case, text) => {
    expect(stampProvenance('a.md', text, editor, text)).toBe(text);
    expect(() => stampProvenance('a.md', text, kivo, text)).toThrow('INVALID_FRONTMATTER');
  });

  test('lets a repair through only as the repair of what is stored', () => {
    const damaged = '---\na: 1\n---# Part';
    const repaired = repairFrontmatter(damaged)!.text;
    const repair = { ...editor, reason: 'repair-frontmatter' };
    expect(stampProvenance('a.md', repaired, repair, damaged)).toBe(repaired);
    expect(() => stampProvenance('a.md', `${repaired}!`, repair, damaged)).toThrow();
    expect(() =>
      stampProvenance('a.md', repaired, { ...repair, actor: 'kivo' }, damaged),
    ).toThrow();
  });

  test('never changes a body', () => {
    const lines = [
      '---',
      '---x',
      'a: 1',
      'role: Cook',
      'role:',
      '- x',
      '  y',
      'origin: ai',
      '',
      'So.',
    ];
    let seed = 5;
    const random = (below: number) => (seed = (seed * 48_271) % 2_147_483_647) % below;
    for (let round = 0; round < 5_000; round++) {
      const text = [
        '---',
        ...Array.from({ length: random(9) }, () => lines[random(lines.length)]),
      ].join('\n');
      const readable = repairFrontmatter(text)?.text ?? text;
      const stamped = stampProvenance('a.md', text, editor);
      if (stamped !== text) expect(frontmatterBody(stamped), text).toBe(frontmatterBody(readable));
    }
  });
});

const squeeze = (text: string) => text.replace(/\s+/g, ' ').trim();

function editDistance(a: string, b: string): number {
  let previous = Array.from({ length: b.length + 1 }, (_, column) => column);
  for (let row = 1; row <= a.length; row++) {
    const current = [row];
    for (let column = 1; column <= b.length; column++) {
      const replaced = previous[column - 1]! + (a[row - 1] === b[column - 1] ? 0 : 1);
      current.push(Math.min(replaced, previous[column]! + 1, current[column - 1]! + 1));
    }
    previous = current;
  }
  return previous[b.length]!;
}
