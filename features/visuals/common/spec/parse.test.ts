import { expect, test } from 'vitest';
import { randomFrom, randomSpecs, specOf } from '../testing-specs.ts';
import { parseVisualNote, serializeVisualNote } from '../text/note-file.ts';
import { canonicalJson, visualSpecHash } from './canonical.ts';
import { parseVisualSpec } from './parse.ts';

const head = JSON.parse(JSON.stringify(specOf({ type: 'pipeline', steps: [] })));
const stepsOf = (...ids: string[]) => ids.map((id) => ({ id, label: id }));
const edgesOf = (...pairs: string[]) => pairs.map(([from, to]) => ({ from, to }));
const nested = (depth: number): unknown => (depth === 0 ? 1 : [nested(depth - 1)]);

test('a drawing reads back from its note as it was written', () => {
  const random = randomFrom(3);
  for (let round = 0; round < 60; round++) {
    for (const spec of randomSpecs(random)) {
      const { spec: read } = parsed(spec); // its labels without markup
      const note = serializeVisualNote(read, { sourceLink: 'Cycle' });
      expect(parseVisualNote(note)).toMatchObject({ ok: true, spec: read });
      expect(parseVisualNote(note.replaceAll('\n', '\r\n'))).toMatchObject({ spec: read });
    }
  }
});

function parsed(value: unknown) {
  const result = parseVisualSpec(value);
  if (!result.ok) throw new Error(JSON.stringify(result.issues));
  return result;
}

test('the hash knows the content, not how it was built', () => {
  expect(canonicalJson({ b: [1, true], a: null })).toBe('{"a":null,"b":[1,true]}');
  const spec = {
    title: "Cycle de l'eau",
    v: 1,
    id: 'v_3fa9c2e1b7d0',
    type: 'pipeline',
    lang: 'fr',
    source: {
      path: 'Cycle.md',
      anchor: {
        kind: 'passage',
        head: "L'eau s'évapore, se condense, pu",
        len: 43,
        hash: 'c24ee5614d60024d',
      },
    },
    steps: [
      { id: 'a', label: '**évapore**' },
      { id: 'b', label: { text: 'condense' } },
      { id: 'c', label: 'retombe', colour: 'red' },
    ],
    edges: edgesOf('ab', 'bc', 'ca'),
  };
  expect(visualSpecHash(parsed(spec).spec)).toBe('f7afccc3dd838a7b');
});

test('the arrow from the last step to the first is a property', () => {
  const spec = { ...head, steps: stepsOf('a', 'b', 'c'), edges: edgesOf('ab', 'bc', 'ca') };
  for (const given of [spec, { ...spec, cyclic: false }]) {
    expect(parsed(given).spec).toMatchObject({ edges: edgesOf('ab', 'bc'), cyclic: true });
  }
});

test.each<[string, unknown, string, string?]>([
  ['no JSON', '{', 'json-invalid'],
  ['too long a text', ' '.repeat(24_577), 'json-invalid'],
  ['many long letters', '漢'.repeat(8193), 'json-invalid'],
  ['a list', [], 'schema-invalid'],
  ['another version', { v: 2 }, 'schema-invalid', 'v'],
  ['endless nesting', { ...head, more: nested(60) }, 'schema-invalid', `more${'[0]'.repeat(40)}`],
  ['a list without end', { ...head, more: Array(201).fill(0) }, 'schema-invalid', 'more'],
  ['a reach for all objects', JSON.parse('{"v":1,"a":{"__proto__":1}}'), 'schema-invalid', 'a'],
  [
    'an id of every object',
    { ...head, steps: stepsOf('toString') },
    'schema-invalid',
    'steps[0].id',
  ],
  ['a title of nothing', { ...head, title: '\u200b' }, 'empty', 'title'],
  ['a repeated id', { ...head, steps: stepsOf('a', 'a') }, 'graph-invalid', 'steps[1].id'],
  ['an arrow to nowhere', { ...head, steps: stepsOf('a'), edges: edgesOf('ax') }, 'graph-invalid'],
  [
    'a cycle among others',
    { ...head, steps: stepsOf('a', 'b', 'c'), edges: edgesOf('ab', 'bc', 'cb') },
    'graph-invalid',
    'edges',
  ],
  [
    'a missing cell',
    { ...head, type: 'comparison', items: ['a', 'b'], criteria: [{ label: 'c', values: ['d'] }] },
    'graph-invalid',
    'criteria[0].values',
  ],
])('is refused with its place: %s', (_case, value, code, path) => {
  const result = parseVisualSpec(value);
  expect(result.ok).toBe(false);
  expect(!result.ok && result.issues[0]).toMatchObject({ code, ...(path && { path }) });
});

test('all faults are told at once, up to a dozen', () => {
  const paths = (value: unknown) => {
    const result = parseVisualSpec(value);
    return result.ok ? [] : result.issues.map(({ path }) => path);
  };
  expect(paths({ v: 1 })).toEqual(['id', 'type', 'lang', 'title', 'source']);
  expect(paths({ ...head, steps: Array(20).fill(1) })).toHaveLength(12);
});
