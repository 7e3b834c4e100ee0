import { expect, test } from 'vitest';
import { createCodec } from './codec.ts';

const { pack, unpack } = createCodec();

function cross(value: unknown): unknown {
  const { tree, parts } = pack(value);
  return unpack(JSON.parse(JSON.stringify(tree)), parts as Uint8Array[]);
}

test.each<[string, unknown]>([
  ['an absent argument', ['a.md', undefined, null]],
  ['a field without a value', { text: 'x', id: undefined }],
  ['bytes, twice', [new Uint8Array([0, 255]), { image: new Uint8Array([7]) }]],
  ['a whole buffer', new Uint8Array([1, 2, 3]).buffer],
  ['positions', new Float32Array([0.5, -2])],
  ['numbers that JSON forgets', [Number.NaN, -Infinity, 12n]],
  ['a date', { at: new Date(5) }],
  ['a long text', ['\ufeff"é"\n'.repeat(50_000), 'short', `\ud800${'x'.repeat(100_000)}`]],
  ['collections', new Map([['a', new Set([undefined])]])],
  ['a note that looks like our own marks', { $: 'undefined', content: { $: 'bytes' } }],
])('%s comes through as it was', (_case, value) => {
  expect(cross(value)).toStrictEqual(value);
});

test('a plain answer is neither copied nor changed', () => {
  const notes = [{ path: 'a.md', tags: ['x'] }];
  expect(pack(notes)).toMatchObject({ marked: false, parts: [] });
  expect(pack(notes).tree).toBe(notes);
});

test('a function is refused, not dropped', () => {
  expect(() => pack({ run: () => {} })).toThrow('A function cannot be sent');
});
