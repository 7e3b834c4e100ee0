import { expect, test } from 'vitest';
import { withPageAddresses } from './note-links.ts';

test('links to notes of the site lead to their pages, and all else stays', () => {
  const pages = new Map([['A/Été 1.md', '/site/n/a/ete-1/']]);
  const header = '---\na: "[x](A/%C3%89t%C3%A9%201.md)"\n---\n';
  const text = '![a](/media/a00001.png) [b](https://b.example/c.md) [d](other.md)';
  const read = (link: string) =>
    withPageAddresses(`${header}${text} ${link}.`, (id) => pages.get(id));
  expect(read('[**Été**](A/%C3%89t%C3%A9%201.md)')).toBe(
    `${header}${text} [**Été**](/site/n/a/ete-1/).`,
  );
});
