import { expect, test } from 'vitest';
import { resolveNodeIcon } from './note-icon.ts';

test.each([
  ['an emoji before the title', { title: ' 🚀 Launch' }, '🚀'],
  ['a flag', { title: '🇫🇷 Travel' }, '🇫🇷'],
  ['a keycap digit', { title: '1️⃣ First' }, '1️⃣'],
  ['no copyright sign', { title: '© 2020' }, null],
  ['no ordinary title', { title: '2024 plans' }, null],
  ['the header when the title has none', { title: 'Tea', frontmatter: { icon: '🍵' } }, '🍵'],
  ['an image in the vault', { frontmatter: { icon: '[[assets/logo.png]]' } }, 'assets/logo.png'],
  [
    'the cover when the icon is a word',
    { frontmatter: { icon: 'star', cover: 'a/b.jpg' } },
    'a/b.jpg',
  ],
  ['no header key in capitals', { frontmatter: { Icon: '🍵' } }, null],
])('a note wears %s', (_case, note, expected) => {
  const icon = resolveNodeIcon(note as Parameters<typeof resolveNodeIcon>[0]);
  expect(icon && (icon.kind === 'emoji' ? icon.value : icon.src)).toBe(expected);
});
