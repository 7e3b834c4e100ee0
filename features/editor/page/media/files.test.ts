import { expect, test } from 'vitest';
import { mediaFileName, mediaLabel } from './files.ts';

const MORNING = new Date(2026, 2, 5, 9, 7, 2);

test.each([
  ['a clipboard image', 'image.png', 'image/png', 0, 'image.png', 'image'],
  ['a file without a name', '', 'image/jpeg', 0, 'colle.jpg', 'media'],
  ['the third of a batch', 'a b.webp', 'image/webp', 2, 'a-b-3.webp', 'a b'],
  [
    'a name with signs of Markdown',
    'Mon schéma (final).PNG',
    'image/png',
    0,
    'Mon-schéma-final-.png',
    'Mon schéma  final',
  ],
  ['a long name', `${'x'.repeat(80)}.mov`, '', 0, `${'x'.repeat(60)}.mov`, 'x'.repeat(80)],
  ['a film whose type alone says so', 'clip', 'video/quicktime', 0, 'clip.mov', 'clip'],
])('%s gets a name of its own', (_case, name, type, index, stored, label) => {
  expect(mediaFileName({ name, type }, index, MORNING)).toBe(`20260305-090702-${stored}`);
  expect(mediaLabel({ name })).toBe(label);
});

test('a photo that notes cannot show gets no name', () => {
  expect(mediaFileName({ name: 'IMG.HEIC', type: 'image/heic' }, 0, MORNING)).toBeNull();
});
